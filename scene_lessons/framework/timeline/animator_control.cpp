/*
 * Plays clips one at a time as parts of a single timeline and converts between a place in a part
 * and a share of the whole. Initialize collects the part names and leaves everything paused.
 * PlayAnimationPart starts a part with an end event, which comes back to DoneAnimatingPart; that
 * marks the control as paused or, after PlayWholeAnimationFromPart, starts the next part. Jumps,
 * pauses and stops are passed on to the dependent control.
 */
#include "scene_lessons/framework/timeline/animator_control.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(AnimatorControl, FIELD(defaultAnimationSpeed), FIELD(fadeTime), FIELD(dependent), METHOD(PlayAnimationPart),
                   METHOD(PlayWholeAnimationFromPart), METHOD(StartNextAnimationPart), METHOD(ForwardAnimation),
                   METHOD(RewindAnimation), METHOD(PlayAnimationAtNormalizedTime), METHOD(Play), METHOD(Unpause), METHOD(Pause),
                   METHOD(DelayedPause), METHOD(Stop), METHOD(SetAnimationVelocity), METHOD(Reload), OVERLOAD(DoneAnimatingPart),
                   OVERLOAD(DoneAnimatingPart, std::string), OPEN_TO_CONTENT);

AnimatorControl* AnimatorControl::FindControler(const Transform* target) {
    return target ? target->object->GetNearest<AnimatorControl>() : nullptr;
}

void AnimatorControl::Initialize() {
    auto* animation = Get<Animation>();
    // Without an Animation the flag stays false, so a later call tries again.
    if (initialized || !animation) return;
    initialized = true;
    for (const ClipState* state : animation->States()) {
        if (state->name.find(kAuxiliary) == std::string::npos) animationClips.push_back(state->name);
    }
    SetAnimationVelocity(1);
    animation->playAutomatically = false;
    animation->Stop();
    paused = true;
}

void AnimatorControl::OnUpdate() {
    const auto* animation = Get<Animation>();
    if (dependent && !paused && animation && animation->IsPlaying()) {
        // The share is passed on, not the seconds: without auxiliaries, 4 of 10 seconds here puts
        // a dependent of 5 seconds at 2.
        TellDependent([this](AnimatorControl& other) { other.PlayAnimationAtNormalizedTime(GetNormalizedTime()); });
    }
    if (delayedPauseTime <= 0) return;
    // At 60 frames per second the 0.03 of DelayedPause falls to about 0.013 and then below 0, so
    // the pause comes with the second update. Zero or less means that none is waiting.
    delayedPauseTime -= FrameTime();
    if (delayedPauseTime <= 0) Pause();
}

// ---- clips ----

std::vector<ClipState*> AnimatorControl::States() {
    auto* animation = Get<Animation>();
    return animation ? animation->States() : std::vector<ClipState*>();
}

ClipState* AnimatorControl::State(std::string_view name) {
    auto* animation = Get<Animation>();
    return animation ? animation->State(name) : nullptr;
}

ClipState* AnimatorControl::currentAnimation() { return animationPlaying.empty() ? nullptr : State(animationPlaying); }

// "Turn" and "Turn back" both begin the name "Turn back_Aux": the longer one counts.
std::string_view AnimatorControl::PartOf(std::string_view auxiliary) const {
    std::string_view part;
    for (const std::string& each : animationClips) {
        if (auxiliary.starts_with(each) && each.size() > part.size()) part = each;
    }
    // The view points into animationClips, or is empty if no part begins the name.
    return part;
}

std::vector<ClipState*> AnimatorControl::Auxiliaries(std::string_view part) {
    std::vector<ClipState*> all = States();
    std::erase_if(all, [&](const ClipState* state) {
        return state->name.find(kAuxiliary) == std::string::npos || PartOf(state->name) != part;
    });
    return all;
}

void AnimatorControl::TellDependent(const std::function<void(AnimatorControl&)>& what) {
    // If A and B depend on each other, A's pause pauses B, which calls A's Pause once more; A's
    // flag is still set then, so the chain ends there.
    if (!dependent || tellsDependent) return;  // they may depend on each other
    tellsDependent = true;
    what(*dependent);
    tellsDependent = false;
}

// ---- parts ----

