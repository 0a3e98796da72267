/*
 * Starts and steers animations through small components that work independently of each other.
 * Some act once at the start or on being enabled, some wait for clicks, and one sets its clip's
 * time from another object's clip in each update. Targets that content leaves empty are mostly
 * looked up when the component starts or is enabled, and a target that is still missing leaves the
 * animation alone.
 */
#include "scene_lessons/kit/looks/animation_starts.h"

#include <cmath>

#include "engine/math/random.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(SetStartingAnimation, FIELD(myAnimation), FIELD(minSpeed), FIELD(maxSpeed), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RandomAnimationSpeed, FIELD(animationName), FIELD(minimum), FIELD(maximum), METHOD(sort), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ClickPlayAnim, FIELD(targetCollider), FIELD(targetButton), FIELD(toDoOnSecondClick), FIELD(targetAnimator),
                   FIELD(stateName), METHOD(DoClick), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OnClickInvertAnimatorBool, FIELD(boolName), FIELD(targetAnimator), FIELD(targetCollider), METHOD(InvertBool),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(OnEnableSetAnimatorBool, FIELD(boolName), FIELD(boolValue), FIELD(targetAnimator), FIELD(seconds), METHOD(SetBool),
                   METHOD(DelayedSetBool), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LookToParentAnimation, FIELD(parentAnimation), FIELD(delay), FIELD(rate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LabAnimationManager, FIELD(usesAnimator), FIELD(playOpening), FIELD(playClosing), FIELD(playIdle),
                   FIELD(playActive), FIELD(opening), FIELD(closing), FIELD(idle), FIELD(activate), METHOD(OpeningAnimation),
                   METHOD(ClosingAnimation), OPEN_TO_CONTENT);

// ---- at the start ----

void SetStartingAnimation::OnStart() {
    auto* animator = Get<Animator>();
    if (!animator) return;
    animator->Play(myAnimation);
    animator->speed = RandomFloat(minSpeed, maxSpeed);
}

void RandomAnimationSpeed::sort() {
    auto* animation = Get<Animation>();
    if (ClipState* state = animation ? animation->State(animationName) : nullptr) state->speed = RandomFloat(minimum, maximum);
    // The method calls itself by its name, so renaming it means changing this string too. It goes
    // on even when the clip was not found, so one added later gets its speed at a following turn.
    CallLater("sort", RandomFloat(1, 5.5f));
}

// ---- by clicks ----

void ClickPlayAnim::OnStart() {
    if (!targetCollider) targetCollider = Get<Collider>();
    if (!targetAnimator) targetAnimator = Get<Animator>();
    // Without both of them no click is registered, and the animator keeps its speed.
    if (!targetCollider || !targetAnimator) return LogWarning(object->Path(), ": ClickPlayAnim needs a collider and an animator.");
    ScreenInput::ShortClick({this, &ClickPlayAnim::DoClick}, targetCollider, targetButton);
    targetAnimator->speed = 0;  // waits for the first click
}

void ClickPlayAnim::PlayFromStart(float speed) {
    // Goes to the beginning of the state on the first layer. With speed 0 the animator then holds
    // that first picture and counts as waiting for DoClick.
    targetAnimator->Play(stateName, 0, 0);
    targetAnimator->speed = speed;
}

void ClickPlayAnim::DoClick() {
    if (!targetAnimator) return;
    // Speed 0 is the only sign that it waits, whether before the first click, after a rewind or
    // after a pause. So a click after a pause plays from the start and does not resume.
    if (targetAnimator->speed == 0) return PlayFromStart(1);
    switch (toDoOnSecondClick) {
        case onSecond::restart: return PlayFromStart(1);
        case onSecond::rewind: return PlayFromStart(0);
        case onSecond::pausePlay:
            // A state that has run through once has nothing left to pause, so the click takes it
            // back to its first picture, and the next click plays it.
            if (targetAnimator->NormalizedTime() >= 1) return PlayFromStart(0);
            targetAnimator->speed = 0;
            return;
        case onSecond::none: return;
    }
}

void OnClickInvertAnimatorBool::OnStart() {
    if (boolName.empty()) {
        return LogError("Object:", object->Name(), "; Component:OnClickInvertAnimatorBool; -> No boolName defined.");
    }
    if (!targetAnimator) targetAnimator = object->GetBelow<Animator>();
    if (!targetCollider) targetCollider = object->GetBelow<Collider>();
    // Without a collider no click is registered, but InvertBool can still be called from
    // elsewhere.
    if (targetCollider) ScreenInput::ShortClick({this, &OnClickInvertAnimatorBool::InvertBool}, targetCollider);
}

void OnClickInvertAnimatorBool::InvertBool() {
    if (targetAnimator) targetAnimator->SetBool(boolName, !targetAnimator->GetBool(boolName));
}

void OnEnableSetAnimatorBool::OnEnable() {
    if (boolName.empty()) {
        return LogError("Object:", object->Name(), "; Component:OnEnableSetAnimatorBool; -> No boolName defined.");
    }
    if (!targetAnimator) targetAnimator = object->GetBelow<Animator>();
    StartRoutine(DelayedSetBool(seconds));
}

Routine OnEnableSetAnimatorBool::DelayedSetBool(float delay) {
    co_await Seconds(delay);
    // The value and the animator are read after the wait, so changes made to them meanwhile count.
    SetBool();
}

void OnEnableSetAnimatorBool::SetBool() {
    if (targetAnimator) targetAnimator->SetBool(boolName, boolValue);
}

// ---- after another one ----

static int FrameCount(const ClipState* state) { return state && state->clip ? int(state->clip->frameRate * state->Length()) : 0; }

void LookToParentAnimation::OnStart() {
    auto* own = Get<Animation>();
    if (!own || !parentAnimation) return;
    // Counted once: if either animation is missing now, the count stays 0 and OnUpdate does
    // nothing, even if the parent is set later.
    frameCount = FrameCount(own->DefaultState());
    parentFrameCount = FrameCount(parentAnimation->DefaultState());
    own->Play();
}

void LookToParentAnimation::OnUpdate() {
    auto* own = Get<Animation>();
    ClipState* state = own ? own->DefaultState() : nullptr;
    const ClipState* parent = parentAnimation ? parentAnimation->DefaultState() : nullptr;
    // A frame count of 0 would break the remainder below, and a length of 0 the division.
    if (!state || !parent || !frameCount || parent->Length() <= 0) return;
    const float share = std::fmod(parent->time, parent->Length()) / parent->Length();
    // With 20 frames in both clips, delay 5 and rate 1, a parent at 1.75 s of 2 s has a share of
    // 0.875, which is frame 17. Then 5 + 17 = 22 wraps to frame 2, and a clip of 2 s is set to 0.2
    // s.
    const int shifted = (delay + int(share * float(parentFrameCount) * rate)) % frameCount;
    // The remainder keeps the sign in C++: a delay of -5 at the parent's start gives -5, which
    // becomes frame 15 of 20.
    const int frame = shifted < 0 ? shifted + frameCount : shifted;
    state->speed = 0;  // it moves by these jumps only
    state->time = state->Length() * float(frame) / float(frameCount);
}

void LabAnimationManager::PlayBoth(bool playsFirst, const std::string& first, bool playsSecond, const std::string& second) {
    // The two ways exclude each other: with usesAnimator set and no animator there, nothing plays,
    // and clips are not tried. Either part can be left out by its flag.
    if (usesAnimator) {
        auto* animator = Get<Animator>();
        if (animator && playsFirst) animator->CrossFadeByLength(first, 0.2f);
        if (animator && playsSecond) animator->CrossFadeByLength(second, 0.2f);
    } else if (auto* animation = Get<Animation>()) {
        if (playsFirst) animation->CrossFade(first);
        if (playsSecond) animation->CrossFadeQueued(second);
    }
}
