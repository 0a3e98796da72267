/*
 * Two helpers work on a Mover from outside. One changes its speed by a step in each frame until it
 * meets the goal; the other watches whether it plays, and when it stops, starts a second Mover
 * that carries the object home.
 */
#include "scene_lessons/kit/motion/mover_helpers.h"

#include <cmath>

REGISTER_COMPONENT(MoverAcceleration, FIELD(targetMover), FIELD(finalSpeed), FIELD(acceleration), FIELD(inertia), FIELD(autoRun),
                   FIELD(resetOnEnable), FIELD(running), METHOD(SetOn), METHOD(SetOff), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MoverReturner, FIELD(target), FIELD(returnTime), OPEN_TO_CONTENT);

// ---- speed ----

void MoverAcceleration::OnEnable() {
    if (!targetMover) targetMover = Get<Mover>();
    if (autoRun) running = true;
    if (resetOnEnable && targetMover) targetMover->speed = 0;
}

void MoverAcceleration::OnStart() {
    if (!targetMover) Destroy();
}

void MoverAcceleration::OnUpdate() {
    if (!targetMover) return;
    const float speed = targetMover->speed, goal = running ? finalSpeed : 0;
    float step = FrameTime() * acceleration;
    // Only a goal nearer to zero on the same side counts as slowing down. From 1 to -1 the whole
    // change is made at full acceleration, inertia or not.
    const bool isSlowingDown = goal * speed >= 0 && std::abs(goal) < std::abs(speed);
    if (inertia > 0 && isSlowingDown) step /= inertia;
    // Less than one step away it takes the goal itself, or it would swing to and fro around it.
    atFinalSpeed = speed == goal || std::abs(speed - goal) < step;
    targetMover->speed = atFinalSpeed ? goal : speed + (goal > speed ? step : -step);
}

// ---- back home ----

void MoverReturner::OnStart() {
    if (!target) target = Get<Mover>();
    if (!target) return Destroy();
    // The points hang on the object's parent: as its children they would move along with it, and
    // the way back would have no fixed ends.
    const auto makePoint = [this](const char* ending) {
        SceneObject* point = SceneObject::Create(object->Name() + ending, object->Parent());
        point->transform->SetPosition(transform->Position());
        return point->transform;
    };
    initPoint = makePoint("_p1");
    home = makePoint("_p2");
    finalMover = Add<Mover>();
    finalMover->resetOnEnable = false;  // it would jump to where the last way back began
    finalMover->SetStart(initPoint);
    finalMover->SetEnd(home);
    finalMover->endTime = returnTime;
}

void MoverReturner::OnUpdate() {
    if (!finalMover || !initPoint) return;
    if (target && target->IsPlaying() && target->IsRunning()) {
        finalMover->Pause();  // it was sent off again on its way back
        gone = false;
    } else if (!std::exchange(gone, true)) {
        // This runs once for each stop, as gone stays true until the target plays again. Otherwise
        // the start would follow the object in each frame.
        initPoint->SetPosition(transform->Position());
        finalMover->Play();
    }
}

void MoverReturner::OnDestroy() {
    // As siblings of the object they wouldn't go with it.
    for (const auto& each : {initPoint, home}) {
        if (each) each->object->Destroy();
    }
    if (finalMover) finalMover->Destroy();
}
