/*
 * Runs the layered states of a controller on an object. Each frame Evaluate takes due transitions,
 * advances the states and raises their events layer by layer, then mixes all layers into one pose.
 * The member begun_ holds the controller that layers_ and parameters_ were built for; IsReady
 * compares it with the current one and rebinds if they differ, so code that indexes these lists
 * calls it first. The time of a state is a share of its clip's length and may pass 1.
 */
#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"

REGISTER_COMPONENT(Animator, FIELD(controller), FIELD(speed), FIELD(keepStateWhileOff), OVERLOAD(Play, std::string),
                   METHOD(SetTrigger), METHOD(ResetTrigger), METHOD(Rebind), OPEN_TO_CONTENT);

static std::vector<Ref<Animator>>& RunningAnimators() {
    static auto* animators = new std::vector<Ref<Animator>>;
    return *animators;
}

static void RunAnimators() {
    auto& all = RunningAnimators();
    std::erase_if(all, [](const Ref<Animator>& animator) { return !animator || !animator->IsRunning(); });
    // Animators enabled by an event during this loop are appended and wait for the next frame.
    const size_t count = all.size();
    for (size_t i = 0; i < count; ++i) {
        Animator* animator = all[i];
        if (animator && animator->IsRunning() && !animator->IsDoomed()) animator->Evaluate(FrameTime());
    }
}
static const FrameTask animatorTask(FrameStep::Animations, &RunAnimators);

void Animator::OnEnable() {
    auto& all = RunningAnimators();
    // One switched off and on within a frame is still listed and must not run twice.
    if (std::ranges::find(all, Ref<Animator>(this)) == all.end()) all.push_back(this);
}

void Animator::OnDisable() {
    // Without a controller to compare with, the next IsReady rebinds: first states, first
    // parameter values.
    if (!keepStateWhileOff) begun_ = nullptr;
}

void Animator::OnFieldsChanged() {
    if (begun_ && begun_ != controller) begun_ = nullptr;
}

// ---- states ----

bool Animator::IsReady() {
    // Until the controller is loaded, calls that need it do nothing or answer with empty values.
    if (!controller || !controller->IsLoaded()) return false;
    if (begun_ != controller) Rebind();
    return !layers_.empty();
}

void Animator::Rebind() {
    begun_ = controller;
    layers_.clear();
    parameters_.clear();
    if (!controller) return;
    // Kept in the controller's order, so an index found there fits here; the same goes for the
    // layers, which is why one without states still gets its entry.
    for (const AnimatorParameter& parameter : controller->parameters) parameters_.push_back(parameter.value);
    for (const AnimatorLayer& layer : controller->layers) {
        layers_.push_back({.weight = layer.weight});
        if (!layer.states.empty()) layers_.back().current.state = 0;
    }
    if (pose_) pose_->Forget();
}

const AnimatorState* Animator::StateAt(int layer, const Playing& playing) const {
    const bool known = begun_ && layer >= 0 && layer < int(layers_.size()) && playing.state >= 0;
    return known ? &begun_->layers[layer].states[playing.state] : nullptr;
}

bool Animator::Find(std::string_view state, int& layer, int& index) {
    if (!IsReady()) return false;
    // A negative layer searches all of them from 0 on. On success the caller's layer is set to
    // where the state was found.
    const int first = std::max(layer, 0), last = layer < 0 ? LayerCount() - 1 : layer;
    for (layer = first; layer <= last && layer < LayerCount(); ++layer) {
        index = controller->layers[layer].FindState(state);
        if (index >= 0) return true;
    }
    return false;
}

bool Animator::HasState(std::string_view state, int layer) const {
    int index;
    return const_cast<Animator*>(this)->Find(state, layer, index);
}

void Animator::Start(int layer, int state, float normalizedTime, float fade) {
    Layer& into = layers_[layer];
    // A fade still running loses its oldest part: going from A to B and then to C before B is
    // full, A drops out at once and B fades into C.
    into.former = into.current;
    into.current = {state, IsFinite(normalizedTime) ? normalizedTime : 0};
    // With no state before it there is nothing to fade from.
    into.fade = into.fadeLength = into.former.state >= 0 ? fade : 0;
}

