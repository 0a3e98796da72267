/*
 * Turns the plain data of a read model into materials, scene objects and parts that can be looked
 * up. Surfaces become materials once, when objects or a material are first asked for, and every
 * copy of the model shares them. Objects are made in two passes, since a boned shape may point at
 * any node. PrepareMore feeds meshes and pictures to the device in small steps.
 */
#include "engine/assets/model.h"

#include <algorithm>

#include "engine/animation/animation.h"
#include "engine/platform/window.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/shapes.h"

static void Fill(Material& material, const Model::Surface& surface) {
    material.name = surface.name;
    const char* unlit = surface.isClear ? "Custom/UnlitTransparent" : "Custom/UnlitDiffuse";
    material.SetShader(surface.isLit ? "Shared Pipeline/Lit" : unlit);
    material.SetColor(surface.color);
    material.SetColor("_EmissionColor", surface.glow);
    material.SetNumber("_Metallic", surface.metallic);
    material.SetNumber("_Smoothness", surface.smoothness);
    material.SetNumber("_Cutoff", surface.cutoff);
    material.SetNumber("_Surface", surface.isClear);
    material.SetNumber("_DoubleSided", surface.isDoubleSided);
    // In the order of Surface::Pictures(), which pairs each picture with its property by index.
    constexpr const char* kProperties[] = {"_MainTex", "_BumpMap", "_EmissionMap", "_OcclusionMap"};
    for (size_t i = 0; i < surface.Pictures().size(); ++i) {
        if (*surface.Pictures()[i]) material.SetTexture(kProperties[i], *surface.Pictures()[i]);
    }
    material.SetTextureScale("_MainTex", surface.scale);
    material.SetTextureOffset("_MainTex", surface.offset);
}

void Model::MakeMaterials() {
    // Materials stand at the same indices as their surfaces, and Shape::surfaces relies on that.
    if (!materials_.empty()) return;
    for (const Surface& surface : surfaces) {
        materials_.push_back(std::make_shared<Material>());
        Fill(*materials_.back(), surface);
    }
}

void Model::Show(const Shape& shape, SceneObject* object, const std::vector<SceneObject*>& objects) const {
    MeshRenderer* renderer = nullptr;
    if (shape.boneNodes.empty()) {
        renderer = object->Add<MeshRenderer>();
    } else {
        auto* boned = object->Add<BonedMeshRenderer>();
        // Bones go by the order of the bind poses, because the vertex weights hold indices into
        // that list.
        for (const int node : shape.boneNodes) boned->bones.push_back(objects[size_t(node)]->transform);
        renderer = boned;
    }
    renderer->mesh = shape.mesh ? shape.mesh : FindShape("box");  // the latter for a broken file
    std::vector<std::shared_ptr<Material>> materials;
    for (const int surface : shape.surfaces) materials.push_back(materials_[size_t(surface)]);
    renderer->SetSharedMaterials(std::move(materials));
}

MadeObjects Model::MakeObjects(void (*onMade)(MadeObjects& made)) {
    MakeMaterials();
    MadeObjects made;
    SceneObject* root = SceneObject::CreateOutside(name.substr(name.rfind('/') + 1));
    made.roots.push_back(root);
    std::vector<SceneObject*> objects;
    // Parents come before their children in nodes, so objects[node.parent] is already there. An
    // object also has the index of its node, which Show uses for bones.
    for (const Node& node : nodes) {
        SceneObject* parent = node.parent < 0 ? root : objects[size_t(node.parent)];
        SceneObject* object = SceneObject::CreateOutside(node.name, parent);
        object->transform->SetLocalPosition(node.position);
        object->transform->SetLocalRotation(node.rotation);
        object->transform->SetLocalScale(node.scale);
        objects.push_back(object);
    }
    // Called when the objects stand but have no renderers or player yet.
    onMade(made);
    // A second pass, because a shape's bones may be nodes that come after its own.
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (nodes[i].shape >= 0) Show(shapes[size_t(nodes[i].shape)], objects[i], objects);
    }
    if (clips.empty()) return made;
    auto* player = root->Add<Animation>();
    player->clips = clips;
    player->playAutomatically = false;
    return made;
}

template <class T>
static std::shared_ptr<Asset> Named(const std::vector<std::shared_ptr<T>>& assets, std::string_view name) {
    // Names are stored as "Models/heart:Beat"; the colon in the search keeps "Beat" from matching
    // "Models/heart:HeartBeat".
    const auto found = std::ranges::find_if(assets, [&](const auto& asset) { return asset->name.ends_with(Concat(":", name)); });
    return found == assets.end() ? nullptr : *found;
}

std::shared_ptr<Asset> Model::FindPart(const std::type_info& kind, std::string_view part) {
    if (kind == typeid(AnimationClip)) return Named(clips, part);
    if (kind == typeid(Material)) {
        // A material can be asked for before any object was made.
        MakeMaterials();
        return Named(materials_, part);
    }
    for (const Shape& shape : shapes) {
        if (kind == typeid(Mesh) && shape.mesh && shape.mesh->name.ends_with(Concat(":", part))) return shape.mesh;
    }
    return nullptr;
}

// Hands one shape or picture to the graphics device.
bool Model::PrepareMore() {
    // One counter runs over all shapes and then over four picture slots for each surface. Empty
    // slots are skipped within the same call, so true means that something was handed over and
    // false that nothing is left or there is no context. Without a context the counter stays, and
    // a later call goes on from there.
    while (ContextNumber() && prepared_ < shapes.size() + surfaces.size() * 4) {
        const size_t next = prepared_++;
        if (next < shapes.size()) {
            if (!shapes[next].mesh) continue;
            shapes[next].mesh->OnDevice();
            return true;
        }
        // With 3 shapes, a counter of 8 gives picture 5, which is slot 1 of surface 1: its bumps.
        const size_t picture = next - shapes.size();
        const auto& texture = *surfaces[picture / 4].Pictures()[picture % 4];
        if (!texture) continue;
        texture->Id();
        return true;
    }
    return false;
}

void Model::Unload() {
    for (const auto& clip : clips) clip->Unload();
    for (const Shape& shape : shapes) {
        if (shape.mesh) shape.mesh->Unload();
    }
    for (const auto& material : materials_) material->Unload();
    for (const Surface& surface : surfaces) {
        for (const auto* picture : surface.Pictures()) {
            if (*picture) (*picture)->Unload();
        }
    }
    Template::Unload();
}

REGISTER_ASSET_ANY_THREAD(Template, ".glb .gltf .obj .fbx", [](ResourceFile file) { return ReadModel(std::move(file)); });
