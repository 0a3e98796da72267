/*
 * Finds out where the timeline stands, which mark that falls into, and lets the subclass show its
 * value. OnStart looks up the control and shows a mark that begins at frame 0 once; from then on
 * OnLateUpdate takes the position, looks for a mark, calls Calculate and moves looping marks, in
 * that order. The mark in force also sets the scale: the whole timeline, or the current part if
 * the mark names one.
 */
#include "scene_lessons/framework/timeline/tween.h"

#include <algorithm>
#include <cmath>

REGISTER_RECORD(TweenMark, FIELD(targetAnimation), FIELD(startTime), FIELD(endTime), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Tween, FIELD(animatorControl), FIELD(loopFrom), FIELD(loopTo), FIELD(onlyWhenPlaying), METHOD(SetEpsilon),
                   OPEN_TO_CONTENT);

// ---- where the timeline stands ----

static float LengthOf(const ClipState* part) { return part ? part->Length() : 0; }

float Tween::GetCurrentAnimationPercent() {
    if (!animatorControl) return 0;
    const TweenMark* mark = Current();
    if (!mark || mark->targetAnimation.empty()) return animatorControl->GetNormalizedTime();
    const ClipState* part = animatorControl->currentAnimation();
    const float length = LengthOf(part);
    return length > 0 ? std::fmod(part->time, length) / length : 0;
}

float Tween::GetCurrentAnimationPercentRelative() const {
    const ClipState* part = animatorControl ? animatorControl->currentAnimation() : nullptr;
    const float passes = LengthOf(part) > 0 ? part->NormalizedTime() : 0;
    // Takes the distance to the nearest whole pass: 0.75 passes give -0.25, and 1.25 give 0.25.
    return passes - std::nearbyint(passes);
}

float Tween::FrameToPercentRelative(float at) const {
    const bool isKnown = animatorControl && animatorControl->currentAnimation() && totalFrames > 0;
    return isKnown ? at / totalFrames : 0;
}

float Tween::FrameToPercent(float at) {
    const TweenMark* mark = Current();
    if (mark && !mark->targetAnimation.empty()) return FrameToPercentRelative(at);
    return totalFrames > 0 ? at / totalFrames : 0;
}

float Tween::GetDeviation() {
    const TweenMark* mark = Current();
    if (!mark) return 0;
    const float start = FrameToPercent(mark->startTime), end = FrameToPercent(mark->endTime);
    if (position <= start) return 0;
    // The two tests keep the share from 0 to 1, and a mark without length never gets to the
    // division. For a mark from 10 to 20 of 100 frames, position 0.15 gives 0.05 / 0.1 = 0.5.
    return position >= end ? 1 : (position - start) / (end - start);
}

float Tween::ClampTime(float at) const {
    float last = 0;
    for (float restart : restartTimes) {
        // The restarts need no order: with 120 and 50, frame 130 becomes 10 and frame 70 becomes
        // 20.
        if (restart <= at) last = std::max(last, restart);
    }
    return at - last;
}

void Tween::SetEpsilon() {
    const float percent = GetCurrentAnimationPercent();
    // The step since the last call, by which Matches widens a part's marks on both sides. After a
    // jump back it is negative and narrows them.
    epsilon = percent - lastAnimationPercent;
    lastAnimationPercent = percent;
}

void Tween::TakePosition() {
    position = GetCurrentAnimationPercent();
    frame = ClampTime(position * totalFrames);
}

// ---- marks ----

void Tween::OnStart() {
    if (!animatorControl) animatorControl = AnimatorControl::FindControler(transform);
    if (!animatorControl) return;
    totalFrames = float(animatorControl->GetTotalAnimationFrames());
    const std::string part = animatorControl->GetAnimationPlaying();
    for (int i = 0; i < MarkCount() && currentMark < 0; ++i) {
        const TweenMark& mark = MarkAt(i);
        if (mark.startTime == 0 && (mark.targetAnimation.empty() || mark.targetAnimation == part)) currentMark = i;
    }
    if (currentMark >= 0) {
        TakePosition();
        Calculate();
        currentMark = -1;  // shown once, not in force
    }
    SetUpLoop();
}

void Tween::OnLateUpdate() {
    if (!animatorControl) return;
    if (currentMark >= MarkCount()) currentMark = -1;
    TakePosition();
    // Past the loop nothing is updated, so the last value stays.
    if (loopSize > 0 && frame > loopTo) return;
    FindMark();
    if (currentMark >= 0 && (!onlyWhenPlaying || animatorControl->IsPlaying())) Calculate();
    AdjustLoop();
}

bool Tween::Matches(const TweenMark& mark) const {
    // Both ends are excluded: frame 20 lies neither in a mark from 10 to 20 nor in one from 20 to
    // 40, and the earlier mark stays in force.
    if (mark.targetAnimation.empty()) return mark.startTime < frame && frame < mark.endTime;
    if (mark.targetAnimation != animatorControl->GetAnimationPlaying()) return false;
    const float relative = GetCurrentAnimationPercentRelative();
    return FrameToPercentRelative(mark.startTime) < relative + epsilon && FrameToPercentRelative(mark.endTime) > relative - epsilon;
}

void Tween::FindMark() {
    for (int i = 0; i < MarkCount(); ++i) {
        if (!Matches(MarkAt(i))) continue;
        currentMark = i;
        return;
    }
    // The old mark stays in force, so Calculate still follows and, for a mark without a part,
    // shows its nearer end. Idle's value lasts when onlyWhenPlaying holds Calculate back.
    if (currentMark >= 0) Idle();
}

// ---- repetition ----

void Tween::SetUpLoop() {
    if (loopTo <= loopFrom || !MarkCount()) {
        loopSize = loopFrom = loopTo = 0;
        return;
    }
    float first = MarkAt(0).startTime, last = MarkAt(0).endTime;
    for (int i = 1; i < MarkCount(); ++i) {
        first = std::min(first, MarkAt(i).startTime);
        last = std::max(last, MarkAt(i).endTime);
    }
    // A round is as long as the marks reach, not as loopFrom to loopTo.
    loopSize = last - first;
    AdjustLoop();
}

// Moves all marks to the round that the timeline is in.
void Tween::AdjustLoop() {
    if (loopSize <= 0) return;
    // With loopFrom 50 and rounds of 30, frame 86 gives 50 + 30 * 1 = 80, so a mark from 0 to 30
    // now lies from 80 to 110. The marks already carry the old offset, hence they move by the
    // difference.
    const float base = loopFrom + loopSize * std::trunc((frame - loopFrom) / loopSize);
    if (base == offset) return;
    for (int i = 0; i < MarkCount(); ++i) {
        MarkAt(i).startTime += base - offset;
        MarkAt(i).endTime += base - offset;
    }
    offset = base;
}
