/*
 * Blends a target between a start and an end pose, driven by a clock that OnUpdate advances while
 * it is moving. Move turns the clock into a time on the way, mirrored when going backwards, and
 * decides whether the movement goes on, loops or ends. PutInTime finds the two poses around that
 * time, and SetState applies the blend. Prepare must have run before the clock means anything, so
 * the ways to start playing call it themselves.
 */
#include "scene_lessons/camera_input/pointer/mover.h"

#include <cmath>

#include "engine/math/random.h"
#include "engine/render/renderer.h"

REGISTER_RECORD(Mover::MoveStep, FIELD(time), FIELD(position));
REGISTER_COMPONENT(Mover, FIELD(setStartPos), FIELD(setEndPos), FIELD(startTime), FIELD(endTime), FIELD(moveSteps), FIELD(moveTarget),
                   FIELD(startAtTime), FIELD(randomStart), FIELD(autoMove), FIELD(position), FIELD(rotation), FIELD(scale), FIELD(loop),
                   FIELD(destroyMoverOnEnd), FIELD(destroyStartTarget), FIELD(destroyEndTarget), FIELD(speed), FIELD(acceleration),
                   FIELD(startDelay), FIELD(subMovers), FIELD(relativePositions), FIELD(completeTime), FIELD(reverseStartPos),
                   FIELD(resetOnEnable), FIELD(forceStateWhenIdle), OVERLOAD(Play), METHOD(PlayReverse), METHOD(Play_),
                   METHOD(PlayReverse_), METHOD(Restart), METHOD(Pause), OVERLOAD(Stop), OVERLOAD(Stop, bool), METHOD(Reset),
                   METHOD(Move), METHOD(PutOnEnd), METHOD(SetPercent), METHOD(SetStart), METHOD(SetEnd), METHOD(SetTarget), OPEN_TO_CONTENT);

void Mover::OnStart() { Prepare(); }

void Mover::OnEnable() {
    // Before the start there are no prepared poses to go back to.
    if (HasStarted() && resetOnEnable) Reset();
}

// Whoever plays it before its first frame finds it ready.
void Mover::Prepare() {
    // The flag is set before the work because Play, at the end, calls Prepare again and would
    // otherwise recurse without end.
    if (std::exchange(initilized, true)) return;
    if (relativePositions) startPosition = MakeMarker("_startPosition");
    if (completeTime == 0) completeTime = endTime;
    if (setStartPos) {
        SetStart(setStartPos);
    } else if (!_startPos) {
        SetStart(MakeMarker("_moverStart"));
    }
    if (!_endPos || setEndPos) SetEnd(setEndPos);
    if (!moveTarget) moveTarget = transform;
    currentEnd = completeTime;
    // Keeps the full speed, as an accelerated movement begins at 0. With a speed of 4 and an
    // acceleration of 2 it is reached after 2 s.
    startSpeed = speed;
    if (acceleration > 0) speed = 0;
    delay = startDelay;
    Initialize();
    if (autoMove) Play(true, false);
}

// The marker gets the same parent as the object, not the object itself, so it stays put while that
// moves, and the copied local rotation and scale keep their meaning. It is noted in markers for
// OnDestroy.
Transform* Mover::MakeMarker(const char* suffix) {
    SceneObject* marker = SceneObject::Create(object->Name() + suffix, object->Parent());
    marker->transform->SetLocalRotation(transform->LocalRotation());
    marker->transform->SetLocalScale(transform->LocalScale());
    marker->transform->SetPosition(transform->Position());
    markers.push_back(marker);
    return marker->transform;
}

void Mover::OnDestroy() {
    for (const auto& marker : markers) {
        if (marker) marker->Destroy();
    }
}

static void Replace(Ref<Transform>& pose, Transform* by, bool destroysFormer) {
    // Setting the same pose again must not destroy it.
    if (destroysFormer && pose && pose.Get() != by) pose->object->Destroy();
    pose = by;
}

void Mover::SetStart(Transform* start) {
    Replace(_startPos, start, destroyStartTarget);
    setStartPos = start;
}

void Mover::SetEnd(Transform* end) {
    Replace(_endPos, end, destroyEndTarget);
    setEndPos = end;
}

// ---- playing ----

void Mover::Play(bool restart, bool backwards) {
    Prepare();
    if (auto* renderer = moveTarget ? moveTarget->Get<Renderer>() : nullptr) renderer->SetEnabled(true);
    if (restart) {
        Restart();
        currentEnd = completeTime;  // a part of the way that was broken off is forgotten
    } else if (backwards && !reverse) {
        // Mirrors the clock: at 3 of 10 it becomes 7, which Move turns back into 3, so the target
        // doesn't jump.
        autoTime = completeTime - autoTime;  // goes back from where it is
    }
    reverse = backwards;
    moving = true;
}

void Mover::Play(float fromTime, float toTime) {
    Prepare();
    // Set before the call to Play, which would otherwise mirror the clock a second time. From 8 to
    // 3 on a length of 10, the clock begins at 2, and Move reads that as 8.
    reverse = fromTime > toTime;
    autoTime = reverse ? completeTime - fromTime : fromTime;
    currentEnd = reverse ? completeTime - toTime : toTime;
    Play(false, reverse);
}

void Mover::Restart() { autoTime = randomStart ? RandomFloat(0, endTime) : startAtTime; }

