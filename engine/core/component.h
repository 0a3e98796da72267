/*
 * Holds the bodies of the component lookups, which need both SceneObject and Component complete. A
 * lookup on one object goes through its components in list order; those below it go depth first,
 * an object before its children, and the scene-wide ones repeat that from each root. The single
 * lookups stop at the first fit and give nullptr without one.
 */
#pragma once
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/register.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/core/transform.h"

inline Component* SceneObject::Get(const ClassInfo& info, int number) const {
    for (Component* component : components_) {
        // The number goes down only on a fit, so 1 skips the first match and returns the second.
        if (component->Info().IsA(info) && number-- == 0) return component;
    }
    return nullptr;
}

template <class T>
T* SceneObject::Get() const {
    for (Component* component : components_) {
        if (T* found = component->As<T>()) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (Component* component : components_) {
        if (T* found = component->As<T>()) all.push_back(found);
    }
    return all;
}

namespace searches {
template <class T>
T* First(const SceneObject& object, bool withInactive) {
    // An inactive object closes its whole branch, and the search finds nothing if it starts on
    // one.
    if (!withInactive && !object.IsActive()) return nullptr;
    if (T* found = object.Get<T>()) return found;
    for (int i = 0; i < object.ChildCount(); ++i) {
        if (T* found = First<T>(*object.Child(i), withInactive)) return found;
    }
    return nullptr;
}

// Appends without emptying the vector, so FindComponents can gather several roots in one.
template <class T>
void All(const SceneObject& object, bool withInactive, std::vector<T*>& all) {
    if (!withInactive && !object.IsActive()) return;
    for (Component* component : object.Components()) {
        if (T* found = component->As<T>()) all.push_back(found);
    }
    for (int i = 0; i < object.ChildCount(); ++i) All(*object.Child(i), withInactive, all);
}
}  // namespace searches

template <class T>
T* SceneObject::GetBelow() const { return searches::First<T>(*this, false); }
template <class T>
T* SceneObject::GetBelowWithInactive() const { return searches::First<T>(*this, true); }
template <class T>
std::vector<T*> SceneObject::GetAllBelow() const {
    std::vector<T*> all;
    searches::All(*this, false, all);
    return all;
}
template <class T>
std::vector<T*> SceneObject::GetAllBelowWithInactive() const {
    std::vector<T*> all;
    searches::All(*this, true, all);
    return all;
}
template <class T>
T* SceneObject::GetNearest() const {
    // Begins with this object itself and, unlike GetBelow, takes no heed of activity.
    for (const SceneObject* object = this; object; object = object->Parent()) {
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

// First or all components of a class on active objects of the scene.
template <class T>
T* FindComponent() {
    for (SceneObject* root : RootObjects()) {
        if (T* found = root->GetBelow<T>()) return found;
    }
    return nullptr;
}
template <class T>
std::vector<T*> FindComponents() {
    std::vector<T*> all;
    for (SceneObject* root : RootObjects()) searches::All(*root, false, all);
    return all;
}
