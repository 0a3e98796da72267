#pragma once
#include <map>
#include <optional>

#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/framework/persistence.h"
#include "scene_lessons/interface/annotations/annotation_anchor.h"

class MCALockCamera;
class UIAnnotationUIControl;

// The learner draws and writes into a scene: on the object that the camera has selected, for the step that is shown.
// What was made is there again at the next visit, also when the app was closed or ended in the middle.
class AnnotationManagerMk2 : public Component, public ZorSerial, public AnnotationEditing {
public:
    struct AnnotationManagerMk2SS {
        bool showing = true;
        std::vector<AnnotationAnchor::AnnotationAnchorSS> panels;
    };

    inline static float orthoCamMod = 1;  // size of texts and strokes before an orthographic camera

    Ref<MCam> targetCamera;
    float maxDist = 2;          // how many times nearer or farther a viewpoint may be and still be the same
    float defaultDistance = 6;  // from the viewpoint, where an annotation has its own size
    Color defaultColor{0, 0, 1, 1};
    float defaultWidth = 0.2f;
    std::shared_ptr<Material> defaultMaterial;
    Ref<MCALockCamera> cameraLock;
    Ref<AnnotationAnchor> currentAnchor;  // the one under edit
    std::vector<Ref<SceneObject>> toActivateOnEdit;
    std::vector<Ref<AnnotationAnchor>> allAnchors;
    UIAnnStatusListenerList statusListeners;

    static AnnotationManagerMk2* Instance();  // one for each scene, made on first use
    static AnnotationManagerMk2* Existing();
    static void ShowStep(const std::string& stepId) { Instance()->ShowAnnStep(stepId); }

    // ---- editing ----
    bool CanAnnotate() const;  // there is something to draw on
    AnnotationAnchor* GetAnchor();
    void AddAnnotation() { GetAnchor(); }
    void StartEdit() { StartEdit(GetAnchor()); }
    void StartEdit(AnnotationAnchor* anchor);
    void StartDraw(bool sendAnalytics);
    void StartErase();
    void StopDraw();
    void AddText();
    void EndEdit(bool destroy);  // destroy: what has stayed empty
    void DestroyAnnotation();
    void DestroyAnnotation(AnnotationAnchor* toDestroy);
    void ClearAll();

    // ---- looking ----
    void Show();  // the signs that open annotations
    void Hide(bool destroy);
    bool Showing() const { return showing; }
    void ShowAnnStep(const std::string& stepId);
    void LimparLista();

    // ---- settings ----
    void SetZoom(float value);
    float GetZoom() const { return currentZoom; }
    void SetColour(Color colour);
    void SetColour(float r, float g, float b) { SetColour(Color{r, g, b, 1}); }
    void SetColour(const std::string& code);
    void SetWidth(float width);
    void AddEditHolder(SceneObject* target);
    void AddListener(UIAnnStatusListener* listener) { statusListeners.Add(listener); }
    void RegisterUIControl(UIAnnotationUIControl*) {}

    // ---- saved state ----
    std::string Serialize() override;
    void Restore(const std::string& serial) override;
    bool KeepOnSceneChange() override { return true; }
    void LateRestore(const std::string& idU, SceneObject* anchor);
    Routine StopWaiting();  // for objects that don't come

    // ---- the file on the device ----
    static void SomethingChanged();  // written a second after the last change
    static void SaveBeforeTheEnd();  // at once, while all of it is still there
    static void Forget(AnnotationAnchor* anchor);        // it was taken away
    static void ObjectIsGone(AnnotationAnchor* anchor);  // it comes back when its step is shown again
    void Save();

    void Initialize();
    void OnCreate() override { Initialize(); }
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    using AnchorSS = AnnotationAnchor::AnnotationAnchorSS;

    AnnotationAnchor* FindAnchor();
    AnnotationAnchor* GetNewAnchor();
    bool IsClose(const AnnotationAnchor& anchor) const;
    bool IsOrthographic() const;
    void ShowInStep(AnnotationAnchor& anchor);

    AnnotationManagerMk2SS State(bool keepTyping) const;
    void RestoreFile();
    AnnotationAnchor* DoRestore(SceneObject* anchor, const AnchorSS& state);
    void RestoreInSpace(const AnchorSS& state);
    std::string File() const;

    bool initialized = false, showing = true;
    bool wasRestored = false, hasChanged = false;
    float currentZoom = 1;
    int virtualAnchors = 0;
    std::string sceneName, shownStep;
    Ref<SceneObject> selectedBefore;  // the model that the camera turned around
    std::map<std::string, std::vector<AnchorSS>> toRestoreLater;  // by the object that they wait for

    static Ref<AnnotationManagerMk2> instance;
};
