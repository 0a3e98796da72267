/*
 * Runs clip players once a frame: a frame task walks a shared list of enabled players and
 * evaluates those that play. Play, CrossFade, Blend and Stop don't touch the object; they set
 * flags, weight goals and rates on the clip states. Evaluate then starts a queued clip if its
 * moment has come, moves times and weights, writes one mixed pose, and after that raises events
 * and ends clips. States are made on demand from the public clip fields whenever one is looked up
 * by name.
 */
#include "engine/animation/animation.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"

REGISTER_COMPONENT(Animation, FIELD(clips), FIELD(clip), FIELD(playAutomatically), OVERLOAD(Play),
                   OVERLOAD(Play, std::string), OVERLOAD(Stop), OVERLOAD(Stop, std::string), OPEN_TO_CONTENT);

static std::vector<Ref<Animation>>& RunningPlayers() {
    static auto* players = new std::vector<Ref<Animation>>;
    return *players;
}

static void RunPlayers() {
    auto& all = RunningPlayers();
    std::erase_if(all, [](const Ref<Animation>& player) { return !player || !player->IsRunning(); });
    // An event raised in Evaluate may enable another player and so append to the list. The fixed
    // count leaves it for the next frame, and going by index survives the vector growing.
    const size_t count = all.size();
    for (size_t i = 0; i < count; ++i) {
        Animation* player = all[i];
        if (player && player->IsRunning() && !player->IsDoomed() && player->IsPlaying()) player->Evaluate(FrameTime());
    }
}
static const FrameTask playerTask(FrameStep::Animations, &RunPlayers);

void Animation::OnEnable() {
    auto& all = RunningPlayers();
    // A player switched off and on between two frames is still listed; a second entry would move
    // it twice a frame.
    if (std::ranges::find(all, Ref<Animation>(this)) == all.end()) all.push_back(this);
    if (playAutomatically) Play();
}

// ---- clips ----

void ClipState::AddEvent(ClipEvent event) {
    if (std::ranges::find(events_, event) == events_.end()) events_.push_back(std::move(event));
}

static std::string ShortName(const std::string& name) {
    // "props/door:open" gives "open"; a name without either sign stays whole.
    const size_t end = name.find_last_of("/:");
    return end == name.npos ? name : name.substr(end + 1);
}

ClipState* Animation::AddClip(std::shared_ptr<AnimationClip> added, std::string name) {
    if (!added) return nullptr;
    auto state = std::make_unique<ClipState>();
    // Name and wrap mode are taken before the clip is moved away below.
    state->name = name.empty() ? ShortName(added->name) : std::move(name);
    state->wrap = added->wrap;
    state->clip = std::move(added);
    states_.push_back(std::move(state));
    return states_.back().get();
}

std::vector<ClipState*> Animation::States() {
    const auto has = [&](const std::shared_ptr<AnimationClip>& wanted) {
        // Compared by clip, not by name, so repeated calls add nothing and a clip already added
        // under another name gets no second state.
        return std::ranges::any_of(states_, [&](const auto& state) { return state->clip == wanted; });
    };
    for (const auto& each : clips) {
        if (each && !has(each)) AddClip(each);
    }
    if (clip && !has(clip)) AddClip(clip);
    std::vector<ClipState*> all;
    for (const auto& state : states_) all.push_back(state.get());
    return all;
}

ClipState* Animation::State(std::string_view name) {
    for (ClipState* state : States()) {
        if (state->name == name) return state;
    }
    return nullptr;
}

ClipState* Animation::DefaultState() {
    const auto all = States();
    // Without a default clip no state matches and the first one is taken.
    const auto found = std::ranges::find_if(all, [&](const ClipState* state) { return clip && state->clip == clip; });
    return found != all.end() ? *found : all.empty() ? nullptr : all.front();
}

// ---- playing ----

void Animation::FadeTo(ClipState& state, float weight, float seconds) {
    if (!state.playing_) {
        // The time is left alone: a clip starts from where it stands, with weight 0 to fade in
        // from.
        state.playing_ = state.fresh_ = true;
        state.weight_ = 0;
    }
    state.goal_ = weight;
    // The rate counts from the present weight, so a fade turned round half-way still takes the
    // full time: from 0.25 to 1 in 0.5 seconds is 1.5 a second.
    state.change_ = seconds > 0 ? std::abs(weight - state.weight_) / seconds : 0;
    if (seconds <= 0) state.weight_ = weight;
}

void Animation::End(ClipState& state) {
    state.playing_ = false;
    state.weight_ = state.goal_ = state.time = 0;
}

bool Animation::Play() {
    const ClipState* state = DefaultState();
    return state && Play(state->name);
}

bool Animation::Play(std::string name) {
    ClipState* wanted = State(name);
    if (!wanted) return false;
    queue_.clear();
    for (const auto& state : states_) {
        if (state.get() != wanted && state->playing_) End(*state);
    }
    // A clip standing at its end would end again at once, so it is rewound. This also lets an
    // event at the end play its own clip anew: Evaluate sees the changed time and leaves it
    // running.
    const bool ranOut =
        wanted->playing_ && wanted->wrap == WrapMode::Once && wanted->speed > 0 && wanted->time >= wanted->Length();
    if (ranOut) End(*wanted);
    FadeTo(*wanted, 1, 0);
    return true;
}

