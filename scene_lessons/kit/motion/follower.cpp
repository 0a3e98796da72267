/*
 * Moves one transform towards another in each late update, either at once or by a share of what is
 * left. DoUpdate first asks TakeActivation whether the target is on, then waits out a lock, and
 * only then moves. A follower that has switched itself off is brought back by repeated calls of
 * ReturnWithTarget.
 */
#include "scene_lessons/kit/motion/follower.h"

REGISTER_COMPONENT(Follower, FIELD(target), FIELD(targetSelf), FIELD(speed), FIELD(instant), FIELD(rotation), FIELD(linkActivation),
                   FIELD(restrictToAxis), METHOD(Lock), METHOD(DoUpdate), METHOD(Atualizar), METHOD(ReturnWithTarget),
                   OPEN_TO_CONTENT);

void Follower::OnEnable() {
    if (!targetSelf) targetSelf = transform;
    if (target && instant) DoUpdate();
}

void Follower::OnStart() {
    if (!target) Destroy();
}

// ---- switched off and on together ----

bool Follower::TakeActivation() {
    if (!linkActivation || target->object->IsActiveSelf()) return true;
    object->SetActive(false);
    CallRepeatedly("ReturnWithTarget", 0, 0.03f);  // these calls go on while the object is off
    return false;
}

void Follower::ReturnWithTarget() {
    // If the target is gone or somebody else has switched the object on, the calls simply end.
    const bool isWaiting = target && !object->IsActiveSelf();
    if (isWaiting && !target->object->IsActiveSelf()) return;
    CancelCalls("ReturnWithTarget");
    if (isWaiting) object->SetActive(true);
}

// ---- on its way ----

Vec3 Follower::Goal() const {
    Vec3 goal = targetSelf->Position();
    const Vec3 there = target->Position();
    switch (restrictToAxis) {
        case restrictAxis::none: return there;
        case restrictAxis::x: goal.x = there.x; break;
        case restrictAxis::y: goal.y = there.y; break;
        case restrictAxis::z: goal.z = there.z; break;
    }
    return goal;
}

void Follower::DoUpdate() {
    if (!target || !targetSelf || !TakeActivation()) return;
    if (lockdown > 0) {
        lockdown -= FrameTime();
        return;
    }
    const Vec3 here = targetSelf->Position(), there = target->Position();
    if (here == there) return;
    // At a speed of 0.8 and 0.02 seconds this is 0.016. The clamp keeps a long frame from
    // overshooting.
    const float share = instant ? 1 : Clamp01(speed * FrameTime());
    const Quat turned = target->Rotation();
    targetSelf->SetPosition(Blend(here, Goal(), share));
    if (rotation) targetSelf->SetRotation(NormalizedBlend(targetSelf->Rotation(), turned, share));
    // Otherwise a target below would run ahead of its follower by each step.
    if (target->object->IsBelow(targetSelf->object)) target->SetPosition(there);  // it isn't carried along
}