void Animator::Play(std::string_view state, int layer) {
    int index;
    // A state that already plays goes on undisturbed; the variant with a time restarts it.
    if (Find(state, layer, index) && layers_[layer].current.state != index) Start(layer, index, 0, 0);
}

void Animator::Play(std::string_view state, int layer, float normalizedTime) {
    int index;
    if (Find(state, layer, index)) Start(layer, index, normalizedTime, 0);
}

void Animator::CrossFade(std::string_view state, float seconds, int layer, float normalizedTime) {
    int index;
    if (Find(state, layer, index)) Start(layer, index, normalizedTime, std::max(seconds, 0.0f));
}

void Animator::CrossFadeByLength(std::string_view state, float share, int layer, float normalizedTime) {
    int index;
    if (!Find(state, layer, index)) return;
    const auto& clip = controller->layers[layer].states[index].clip;
    // A share of 0.25 with a clip of 2 seconds fades for 0.5 seconds.
    Start(layer, index, normalizedTime, clip ? std::max(share * clip->length, 0.0f) : 0);
}

std::string Animator::StateName(int layer) const {
    // Binds if needed, so the answer is right even before the first frame.
    const_cast<Animator*>(this)->IsReady();
    const AnimatorState* state =
        layer >= 0 && layer < int(layers_.size()) ? StateAt(layer, layers_[layer].current) : nullptr;
    return state ? state->name : std::string();
}

std::string Animator::ClipName(int layer) const {
    const_cast<Animator*>(this)->IsReady();
    const AnimatorState* state =
        layer >= 0 && layer < int(layers_.size()) ? StateAt(layer, layers_[layer].current) : nullptr;
    return state && state->clip ? state->clip->name : std::string();
}

float Animator::StateLength(int layer) const {
    const_cast<Animator*>(this)->IsReady();
    const AnimatorState* state =
        layer >= 0 && layer < int(layers_.size()) ? StateAt(layer, layers_[layer].current) : nullptr;
    return state && state->clip ? state->clip->length : 0;
}

float Animator::NormalizedTime(int layer) const {
    const_cast<Animator*>(this)->IsReady();
    return layer >= 0 && layer < int(layers_.size()) ? layers_[layer].current.time : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
    if (IsReady() && layer >= 0 && layer < int(layers_.size())) layers_[layer].weight = Clamp01(weight);
}

// ---- parameters ----

bool Animator::HasParameter(std::string_view parameter) const {
    return controller && controller->FindParameter(parameter) >= 0;
}

float Animator::GetNumber(std::string_view parameter) const {
    if (!const_cast<Animator*>(this)->IsReady()) return 0;
    const int index = controller->FindParameter(parameter);
    return index < 0 ? 0 : parameters_[index];
}

void Animator::SetNumber(std::string_view parameter, float value) {
    // An infinite or NaN value used as a speed would spoil the state's time for good.
    if (!IsReady() || !IsFinite(value)) return;
    const int index = controller->FindParameter(parameter);
    if (index >= 0) parameters_[index] = value;
}

bool Animator::IsDue(const AnimatorTransition& transition, const Layer& layer) const {
    using Test = AnimatorTransition::Condition::Test;
    // The wait is a share of the clip: 0.75 of 2 seconds is 1.5 seconds. A negative one means no
    // wait, and the absolute value lets it work backwards too. Without conditions the wait alone
    // decides.
    if (transition.target < 0 || (transition.after >= 0 && std::abs(layer.current.time) < transition.after))
        return false;
    return std::ranges::all_of(transition.conditions, [&](const AnimatorTransition::Condition& condition) {
        const float value = parameters_[condition.parameter];
        switch (condition.test) {
            case Test::Greater:
                return value > condition.value;
            case Test::Less:
                return value < condition.value;
            case Test::Equal:
                return value == condition.value;
            case Test::Unequal:
                return value != condition.value;
        }
        return false;
    });
}

