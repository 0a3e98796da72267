#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "lesson_player/core/contracts.h"

class QelMCAnimatorController;
class QelMCStep;

// A control in a step's text that acts on the 3D scene: on an object that the step declares, or, by a message, on
// whoever listens under the target's id.
class QelMCObjectHook : public Component, public IQelModularContent {
public:
    using Place = RectTransform;

    enum Hook3DType {
        VIEW_SELECTOR,
        ANIMATOR_BOOL_PARAMETER,
        ANIMATOR_CLIP_CONTROLLER,
        ANIMATOR_SPEED_SETTER,
        GENERAL_MESSAGE,
        FLOAT_MESSAGE,
        BOOL_MESSAGE
    };

    Hook3DType myHookType = ANIMATOR_BOOL_PARAMETER;
    Ref<TextGraphic> contentLabel;
    Ref<TextGraphic> targetPropertyName;  // the speed
    Ref<Button> sendGeneralMessageBtn;    // views and plain messages
    Ref<Toggle> boolToggle, sendBoolMessageToggle;
    Ref<Slider> valueSlider, sendFloatMessageSlider;
    float sliderValueFactor = 0.25f;      // speed for one unit of the slider

    // ---- as an element ----
    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return holder; }
    void SetHolder(IQelMCDisplay* newHolder) override;
    void Initialize(const TagProperties& properties) override;
    void Show() override;  // the step has set its objects back, and the control follows
    void Hide() override {}
    void RegisterShownCallback(Callback<>) override {}
    void RegisterHiddenCallback(Callback<>) override {}
    void AppendContent(const std::string& content) override { myContent += content; }
    void DoneAppending() override;
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }

    void AnimatiorBoolValueChanged(bool isOn);
    void AnimatorSpeedSliderValueChanged(float value);

private:
    // Goes on while the step is hidden, so the scene's own host runs it; it ends with the hook or its step.
    static Routine CreateHookToObject3D(Ref<QelMCObjectHook> hook);
    bool NeedsObject() const { return myHookType <= ANIMATOR_SPEED_SETTER; }
    bool IsSetUp();
    SceneObject* FindTarget() const;
    void Bind(SceneObject* target);
    void BindMessages();
    void ShowStartingValue();
    void SelectView();

    bool hasBegunBinding = false;
    Ref<IQelMCDisplay> holder;
    Ref<QelMCStep> myStep;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    std::string myContent, myTargetObjectID, myPropertyTargetID;
    Ref<SceneObject> myTarget3DObject;
    Ref<QelMCAnimatorController> animController;
};
ENUM_NAMES(QelMCObjectHook::Hook3DType, VIEW_SELECTOR, ANIMATOR_BOOL_PARAMETER, ANIMATOR_CLIP_CONTROLLER, ANIMATOR_SPEED_SETTER,
           GENERAL_MESSAGE, FLOAT_MESSAGE, BOOL_MESSAGE)
