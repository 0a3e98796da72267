#pragma once
#include "authoring/lesson_editor/content_editor.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "lesson_scene/objects/hook.h"

class QelMCObjectSetupEditor;

// A control in the text with which learners change a 3D object of the step, or send it a message. Those for an animation
// work here, too: they set how the step begins.
class QelMC3DHookEditor : public BasicModularContentEditor {
public:
    using Hook3DType = QelMCObjectHook::Hook3DType;

    Hook3DType myHookType = QelMCObjectHook::ANIMATOR_BOOL_PARAMETER;
    float sliderValueFactor = 0.25f;  // speed for one unit of the slider
    Ref<TextGraphic> targetObjectName, targetPropertyName;
    Ref<Toggle> boolToggle;
    Ref<Slider> valueSlider;
    Ref<InputField> hookMessageTargetInput, hookMessageTextInput;
    Ref<Slider> hookFloatMessageSlider;
    Ref<TextGraphic> hookFloatValue;
    Ref<Toggle> hookBoolMessageToggle;

    void Initialize(const TagProperties& properties) override;
    std::string GetTextRepresentation() override;
    void CreateHookToObject3D();  // once its step has all its objects
    void RefreshHook();           // the objects have changed

private:
    bool ActsOnObject() const { return myHookType < QelMCObjectHook::GENERAL_MESSAGE; }
    std::string Property() const;  // what it changes, by its name alone
    void ConnectMessage();
    void EditProperty(const Ref<InputField>& field, const char* property);
    void SetProperty(const char* property, const std::string& value);

    Ref<QelMCObjectSetupEditor> myTargetObjectEditor;
    bool isConnected = false;
};
