/*
 * Carries places, rotations and visibility from one object over to another. PositionCopyBehaviour
 * and SoftInfluenceBehaviour fetch another object's place in the late update, while CopyMyPosition
 * hands its own out and restores the old ones when it is switched off. Chosen axes become a mask
 * for glm::mix, which takes the new coordinate where the mask is true and the old one elsewhere.
 */
#include "scene_lessons/kit/motion/copies.h"

#include <glm/common.hpp>

#include "foundation/scene/reference_manager.h"
#include "scene_lessons/kit/motion/placing.h"

REGISTER_COMPONENT(PositionCopyBehaviour, FIELD(target), FIELD(cameraReference), FIELD(orientation), FIELD(copyRotation),
                   FIELD(localPosition), METHOD(DoUpdate), METHOD(WasDragged), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CopyMyPosition, FIELD(targets), FIELD(copyRotation), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SoftInfluenceBehaviour, FIELD(influence), FIELD(influenceFactor), FIELD(mirrored), FIELD(influenceAxis),
                   METHOD(WasDragged), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RendererLookAtParent, OPEN_TO_CONTENT);

// ---- one after another thing ----

void PositionCopyBehaviour::OnStart() {
    if (!cameraReference.empty()) target = ReferenceManager::GetReference("MainCamera");
}

static glm::bvec3 AxesOf(PositionCopyBehaviour::axisType axes) {
    using enum PositionCopyBehaviour::axisType;
    // XZ gives true, false, true. None matches no test, so all three are false and the position
    // stays.
    return {axes == All || axes == X || axes == XY || axes == XZ, axes == All || axes == Y || axes == XY || axes == YZ,
            axes == All || axes == Z || axes == YZ || axes == XZ};
}

void PositionCopyBehaviour::DoUpdate() {
    if (!target) return;
    const Transform& there = *target->transform;
    const glm::bvec3 axes = AxesOf(orientation);
    if (localPosition) {
        transform->SetLocalPosition(glm::mix(transform->LocalPosition(), there.LocalPosition(), axes));
        // The axes don't limit the rotation: it is taken over whole, even with None.
        if (copyRotation) transform->SetLocalRotation(there.LocalRotation());
    } else {
        PutAt(*transform, glm::mix(transform->Position(), there.Position(), axes));
        if (copyRotation) transform->SetRotation(there.Rotation());
    }
}

// ---- others after this one ----

void CopyMyPosition::OnStart() {
    for (const auto& target : targets) {
        // An empty target gets an entry too, so that an index means the same target in all three
        // lists.
        defaultPositions.push_back(target ? target->Position() : Vec3(0));
        defaultRotations.push_back(target ? target->Rotation() : kNoRotation);
    }
    // Switching off leads to OnDisable, which writes the stored poses back, so they have to be
    // complete before this.
    object->SetActive(false);
}

void CopyMyPosition::OnUpdate() {
    for (const auto& target : targets) {
        if (!target) continue;
        target->SetPosition(transform->Position());
        if (copyRotation) target->SetRotation(transform->Rotation());
    }
}

void CopyMyPosition::OnDisable() {
    // If it is switched off before OnStart has stored anything, the shorter size is 0 and no
    // target is moved.
    for (size_t i = 0; i < std::min(targets.size(), defaultPositions.size()); ++i) {
        if (!targets[i]) continue;
        targets[i]->SetPosition(defaultPositions[i]);
        if (copyRotation) targets[i]->SetRotation(defaultRotations[i]);
    }
}

// ---- a share of the way ----

void SoftInfluenceBehaviour::OnStart() {
    thisStartPos = transform->Position();
    if (influence) thatStartPos = influence->Position();
}

static glm::bvec3 AxesOf(SoftInfluenceBehaviour::Axis axes) {
    using enum SoftInfluenceBehaviour::Axis;
    return {axes == Full || axes == X || axes == XY || axes == XZ, axes == Full || axes == Y || axes == XY || axes == YZ,
            axes == Full || axes == Z || axes == XZ || axes == YZ};
}

void SoftInfluenceBehaviour::DoUpdate() {
    // Before OnStart both starting places are zero, and the object would jump.
    if (!influence || !HasStarted()) return;
    const Vec3 moved = (influence->Position() - thatStartPos) * (mirrored ? -influenceFactor : influenceFactor);
    // Along the other axes it keeps its current coordinate, not its first one, so something else
    // may move it there.
    PutAt(*transform, glm::mix(transform->Position(), thisStartPos + moved, AxesOf(influenceAxis)));
}

void RendererLookAtParent::OnUpdate() {
    const SceneObject* parent = object->Parent();
    const auto* above = parent ? parent->Get<Renderer>() : nullptr;
    auto* own = Get<Renderer>();
    if (above && own) own->SetEnabled(above->IsEnabled());
}
