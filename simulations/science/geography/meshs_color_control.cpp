/*
 * Colours the countries of a map by name. When the component is created, the meshes below the
 * parent objects are gathered into meshList, keyed by the name of the object above each mesh, and
 * later painting looks them up there. SetListColour turns its lists into one table and hands it to
 * SetColours, which repaints the whole map and keeps the table, so that the same colours can be
 * laid again after the selection has changed.
 */
#include "simulations/science/geography/meshs_color_control.h"

#include <cmath>

#include "engine/core/text.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_COMPONENT(MeshsColorControl, FIELD(parentObjects), FIELD(defaultColor), FIELD(unavailableColor), OPEN_TO_CONTENT);

static const Color kSelected = Color::FromBytes(255, 111, 0);

void MeshsColorControl::OnCreate() {
    for (const auto& parent : parentObjects) {
        if (parent) FindMeshes(parent);
    }
}

void MeshsColorControl::FindMeshes(SceneObject* parent) {
    for (MeshRenderer* renderer : parent->GetAllBelow<MeshRenderer>()) {
        const SceneObject* country = renderer->object->Parent();
        if (!country || !ToLowerAscii(renderer->object->Name()).starts_with("mesh")) continue;
        // try_emplace keeps the first mesh of a name; a second one is only logged and doesn't get
        // painted.
        if (!meshList.try_emplace(country->Name(), renderer).second) LogWarning("Repeted mesh name! ", country->Name());
    }
}

float MeshsColorControl::SizeOf(const Mesh& country) {
    const auto& places = country.Positions();
    const auto& corners = country.Triangles();
    float area = 0;
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        // Half the length of the cross product is the area of a triangle. A rectangle of 4 by 9
        // made of two triangles gives 18 + 18 = 36, and the root below makes it 6.
        const Vec3 from = places[corners[i]];
        area += Length(Cross(places[corners[i + 1]] - from, places[corners[i + 2]] - from)) / 2;
    }
    return std::sqrt(area);
}

void MeshsColorControl::SetColour(const std::string& id, Color colour) {
    const auto found = meshList.find(id);
    Material* material = found != meshList.end() && found->second ? found->second->OwnMaterial() : nullptr;
    if (material) material->SetColor(colour);
}

void MeshsColorControl::SetListColour(const std::vector<std::string>& ids, const std::vector<std::string>* unavailables, Color colour) {
    Colours colours;
    for (const std::string& id : ids) colours[id] = colour;
    // Written after the ids, so that a country in both lists ends with unavailableColor.
    if (unavailables) {
        for (const std::string& id : *unavailables) colours[id] = unavailableColor;
    }
    SetColours(std::move(colours));
}

void MeshsColorControl::SetColours(Colours colours) {
    const MCam* rig = MCam::GetInstance();
    const SceneObject* selected = rig ? rig->GetSelectedTargetObject() : nullptr;
    for (const auto& [id, renderer] : meshList) {
        const auto found = colours.find(id);
        // Compared by name: the selected object has to bear the id of the country itself, not the
        // name of its mesh.
        const bool isSelected = selected && selected->Name() == id;
        SetColour(id, isSelected ? kSelected : found == colours.end() ? defaultColor : found->second);
    }
    // Moved only now, because the loop above still reads colours.
    painted = std::move(colours);
}
