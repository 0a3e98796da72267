/*
 * Sets an object's rotation after repeated clicks, or its place from a slider's value. Both work
 * from a pose stored at the beginning and not from the current one, so repeating them adds nothing
 * up.
 */
#include "scene_lessons/kit/motion/by_hand.h"

REGISTER_COMPONENT(ClickToRotate, FIELD(Rolette), FIELD(axis), FIELD(targetDegree), FIELD(resetDelay), METHOD(Config), METHOD(Rotate),
                   METHOD(ResetCounter), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MoveBySlider, FIELD(slider), FIELD(toMove), FIELD(axis), FIELD(isLocal), OPEN_TO_CONTENT);

// ---- double clicks ----

void ClickToRotate::Config() {
    if (Rolette) initRotation = Rolette->transform->Rotation();
}

void ClickToRotate::PointerPressed(const ScenePointer&) {
    ++clickCount;
    CancelCalls("ResetCounter");
    // Each press starts the wait anew, so the count falls back to zero only after a pause of
    // resetDelay.
    CallLater("ResetCounter", resetDelay);
    if (clickCount > 1) Rotate();
}

void ClickToRotate::Rotate() {
    if (!Rolette) return;
    const Vec3 about = axis == DesiredAxis::up ? kUp : axis == DesiredAxis::front ? kForward : kRight;
    // Multiplied on the right, the turn goes about the thing's own axis as it stood at first.
    Rolette->transform->SetRotation(initRotation * AboutAxis(about, targetDegree));
}

// ---- sliders ----

void MoveBySlider::OnStart() {
    if (toMove) initPosition = isLocal ? toMove->LocalPosition() : toMove->Position();
}

void MoveBySlider::OnUpdate() {
    if (!slider || !toMove) return;
    const Vec3 along = axis == AxisType::X ? kRight : axis == AxisType::Y ? kUp : kForward;
    const Vec3 place = initPosition + along * slider->Value();
    isLocal ? toMove->SetLocalPosition(place) : toMove->SetPosition(place);
}
