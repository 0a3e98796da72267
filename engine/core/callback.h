#pragma once
#include <cstdint>
#include <cstring>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/argument.h"
#include "engine/core/ref.h"

// One listener: an owner and a routine. It dies with its owner, and can be called safely after that.
// Two callbacks of the same owner and method are equal; two lambdas never are.
template <class... Args>
class Callback {
public:
    Callback() = default;

    template <class Owner, class Routine>
        requires std::is_invocable_v<Routine, Args...>
    Callback(Owner* owner, Routine routine) : owner_(AsTracked(owner)), routine_(std::move(routine)) {}

    // A method may leave the arguments out.
    template <class Owner, class Class, class Result, class... Params>
        requires std::is_base_of_v<Class, Owner>
    Callback(Owner* owner, Result (Class::*method)(Params...)) : owner_(AsTracked(owner)) {
        if constexpr (sizeof...(Params) == 0 && sizeof...(Args) > 0) {
            routine_ = [owner, method](Args...) { (owner->*method)(); };
        } else {
            routine_ = [owner, method](Args... args) { (owner->*method)(std::forward<Args>(args)...); };
        }
        static_assert(sizeof method <= sizeof method_);
        std::memcpy(method_, &method, sizeof method);
    }

    bool IsAlive() const { return routine_ && owner_; }
    explicit operator bool() const { return IsAlive(); }
    void operator()(Args... args) const {
        if (!IsAlive()) return;
        const auto routine = routine_;  // the callback may be replaced while it runs
        routine(std::forward<Args>(args)...);
    }
    // For owners that keep the callback in place while it runs.
    void CallInPlace(Args... args) const {
        if (IsAlive()) routine_(std::forward<Args>(args)...);
    }

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.owner_ == b.owner_ && (a.method_[0] || a.method_[1]) && !std::memcmp(a.method_, b.method_, sizeof a.method_);
    }

private:
    template <class Owner>
    static Tracked* AsTracked(Owner* owner) {
        if constexpr (std::is_base_of_v<Tracked, Owner>) {
            return owner;
        } else {
            return dynamic_cast<Tracked*>(owner);
        }
    }

    Ref<Tracked> owner_;
    std::function<void(Args...)> routine_;
    std::uintptr_t method_[2] = {};
};

using ListenerId = int;

// What data can bind to an event: methods by name, kept apart from the listeners that code adds.
struct BoundMethod;

class EventBase {
public:
    const std::vector<BoundMethod>& Bound() const;
    void Bind(BoundMethod method);
    void Unbind();

protected:
    void CallBound(const Argument& passed) const;
    bool IsBound() const { return bound_ != nullptr; }

private:
    std::shared_ptr<const std::vector<BoundMethod>> bound_;  // shared between copies, never changed in place
};

// A list of listeners, called in the order they were added, after those that data has bound.
// It may be changed, and even destroyed, while it is called: what is removed isn't called any more,
// what is added is called from the next time on. A copy takes the bound methods only.
template <class... Args>
class Event : public EventBase {
public:
    Event() = default;
    Event(const Event& other) : EventBase(other) {}
    Event& operator=(const Event& other) {
        EventBase::operator=(other);
        return *this;
    }
    Event(Event&&) noexcept = default;
    Event& operator=(Event&&) noexcept = default;

    ListenerId Add(Callback<Args...> listener) {
        if (!list_) list_ = std::make_shared<List>();
        list_->entries.push_back({++list_->lastId, std::move(listener)});
        return list_->lastId;
    }
    template <class Owner, class Routine>
    ListenerId Add(Owner* owner, Routine routine) {
        return Add(Callback<Args...>(owner, std::move(routine)));
    }

    void Remove(ListenerId id) {
        RemoveIf([&](const Entry& entry) { return entry.id == id; });
    }
    void Remove(const Callback<Args...>& listener) {
        RemoveIf([&](const Entry& entry) { return entry.listener == listener; });
    }
    // One that was added several times stays as often as it isn't removed.
    void RemoveFirst(const Callback<Args...>& listener) {
        bool found = false;
        RemoveIf([&](const Entry& entry) { return !found && (found = entry.listener == listener); });
    }
    template <class Owner, class Routine>
    void Remove(Owner* owner, Routine method) {
        Remove(Callback<Args...>(owner, method));
    }
    // Those that data has bound stay.
    void RemoveAll() {
        RemoveIf([](const Entry&) { return true; });
    }

    bool Has(const Callback<Args...>& listener) const {
        if (!list_) return false;
        for (const Entry& entry : list_->entries) {
            if (entry.id && entry.listener == listener) return true;
        }
        return false;
    }
    bool HasListeners() const {
        if (!list_) return false;
        for (const Entry& entry : list_->entries) {
            if (entry.id && entry.listener) return true;
        }
        return false;
    }

    void operator()(Args... args) const {
        if (IsBound()) {
            if constexpr (sizeof...(Args) == 1 && std::is_constructible_v<Argument, Args...>) {
                CallBound(Argument(args...));
            } else {
                CallBound(Argument());
            }
        }
        const std::shared_ptr<List> list = list_;
        if (!list || list->entries.empty()) return;
        const ListenerId last = list->lastId;
        ++list->calls;
        for (size_t i = 0; i < list->entries.size(); ++i) {
            const Entry& entry = list->entries[i];
            if (entry.id && entry.id <= last) entry.listener.CallInPlace(args...);
        }
        if (--list->calls == 0) Sweep(*list);
    }

private:
    struct Entry {
        ListenerId id = 0;  // 0 once removed
        Callback<Args...> listener;
    };
    struct List {
        std::deque<Entry> entries;  // stays in place while it grows
        ListenerId lastId = 0;
        int calls = 0;  // running now
    };

    template <class Test>
    void RemoveIf(Test test) {
        if (!list_) return;
        for (Entry& entry : list_->entries) {
            if (entry.id && test(entry)) entry.id = 0;
        }
        if (!list_->calls) Sweep(*list_);
    }
    static void Sweep(List& list) {
        std::erase_if(list.entries, [](const Entry& entry) { return !entry.id || !entry.listener; });
    }

    std::shared_ptr<List> list_;
};
