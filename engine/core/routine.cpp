/*
 * Runs coroutines that pause for frames, for time, for a condition or until the end of the frame.
 * While a routine runs, its RoutineRun stands in the scheduler's current;
 * RoutineWait::await_suspend moves it from there into the queue for its kind of wait.
 * ResumeRoutines and ResumeRoutinesAtEnd take out what is due, and GoOn resumes it in the order of
 * starting numbers.
 */
#include "engine/core/routine.h"

#include <algorithm>
#include <queue>

#include "engine/core/world_state.h"

using Run = std::shared_ptr<RoutineRun>;

namespace {

// A routine that waits. Those that are due in one frame go on in the order they were started.
struct Waiting {
    Run run;
    double due = 0;  // frame number or time
    int madeInFrame = 0;
    std::function<bool()> done;
};

struct DueLater {
    // A priority_queue keeps its largest element on top, so the comparison is reversed to bring
    // the earliest due there.
    bool operator()(const Waiting& a, const Waiting& b) const { return a.due > b.due; }
};
using Queue = std::priority_queue<Waiting, std::vector<Waiting>, DueLater>;

struct Scheduler {
    std::vector<std::pair<Run, int>> nextFrame;  // with the frame it was made in; by far the most common wait
    std::vector<Waiting> until;
    std::vector<Run> endOfFrame;
    Queue frames, seconds, realSeconds;
    Run current;
    long lastNumber = 0;

    // Memory of the last frame, used again: thousands may wait in each.
    std::vector<std::pair<Run, int>> formerNextFrame;
    std::vector<Waiting> formerUntil;
    std::vector<Run> formerDue;
};

}  // namespace

static Scheduler& TheScheduler() {
    static Scheduler scheduler;
    return scheduler;
}

void RoutineWait::await_suspend(Routine::Handle handle) {
    Scheduler& scheduler = TheScheduler();
    // Remembers the innermost coroutine, so that Resume goes on there and not at the root. This
    // needs a run in scheduler.current, so a wait works only inside a routine that Resume is
    // running.
    scheduler.current->current = handle;
    // The run now belongs to its wait; who resumed it has no more use for it.
    if (kind == Kind::Frames && amount <= 1) {
        // Counts of zero or less end up here too and wait for the next frame.
        scheduler.nextFrame.emplace_back(std::move(scheduler.current), FrameNumber());
        return;
    }
    Waiting waiting{std::move(scheduler.current), 0, FrameNumber(), std::move(done)};
    switch (kind) {
        case Kind::Frames:
            // Three frames asked for in frame 10 are due in frame 13.
            waiting.due = FrameNumber() + amount;
            scheduler.frames.push(std::move(waiting));
            break;
        case Kind::Seconds:
            waiting.due = TheClock().time + amount;
            scheduler.seconds.push(std::move(waiting));
            break;
        case Kind::RealSeconds:
            waiting.due = TheClock().realTime + amount;
            scheduler.realSeconds.push(std::move(waiting));
            break;
        case Kind::EndOfFrame: scheduler.endOfFrame.push_back(std::move(waiting.run)); break;
        case Kind::Until: scheduler.until.push_back(std::move(waiting)); break;
    }
}

// Returning inner runs it at once in place of the outer routine, and the shared run lets its waits
// and its end find the same RoutineRun.
std::coroutine_handle<> Routine::Nested::await_suspend(Handle outer) {
    inner.promise().run = outer.promise().run;
    inner.promise().outer = outer;
    return inner;
}

// A nested routine gives control back to the one that awaits it. Only the end of the root marks
// the run as stopped, which Resume then sees when control returns to it.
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

void RoutineRun::Resume(Run self) {
    if (stopped || running || !current) return;
    Scheduler& scheduler = TheScheduler();
    // A running routine may start another, so the outer run is set aside here and put back
    // afterwards.
    Run outer = std::exchange(scheduler.current, std::move(self));
    running = true;
    current.resume();
    running = false;
    // Where the run has ended, keep holds it alive while it is taken out of the host's list below;
    // that list might otherwise hold the last reference.
    const Run keep = std::exchange(scheduler.current, std::move(outer));  // none where it waits again

    if (!stopped) return;
    if (root.handle_ && root.handle_.done() && root.handle_.promise().error) Report(*this, root.handle_.promise().error);
    if (host) std::erase_if(host->routines_, [this](const Run& run) { return run.get() == this; });
    root = Routine(nullptr);  // its locals go now
}