void Mover::OnUpdate() {
    if (!moving) {
        if (forceStateWhenIdle) Move(autoTime);
        return;
    }
    if (delay > 0) {
        // An accelerated movement still has a speed of 0 here and its delay would not run down, so
        // the full speed counts. At a speed of 2, a delay of 1 lasts half a second.
        delay -= FrameTime() * (acceleration > 0 ? startSpeed : speed);
        return;
    }
    if (acceleration > 0 && speed < startSpeed) speed = std::min(speed + acceleration * FrameTime(), startSpeed);
    Move(autoTime);
    // Advances after the pose is set, so the first frame shows the very beginning. A movement that
    // just ended keeps the clock that Move left.
    if (moving) autoTime += FrameTime() * speed;
}

void Mover::Move(float time) {
    if (!_startPos || !_endPos) return;
    if (reverse) time = completeTime - time;
    if (!IsItOver(time)) return PutInTime(time);
    if (loop) {
        // Carries the overshoot into the next round: with a start of 0 and an end of 4, 4.5
        // becomes 0.5. A negative speed can lead to -0.5, which the next line turns into 3.5. The
        // test for an end of 0 avoids a remainder by zero, which is not a number.
        autoTime = (endTime > 0 ? std::fmod(autoTime, endTime) : 0) + startTime;
        if (autoTime < 0) autoTime += currentEnd;
        return PutInTime(reverse ? completeTime - autoTime : autoTime);
    }
    if (reverseReset) autoTime = reverse ? 0 : currentEnd;
    // Clamps the last step to the exact end, so 4.2 of 4 is shown as 4. This must precede End,
    // which resets currentEnd and may destroy the poses.
    PutInTime(reverse ? 0 : std::min(time, currentEnd));
    End();
}

// Going forward, a time equal to the end is not over yet. Reset relies on this to put a prepared
// mover's target at the end without sending "OnMoverEnd".
bool Mover::IsItOver(float time) const {
    if (loop) return time < 0 || time > completeTime;
    return reverse ? time <= 0 : time > currentEnd;
}

// Its own state is settled before the message goes out, so a listener may start the next movement
// from within "OnMoverEnd" without having it cancelled here.
void Mover::End() {
    moving = false;
    currentEnd = completeTime;
    if (acceleration > 0) speed = 0;
    SceneObject* listener = messagesTarget ? messagesTarget.Get() : object;
    listener->SendMessage("OnMoverEnd", this);
    if (destroyEndTarget && _endPos) _endPos->object->Destroy();
    if (destroyStartTarget && _startPos) _startPos->object->Destroy();
    if (destroyMoverOnEnd) Destroy();
}

// Brings the target back to the start pose. With `end` set it first runs End, so listeners hear of
// it and the destroy options apply; without it the stop is silent.
void Mover::Stop(bool end) {
    if (!initilized) return;
    moving = false;
    if (end) End();
    SetState(_startPos, _startPos, 0);
    autoTime = 0;
}

void Mover::Reset() {
    if (initilized) {
        moving = false;
        SetState(_startPos, _startPos, 0);
        autoTime = 0;
        currentEnd = completeTime;
    }
    reverse = false;
    delay = startDelay;
    // Direction is cleared above, so this time isn't mirrored.
    Move(reverseStartPos ? completeTime : 0);
    if (autoMove) Play(true, false);
}

// ---- poses ----

void Mover::PutInTime(float time) {
    if (std::isnan(time)) time = 0;
    // Steps must ascend, as the search stops at the first one not before the time. With a way from
    // 0 to 10 and a step at 4, time 6 lies between that step and the end, at (6 - 4) / (10 - 4), a
    // third of the way.
    MoveStep from{startTime, _startPos}, to{endTime, _endPos};
    for (const MoveStep& step : moveSteps) {
        if (step.time >= time) {
            to = step;
            break;
        }
        from = step;
    }
    // Noted before the sub movers are set, because CurrentPercent works from it.
    lastPosition = time;
    SetSubMovers(CurrentPercent());
    const float length = to.time - from.time;
    // Two poses at the same time have no way between them; the later one is taken instead of
    // dividing by zero.
    SetState(from.position, to.position, length != 0 ? (time - from.time) / length : 1);
}

// Sets the clock as well, so playing on continues from here. It bypasses Move and thus sends no
// message, even at 1.
void Mover::SetPercent(float p) {
    Prepare();
    autoTime = currentEnd * p;
    PutInTime(autoTime);
}

float Mover::CurrentPercent() {
    if (std::isnan(lastPosition)) lastPosition = 0;
    return currentEnd != 0 ? lastPosition / currentEnd : 0;
}

void Mover::SetSubMovers(float share) {
    if (std::exchange(isSetting, true)) return;  // they lead back to this one
    // A copy keeps the loop valid if setting one of them changes the list.
    for (const auto& mover : std::vector(subMovers)) {
        if (mover) mover->SetPercent(share);
    }
    isSetting = false;
}

// Does nothing unless both poses and the target exist. Relative positions add the blend of the
// local positions to where the mover began: from 2 to 6, halfway and begun at 10, gives 14.
// Otherwise positions are blended in the world, while rotation and scale are local in both cases
// and depend on the parents of the poses.
void Mover::SetState(Transform* start, Transform* end, float prop) {
    if (!start || !end || !moveTarget) return;
    const float share = Clamp01(prop);
    if (position && relativePositions && startPosition) {
        moveTarget->SetLocalPosition(startPosition->LocalPosition() + Blend(start->LocalPosition(), end->LocalPosition(), share));
    } else if (position) {
        moveTarget->SetPosition(Blend(start->Position(), end->Position(), share));
    }
    if (rotation) moveTarget->SetLocalRotation(NormalizedBlend(start->LocalRotation(), end->LocalRotation(), share));
    if (scale) moveTarget->SetLocalScale(Blend(start->LocalScale(), end->LocalScale(), share));
}
