#pragma once
#include <vector>

#include "simulations/science/geography/meshs_color_control.h"

// Draws the countries of a map in the colours that they were given. Two hundred of them take the processor long: seen from
// far they are one mesh, made of a plainer map, and only those in sight are drawn by themselves when the camera comes near.
// Countries too small to be seen get a dot, whose normals lie in the map: the shader makes it equally large at any distance.
class MapDrawing : public Component {
public:
    Ref<MeshsColorControl> countries;
    Ref<SceneObject> farMap;         // with the same countries
    Ref<MeshRenderer> land, dots;    // of all countries
    Ref<MeshRenderer> borders, farBorders;
    float nearFrom = 14;             // distance of the camera
    float dotsBelow = 0.038f;        // countries that are smaller

    void OnStart() override;
    void OnLateUpdate() override;

private:
    struct Part {
        Ref<MeshRenderer> country;
        size_t first, end;  // vertices
        Color colour;
    };
    // One mesh of many countries.
    struct Whole {
        std::vector<Vec3> places, normals;
        std::vector<uint32_t> corners;
        std::vector<Part> parts;
        std::vector<Color> colours;  // of vertices

        void Add(MeshRenderer* country, const Mesh& mesh, Vec3 at);
        void AddDot(MeshRenderer* country, Vec3 at, Color rim);
        void AddDisc(Vec3 at, float radius);
        void Finish(MeshRenderer& renderer);
        void Paint(MeshRenderer& renderer);
    };
    void ShowNear(bool near);

    Whole allLand, allDots;
    bool isNear = false;
};
