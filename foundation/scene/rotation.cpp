/*
 * Turns objects a little each frame. RotateConstantly spins an object about an axis, either by
 * adding up small turns or by jumping between fixed positions measured from a stored rotation.
 * RotateAroundObject carries an object around the position and up axis of a reference, smoothly or
 * by a timer. Both scale by the frame time, and both apply their starting angle before the first
 * regular turn.
 */
#include "foundation/scene/rotation.h"

#include <cmath>
#include <utility>

#include "engine/math/random.h"

REGISTER_COMPONENT(RotateConstantly, FIELD(degreesPerSecond), FIELD(axis), FIELD(space), FIELD(rotating), FIELD(randomStart),
                   FIELD(discreteSteps), FIELD(resetOnEnable), FIELD(startAngle), FIELD(randomizeAxisFrequency), METHOD(Play),
                   METHOD(Stop), METHOD(SetEnabled), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RotateAroundObject, FIELD(reference), FIELD(startingAngle), FIELD(degreesPerSecond), FIELD(useAnimatorSpeed),
                   FIELD(myAnimator), FIELD(continuous), FIELD(degreesPerStep), FIELD(secondsPerStep), OPEN_TO_CONTENT);

// ---- about itself ----

void RotateConstantly::Turn(float degrees) {
    space == RotationSpace::World ? transform->TurnInWorld(axis, degrees) : transform->Turn(axis, degrees);
}

void RotateConstantly::OnEnable() {
    // Only the stepped mode reads this, so there a new degreesPerSecond counts from the next
    // enabling. The smooth mode reads the speed every frame.
    frequency = degreesPerSecond / 360;
    if (!std::exchange(initialized, true)) {
        Turn(startAngle);
        currAngle = startAngle;
        // Taken after the starting turn, so a later reset comes back to startAngle and not to the
        // rotation from the scene.
        startRot = transform->LocalRotation();
    } else if (resetOnEnable && randomStart) {
        Turn(RandomFloat(0, 360));
    } else if (resetOnEnable) {
        transform->SetLocalRotation(startRot);
    }
    // The handle is asked first so that enabling again doesn't start a second routine beside a
    // running one.
    if (randomizeAxisFrequency > 0 && !wandering.IsRunning()) wandering = StartRoutine(ChangeAxis());
}

Routine RotateConstantly::ChangeAxis() {
    while (randomizeAxisFrequency > 0) {
        co_await Seconds(randomizeAxisFrequency);
        axis = RandomDirection();
    }
}

void RotateConstantly::AdvanceRotation() {
    if (!rotating) return;
    if (discreteSteps != 0) return TurnInSteps();
    const float step = degreesPerSecond * FrameTime();
    currAngle += step;
    Turn(step);
    if (currAngle >= 360) currAngle = std::fmod(currAngle, 360.0f);
}

void RotateConstantly::TurnInSteps() {
    if (frequency == 0) return;
    // Wraps after one whole turn. At 90 degrees a second the frequency is 0.25 and a turn lasts 4
    // s; with 4 steps, 1.5 s gives int(0.25 * 1.5 * 4) = 1, which is 90 degrees.
    currTime = std::fmod(currTime + FrameTime(), 1 / frequency);
    const int step = int(frequency * currTime * float(discreteSteps));
    if (std::exchange(lastProp, step) == step) return;
    // Each position is built from the stored rotation, so rounding errors don't add up over many
    // steps.
    transform->SetLocalRotation(startRot);
    Turn(float(step) / float(discreteSteps) * 360);
}

// ---- about another one ----

void RotateAroundObject::OnStart() {
    if (!reference) reference = object;
    Turn(startingAngle);
    if (!useAnimatorSpeed || myAnimator) return;
    LogError("Requested to use animator speed on a RotateAroundObject object without animator, will ignore. Game Object: ",
             object->Name());
    useAnimatorSpeed = false;
}

void RotateAroundObject::Turn(float degrees) {
    if (reference) transform->TurnAround(reference->transform->Position(), reference->transform->Up(), degrees);
}

void RotateAroundObject::OnUpdate() {
    const float speed = useAnimatorSpeed && myAnimator ? myAnimator->speed : 1;
    if (continuous) return Turn(degreesPerSecond * FrameTime() * speed);
    timerSinceStep += FrameTime();
    if (timerSinceStep <= secondsPerStep) return;
    // Keeps the surplus: 0.52 s with steps of 0.5 s leaves 0.02 s for the next one. At most one
    // step is made in a frame.
    timerSinceStep -= secondsPerStep;
    Turn(degreesPerStep * speed);
}
