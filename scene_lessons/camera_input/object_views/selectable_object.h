#pragma once
#include <string>
#include <vector>

#include "engine/render/renderer.h"
#include "scene_lessons/framework/lesson_manager.h"
#include "scene_lessons/framework/timeline/animator_control.h"

struct DetailSetup {
    std::vector<Ref<Renderer>> objectsToHide;
    std::vector<Ref<SceneObject>> objectsToActivate;
};
struct AlphableObject {
    std::shared_ptr<Material> alphaMaterial, solidMaterial;
    std::vector<Ref<Renderer>> objectsToSwitchMaterials;
};
struct TransparencySetup {
    std::vector<AlphableObject> alphableObjects;
};

// A thing that a lesson can point at, and that its lesson manager hears of: it can be outlined, see-through and cut open.
// The children "Highlight" and "Center" are found by their names.
class SelectableObject : public Component {
public:
    std::string ID;  // empty: its name
    Ref<SceneObject> highlight, center;
    std::vector<Ref<SceneObject>> highlights, hitboxes;
    bool canHighlight = true, canAlpha = false, canShowDetail = false;
    TransparencySetup transparencySetup;
    DetailSetup detailSetup;

    // ---- for the camera ----
    float idealObservationDistance = 1, minObservationDistance = 0.5f, maxObservationDistance = 1.5f;
    bool shouldLimitCameraRotation = false;
    float minRotationX = -45, maxRotationX = 45, minRotationY = -60, maxRotationY = 60;  // degrees
    bool showAnimationBar = false;
    Ref<AnimatorControl> animatorControl;
    Ref<SceneObject> cameraGuideForAnimation, cameraTargetForAnimation;

    static Color EvalColor(const std::string& color);  // a name or six digits; yellow otherwise

    void Highlight(bool on, const std::string& c) { Highlight(on, EvalColor(c)); }
    void Highlight(bool on, Color c);  // also what is selectable below it
    void HighlightSingle(bool isHighlighted, const std::string& colorRef) { HighlightSingle(isHighlighted, EvalColor(colorRef)); }
    void HighlightSingle(bool isHighlighted, Color color);
    bool IsHighlighted();
    std::string GetLastHighlightColor() const;  // six digits

    void SetTransparent(bool transparent);
    bool IsTransparent() const { return canAlpha && isAlpha; }
    void ShowDetail(bool show);
    bool IsShowingDetail() const { return isShowingDetail; }

    Transform* GetCenter();
    std::string GetUniqueID() const;  // by name, place and whereabouts
    void ConvertToCamGroup();         // for authors: makes the camera rig know its settings

    void Initialize();
    void OnCreate() override { Initialize(); }

private:
    SceneObject* FindCenter() const;

    Ref<UniqueLessonManager> uniqueManager;
    Color lastHighlightColor{0, 0, 0, 0};
    bool isAlpha = false, isShowingDetail = false, initialized = false;
};

// On each collider that stands for a selectable object.
class HitboxScript : public Component {
public:
    Ref<SelectableObject> sel;
};
