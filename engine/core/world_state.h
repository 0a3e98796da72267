#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

// The running scene as the core sees it. Only engine/core includes this.

// Components that take part in one step of the frame, sorted by class order, then by the order they were made.
// Those that stop running drop out on the next round.
class CallList {
public:
    explicit CallList(class_info::Hook hook) : hook_(hook) {}
    void Add(Component* component);
    void Run(void (Component::*call)());
    void Sort();
    void RemoveGone();
    std::vector<Component*>& Items() { return items_; }

private:
    class_info::Hook hook_;
    std::vector<Component*> items_, added_;
};

struct DelayedCall {
    Ref<Component> component;
    std::string method;
    double due = 0;
    float every = 0;  // 0: once
    long number = 0;
    int madeInFrame = 0;
};

class World {
public:
    std::vector<SceneObject*> roots, kept;
    bool unloading = false;

    CallList starts{class_info::kStart};
    CallList fixedSteps{class_info::kFixedStep};
    CallList updates{class_info::kUpdate};
    CallList lateUpdates{class_info::kLateUpdate};
    std::vector<DelayedCall> calls;

    void AddRoot(SceneObject* object, int index = -1);
    void RemoveRoot(SceneObject* object);
    std::vector<SceneObject*>& RootsOf(const SceneObject* object) { return object->kept_ ? kept : roots; }

    // Life of objects. Each collects first and calls hooks afterwards, since those may change everything.
    void Enter(SceneObject* object);                     // it and all below now belong to the world
    void EnterTogether(const std::vector<SceneObject*>& objects);
    void Activate(const std::vector<SceneObject*>& objects);  // after their flags changed
    void Deactivate(SceneObject* object);
    void BringToLife(Component* component);
    void SwitchOn(Component* component);
    void SwitchOff(Component* component);

    void DoomObject(SceneObject* object);
    void DoomComponent(Component* component);
    void MarkDoomed(SceneObject* object, bool doomed);
    void DestroyDoomed();
    void DestroyTree(SceneObject* object);
    void DestroyComponent(Component* component);
    void DestroyAll(std::vector<SceneObject*>& list);
    void FreeMemory();

    void RunStarts();
    void RunDelayedCalls();

private:
    static void SetActiveFlags(SceneObject* object, std::vector<Component*>& changed, bool active);
    void Release(Component* component);

    std::vector<Ref<SceneObject>> doomedObjects_;
    std::vector<Ref<Component>> doomedComponents_;
    std::vector<SceneObject*> deadObjects_;
    std::vector<Component*> deadComponents_;
};

World& TheWorld();

void ResumeRoutines();         // in the frame's step for them
void ResumeRoutinesAtEnd();
void ForgetRoutines();
void UpdateScenes();           // lets a loaded scene go live
