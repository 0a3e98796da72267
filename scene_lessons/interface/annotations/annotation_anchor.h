#pragma once
#include "engine/core/component.h"
#include "scene_lessons/interface/annotations/pen.h"
#include "scene_lessons/interface/annotations/status_listeners.h"
#include "scene_lessons/interface/annotations/text_panel.h"

class MCam;

// What the learner drew and wrote on an object in one step, from one viewpoint. It floats half-way between the two; a
// sign there opens it again and brings the camera back.
class AnnotationAnchor : public Component {
public:
    struct AnnotationAnchorSS {
        Color targetColor;
        float defaultDistance = 6;
        Color selectorBackground;
        Vec3 position{0}, lookThrough{0};
        float scale = 1;
        Vec3 anchorPos{0};
        std::string stepId;
        MouseLineDraw::MouseLineDrawSS lineDrawer;
        std::vector<UIAnnText::UIAnnTextSS> texts;
        std::string anchorIdU;  // of the object; empty: it has none
        std::vector<MetaAnnotation> meta;
        int layer = 0;
    };

    static constexpr const char* selectorPrefabName = "PlanoSelecao";
    static constexpr const char* textPrefabPath = "UIAnnotationTextPanel";

    std::unique_ptr<MouseLineDraw> drawer;
    std::vector<Ref<UIAnnText>> texts;
    std::shared_ptr<Material> targetMaterial;
    Color targetColor;
    int textCount = 0;  // ever made
    Ref<MCam> mcam;
    float scale = 0;
    float defaultDistance = 6;  // from the viewpoint, where the scale is 1
    Color selectorBackground{0.1f, 0.1f, 0.1f, 0.1f};
    std::string stepId;      // empty: of no step
    Vec3 position{0};        // the middle of what is drawn and written
    Vec3 lookThrough{0};     // where the camera stood
    Vec3 anchorPosition{0};  // what it looked at
    Ref<Transform> selector;
    float startWidth = 1;
    std::vector<MetaAnnotation> meta;

    virtual void Initialize();
    virtual void DestroyAnnotation();
    virtual void Select(MCam* targetCamera, bool enter);  // brings the camera to the viewpoint; enter: to edit

    void CalcPosition();
    void CreateSelector(bool show);
    bool Showing() const { return showing; }
    void Show();
    void Hide();
    void EnableEdit();
    void DisableEdit();
    void EnableSelect();
    void DisableSelect();
    bool Empty();
    void RemoveBlankTexts();

    UIAnnText* AddText();
    void StartDraw();
    void StartErase() { drawer->Register(-1, 0); }
    void StopDraw() { drawer->Unregister(); }
    void SetColour(Color colour);
    void UpdateMaterial();
    void SetWidth(float width);
    void SetZoom(float value);
    void EditThis();
    void DestroyElements();

    AnnotationAnchorSS SaveState(bool keepTyping = false) const;  // keepTyping: texts under edit stay so
    void Restore(const AnnotationAnchorSS& saveState);

    void OnCreate() override { Initialize(); }
    void OnStart() override;
    void OnDestroy() override;

protected:
    bool IsOrthographic() const;

private:
    bool initialized = false, showing = true;
    ScreenInput::Handler selectHandler;
};

// The same before an orthographic camera, which always sees it from the same side.
class AnnotationAnchorFixed : public AnnotationAnchor {
public:
    void Initialize() override;
    void DestroyAnnotation() override { DestroyElements(); }
    void Select(MCam*, bool) override {}
};
