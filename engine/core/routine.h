#pragma once
#include <atomic>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/core/ref.h"

class Component;
struct RoutineRun;

// A function that goes on over several frames:
//
//   Routine Panel::Open() {
//       co_await Seconds(0.5f);
//       Show();
//   }
//
// Started with StartRoutine() of a component, its first stretch runs inside that call. It ends when the
// component's object is deactivated or destroyed. Take parameters by value, never use lambdas with captures.
// A routine that is hosted by another component than its own must be static and hold Refs.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_) handle_.destroy();
    }

    // Awaited by another routine, it runs as a part of that one.
    struct Nested;
    Nested operator co_await() const;

private:
    friend struct RoutineRun;
    explicit Routine(Handle handle) : handle_(handle) {}
    Handle handle_;
};

// What a routine can wait for.
struct RoutineWait {
    enum class Kind { Frames, Seconds, RealSeconds, EndOfFrame, Until };
    Kind kind = Kind::Frames;
    double amount = 1;
    std::function<bool()> done;

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle);
    void await_resume() const {}
};

inline RoutineWait NextFrame() { return {}; }
inline RoutineWait Frames(int count) { return {RoutineWait::Kind::Frames, double(count)}; }
inline RoutineWait Seconds(float seconds) { return {RoutineWait::Kind::Seconds, seconds}; }
inline RoutineWait RealSeconds(float seconds) { return {RoutineWait::Kind::RealSeconds, seconds}; }
inline RoutineWait EndOfFrame() { return {RoutineWait::Kind::EndOfFrame}; }  // after drawing

// GCC 12 destroys a lambda that is written inside a co_await expression twice. One that captures more than plain values
// therefore needs a name:  const auto isThere = [load] { return load->IsDone(); };  co_await Until(isThere);
template <class Lambda>
constexpr bool kMayStandInAwait = std::is_lvalue_reference_v<Lambda> || std::is_trivially_destructible_v<Lambda>;

// Asked once a frame, from the next frame on.
template <class Done>
RoutineWait Until(Done&& done) {
    static_assert(kMayStandInAwait<Done>, "give the lambda a name before the line that waits");
    return {RoutineWait::Kind::Until, 0, done};
}

struct Routine::promise_type {
    RoutineRun* run = nullptr;
    Handle outer;  // who awaits this one
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() { return {}; }
    struct Final {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle handle) noexcept;
        void await_resume() noexcept {}
    };
    Final final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
};

struct Routine::Nested {
    Handle inner;

    bool await_ready() const { return !inner || inner.done(); }
    std::coroutine_handle<> await_suspend(Handle outer);
    void await_resume() const {
        if (inner && inner.promise().error) std::rethrow_exception(inner.promise().error);
    }
};

inline Routine::Nested Routine::operator co_await() const { return {handle_}; }

// Tells of a started routine and stops it.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineRun> run) : run_(std::move(run)) {}
    bool IsRunning() const;
    void Stop();

private:
    std::weak_ptr<RoutineRun> run_;
};

// One started routine; the frame owns the list of them.
struct RoutineRun : std::enable_shared_from_this<RoutineRun> {
    Routine root;
    std::string name;        // when it was started by name
    Ref<Component> host;
    Routine::Handle current;  // the innermost one, where it goes on
    long number = 0;          // routines go on in the order they were started
    bool running = false;
    bool stopped = false;

    RoutineRun(Routine routine, Component* host);
    void Resume(std::shared_ptr<RoutineRun> self);
    void Stop();
};

// Work on another thread; its result arrives in the routines' part of a later frame:
//   const auto decode = [bytes] { return DecodePicture(bytes); };
//   const Picture picture = co_await InBackground<Picture>(decode);
// The work must not touch scene objects.
void RunInBackground(std::function<void()> work);

template <class Result>
struct BackgroundWork {
    struct State {
        std::atomic<bool> done = false;
        std::optional<Result> result;
        std::exception_ptr error;
    };
    std::shared_ptr<State> state;
    RoutineWait wait;

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) { wait.await_suspend(handle); }
    Result await_resume() {
        if (state->error) std::rethrow_exception(state->error);
        return std::move(*state->result);
    }
};

template <class Result, class Work>
BackgroundWork<Result> InBackground(Work&& work) {
    static_assert(kMayStandInAwait<Work>, "give the lambda a name before the line that waits");
    auto state = std::make_shared<typename BackgroundWork<Result>::State>();
    RunInBackground([state, work]() mutable {
        try {
            state->result.emplace(work());
        } catch (...) {
            state->error = std::current_exception();
        }
        state->done = true;
    });
    const auto isDone = [state] { return state->done.load(); };
    return {state, Until(isDone)};
}
