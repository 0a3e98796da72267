/*
 * Makes a model see-through by laying a transparent material over each of its meshes, and takes it
 * away again. Initialize prepares one material for each listed mesh; ShowTransparent gives it the
 * current colour and hands it to the mesh's MOMaterialHandler, and ShowOpaque withdraws it there.
 * The changes are registered under this component, so the handler can tell them from those of
 * other changers. When the handler needs the change applied to another material, RedoChanges
 * supplies the result.
 */
#include "scene_lessons/camera_input/object_views/transparency.h"

#include <algorithm>

#include "scene_lessons/basics/drawing_order.h"

REGISTER_COMPONENT(MOAlphaControl, BASE(MOMenuBehaviour), FIELD(alphableMeshes), FIELD(addAlphablesAutomatically),
                   FIELD(alphaForTransparent), FIELD(renderQueuePushback), FIELD(alphaMaterialToUse), METHOD(ShowTransparent),
                   METHOD(ShowOpaque), METHOD(ToggleAlpha), METHOD(AddEveryone), OPEN_TO_CONTENT);

std::shared_ptr<Material> PlainMaterialLike(const Material* other) {
    auto plain = std::make_shared<Material>("Custom/UnlitTransparent");
    // Without a model to copy from, the material has just the shader and no picture. The colour
    // isn't copied in either case.
    if (!other) return plain;
    plain->SetTexture(other->GetTexture());
    plain->SetTextureScale("_MainTex", other->GetTextureScale());
    plain->SetTextureOffset("_MainTex", other->GetTextureOffset());
    return plain;
}

void MOAlphaControl::Initialize() {
    // ShowTransparent also calls this, perhaps before OnCreate has run. A second pass would add
    // the children named "mesh" to the list again.
    if (initialized) return;
    initialized = true;
    if (addAlphablesAutomatically) {
        for (SceneObject* child : ChildrenNamed(*object, "mesh")) alphableMeshes.push_back(child);
    }
    if (alphableMeshes.empty()) LogWarning("No alphables found for ", object->Name());
    for (const auto& mesh : alphableMeshes) {
        if (mesh) alphaMaterials[mesh] = MakeMaterial(*mesh);
    }
}

std::shared_ptr<Material> MOAlphaControl::MakeMaterial(SceneObject& mesh) const {
    mesh.GetOrAdd<MOMaterialHandler>();
    // A copy for each mesh, since colour and drawing order are set on it separately; a shared one
    // would give all meshes the values of the last.
    if (alphaMaterialToUse) return alphaMaterialToUse->Copy();
    const auto* renderer = mesh.Get<Renderer>();
    return PlainMaterialLike(renderer ? renderer->SharedMaterial().get() : nullptr);
}

void MOAlphaControl::ShowTransparent() {
    if (alpha) return ShowOpaque();
    Initialize();
    for (const auto& [mesh, material] : alphaMaterials) {
        if (!mesh) continue;
        auto* handler = mesh->GetOrAdd<MOMaterialHandler>();
        // Only the alpha is replaced: a red (1, 0, 0, 1) becomes (1, 0, 0, 0.5) with the default
        // setting.
        material->SetColor(handler->UndoChangesAndGetCurrent(this)->GetColor().WithAlpha(alphaForTransparent));
        const auto* order = mesh->Get<AlterMaterialRenderQueue>();
        // This component's own pushback goes first, and the mesh's AlterMaterialRenderQueue counts
        // only while that is 0. With 0 here and 5 there the shift is 5; with 3 here it is 3.
        const int shift = renderQueuePushback || !order ? renderQueuePushback : order->pushBackInQueueBy;
        if (shift) material->SetOrder(std::max(material->Order() + shift, 0));
        handler->AddMaterialChange({this, material});
    }
    alpha = true;
}

void MOAlphaControl::ShowOpaque() {
    for (const auto& [mesh, material] : alphaMaterials) {
        auto* handler = mesh ? mesh->Get<MOMaterialHandler>() : nullptr;
        // The handler is only looked up, not added: a mesh without one has no change to withdraw.
        // This also runs on destruction, when meshes may be gone already.
        if (handler) handler->RemoveMaterialChange(this);
    }
    alpha = false;
}

std::shared_ptr<Material> MOAlphaControl::RedoChanges(const MaterialChanges& changes, std::shared_ptr<Material> orig,
                                                      SceneObject* target) {
    const auto own = alphaMaterials.find(target);
    if (own == alphaMaterials.end()) {
        LogError("Asked to redo changes to an object I do not control!");
        return orig;
    }
    // The new original gives the colour and the earlier result gives the alpha, so a mesh that is
    // recoloured while see-through stays as transparent as it was.
    own->second->SetColor(orig->GetColor().WithAlpha(changes.result->GetColor().a));
    return own->second;
}

// Takes meshes at any depth, also inactive ones. It fills the list only, so it has to come before
// Initialize, which makes the materials for what is listed at that moment.
void MOAlphaControl::AddEveryone() {
    for (SceneObject* each : object->BelowWithInactive()) {
        if (ToLowerAscii(each->Name()).find("mesh") != std::string::npos) alphableMeshes.push_back(each);
    }
}
