#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/data/resources.h"
#include "engine/math/color.h"

class AnimatorControl;
class SelectableObject;

// ---- how a scene describes its steps to its lesson manager ----

struct HighlightColorSetup {
    Ref<SelectableObject> selectable;
    Color color;
};
struct PropertySwitcherSetup {
    Ref<SelectableObject> selectable;
    bool turnOn = false;
};
struct AnimationControllerSetup {
    Ref<AnimatorControl> animator;
    bool setPlaying = false;
    float percentage = 0;
};
struct StepSetup {
    std::string stepID;
    Ref<SelectableObject> toSelect;
    std::vector<Ref<SceneObject>> relevantObjects;
    std::vector<std::shared_ptr<TextAsset>> specificHtmlControls;
    std::vector<HighlightColorSetup> highlights;
    std::vector<PropertySwitcherSetup> details, transparent;
    std::vector<AnimationControllerSetup> animations;
    bool hideAllOtherRelevantObjects = true;
    bool unhighlightAllOtherHighlights = true;
    std::vector<std::shared_ptr<TextAsset>> specificBottomHtmlControls;
};

// What a lesson's scene does of its own: each topic derives its manager and puts it on the object "UniqueLessonManager".
class UniqueLessonManager : public Component {
public:
    static UniqueLessonManager* Instance();  // none in a scene without one

    std::vector<StepSetup> stepsSetup;
    std::vector<Ref<SceneObject>> allRelevantObjects;
    Ref<SelectableObject> defaultSelect;

    virtual void Initialize() {}
    virtual void ObjectWasSelected(SelectableObject* /*obj*/) {}
    virtual void StepWasSelected(const std::string& /*stepID*/) {}
    virtual void ExecuteUniqueAction(const std::string& /*name*/) {}
    virtual void CrossSectionHasChanged(SelectableObject* /*obj*/, bool /*showing*/) {}
    virtual bool ShouldLockCameraInput() { return false; }
    virtual bool LockRotationForCamera() { return false; }
    virtual void ControlSliderValueChanged(const std::string& /*sliderID*/, float /*sliderValue*/) {}

    void SetupStep(const std::string& /*stepID*/) {}  // topics call it; there is nothing that all of them need

private:
    static Ref<UniqueLessonManager> instance;
};

// For scenes without behaviour of their own.
class DefaultUniqueImplementation : public UniqueLessonManager {
public:
    std::string initialStep;
};
