#pragma once
#include <string>
#include <vector>

#include "scene_lessons/framework/step_setup.h"
#include "scene_lessons/interface/object_menus/info_panel.h"

// Check boxes that show and hide what lies over a map. They stand in the info window of the MOInfoPanel beside it, or on
// the know-more page of the side panel.
class SpecificInformationToggler : public Component {
public:
    std::vector<Ref<SceneObject>> overlays;  // each named as its check box is
    Ref<MOInfoPanel> infoPanel;
    bool initialized = false;
    std::string outputFileName;  // of the panel's texts, and of the file that PanelText writes
    bool usesMOInfoPanel = true;

    void ToggleListener(const std::string& id, bool value);
    void AddContentWithTogglesToContentMenu();
    void HideDataPanel();
    void PanelText();  // for authors: writes the lines that make the check boxes

    void Initialize();
    void OnCreate() override { Initialize(); }
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    bool wasUpright = false;
};

// Names a step's panel in its scene; the panel itself does the work.
class SSGeographyInfoPanel : public StepSetupObj {
public:
    void EnterStep() override {}
    void ExitStep() override {}
    void RefreshStep() override {}
};
