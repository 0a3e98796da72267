/*
 * Makes the objects that lines and filled areas of plane figures are drawn with, on the layer of
 * their parent; the areas start empty and are filled by the caller.
 */
#include "simulations/math/polygons/flat_parts.h"

#include "engine/physics/mesh_collider.h"

LineRenderer* AddFlatLine(SceneObject* parent, const std::string& name, float width,
                          const std::shared_ptr<Material>& material) {
    auto* line = SceneObject::Create(name, parent)->Add<LineRenderer>();
    line->object->layer = parent->layer;
    line->SetWidth(width);
    line->SetSharedMaterial(material);
    return line;
}

MeshRenderer* AddFlatArea(SceneObject* parent, const std::string& name, const std::string& meshName,
                          const std::vector<std::shared_ptr<Material>>& materials) {
    SceneObject* area = SceneObject::Create(name);
    area->layer = parent->layer;
    auto* renderer = area->Add<MeshRenderer>();
    renderer->mesh = std::make_shared<Mesh>();
    renderer->mesh->name = meshName;
    renderer->castsShadows = false;
    renderer->SetSharedMaterials(materials);
    area->Add<MeshCollider>()->SetTriangles({}, {});
    // Attached only now, keeping its place in the world: created under a parent that is off the
    // origin, it would shift points given in world coordinates.
    area->SetParent(parent, Placement::KeepWorld);
    return renderer;
}
