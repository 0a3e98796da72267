#include "engine/core/routine.h"

#include <algorithm>
#include <queue>

#include "engine/core/world_state.h"

// A routine that waits. Those that are due in one frame go on in the order they were started.
struct Waiting {
    std::shared_ptr<RoutineRun> run;
    Routine::Handle handle;
    double due = 0;  // frame number or time
    int madeInFrame = 0;
    std::function<bool()> done;
};

namespace {

struct DueLater {
    bool operator()(const Waiting& a, const Waiting& b) const { return a.due > b.due; }
};
using Queue = std::priority_queue<Waiting, std::vector<Waiting>, DueLater>;

struct Scheduler {
    std::vector<Waiting> nextFrame;  // by far the most common wait
    std::vector<Waiting> until, endOfFrame;
    Queue frames, seconds, realSeconds;
    std::shared_ptr<RoutineRun> current;
    long lastNumber = 0;
};

}  // namespace

static Scheduler& TheScheduler() {
    static Scheduler scheduler;
    return scheduler;
}

void RoutineWait::await_suspend(Routine::Handle handle) {
    Scheduler& scheduler = TheScheduler();
    Waiting waiting{scheduler.current, handle, 0, FrameNumber(), std::move(done)};
    scheduler.current->current = handle;
    switch (kind) {
        case Kind::Frames:
            waiting.due = FrameNumber() + std::max(amount, 1.0);
            if (amount <= 1) {
                scheduler.nextFrame.push_back(std::move(waiting));
            } else {
                scheduler.frames.push(std::move(waiting));
            }
            break;
        case Kind::Seconds:
            waiting.due = TheClock().time + amount;
            scheduler.seconds.push(std::move(waiting));
            break;
        case Kind::RealSeconds:
            waiting.due = TheClock().realTime + amount;
            scheduler.realSeconds.push(std::move(waiting));
            break;
        case Kind::EndOfFrame: scheduler.endOfFrame.push_back(std::move(waiting)); break;
        case Kind::Until: scheduler.until.push_back(std::move(waiting)); break;
    }
}

std::coroutine_handle<> Routine::Nested::await_suspend(Handle outer) {
    inner.promise().run = outer.promise().run;
    inner.promise().outer = outer;
    return inner;
}

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Handle handle) noexcept {
    if (handle.promise().outer) return handle.promise().outer;
    if (handle.promise().run) handle.promise().run->stopped = true;
    return std::noop_coroutine();
}

RoutineRun::RoutineRun(Routine routine, Component* host)
    : root(std::move(routine)), host(host), number(++TheScheduler().lastNumber) {
    current = root.handle_;
    if (current) current.promise().run = this;
}

static void Report(const RoutineRun& run, const std::exception_ptr& error) {
    const std::string host = run.host ? run.host->Info().name : "Routine";
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        LogError(host, ": a routine ended with an error: ", exception.what());
    } catch (...) {
        LogError(host, ": a routine ended with an error");
    }
}

void RoutineRun::Resume() {
    if (stopped || running || !current) return;
    Scheduler& scheduler = TheScheduler();
    const std::shared_ptr<RoutineRun> keep = shared_from_this();
    const auto outer = std::exchange(scheduler.current, keep);
    running = true;
    current.resume();
    running = false;
    scheduler.current = outer;

    if (!stopped) return;
    if (root.handle_ && root.handle_.done() && root.handle_.promise().error) Report(*this, root.handle_.promise().error);
    if (host) std::erase(host->routines_, keep);
    root = Routine(nullptr);  // its locals go now
}

void RoutineRun::Stop() {
    if (stopped) return;
    stopped = true;
    const Ref<Component> owner = host;
    if (!running) root = Routine(nullptr);
    if (owner) std::erase_if(owner->routines_, [this](const auto& run) { return run.get() == this; });
}

bool RoutineHandle::IsRunning() const {
    const auto run = run_.lock();
    return run && !run->stopped;
}

void RoutineHandle::Stop() {
    if (const auto run = run_.lock()) run->Stop();
}

// ---- the frame's steps ----

static void TakeDue(Queue& queue, double now, std::vector<Waiting>& due) {
    std::vector<Waiting> tooEarly;  // a wait lasts at least until the next frame
    while (!queue.empty() && queue.top().due <= now) {
        Waiting waiting = queue.top();
        queue.pop();
        (waiting.madeInFrame < FrameNumber() ? due : tooEarly).push_back(std::move(waiting));
    }
    for (Waiting& waiting : tooEarly) queue.push(std::move(waiting));
}

static void GoOn(std::vector<Waiting>& due) {
    const auto comesFirst = [](const Waiting& a, const Waiting& b) { return a.run->number < b.run->number; };
    if (!std::ranges::is_sorted(due, comesFirst)) std::ranges::stable_sort(due, comesFirst);
    for (Waiting& waiting : due) {
        if (waiting.run->stopped || (waiting.run->host && waiting.run->host->IsDoomed())) continue;
        waiting.run->Resume();
    }
}

void ResumeRoutines() {
    Scheduler& scheduler = TheScheduler();
    std::vector<Waiting> due, waitOn;
    for (Waiting& waiting : std::exchange(scheduler.nextFrame, {})) {
        (waiting.madeInFrame < FrameNumber() ? due : waitOn).push_back(std::move(waiting));
    }
    scheduler.nextFrame = std::move(waitOn);
    TakeDue(scheduler.frames, FrameNumber(), due);
    TakeDue(scheduler.seconds, TheClock().time, due);
    TakeDue(scheduler.realSeconds, TheClock().realTime, due);
    for (Waiting& waiting : std::exchange(scheduler.until, {})) {
        if (waiting.run->stopped) continue;
        const bool isDone = waiting.madeInFrame < FrameNumber() && waiting.done();
        (isDone ? due : scheduler.until).push_back(std::move(waiting));
    }
    GoOn(due);
}

void ResumeRoutinesAtEnd() {
    std::vector<Waiting> due = std::exchange(TheScheduler().endOfFrame, {});
    GoOn(due);
}

void ForgetRoutines() {
    Scheduler& scheduler = TheScheduler();
    scheduler = Scheduler{.lastNumber = scheduler.lastNumber};
}
