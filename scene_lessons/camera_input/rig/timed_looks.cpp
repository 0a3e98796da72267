/*
 * Turns a camera rig towards an object or point through a tick that the rig calls with the share
 * of time gone. One look turns by a growing part of the whole angle; the other works from the
 * angle still left, so it also follows a target that moves. A new look first removes its own
 * earlier tick from the rig.
 */
#include "scene_lessons/camera_input/rig/timed_looks.h"

#include <cmath>

REGISTER_COMPONENT(MCTLookAtTimeLin, FIELD(time), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTLookAtTimeRel, FIELD(time), FIELD(distortion), FIELD(interruptable), FIELD(centre), OPEN_TO_CONTENT);

// ---- once ----

void MCTLookAtTimeLin::LookAt(SceneObject* target, MCam* rig) {
    const MCam::Ticker tick(this, &MCTLookAtTimeLin::Tick);
    rig->RemoveIterator(tick, true);
    startPoint = rig->transform->Position() + rig->transform->Forward();
    endTarget = target ? target->transform : nullptr;
    cam = rig;
    rig->RegisterIterator(tick, time, 1, true);
}

void MCTLookAtTimeLin::LookAt(Vec3 target, MCam* rig) {
    // Set before the call below, whose null target makes Tick fall back on this point.
    endTargetPos = target;
    LookAt(nullptr, rig);
}

void MCTLookAtTimeLin::Tick(float t) {
    if (!cam) return;
    Transform& rig = *cam->transform;
    const Vec3 end = endTarget ? endTarget->Position() : endTargetPos;
    if (t >= 1) return rig.LookAt(end);
    // Both directions start from where the rig is now, so it may move meanwhile. An angle of 80
    // between them gives a turn of 20 at t = 0.25.
    const Vec3 from = startPoint - rig.Position(), to = end - rig.Position();
    rig.LookAt(rig.Position() + TurnTowards(from, to, AngleBetween(from, to) * t, 1));
}

// ---- for good ----

void MCTLookAtTimeRel::LookAt(SceneObject* newTarget, MCam* rig) {
    Begin(newTarget, newTarget ? newTarget->transform->Position() : endTargetPos, rig);
}
void MCTLookAtTimeRel::LookAt(Vec3 point, MCam* rig) { Begin(nullptr, point, rig); }

// Each turn of the orbit asks for the same look again: that goes on, neither jumping to its end nor beginning anew.
void MCTLookAtTimeRel::Begin(SceneObject* newTarget, Vec3 point, MCam* rig) {
    const MCam::Ticker tick(this, &MCTLookAtTimeRel::Tick);
    const bool isSame = newTarget ? target.Get() == newTarget : !target && Near(point, endTargetPos);
    if (isSame && cam.Get() == rig && rig->HasIterator(tick)) return;

    rig->RemoveIterator(tick, true);
    target = newTarget;
    endTargetPos = point;
    cam = rig;
    snapping = false;
    // Comes after target and endTargetPos are set, because Aim reads them.
    startAngle = AngleBetween(rig->transform->Forward(), Aim() - rig->transform->Position());
    rig->RegisterIterator(tick, -time, 10, interruptable);
}

Vec3 MCTLookAtTimeRel::Aim() const {
    if (!target) return endTargetPos;
    return centre ? centre->Position() : target->transform->Position();
}

void MCTLookAtTimeRel::Tick(float t) {
    if (!cam) return;
    Transform& rig = *cam->transform;
    const Vec3 aim = Aim(), way = aim - rig.Position();
    if (t >= 1 || snapping) return rig.LookAt(aim);
    const float angle = AngleBetween(rig.Forward(), way);
    // The angle that may still be left: of 60 at the start, half the time leaves 30 with a
    // distortion of 1 and 45 with 2. A camera already nearer than that waits.
    const float allowed = (1 - std::pow(t, distortion)) * startAngle;
    if (angle < allowed) return;
    // Hardly anything left to turn: from the next tick on the aim is followed directly, even
    // before the time is up.
    if (angle < 0.01f) {
        snapping = true;
        return;
    }
    rig.LookAt(rig.Position() + TurnTowards(rig.Forward(), way, angle - allowed));
}
