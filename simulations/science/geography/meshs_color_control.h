#pragma once
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/mesh_renderer.h"

// Paints the countries of a map. A country is an object named by its id, with a child whose name begins with "mesh". The
// one that the camera has selected keeps a colour of its own.
class MeshsColorControl : public Component {
public:
    using Colours = std::unordered_map<std::string, Color>;  // by country

    std::vector<Ref<SceneObject>> parentObjects;
    std::map<std::string, Ref<MeshRenderer>> meshList;  // by country
    Color defaultColor;
    Color unavailableColor{0.5f, 0.5f, 0.5f, 1};

    void FindMeshes(SceneObject* parent);
    void SetColour(const std::string& id, Color colour);
    // Those named get the colour, unless they are among the unavailable ones; all others get the default colour.
    void SetListColour(const std::vector<std::string>& ids, const std::vector<std::string>* unavailables, Color colour);
    void SetColours(Colours colours);  // the default colour for those not in it
    void ShowSelected() { SetColours(painted); }  // after another one was selected

    static float SizeOf(const Mesh& country);  // the side of a square as large as its land

    void OnCreate() override;

private:
    Colours painted;
};
