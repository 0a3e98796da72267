#pragma once
#include <string>
#include <vector>

#include "engine/ui/toggle.h"
#include "scene_lessons/camera_input/rig/target_behaviour.h"
#include "simulations/science/solar_system/controller.h"

// Ways for learners to choose the planet that they look at.

// Tells the buttons of a list, too, which planet was chosen elsewhere.
class PlanetSelector : public Component {
public:
    struct RetroReference {
        std::string id;  // the planet
        Ref<Toggle> button;
    };

    Ref<Solar_ControleSistema> controle;
    std::vector<RetroReference> retroToggles;

    void SelectPlanet(const std::string& planet);
    void RetroSelect(const std::string& planet);
};

// The button of one planet.
class Solar_CallbackToggle : public Component {
public:
    std::string id;  // the planet
    Ref<Solar_ControleSistema> controle;
    Ref<Toggle> targetToggle;  // none: the one beside it

    void Select(bool isOn);
    void RetroSelect();

    void OnStart() override;
};

// On a planet of the scene: one that is touched presses its button.
class Solar_MCTRetroSelect : public MCTargetBehaviour {
public:
    Ref<Solar_CallbackToggle> toggle;
    bool alreadyDone = false;  // in this frame

    int Priority() const override { return 0; }
    void Selected(MCam* cam) override;

    void OnUpdate() override { alreadyDone = false; }
};
