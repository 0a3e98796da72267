/*
 * Times copying a template, running a frame with ten thousand components or waiting routines, and
 * sending a message by name. Each has a partner ending in _Floor that does similar work by simpler
 * means, which gives a lower bound to compare with. The benchmarks that use the world reset it
 * before and after, so that no objects carry over from one to the next.
 */
#include <benchmark/benchmark.h>

#include "engine/core/world.h"

struct Part : Component {
    Ref<SceneObject> other;
    // Thirty characters, too long for the small-string buffer of the usual standard libraries, so
    // copying it allocates.
    std::string text = "some text that an author wrote";
    Vec3 place{1, 2, 3};
    std::vector<Ref<SceneObject>> targets;
    int called = 0;
    void Press() { ++called; }
};
REGISTER_COMPONENT(Part, FIELD(other), FIELD(text), FIELD(place), FIELD(targets), METHOD(Press));

struct Turning : Component {
    int frames = 0;
    void OnUpdate() override { ++frames; }
};
REGISTER_COMPONENT(Turning);

struct Waiting : Component {
    int rounds = 0;
    // Runs up to the first NextFrame while the component is being added, so later frames only
    // resume it.
    void OnCreate() override { StartRoutine(Wait()); }
    Routine Wait() {
        for (;; ++rounds) co_await NextFrame();
    }
};
REGISTER_COMPONENT(Waiting);

struct Deaf : Component {
    void Other() {}
};
REGISTER_COMPONENT(Deaf, METHOD(Other));

// ---- copies ----

static void CopyTemplateOf10Objects(benchmark::State& state) {
    ResetWorld();
    SceneObject* original = SceneObject::CreateOutside("Panel");
    for (int i = 0; i < 9; ++i) {
        auto* part = SceneObject::CreateOutside("Part", original)->Add<Part>();
        // These refer into the template itself, so each copy has to point them at its own objects.
        part->other = original;
        part->targets = {original, original->Child(0)};
    }
    std::vector<SceneObject*> copies;
    for (auto _ : state) {
        copies.push_back(original->Copy());
        // Copies pile up and are destroyed a thousand at a time with the timing paused, so that
        // only copying is measured and pausing, which costs time itself, stays rare.
        if (copies.size() < 1000) continue;
        state.PauseTiming();
        for (SceneObject* copy : copies) copy->DestroyNow();
        copies.clear();
        RunFrame(0.01f);
        state.ResumeTiming();
    }
    original->DestroyNow();
    ResetWorld();
    // A fixed figure shown beside the results; nothing here checks against it.
    state.counters["target"] = 20;
}
BENCHMARK(CopyTemplateOf10Objects)->Unit(benchmark::kMicrosecond);

// The memory alone that such a copy needs.
static void CopyTemplateOf10Objects_Floor(benchmark::State& state) {
    struct Record {
        std::string name = "Part", tag, text = "some text that an author wrote";
        std::vector<void*> children, components;
        float numbers[60] = {};
    };
    for (auto _ : state) {
        std::vector<std::unique_ptr<Record>> all;
        for (int i = 0; i < 30; ++i) all.push_back(std::make_unique<Record>());
        // Keeps the optimizer from dropping allocations whose result nobody reads.
        benchmark::DoNotOptimize(all);
    }
}
BENCHMARK(CopyTemplateOf10Objects_Floor)->Unit(benchmark::kMicrosecond);

// ---- frames ----

template <class T>
static void RunFrames(benchmark::State& state) {
    ResetWorld();
    for (int i = 0; i < 10'000; ++i) SceneObject::Create("Object")->Add<T>();
    // Takes the starts out of the measurement, as they run in a component's first active frame.
    RunFrame(0.01f);
    for (auto _ : state) RunFrame(0.01f);
    ResetWorld();
    state.counters["target"] = 0.5;
}

static void FrameOf10000Components(benchmark::State& state) { RunFrames<Turning>(state); }
BENCHMARK(FrameOf10000Components)->Unit(benchmark::kMillisecond);

static void FrameOf10000Components_Floor(benchmark::State& state) {
    std::vector<std::unique_ptr<Component>> all;
    // Made without a scene object, so the loop below is virtual calls alone.
    for (int i = 0; i < 10'000; ++i) all.push_back(std::make_unique<Turning>());
    for (auto _ : state) {
        for (const auto& component : all) component->OnUpdate();
    }
}
BENCHMARK(FrameOf10000Components_Floor)->Unit(benchmark::kMillisecond);

static void FrameOf10000WaitingRoutines(benchmark::State& state) { RunFrames<Waiting>(state); }
BENCHMARK(FrameOf10000WaitingRoutines)->Unit(benchmark::kMillisecond);

// A coroutine with no scheduler: it runs at once to its first wait, and its handle must be
// destroyed by hand since nothing else frees the frame.
struct BareRoutine {
    struct promise_type {
        BareRoutine get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
        std::suspend_never initial_suspend() { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
    std::coroutine_handle<promise_type> handle;
};
static BareRoutine Count(int* rounds) {
    for (;; ++*rounds) co_await std::suspend_always();
}

static void FrameOf10000WaitingRoutines_Floor(benchmark::State& state) {
    std::vector<int> rounds(10'000);
    std::vector<BareRoutine> all;
    // The vector has its full size already, so the pointers to its elements stay valid.
    for (int& each : rounds) all.push_back(Count(&each));
    for (auto _ : state) {
        for (const BareRoutine& each : all) each.handle.resume();
    }
    for (const BareRoutine& each : all) each.handle.destroy();
}
BENCHMARK(FrameOf10000WaitingRoutines_Floor)->Unit(benchmark::kMillisecond);

// ---- messages ----

static void MessageToOneOfFiveComponents(benchmark::State& state) {
    ResetWorld();
    SceneObject* object = SceneObject::Create("Button");
    // These are added first, so that four components without a Press come before the Part.
    for (int i = 0; i < 4; ++i) object->Add<Deaf>();
    object->Add<Part>();
    for (auto _ : state) object->SendMessage("Press");
    ResetWorld();
    state.counters["target"] = 200;
}
BENCHMARK(MessageToOneOfFiveComponents)->Unit(benchmark::kNanosecond);

static void MessageToOneOfFiveComponents_Floor(benchmark::State& state) {
    ResetWorld();
    SceneObject* object = SceneObject::Create("Button");
    for (int i = 0; i < 4; ++i) object->Add<Deaf>();
    object->Add<Part>();
    for (auto _ : state) {
        for (Component* component : object->Components()) {
            if (auto* part = dynamic_cast<Part*>(component)) part->Press();
        }
    }
    ResetWorld();
}
BENCHMARK(MessageToOneOfFiveComponents_Floor)->Unit(benchmark::kNanosecond);