void AnimatorControl::PlayAnimationPart(std::string name) {
    Initialize();
    ClipState* state = State(name);
    if (!state) return LogWarning(object->Path(), ": no part of the animation is called \"", name, "\".");
    // Must come before the end event is made, because GetEndAnimationEvent puts this name into it.
    animationPlaying = name;
    justFinishedPlaying.clear();
    // The event comes early by the fade: a clip of 2 seconds with a fade of 0.5 reports at 1.5,
    // while there is still something to fade from.
    state->AddEvent(GetEndAnimationEvent(state->Length() - std::max(fadeTime, 0.f)));

    auto* animation = Get<Animation>();
    if (fadeTime <= 0) {
        animation->Play(name);
    } else {
        animation->CrossFade(name, fadeTime);
    }
    for (const ClipState* auxiliary : Auxiliaries(name)) animation->Blend(auxiliary->name, 1, 0);
    // The clip has to be started first, because Play starts the next part when it finds nothing
    // playing.
    if (paused) Play();
    playingWhole = false;
}

void AnimatorControl::PlayWholeAnimationFromPart(std::string name) {
    PlayAnimationPart(std::move(name));
    // Set after PlayAnimationPart, which clears it. The following part clears it again, so from A
    // in A, B, C the run ends with B.
    playingWhole = true;
}

void AnimatorControl::StepFrom(int by) {
    const int count = int(animationClips.size());
    if (!count) return;
    const auto current = std::ranges::find(animationClips, animationPlaying);
    if (animationPlaying.empty()) {
        PlayAnimationPart(by > 0 ? animationClips.front() : animationClips.back());
    } else if (current == animationClips.end()) {
        // What plays is no part, for instance an auxiliary started by name. It has no neighbours
        // in the list, so it is started again.
        PlayAnimationPart(animationPlaying);
    } else {
        const int next = int(current - animationClips.begin()) + by;
        // Adding count keeps the remainder from going negative: of three parts, one back from 0
        // gives 2, and one on from 2 gives 0.
        PlayAnimationPart(animationClips[size_t((next + count) % count)]);
    }
}

void AnimatorControl::StartNextAnimationPart() {
    Initialize();
    StepFrom(1);
}

void AnimatorControl::ForwardAnimation() {
    Initialize();
    // With a single part StepFrom comes back to the same clip, so it is first set close to its
    // beginning.
    if (animationClips.size() == 1) PlayAnimationAtNormalizedTime(0.01f);
    StepFrom(1);
}

void AnimatorControl::RewindAnimation() {
    Initialize();
    // A single clip isn't run backwards: it too is set close to its beginning and then started
    // again.
    if (animationClips.size() == 1) PlayAnimationAtNormalizedTime(0.01f);
    StepFrom(-1);
}

void AnimatorControl::PlayAnimationAtNormalizedTime(float time) {
    Initialize();
    if (animationClips.empty()) return;
    // never quite at an end, where a clip would stop and read as its beginning
    const float share = time >= 1 ? 0.9999f : time > 0 ? time : 0.001f;
    // For parts of 2 and 3 seconds without auxiliaries, 0.6 gives 3 seconds; the loop takes off
    // the first 2 and enters the second part at 1.
    float instant = share * GetTotalAnimationTime();
    for (const std::string& part : std::vector(animationClips)) {
        const ClipState* state = State(part);
        const float length = state ? state->Length() : 0;
        if (instant >= length) {
            instant -= length;
            continue;
        }
        PlayAnimationPart(part);
        State(part)->time = instant;
        // Auxiliaries get the same instant as their part, so that both show the same moment.
        for (ClipState* auxiliary : Auxiliaries(part)) auxiliary->time = instant;
        TellDependent([this](AnimatorControl& other) { other.PlayAnimationAtNormalizedTime(GetNormalizedTime()); });
        return;
    }
    // The total counts what plays along, too.
    PlayAnimationPart(animationClips.front());
    // With one part of 2 seconds and an auxiliary of 2, a share of 0.9 is 3.6 seconds; 1.6 remain
    // after the loop and are used in the first part.
    if (ClipState* first = currentAnimation()) first->time = instant;
}

// A part ran out, or is about to when the next one fades in.
void AnimatorControl::DoneAnimatingPart() {
    // Remembered so that GetCurrentAnimationTime can tell a clip that ran out from one that hasn't
    // begun, as both read 0.
    justFinishedPlaying = animationPlaying;
    const ClipState* state = currentAnimation();
    // Looping and ping-pong clips go on after their end event, so they don't count as paused.
    if (state && state->wrap != WrapMode::PingPong && state->wrap != WrapMode::Loop) {
        paused = true;
        TellDependent([](AnimatorControl& other) { other.Pause(); });
    }
    // Comes after the pause above, which starting the next part lifts again.
    if (playingWhole) StartNextAnimationPart();
}

