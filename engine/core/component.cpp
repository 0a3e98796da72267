/*
 * Carries out what a component asks for: switching itself, dying, running routines and being
 * called by name later. Switching and dying go straight to the world, while routines stay in the
 * component's own list and delayed calls in one list that the world keeps for its components.
 * RunDelayedCalls works that list off by game time, not real time.
 */
#include "engine/core/component.h"

#include <algorithm>

#include "engine/core/world_state.h"

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    // Before creation, or on an inactive object, only the flag changes and the world is told
    // nothing.
    if (!created_ || !object->IsActive()) return;
    if (enabled) {
        TheWorld().SwitchOn(this);
    } else {
        TheWorld().SwitchOff(this);
    }
}

void Component::Destroy() { TheWorld().DoomComponent(this); }
void Component::DestroyNow() { TheWorld().DestroyComponent(this); }

// ---- routines ----

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!object->IsActive() || doomed_) {
        LogWarning(info_->name, ": no routine starts on the inactive object ", object->Name());
        return {};
    }
    auto run = std::make_shared<RoutineRun>(std::move(routine), this);
    // Listed before its first stretch runs, so that a StopRoutines from inside that stretch finds
    // it too.
    routines_.push_back(run);
    run->Resume(run);
    return RoutineHandle(run);
}

RoutineHandle Component::StartRoutine(std::string_view method) {
    // The call by name yields no handle, so a longer list is the sign that the method started a
    // routine.
    const size_t before = routines_.size();
    if (!info_->Call(this, method, {})) LogError(info_->name, ": no routine ", method);
    return routines_.size() > before ? RoutineHandle(routines_.back()) : RoutineHandle();
}

void Component::StopRoutine(std::string_view method) {
    const auto runs = routines_;
    for (const auto& run : runs) {
        if (run->name == method) run->Stop();
    }
}

void Component::StopRoutines() {
    const auto runs = std::exchange(routines_, {});
    for (const auto& run : runs) run->Stop();
}

// ---- calls by name ----

static long callNumber = 0;

void Component::CallLater(std::string_view method, float seconds) {
    TheWorld().calls.push_back({this, std::string(method), TheClock().time + std::max(seconds, 0.0f), 0, ++callNumber, FrameNumber()});
}

void Component::CallRepeatedly(std::string_view method, float first, float every) {
    // The lower bound keeps every above 0, since 0 marks a call that is made once.
    TheWorld().calls.push_back({this, std::string(method), TheClock().time + std::max(first, 0.0f),
                                std::max(every, 0.001f), ++callNumber, FrameNumber()});
}

void Component::CancelCalls(std::string_view method) {
    for (DelayedCall& call : TheWorld().calls) {
        // Only emptied here: erasing would shift the indices that RunDelayedCalls may be holding
        // at this moment.
        if (call.component.Get() == this && (method.empty() || call.method == method)) call.component = nullptr;
    }
}

bool Component::HasCalls(std::string_view method) const {
    return std::ranges::any_of(TheWorld().calls, [&](const DelayedCall& call) {
        return call.component.Get() == this && call.method == method;
    });
}

void World::RunDelayedCalls() {
    const double now = TheClock().time;
    constexpr int kMostAtOnce = 10;  // after a long stand-still
    std::vector<size_t> due;
    for (size_t i = 0; i < calls.size(); ++i) {
        // A call made in this frame waits for a later one, even with 0 seconds.
        if (calls[i].component && calls[i].due <= now && calls[i].madeInFrame < FrameNumber()) due.push_back(i);
    }
    std::ranges::stable_sort(due, {}, [&](size_t i) { return calls[i].due; });
    for (size_t i : due) {
        for (int times = 0; calls[i].component && calls[i].due <= now; ++times) {
            Component* component = calls[i].component;
            const std::string method = calls[i].method;  // the list may grow during the call
            // The entry moves on before its method runs. With a first call at 0, every 0.03 and
            // now at 0.1, calls are made for 0, 0.03, 0.06 and 0.09, and due stops at 0.12. After
            // ten such steps due restarts from now, and the missed rest is dropped.
            if (calls[i].every > 0 && times < kMostAtOnce) {
                calls[i].due += calls[i].every;
            } else if (calls[i].every > 0) {
                calls[i].due = now + calls[i].every;
            } else {
                calls[i].component = nullptr;
            }
            if (component->IsDoomed()) break;
            if (!component->Call(method)) LogError(component->Info().name, ": no method ", method, " to call later");
        }
    }
    std::erase_if(calls, [](const DelayedCall& call) { return !call.component; });
}
