#pragma once
#include <vector>

#include "simulations/science/geography/meshs_color_control.h"

// Draws all countries of a map as one mesh in the MeshRenderer beside it, since many small ones take the processor long.
// Each country has the colour of its own material. Those too small to be seen get a dot: its normals lie in the map, and
// the material's shader makes it equally large at any distance.
class MapDrawing : public Component {
public:
    Ref<MeshsColorControl> countries;
    float dotsBelow = 0.038f;  // countries that are smaller

    void OnStart() override;
    void OnLateUpdate() override;

private:
    struct Part {
        Ref<MeshRenderer> country;
        size_t first, end;  // vertices
        Color colour;
    };
    std::vector<Part> parts;
    std::vector<Color> colours;
};
