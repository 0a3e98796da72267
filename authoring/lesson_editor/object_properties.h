#pragma once
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "lesson_scene/objects/object_contracts.h"

class QelMCObjectSetupEditor;
enum class TransformType;

// What can be set on the chosen 3D object of a step. Whatever the object lacks has no place in the panel.
class EditorObjectPropertiesGUIHandler : public Component {
public:
    Ref<TextGraphic> title;
    Ref<Button> closeBtn, deleteObjectBtn;
    Ref<SceneObject> loadingFeedback;  // until the object is there
    Ref<SceneObject> transformTools;
    Ref<Toggle> showEditLocationTools, showEditRotationTools, showEditScaleTools;

    // Templates are hidden; their copies stand beside them.
    Ref<SceneObject> defaultViewPanel, viewToggle;
    Ref<SceneObject> animationSelectorPanel, animationToggle, animationSeparatorTitle, animationParameterToggle;
    Ref<SceneObject> animatorSpeedSetup;
    Ref<Slider> animatorSpeedSlider;
    Ref<TextGraphic> animatorSpeedValueLabel;
    float sliderValueFactor = 0.25f;  // speed for one unit of the slider
    Ref<SceneObject> specialConfigPanel, specialConfigAddConfigBtnPrefab, specialConfigPrefab;

    static EditorObjectPropertiesGUIHandler* ShowFor(QelMCObjectSetupEditor* object3D);
    void ShowLiveObject();  // once it is there
    void Refresh();         // it was changed elsewhere
    void ShowConfigs(const std::string& added = "");  // one came, of that type, or went

private:
    void ShowViews();
    void ShowAnimation();
    void ShowStates();
    void UseTool(TransformType type, bool isOn);
    void DeleteRequested();

    struct NamedToggle {
        Ref<Toggle> toggle;
        std::string name;
        int layer = 0;
    };
    Toggle* AddToggle(std::vector<NamedToggle>& list, const Ref<SceneObject>& prefab, const char* kind, const std::string& name, int layer = 0);

    Ref<QelMCObjectSetupEditor> myObj;
    std::vector<NamedToggle> views_, states_, parameters_;
    std::vector<Ref<SceneObject>> configs_;  // cards and the buttons that add some
};
