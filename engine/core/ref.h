#pragma once
#include <functional>
#include <type_traits>
#include <utility>

// What a Ref can follow: scene objects, components, and plain objects that derive from it.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { ForgetRefs(); }

protected:
    // Empties every Ref to this object.
    void ForgetRefs() {
        if (!life_) return;
        life_->alive = false;
        life_->Release();
        life_ = nullptr;
    }

private:
    template <class>
    friend class Ref;

    struct Life {
        int holders = 1;
        bool alive = true;

        void Release() {
            if (--holders == 0) delete this;
        }
    };

    Life* ShareLife() const {
        if (!life_) life_ = new Life;
        ++life_->holders;
        return life_;
    }

    mutable Life* life_ = nullptr;
};

// The only way to keep an object or component beyond a call. Reads as none once the object is gone.
// T may be a component class, a base class or an interface. As a map key it keeps its place after the object's death.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object), life_(object ? TrackedOf(object)->ShareLife() : nullptr) {}
    Ref(const Ref& other) : object_(other.object_), life_(other.life_) { Hold(); }
    Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)), life_(std::exchange(other.life_, nullptr)) {}
    template <class U>
        requires(!std::is_same_v<T, U> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
    ~Ref() { Drop(); }

    Ref& operator=(Ref other) noexcept {
        std::swap(object_, other.object_);
        std::swap(life_, other.life_);
        return *this;
    }

    T* Get() const { return life_ && life_->alive ? object_ : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    operator T*() const { return Get(); }

    // Two Refs are equal when they were made from the same object, alive or not.
    friend bool operator==(const Ref& a, const Ref& b) { return a.life_ == b.life_; }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }
    friend bool operator<(const Ref& a, const Ref& b) { return std::less<>()(a.life_, b.life_); }

    size_t Hash() const { return std::hash<const void*>()(life_); }

private:
    static const Tracked* TrackedOf(const T* object) {
        if constexpr (std::is_base_of_v<Tracked, T>) {
            return object;
        } else {
            return dynamic_cast<const Tracked*>(object);
        }
    }
    void Hold() {
        if (life_) ++life_->holders;
    }
    void Drop() {
        if (life_) life_->Release();
    }

    T* object_ = nullptr;
    Tracked::Life* life_ = nullptr;
};

template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return ref.Hash(); }
};
