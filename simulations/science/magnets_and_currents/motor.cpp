/*
 * Turns the loop by a speed that is integrated from an acceleration in each frame. The magnet's
 * nearness and the closed circuit raise the acceleration, and the constant braking lowers it.
 * After the turn, the heights of the two sides decide which effects and arrows are seen.
 */
#include "simulations/science/magnets_and_currents/motor.h"

REGISTER_COMPONENT(MotorRudimentarController, FIELD(fioTopSpeed), FIELD(accMax), FIELD(accStd), FIELD(timeScale), FIELD(fio), FIELD(imaEndPos),
                   FIELD(ima), FIELD(top), FIELD(bottom), FIELD(setaTop), FIELD(setaBottom), FIELD(eletricityOns), FIELD(eletricityOffs),
                   METHOD(SetRotationTimeScale), OPEN_TO_CONTENT);

static constexpr float kArrowGap = 0.028f;  // between a side of the loop and its arrow

void MotorRudimentarController::OnStart() {
    myAnimator = Get<Animator>();
    // Measured once, so the magnet has to be at its far place by now. A distance of 0 leaves only
    // the braking.
    if (ima && imaEndPos) imaMaxDist = Distance(ima->Position(), imaEndPos->Position());
}

void MotorRudimentarController::SetRotationTimeScale(float scale) {
    timeScale = scale;
    if (fio) fio->SetLocalRotation(kNoRotation);
    fioSpeed = fioAcc = 0;
}

float MotorRudimentarController::Acceleration() const {
    if (!myAnimator || !myAnimator->GetBool("CircuitOn") || !ima || !imaEndPos || imaMaxDist <= 0) return accStd;
    // Starting 2 away, a magnet at 1 gives 0.5 * 360 - 160 = 20, and one that is all the way in
    // gives 200.
    return (imaMaxDist - Distance(ima->Position(), imaEndPos->Position())) / imaMaxDist * accMax + accStd;
}

void MotorRudimentarController::OnUpdate() {
    if (!fio || !top || !bottom) return;
    fioAcc = Acceleration();
    // The lower bound keeps the braking from turning the loop backwards.
    fioSpeed = Clamp(fioSpeed + fioAcc * FrameTime(), 0, fioTopSpeed);
    if (fioSpeed > 0) fio->Turn(-kRight, timeScale * fioSpeed * FrameTime());

    const bool isUp = top->Position().y > bottom->Position().y;
    ShowArrows(isUp && fioAcc > 0);
    for (const auto& effect : eletricityOns) {
        if (effect) effect->SetActive(isUp);
    }
    for (const auto& effect : eletricityOffs) {
        if (effect) effect->SetActive(!isUp);
    }
}

void MotorRudimentarController::ShowArrows(bool shown) {
    const auto show = [&](Transform* arrow, Vec3 place) {
        if (!arrow) return;
        arrow->object->SetActive(shown);
        if (shown) arrow->SetPosition(place);
    };
    show(setaTop, top->Position() + kForward * kArrowGap);
    show(setaBottom, bottom->Position() - kForward * kArrowGap);
}