void AnimatorControl::DoneAnimatingPart(std::string part) {
    if (part == animationPlaying) DoneAnimatingPart();
}

// ---- running ----

void AnimatorControl::SetClipSpeed(float speed) {
    for (ClipState* state : States()) state->speed = speed;
}

void AnimatorControl::SetAnimationVelocity(float velocity) {
    // Kept apart from the clips' speeds so that Unpause can restore it. A velocity of 2 with a
    // default speed of 0.5 sets the clips to 1.
    animationSpeed = velocity;
    SetClipSpeed(velocity * defaultAnimationSpeed);
}

float AnimatorControl::GetAnimationVelocity() {
    const auto states = States();
    // Read back from the first clip, so it is 0 while paused. Without clips, or with a default
    // speed of 0, there is nothing to divide and 1 is returned.
    return states.empty() || defaultAnimationSpeed == 0 ? 1 : states.front()->speed / defaultAnimationSpeed;
}

void AnimatorControl::Play() {
    Initialize();
    // Unpausing first keeps PlayAnimationPart, if it is reached below, from calling Play again.
    Unpause();
    const auto* animation = Get<Animation>();
    if (animation && !animation->IsPlaying()) StartNextAnimationPart();
}

void AnimatorControl::Unpause() {
    paused = false;
    SetAnimationVelocity(animationSpeed);
}

void AnimatorControl::Pause() {
    Initialize();
    // Sets the clips directly, not through SetAnimationVelocity, which would overwrite the
    // velocity that Unpause needs.
    SetClipSpeed(0);
    paused = true;
    TellDependent([](AnimatorControl& other) { other.Pause(); });
}

void AnimatorControl::DelayedPause() { delayedPauseTime = 0.03f; }

void AnimatorControl::Stop() {
    Initialize();
    // animationPlaying is kept, so a later Play goes on with the part after it.
    if (auto* animation = Get<Animation>()) animation->Stop();
    TellDependent([](AnimatorControl& other) { other.Stop(); });
    playingWhole = false;
}

// ---- where it stands ----

float AnimatorControl::GetTotalAnimationTime() {
    float total = 0;
    for (const ClipState* state : States()) total += state->Length();
    return total;
}

float AnimatorControl::GetCurrentAnimationTime() {
    if (animationPlaying.empty()) return 0;
    float before = 0;
    for (const std::string& part : animationClips) {
        if (part == animationPlaying) break;
        if (const ClipState* state = State(part)) before += state->Length();
    }
    const ClipState* state = currentAnimation();
    const float length = state ? state->Length() : 0;
    // Guards the remainder below against a length of 0.
    if (length <= 0) return before;
    // A clip that ran out reads 0.
    if (state->time == 0) return justFinishedPlaying == animationPlaying ? before + length : before;
    if (state->wrap == WrapMode::Once) return before + std::min(state->time, length);
    const float into = std::fmod(state->time, length);
    // On the way back the place counts from the end: at 3.5 seconds in a clip of 2, the remainder
    // is 1.5 in the second, odd pass, so it stands at 0.5.
    const bool isWayBack = state->wrap == WrapMode::PingPong && int(state->NormalizedTime()) % 2 != 0;
    return before + (isWayBack ? length - into : into);
}

float AnimatorControl::GetNormalizedTime() {
    const float total = GetTotalAnimationTime();
    // Auxiliaries lengthen the total but not the current time: two parts of 2 seconds and an
    // auxiliary of 1 end at 4 of 5, or 0.8.
    return total > 0 ? GetCurrentAnimationTime() / total : 0;
}

int AnimatorControl::GetTotalAnimationFrames() {
    Initialize();
    if (animationClips.empty()) return 1;
    int frames = 0;
    for (const std::string& part : animationClips) {
        // Each part is rounded down by itself: 1.55 seconds at 30 frames per second count as 46.
        if (const ClipState* state = State(part)) frames += int(state->clip->frameRate * state->Length());
    }
    return frames;
}

float AnimatorControl::GetCurrentAnimationFrame() { return GetNormalizedTime() * float(GetTotalAnimationFrames()); }
