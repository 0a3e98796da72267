/*
 * Changes the order of materials at the start, on request, and whenever hardSet takes a new value
 * other than 0. Apply chooses between the object alone and all below it, and ApplyToObject does
 * the work on each renderer.
 */
#include "scene_lessons/basics/drawing_order.h"

#include <algorithm>

#include "engine/render/renderer.h"

REGISTER_COMPONENT(AlterMaterialRenderQueue, FIELD(pushBackInQueueBy), FIELD(alterAllMaterial), FIELD(applyToHierarchy),
                   FIELD(hardSet), METHOD(Refresh), METHOD(Apply), METHOD(ApplyToObject), METHOD(ApplyToAll), OPEN_TO_CONTENT);

void AlterMaterialRenderQueue::OnStart() {
    if (pushBackInQueueBy > 0) {
        LogError("PushBack must be negative, otherwise UI will break. Setting to zero.");
        pushBackInQueueBy = 0;
    }
    Apply();
}

void AlterMaterialRenderQueue::OnLateUpdate() {
    // A hardSet of 0 is left out because relative shifts add up: applying -10 twice moves a
    // material by -20.
    if (hardSet != 0 && hardSet != lastHardSet) Apply();
}

void AlterMaterialRenderQueue::Apply() {
    applyToHierarchy ? ApplyToAll(object) : ApplyToObject(object);
    lastHardSet = hardSet;
}

void AlterMaterialRenderQueue::ApplyToAll(SceneObject* to) {
    if (!to) return;
    for (SceneObject* each : to->BelowWithInactive()) ApplyToObject(each);
}

void AlterMaterialRenderQueue::ApplyToObject(SceneObject* to) {
    // An object with a component of its own is left to that one, but the walk still reaches what
    // is below it.
    if (!to || (to != object && to->Get<AlterMaterialRenderQueue>())) return;
    auto* renderer = to->Get<Renderer>();
    const int count = !renderer ? 0 : alterAllMaterial ? renderer->MaterialCount() : 1;
    for (int slot = 0; slot < count; ++slot) {
        Material* material = renderer->OwnMaterial(slot);
        // A hardSet replaces the shift altogether. The result stops at 0: an order of 5 shifted by
        // -10 becomes 0.
        if (material) material->SetOrder(std::max(hardSet ? hardSet : material->Order() + pushBackInQueueBy, 0));
    }
}
