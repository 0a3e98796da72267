/*
 * Runs the frame and holds the world, the clock and the state of the app. RunFrame() advances the
 * clock and then takes the steps in a fixed order, with registered tasks of negative order before
 * a step's core work and the rest after. Destruction waits until the updates are done. EndApp()
 * and ResetWorld() share one way of emptying the world.
 */
#include "engine/core/world.h"

#include <algorithm>

#include "engine/core/world_state.h"

World& TheWorld() {
    static World* world = new World;  // outlives every static that refers to objects
    return *world;
}

Clock& TheClock() {
    static Clock clock;
    return clock;
}

// ---- the frame ----

struct TaskEntry {
    FrameStep step;
    int order;
    void (*task)();
};

// Local to the function, so that a FrameTask constructed as a static elsewhere finds the list
// ready.
static std::vector<TaskEntry>& Tasks() {
    static std::vector<TaskEntry> tasks;
    return tasks;
}

FrameTask::FrameTask(FrameStep step, void (*task)(), int order) {
    auto& tasks = Tasks();
    const TaskEntry entry{step, order, task};
    // Inserting before the first greater order keeps the list sorted, and equal orders in the
    // sequence they were registered.
    const auto place = std::ranges::find_if(tasks, [&](const TaskEntry& other) { return other.order > order; });
    tasks.insert(place, entry);
}

static void RunTasks(FrameStep step, bool beforeCore) {
    for (const TaskEntry& entry : Tasks()) {
        if (entry.step == step && (entry.order < 0) == beforeCore) entry.task();
    }
}

template <class Core>
static void RunStep(FrameStep step, Core core) {
    RunTasks(step, true);
    core();
    RunTasks(step, false);
}

static void AdvanceClock(float realSeconds) {
    Clock& clock = TheClock();
    ++clock.frame;
    clock.realFrameTime = realSeconds;
    clock.realTime += realSeconds;
    // A long stall counts in full as real time, but moves game time on by kLongestFrame times the
    // scale.
    clock.frameTime = std::min(realSeconds, Clock::kLongestFrame) * clock.timeScale;
    clock.time += clock.frameTime;
}

void RunFrame(float realSeconds) {
    World& world = TheWorld();
    static double fixedTime = 0;
    AdvanceClock(realSeconds);

    RunStep(FrameStep::Input, UpdateScenes);
    RunStep(FrameStep::Starts, [&] { world.RunStarts(); });
    RunStep(FrameStep::Events, [] {});
    // At most ten steps are owed, or slow steps would make the next frame longer still.
    fixedTime = std::min(fixedTime + TheClock().frameTime, 10.0 * Clock::kFixedStep);
    // Whole steps are run and the rest is carried over: 2.5 steps run two and leave 0.5. The
    // tolerance lets a sum that rounding left just short of a step still count.
    while (fixedTime >= Clock::kFixedStep * 0.999) {
        fixedTime -= Clock::kFixedStep;
        RunStep(FrameStep::FixedSteps, [&] { world.fixedSteps.Run(&Component::OnFixedStep); });
    }
    RunStep(FrameStep::Updates, [&] { world.updates.Run(&Component::OnUpdate); });
    RunStep(FrameStep::Routines, [&] {
        ResumeRoutines();
        world.RunDelayedCalls();
    });
    RunStep(FrameStep::Animations, [] {});
    RunStep(FrameStep::LateUpdates, [&] { world.lateUpdates.Run(&Component::OnLateUpdate); });
    RunStep(FrameStep::Destructions, [&] { world.DestroyDoomed(); });
    RunStep(FrameStep::Layout, [] {});
    RunStep(FrameStep::Drawing, [] {});
    RunStep(FrameStep::End, ResumeRoutinesAtEnd);
    world.FreeMemory();
}

// ---- the app ----

static bool running = true, quitAsked = false;

Tracked* App() {
    static Tracked* app = new Tracked;
    return app;
}

bool IsAppRunning() { return running; }
bool IsSceneUnloading() { return TheWorld().unloading; }
void QuitApp() { quitAsked = true; }
bool IsQuitAsked() { return quitAsked; }

static void DestroyEverything() {
    World& world = TheWorld();
    world.unloading = true;
    world.DestroyAll(world.roots);
    world.DestroyAll(world.kept);
    world.DestroyDoomed();
    world.DestroyAll(world.roots);
    world.calls.clear();
    ForgetRoutines();
    world.FreeMemory();
    world.unloading = false;
}

void EndApp() {
    // Set first, so that IsAppRunning() already says no to whatever runs during the destruction.
    running = false;
    DestroyEverything();
}

void ResetWorld() {
    DestroyEverything();
    TheClock() = Clock{};
    running = true;
    quitAsked = false;
}

static void TellAll(void (Component::*notice)(bool), bool value) {
    for (Component* component : FindComponents<Component>()) {
        // Asked just before the call, as an earlier notice may have doomed a component further on.
        if (!component->IsDoomed() && component->IsCreated()) (component->*notice)(value);
    }
}

void TellPause(bool paused) { TellAll(&Component::OnPause, paused); }
void TellFocus(bool focused) { TellAll(&Component::OnFocus, focused); }
