#pragma once
#include <string_view>
#include <vector>

#include "engine/core/class_info.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"

class Transform;

namespace registration {
void StartNamed(Component* host, std::string_view name, Routine routine);
}

// Behaviour of a scene object. Include "engine/core/component.h", which has everything a component needs.
//
// Creation and enabling run inside the call that adds the component or activates its object; the start runs at the
// beginning of its first active frame, so whoever made it can set its fields first.
class Component : public Tracked {
public:
    SceneObject* object = nullptr;
    Transform* transform = nullptr;

    // ---- what a class may override; always public ----
    virtual void OnCreate() {}
    virtual void OnEnable() {}      // follows every change of activity in the hierarchy
    virtual void OnStart() {}
    virtual void OnFixedStep() {}   // every 0.02 s of game time
    virtual void OnUpdate() {}      // once a frame
    virtual void OnLateUpdate() {}  // once a frame, after animations
    virtual void OnDisable() {}
    virtual void OnDestroy() {}     // only where OnCreate ran
    virtual void OnFieldsChanged() {}  // data or a curve wrote fields of the running component
    virtual void OnCopied(const Component& /*original*/) {}  // takes along what isn't registered
    virtual void OnPause(bool /*paused*/) {}
    virtual void OnFocus(bool /*focused*/) {}

    // ---- state ----
    bool IsEnabled() const { return enabled_; }       // its own switch
    void SetEnabled(bool enabled);
    bool IsRunning() const { return live_; }          // enabled, on an active object
    bool IsDoomed() const { return doomed_; }
    bool IsCreated() const { return created_; }
    bool HasStarted() const { return started_; }      // no event reaches it earlier
    void Destroy();     // at this frame's destructions
    void DestroyNow();  // its hooks run at once
    const ClassInfo& Info() const { return *info_; }

    template <class T>
    T* As() const;  // this component as a class or an interface, or none

    // ---- short for the object's own ----
    template <class T>
    T* Get() const { return object->Get<T>(); }
    template <class T>
    T* Add() const { return object->Add<T>(); }
    bool Call(const MethodName& name, const Argument& argument = {}) { return info_->Call(this, name, argument); }

    // ---- routines; one on an inactive object is refused ----
    RoutineHandle StartRoutine(Routine routine);
    RoutineHandle StartRoutine(std::string_view method);  // a registered method that is a routine
    void StopRoutine(std::string_view method);
    void StopRoutines();

    // ---- calls by name, which go on while the object is inactive ----
    void CallLater(std::string_view method, float seconds);
    void CallRepeatedly(std::string_view method, float first, float every);  // keeps its mean rate
    void CancelCalls(std::string_view method = {});  // all without a name
    bool HasCalls(std::string_view method) const;

private:
    friend class CallList;
    friend class SceneObject;
    friend class World;
    friend struct RoutineRun;
    friend void registration::StartNamed(Component*, std::string_view, Routine);

    const ClassInfo* info_ = nullptr;
    std::vector<std::shared_ptr<RoutineRun>> routines_;
    mutable Component* twin_ = nullptr;
    unsigned number_ = 0;  // order of making
    bool enabled_ = true;
    bool created_ = false;
    bool live_ = false;
    bool started_ = false;
    bool doomed_ = false;
    bool gone_ = false;
    unsigned char listed_ = 0;  // class_info::Hook: in which lists of the frame it stands
    friend Tracked* CopyOf(Tracked* original);
};

namespace class_info {
int NextCastSlot();
template <class T>
int CastSlot() {
    static const int slot = NextCastSlot();
    return slot;
}
}  // namespace class_info

template <class T>
T* Component::As() const {
    Component* self = const_cast<Component*>(this);
    if constexpr (std::is_same_v<std::remove_const_t<T>, Component>) return self;
    auto& casts = info_->Casts();
    const size_t slot = class_info::CastSlot<T>();
    if (slot >= casts.size()) casts.resize(slot + 8, ClassInfo::kUnknown);
    if (casts[slot] == ClassInfo::kUnknown) {
        T* cast = dynamic_cast<T*>(self);
        casts[slot] = cast ? reinterpret_cast<char*>(cast) - reinterpret_cast<char*>(self) : ClassInfo::kNoCast;
        return cast;
    }
    return casts[slot] == ClassInfo::kNoCast ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(self) + casts[slot]);
}

namespace value_types {
template <class T>
T* Reference<T>::Cast(Tracked* target) {
    if (T* fitting = dynamic_cast<T*>(target)) return fitting;
    if constexpr (!std::is_same_v<T, SceneObject>) {
        if (auto* object = dynamic_cast<SceneObject*>(target)) {
            for (Component* component : object->Components()) {
                if (T* fitting = dynamic_cast<T*>(component)) return fitting;
            }
        }
    } else if (auto* component = dynamic_cast<Component*>(target)) {
        return component->object;
    }
    return nullptr;
}
}  // namespace value_types
