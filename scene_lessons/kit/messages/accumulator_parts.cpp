/*
 * Feeds an accumulator's speed and shows that speed on a dial and in a colour. AccumulatorHeat
 * reads the speed in each update and passes the angle and tint to Show, then hands the
 * accumulator's amount to the movers. At rest nothing is touched.
 */
#include "scene_lessons/kit/messages/accumulator_parts.h"

REGISTER_COMPONENT(AccumulatorTrigger, FIELD(ac), FIELD(amount), METHOD(Holding), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AccumulatorHeat, FIELD(acc), FIELD(maxSpeed), FIELD(minSpeed), FIELD(maxAngle), FIELD(minAngle), FIELD(rotationTarget),
                   FIELD(defaultColor), FIELD(maxColor), FIELD(minColor), FIELD(colorTarget), FIELD(objectsToMove),
                   FIELD(rotationDirection), METHOD(Reset), OPEN_TO_CONTENT);

void AccumulatorTrigger::Holding() {
    if (ac) ac->AddSpeed(amount * FrameTime());
}

void AccumulatorHeat::OnStart() {
    if (!acc) {
        LogWarning("No Accumulator found!");
        return Destroy();
    }
    // Must come before Reset, which turns the target back to origin.
    if (rotationTarget) origin = rotationTarget->Rotation();
    Reset();
}

void AccumulatorHeat::OnUpdate() {
    if (!acc) return;
    const float speed = acc->speed;
    // The first zero after a movement still gets through, so that Reset runs once.
    if (speed == 0 && shownSpeed == 0) return;
    shownSpeed = speed;
    if (speed == 0) return Reset();
    const float limit = speed > 0 ? maxSpeed : minSpeed;
    // Speed -5 with minSpeed -10 gives 0.5: angle -60 and half of minColor. Beyond the limit the
    // angle goes on growing, while the colour stops at full.
    const float share = limit != 0 ? speed / limit : 1;
    Show(share * (speed > 0 ? maxAngle : minAngle), Clamp01(share), speed > 0 ? maxColor : minColor);
    for (const auto& mover : std::vector(objectsToMove)) {
        if (mover) mover->Move(acc->amount);
    }
}

void AccumulatorHeat::Show(float angle, float share, Color color) {
    if (rotationTarget) {
        // Starting from origin makes the angle absolute; otherwise the turns would add up.
        rotationTarget->SetRotation(origin);
        rotationTarget->Turn(rotationDirection, angle);
    }
    auto* renderer = colorTarget ? colorTarget->Get<Renderer>() : nullptr;
    if (!renderer || !renderer->OwnMaterial()) return;
    const Vec4 from = defaultColor.AsVector(), mixed = from + (color.AsVector() - from) * share;
    renderer->OwnMaterial()->SetColor({mixed.x, mixed.y, mixed.z, mixed.w});
}
