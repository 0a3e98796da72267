/*
 * Adds speed to a clamped amount each frame and reports level changes by message. AddSpeed marks
 * the frame as fed; the first update without feeding starts an even slow-down, which FallBack
 * carries on until the speed is 0.
 */
#include "scene_lessons/basics/accumulator.h"

REGISTER_COMPONENT(Accumulator, FIELD(amount), FIELD(minAmount), FIELD(maxAmount), FIELD(startAmount), FIELD(speed), FIELD(minSpeed),
                   FIELD(maxSpeed), FIELD(startSpeed), FIELD(zero), FIELD(threshold), FIELD(currentLevel), FIELD(startLevel),
                   FIELD(snapBackTime), METHOD(AddSpeed), METHOD(SetFallBack), METHOD(FallBack), METHOD(Threshold), METHOD(Reset),
                   METHOD(BlockCamera), OPEN_TO_CONTENT);

void Accumulator::OnUpdate() {
    amount = Clamp(amount + speed * FrameTime(), minAmount, maxAmount);
    if (threshold > 0) {
        // The cast drops the fraction towards zero, so level 0 reaches to both sides: with a
        // threshold of 10 around 0, 9.9 and -9.9 are level 0, 10 is 1 and -10 is -1.
        const int level = int((amount - zero) / threshold);
        if (level != currentLevel) Threshold(level);
    }
    if (!moved && !fallback && speed != 0) SetFallBack();
    if (fallback) FallBack();
    moved = false;
}

void Accumulator::Threshold(int newLevel) {
    const int former = currentLevel;
    object->SendMessage("LevelChange", newLevel);
    // A jump over several levels still sends one message: from 1 to 3 there is a single "Next".
    if (newLevel != former) object->SendMessage(newLevel > former ? "Next" : "Previous");
    currentLevel = newLevel;
}

void Accumulator::AddSpeed(float plusSpeed) {
    fallback = false;
    fallbackTime = 0;
    moved = true;
    speed = Clamp(speed + plusSpeed, minSpeed, maxSpeed);
}

void Accumulator::SetFallBack() {
    fallback = true;
    fallbackTime = snapBackTime;
    if (snapBackTime > 0) {
        // A speed of 3 and 2 seconds to rest give -1.5 each second.
        fallbackSpeed = -speed / snapBackTime;
    } else {
        speed = 0;
    }
}

void Accumulator::FallBack() {
    fallbackTime -= FrameTime();
    if (fallbackTime <= 0) {
        fallback = false;
        speed = 0;
    } else {
        speed += fallbackSpeed * FrameTime();
    }
}

void Accumulator::Reset() {
    amount = startAmount;
    speed = startSpeed;
    currentLevel = startLevel;
}
