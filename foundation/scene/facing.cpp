/*
 * These components point an object at a target in each frame, or place copies of their own object
 * under other objects when asked. Without a target the rotation stays as it is.
 */
#include "foundation/scene/facing.h"

REGISTER_COMPONENT(LookAtTarget, FIELD(target), FIELD(speed), FIELD(toUpdate), METHOD_NAME(updateMessage), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LookAtTargetInEditor, FIELD(target), FIELD(cameraUp), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ReplicateToTargets, FIELD(targets), FIELD(lookToAPoint), FIELD(lookTarget), METHOD(Replicate), OPEN_TO_CONTENT);

void LookAtTarget::OnLateUpdate() {
    if (!target) return;
    const Vec3 way = target->transform->Position() - transform->Position();
    if (speed <= 0) {
        transform->LookAt(target->transform->Position());
    } else if (Length(way) > 0.001f) {
        // With speed 8 and a frame of 0.02 s this covers 0.16 of the remaining turn; the clamp
        // keeps a long frame from turning past the target.
        transform->SetRotation(Slerp(transform->Rotation(), LookAlong(way), Clamp01(speed * FrameTime())));
    }
    // The list is copied because a receiver may change toUpdate while it handles the message.
    const std::vector<Ref<SceneObject>> receivers = toUpdate;
    for (const auto& receiver : receivers) {
        if (receiver) receiver->SendMessage(updateMessage);
    }
}

void LookAtTargetInEditor::OnUpdate() {
    if (target) transform->LookAt(target->transform->Position(), cameraUp);
}

void ReplicateToTargets::Replicate() {
    const std::vector<Ref<SceneObject>> parents = targets;
    for (const auto& parent : parents) {
        if (!parent) continue;
        SceneObject* copy = object->Copy(parent);
        copy->SetName("Mesh");
        copy->transform->SetLocalRotation(transform->LocalRotation());
        if (lookToAPoint && lookTarget) copy->transform->LookAt(lookTarget->transform->Position());
        // The copy brings this component along, and it is removed so that the copy cannot
        // replicate itself in turn.
        copy->Get<ReplicateToTargets>()->DestroyNow();
    }
}