bool Animation::CrossFade(std::string_view name, float seconds) {
    ClipState* wanted = State(name);
    if (!wanted) return false;
    if (!IsPlaying()) seconds = 0;  // nothing to fade from
    for (const auto& state : states_) {
        // Clips that fade out keep moving; Evaluate ends them once their weight is 0.
        if (state.get() != wanted && state->playing_) FadeTo(*state, 0, seconds);
    }
    FadeTo(*wanted, 1, seconds);
    return true;
}

bool Animation::CrossFadeQueued(std::string_view name, float seconds) {
    if (!State(name)) return false;
    if (!IsPlaying()) return CrossFade(name, seconds);
    queue_.push_back({std::string(name), seconds});
    return true;
}

bool Animation::Blend(std::string_view name, float weight, float seconds) {
    ClipState* state = State(name);
    if (state) FadeTo(*state, Clamp01(weight), seconds);
    return state;
}

void Animation::Stop() {
    queue_.clear();
    for (const auto& state : states_) End(*state);
}

void Animation::Stop(std::string name) {
    if (ClipState* state = State(name)) End(*state);
}

bool Animation::IsPlaying() const {
    return std::ranges::any_of(states_, [](const auto& state) { return state->playing_; });
}

bool Animation::IsPlaying(std::string_view name) {
    const ClipState* state = State(name);
    return state && state->playing_;
}

// ---- the frame ----

Pose& Animation::ThePose() {
    // Made on first use, then shared by SampleAt and Evaluate.
    if (!pose_) pose_ = std::make_unique<Pose>(object, Pose::Rest::Stay);
    return *pose_;
}

void Animation::SampleAt(std::string_view name, float time) {
    const ClipState* state = State(name);
    if (!state || !state->clip) return;
    ThePose().Add(state->clip, ClipTime(time, state->Length(), state->wrap), 1);
    ThePose().EndLayer();
    ThePose().Write();
}

void Animation::StartQueued() {
    if (queue_.empty()) return;
    float left = 0;
    for (const auto& state : states_) {
        if (!state->playing_ || state->goal_ <= 0) continue;
        const bool ends = state->wrap == WrapMode::Once || state->wrap == WrapMode::Hold;
        // A clip that repeats or stands still has no end, so the queue waits until it is stopped
        // or fades out.
        if (!ends || state->speed == 0) return;
        const float way = state->speed > 0 ? state->Length() - state->time : state->time;
        // The clip with the longest way to go decides. At time 0.75 of 1 and speed 1, 0.25 seconds
        // are left, so a queued fade of 0.3 starts now. A held clip past its length counts as 0.
        left = std::max(left, way / std::abs(state->speed));
    }
    if (left > queue_.front().fade) return;
    // Copied out, because CrossFade reads the name after the entry is gone.
    const Queued next = queue_.front();
    queue_.erase(queue_.begin());
    CrossFade(next.name, next.fade);
}

// Advances a clip; its events follow when the pose of its new time is shown.
void Animation::Move(ClipState& state, float seconds) {
    state.time += seconds * state.speed;
    if (state.wrap == WrapMode::Once) state.time = Clamp(state.time, 0, state.Length());
    if (state.weight_ == state.goal_) return;
    // Weights approach their goal even when time is moved backwards, and stop exactly on it, which
    // the comparisons with the goal rely on.
    const float step = state.change_ * std::abs(seconds);
    state.weight_ = state.weight_ < state.goal_ ? std::min(state.weight_ + step, state.goal_)
                                                : std::max(state.weight_ - step, state.goal_);
}

void Animation::Evaluate(float seconds) {
    StartQueued();
    struct Step {
        // A method called by an event may destroy the player and its states, so they are held by
        // references that turn null.
        Ref<ClipState> state;
        float from, to;
    };
    std::vector<Step> steps;
    for (const auto& state : states_) {
        if (!state->playing_) continue;
        float from = state->time;
        Move(*state, seconds);
        if (state->fresh_ && state->time != from) {
            // Begins the first stretch a little before the start, against the direction of play,
            // so that an event exactly there is passed too: from 0 forwards it begins at -0.0001.
            from -= std::copysign(1e-4f, state->speed);
            state->fresh_ = false;
        }
        steps.push_back({state.get(), from, state->time});
        if (state->clip)
            ThePose().Add(state->clip, ClipTime(state->time, state->Length(), state->wrap), state->weight_);
    }
    if (steps.empty()) return;
    ThePose().EndLayer();
    ThePose().Write();

    for (const Step& step : steps) {
        // An event of an earlier clip may have stopped this one or set its time; its stretch then
        // no longer holds.
        if (!step.state || !step.state->playing_ || step.state->time != step.to) continue;
        // A copy, since a called method may add events to this very state.
        std::vector<ClipEvent> events = step.state->events_;
        if (const auto& own = step.state->clip) events.insert(events.begin(), own->events.begin(), own->events.end());
        PassEvents(events, step.from, step.to, step.state->Length(), step.state->wrap, [this](const ClipEvent& event) {
            if (!IsDoomed()) SendClipEvent(object, event);
        });
        if (!step.state || !step.state->playing_) continue;
        ClipState& state = *step.state;
        // Evaluating by 0 seconds shows the last pose without ending the clip, and a time changed
        // by an event keeps it playing.
        const bool ranOut = state.wrap == WrapMode::Once && state.time == step.to && seconds != 0 &&
                            ((state.speed > 0 && state.time >= state.Length()) || (state.speed < 0 && state.time <= 0));
        if (ranOut || (state.goal_ == 0 && state.weight_ == 0)) End(state);
    }
}