void RoutineRun::Stop() {
    if (stopped) return;
    stopped = true;
    const Ref<Component> owner = host;
    // A coroutine can't be destroyed while it runs. One that stops itself goes on to its next wait
    // or its end, and Resume then clears root. Destroying the locals may run other code, so owner,
    // a Ref, is asked again afterwards.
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

static void TakeDue(Queue& queue, double now, std::vector<Run>& due) {
    // A wait of 0 seconds is due in the frame that made it. Pushed back inside the loop it would
    // come to the top again without end, so it is set aside until the loop is over.
    std::vector<Waiting> tooEarly;  // a wait lasts at least until the next frame
    while (!queue.empty() && queue.top().due <= now) {
        Waiting waiting = queue.top();
        queue.pop();
        if (waiting.madeInFrame < FrameNumber()) {
            due.push_back(std::move(waiting.run));
        } else {
            tooEarly.push_back(std::move(waiting));
        }
    }
    for (Waiting& waiting : tooEarly) queue.push(std::move(waiting));
}

static void GoOn(std::vector<Run>& due) {
    const auto comesFirst = [](const Run& a, const Run& b) { return a->number < b->number; };
    if (!std::ranges::is_sorted(due, comesFirst)) std::ranges::stable_sort(due, comesFirst);
    for (Run& run : due) {
        // Asked right before each run, since an earlier one in the list may have stopped it or
        // doomed its host. A run skipped here isn't queued again.
        if (run->stopped || (run->host && run->host->IsDoomed())) continue;
        RoutineRun& plain = *run;
        plain.Resume(std::move(run));
    }
}

void ResumeRoutines() {
    Scheduler& scheduler = TheScheduler();
    std::vector<Run> due = std::move(scheduler.formerDue);
    due.clear();
    // Swapped out first, because runs made in this frame are put back into nextFrame during the
    // loop.
    std::swap(scheduler.nextFrame, scheduler.formerNextFrame);
    for (auto& [run, madeInFrame] : scheduler.formerNextFrame) {
        if (madeInFrame < FrameNumber()) {
            due.push_back(std::move(run));
        } else {
            scheduler.nextFrame.emplace_back(std::move(run), madeInFrame);
        }
    }
    scheduler.formerNextFrame.clear();
    TakeDue(scheduler.frames, FrameNumber(), due);
    TakeDue(scheduler.seconds, TheClock().time, due);
    TakeDue(scheduler.realSeconds, TheClock().realTime, due);
    std::vector<Waiting> until = std::move(scheduler.formerUntil);  // a question may start routines
    std::swap(scheduler.until, until);
    for (Waiting& waiting : until) {
        if (waiting.run->stopped) continue;
        if (waiting.madeInFrame < FrameNumber() && waiting.done()) {
            due.push_back(std::move(waiting.run));
        } else {
            scheduler.until.push_back(std::move(waiting));
        }
    }
    until.clear();
    scheduler.formerUntil = std::move(until);
    // Runs go on only after all queues have been searched, so that different kinds of waits share
    // one starting order.
    GoOn(due);
    due.clear();
    scheduler.formerDue = std::move(due);
}

void ResumeRoutinesAtEnd() {
    // The list is emptied first, so a routine that waits for the end of the frame again is left
    // for the next call.
    std::vector<Run> due = std::exchange(TheScheduler().endOfFrame, {});
    GoOn(due);
}

void ForgetRoutines() {
    Scheduler& scheduler = TheScheduler();
    // Lets go of all waiting runs but keeps the one running now, which may have led to this call.
    // The count goes on, so later routines still sort after earlier ones.
    scheduler = Scheduler{.current = std::move(scheduler.current), .lastNumber = scheduler.lastNumber};
}