void Animator::FollowTransitions(int index) {
    Layer& layer = layers_[index];
    const AnimatorState* state = StateAt(index, layer.current);
    if (!state) return;
    const auto take = [&](const AnimatorTransition& transition) {
        if (!IsDue(transition, layer)) return false;
        for (const auto& condition : transition.conditions) {
            const bool isTrigger = begun_->parameters[condition.parameter].kind == ParameterKind::Trigger;
            // Triggers are used up when the transition is taken, not when tested, so one set too
            // early stays until its transition is due.
            if (isTrigger) parameters_[condition.parameter] = 0;
        }
        Start(index, transition.target, 0, transition.fade);
        return true;
    };
    for (const AnimatorTransition& transition : begun_->layers[index].transitions) {
        // These apply whatever state plays, and come before the state's own. The current state is
        // skipped, or it would restart every frame while the conditions hold.
        if (transition.target != layer.current.state && take(transition)) return;
    }
    for (const AnimatorTransition& transition : state->transitions) {
        if (take(transition)) return;
    }
}

// ---- the frame ----

void Animator::Advance(int layer, Playing& playing, float seconds) {
    const AnimatorState* state = StateAt(layer, playing);
    if (!state) return;
    // Without a clip, or with an empty one, a state counts as 1 second long, which also avoids
    // dividing by 0.
    const float length = state->clip && state->clip->length > 0 ? state->clip->length : 1;
    const float rate = speed * state->speed * (state->speedIndex >= 0 ? parameters_[state->speedIndex] : 1);
    const float before = playing.time * length, step = seconds * rate;
    // Leaves the time exactly as it was set, free of rounding, and a new state still new.
    if (step == 0) return;
    // From share 0.5 of a 2 second clip, a step of 0.1 gives 1.1 / 2 = 0.55.
    playing.time = (before + step) / length;
    if (!state->clip || state->clip->events.empty()) return;
    // The first moving step begins slightly early, against its direction, so that an event exactly
    // at the start is passed as well.
    const float from = std::exchange(playing.isNew, false) ? before - std::copysign(1e-4f, step) : before;
    const auto clip = state->clip;  // a method may change the state or the controller
    PassEvents(clip->events, from, before + step, clip->length, clip->wrap, [this](const ClipEvent& event) {
        if (!IsDoomed()) SendClipEvent(object, event);
    });
}

void Animator::MixLayer(int index) {
    const Layer& layer = layers_[index];
    const auto add = [&](const Playing& playing, float weight) {
        const AnimatorState* state = StateAt(index, playing);
        if (!state || !state->clip) return;
        const AnimationClip& clip = *state->clip;
        pose_->Add(state->clip, ClipTime(playing.time * clip.length, clip.length, clip.wrap), weight);
    };
    // With 0.3 of 0.4 seconds left the current state has 0.25 and the former 0.75; without a fade
    // the current one has it all.
    const float share = layer.fade > 0 && layer.fadeLength > 0 ? 1 - layer.fade / layer.fadeLength : 1;
    if (share < 1) add(layer.former, 1 - share);
    add(layer.current, share);
    pose_->EndLayer(layer.weight);
}

void Animator::Evaluate(float seconds) {
    if (!IsReady()) return;
    // What no state moves any more goes back to its rest, unlike with the clip player.
    if (!pose_) pose_ = std::make_unique<Pose>(object, Pose::Rest::Return);
    for (int i = 0; i < int(layers_.size()); ++i) {
        FollowTransitions(i);
        const auto step = [&](Playing Layer::*which) {  // events may rebind: work on a copy, then look again
            Playing playing = layers_[i].*which;
            const Playing before = playing;
            Advance(i, playing, seconds);
            if (i >= int(layers_.size())) return;
            Playing& now = layers_[i].*which;
            // The advanced copy is stored only if the events left this state alone; a jump made by
            // an event wins.
            if (now.state == before.state && now.time == before.time) now = playing;
        };
        // The former state keeps moving while it fades, and raises its events too.
        if (layers_[i].fade > 0) step(&Layer::former);
        if (i < int(layers_.size())) step(&Layer::current);
        if (i >= int(layers_.size())) return;
        // Shortened before the mix, so the first 0.1 of a 0.4 second fade already shows a quarter
        // of the new state.
        layers_[i].fade = std::max(layers_[i].fade - std::abs(seconds), 0.0f);
    }
    // An event may have changed or removed the controller; its new layers must exist before they
    // are mixed.
    if (!IsReady()) return;
    // Mixed after all layers have moved, so a jump made by a later layer's event shows in this
    // same frame.
    for (int i = 0; i < int(layers_.size()); ++i) MixLayer(i);
    pose_->Write();
}
