#pragma once
#include "scene_lessons/framework/step_setup.h"
#include "simulations/science/geography/map_view.h"
#include "simulations/science/geography/meshs_color_control.h"

// Lets learners touch the countries of a map. Small ones are found by a finger that comes near them; where several lie under
// it, the map comes nearer first.
class MapCountries : public Component {
public:
    Ref<MeshsColorControl> countries;
    Ref<MapView> view;
    Ref<SceneObject> sea;             // is selected in place of a country
    Event<const std::string&> onCountry;  // its id; none: the sea

    SceneObject* CountryAt(Vec2 place, float reach) const;
    void Select(const std::string& country);  // and brings it near
    void ShowAll();                           // and selects none
    void Touched();

    void OnStart() override;

private:
    bool IsCrowded(Vec2 place, float reach) const;
    void Choose(SceneObject* country);
};

// The step begins with the whole map.
class SSShowMap : public StepSetupObj {
public:
    Ref<MapCountries> map;

    void EnterStep() override;
    void ExitStep() override {}
    void RefreshStep() override { EnterStep(); }
};
