#pragma once
#include <string>
#include <vector>

#include "engine/ui/label.h"
#include "simulations/science/geography/map_view.h"
#include "simulations/science/geography/meshs_color_control.h"

// Writes the names of countries on the map: of the large ones first, and of more as the map comes nearer.
class CountryNames : public Component {
public:
    Ref<MeshsColorControl> countries;
    Ref<MapView> view;
    Ref<SceneObject> name;  // copied for each country; stands at the lower left of the screen

    void OnStart() override;
    void OnLateUpdate() override;

private:
    struct Place {
        std::string country;
        Vec3 middle;
        float size;
        Ref<SceneObject> label;  // once it was needed
    };
    RectTransform* LabelOf(Place& place);

    std::vector<Place> places;  // the largest first
    Mat4 shownFrom{0};
};
