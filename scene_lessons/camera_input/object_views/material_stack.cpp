/*
 * Keeps a mesh's materials as a stack and shows the topmost on the renderer. The public methods
 * call Initialize first, which puts a copy of the mesh's own material, or an empty one, at the
 * bottom; that entry is never erased, so back() is valid.
 */
#include "scene_lessons/camera_input/object_views/material_stack.h"

#include <algorithm>

REGISTER_COMPONENT(MOMaterialHandler, OPEN_TO_CONTENT);

void MOMaterialHandler::Initialize() {
    if (!matChanges.empty()) return;
    myRenderer = Get<Renderer>();
    const auto own = myRenderer ? myRenderer->SharedMaterial() : nullptr;
    Push({this, own ? own->Copy() : std::make_shared<Material>()});
}

void MOMaterialHandler::Push(MaterialChanges change) {
    if (myRenderer) myRenderer->SetMaterial(change.result);
    matChanges.push_back(std::move(change));
}

void MOMaterialHandler::AddMaterialChange(MaterialChanges change) {
    Initialize();
    // A changer has one entry at most, and adding again moves it to the top.
    RemoveMaterialChange(change.changer);
    Push(std::move(change));
}

void MOMaterialHandler::RemoveMaterialChange(IMaterialChanger* changer) {
    Initialize();
    const auto isItsOwn = [&](const MaterialChanges& each) { return each.changer.Get() == changer; };
    const auto found = std::ranges::find_if(matChanges, isItsOwn);
    if (found == matChanges.end()) return;
    const auto firstAbove = found + 1;
    const std::vector<MaterialChanges> lifted(firstAbove, matChanges.end());
    // With own, T and H stacked, removing T erases T and H, then H is redone on own. The max keeps
    // the bottom entry even if the handler itself is the changer.
    matChanges.erase(std::max(found, matChanges.begin() + 1), matChanges.end());

    if (myRenderer) myRenderer->SetMaterial(matChanges.back().result);
    for (const MaterialChanges& each : lifted) {
        // Entries whose changer no longer exists are dropped here.
        if (each.changer) Push({each.changer, each.changer->RedoChanges(each, matChanges.back().result, object)});
    }
}

std::shared_ptr<Material> MOMaterialHandler::UndoChangesAndGetCurrent(IMaterialChanger* changer) {
    RemoveMaterialChange(changer);
    return matChanges.back().result;
}
