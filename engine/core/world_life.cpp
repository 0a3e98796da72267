// How objects and components come to life and go. Hooks may change the scene in any way, so each step collects
// what it concerns first, then calls, and asks again before each call.
#include <algorithm>

#include "engine/core/world_state.h"

// Takes components through their whole life, from entering the world to being freed. Entering
// leads through Activate to BringToLife and SwitchOn, which puts them into the call lists that the
// frame runs. Dooming only marks and queues; DestroyDoomed calls the hooks later, and FreeMemory
// deletes last, so raw pointers held further up the stack stay valid until then. The flags
// active_, created_, live_, started_, doomed_ and gone_ tell each step where a component stands,
// and a hook may change them between two calls.
static bool ComesFirst(const Component* a, const Component* b) { return a->Info().order < b->Info().order; }

// A negative index appends; any other must not exceed the list's size. RootsOf picks the list by
// kept_, so a change of that flag between adding and removing would make RemoveRoot search the
// wrong list.
void World::AddRoot(SceneObject* object, int index) {
    auto& list = RootsOf(object);
    list.insert(index < 0 ? list.end() : list.begin() + index, object);
}

void World::RemoveRoot(SceneObject* object) { std::erase(RootsOf(object), object); }

static void MarkEntered(SceneObject* object, void (*mark)(SceneObject*)) {
    mark(object);
    for (int i = 0; i < object->ChildCount(); ++i) MarkEntered(object->Child(i), mark);
}

void World::Enter(SceneObject* object) { EnterTogether({object}); }

// Marks all the objects before Activate calls the first hook, so that hook already finds the last
// of them in the world. An object that is off itself or sits below an inactive parent is marked
// but not activated.
void World::EnterTogether(const std::vector<SceneObject*>& objects) {
    std::vector<SceneObject*> active;
    for (SceneObject* object : objects) {
        MarkEntered(object, [](SceneObject* each) { each->inWorld_ = true; });
        if (unloading) {  // nothing comes to life any more: it goes with the old scene
            DoomObject(object);
        } else if (object->activeSelf_ && (!object->parent_ || object->parent_->active_)) {
            active.push_back(object);
        }
    }
    Activate(active);
}

// Stops at a branch that already has the wanted state, or that is off by itself when switching on.
// With a parent switched on and a child whose activeSelf_ is false, the child and all below it
// stay inactive and their components aren't collected.
void World::SetActiveFlags(SceneObject* object, std::vector<Component*>& changed, bool active) {
    if (!object->activeSelf_ && active) return;
    if (object->active_ == active) return;
    object->active_ = active;
    changed.insert(changed.end(), object->components_.begin(), object->components_.end());
    for (SceneObject* child : object->children_) SetActiveFlags(child, changed, active);
}

void World::Activate(const std::vector<SceneObject*>& objects) {
    std::vector<Component*> changed;
    for (SceneObject* object : objects) SetActiveFlags(object, changed, true);
    // Equal orders keep the order they were collected in: 0, -5, 0 becomes -5 and then the two
    // zeros as they stood.
    std::ranges::stable_sort(changed, ComesFirst);
    for (Component* component : changed) BringToLife(component);
}

void World::Deactivate(SceneObject* object) {
    std::vector<Component*> changed;
    SetActiveFlags(object, changed, false);
    std::ranges::stable_sort(changed, ComesFirst);
    for (Component* component : changed) {
        // An earlier hook in this loop may have destroyed the component or switched its object on
        // again.
        if (component->gone_ || component->object->active_) continue;
        component->StopRoutines();
        if (component->live_) SwitchOff(component);
    }
}

void World::BringToLife(Component* component) {
    if (component->gone_ || component->doomed_ || !component->object->active_) return;
    if (!component->created_) {
        // Set before the hook, so that a hook which activates its own object again can't run
        // OnCreate twice.
        component->created_ = true;
        component->OnCreate();
    }
    SwitchOn(component);
}

// A component that has started before goes straight back to the frame's lists; a new one waits in
// starts, and RunStarts moves it on. Since live_ is set before OnEnable, a nested call returns at
// once.
void World::SwitchOn(Component* component) {
    if (component->gone_ || component->live_ || !component->enabled_ || !component->object->active_) return;
    component->live_ = true;
    if (component->started_) {
        fixedSteps.Add(component);
        updates.Add(component);
        lateUpdates.Add(component);
    } else {
        starts.Add(component);
    }
    component->OnEnable();
}

void World::SwitchOff(Component* component) {
    if (!component->live_) return;
    component->live_ = false;
    component->OnDisable();
}

// ---- the end ----

void World::MarkDoomed(SceneObject* object, bool doomed) {
    object->doomed_ = doomed;
    for (Component* component : object->components_) component->doomed_ = doomed;
    for (SceneObject* child : object->children_) MarkDoomed(child, doomed);
}

void World::DoomObject(SceneObject* object) {
    if (object->gone_) return;
    doomedObjects_.push_back(object);
    MarkDoomed(object, true);
}

void World::DoomComponent(Component* component) {
    // The transform can't go alone; it is released together with its object in DestroyTree.
    if (component->gone_ || component == component->object->transform) return;
    component->doomed_ = true;
    doomedComponents_.push_back(component);
}

void World::DestroyDoomed() {
    // Each queue is taken away whole before it is walked, so what a hook dooms lands in a fresh
    // one and is met in the next pass.
    while (!doomedObjects_.empty() || !doomedComponents_.empty()) {  // hooks may doom more
        for (const auto& component : std::exchange(doomedComponents_, {})) {
            if (component) DestroyComponent(component);
        }
        for (const auto& object : std::exchange(doomedObjects_, {})) {
            if (object) DestroyTree(object);
        }
    }
}

void World::Release(Component* component) {
    component->gone_ = component->doomed_ = true;
    component->ForgetRefs();
    deadComponents_.push_back(component);
}

// The order is routines, OnDisable, OnDestroy, and OnDestroy comes only where OnCreate has run.
// The component leaves its object's list after the hooks, so they still find it there.
void World::DestroyComponent(Component* component) {
    if (component->gone_) return;
    component->doomed_ = true;
    component->StopRoutines();
    SwitchOff(component);
    if (component->created_ && !component->gone_) component->OnDestroy();
    if (component->gone_) return;  // its own hook went further
    std::erase(component->object->components_, component);
    Release(component);
}

// Runs every hook while the tree is still whole, first the disablings, then the OnDestroy calls,
// and takes it apart only afterwards. Components are collected after Deactivate because its hooks
// may have added or removed some.
void World::DestroyTree(SceneObject* object) {
    if (object->gone_) return;
    MarkDoomed(object, true);
    if (object->active_) Deactivate(object);

    std::vector<Component*> components;
    for (SceneObject* each : object->BelowWithInactive()) {
        components.insert(components.end(), each->components_.begin(), each->components_.end());
    }
    std::ranges::stable_sort(components, ComesFirst);
    for (Component* component : components) {
        component->StopRoutines();
        if (component->created_ && !component->gone_) {
            component->created_ = false;  // once only, whatever the hook does
            component->OnDestroy();
        }
    }
    // A hook may have destroyed this same tree in a nested call. Going on would put its objects
    // into deadObjects_ again, and they would be deleted twice.
    if (object->gone_) return;

    object->Detach();
    for (SceneObject* each : object->BelowWithInactive()) {  // with what the hooks have put there
        for (Component* component : std::exchange(each->components_, {})) {
            if (!component->gone_) Release(component);
        }
        each->gone_ = each->doomed_ = true;
        each->active_ = false;
        each->ForgetRefs();
        deadObjects_.push_back(each);
    }
}

// Ends only when the list is empty, so roots that hooks add meanwhile go too. It relies on each
// destruction taking its root out of the list.
void World::DestroyAll(std::vector<SceneObject*>& list) {
    while (!list.empty()) {
        const std::vector<SceneObject*> roots = list;
        for (SceneObject* root : roots) DestroyTree(root);
    }
}

void World::FreeMemory() {
    if (deadObjects_.empty() && deadComponents_.empty()) return;
    // The lists hold raw pointers and must drop the dead before these are deleted. For the same
    // reason this can't run while a list or a hook is still at work.
    for (CallList* list : {&starts, &fixedSteps, &updates, &lateUpdates}) list->RemoveGone();
    for (Component* component : std::exchange(deadComponents_, {})) delete component;
    for (SceneObject* object : std::exchange(deadObjects_, {})) delete object;
}

// ---- lists of the frame ----

void CallList::Add(Component* component) {
    const bool isStart = hook_ == class_info::kStart;
    // The bit in listed_ prevents duplicates, even for a component switched off and on between two
    // rounds. The start list takes classes without OnStart as well, because RunStarts is what puts
    // them into the other lists.
    if ((component->listed_ & hook_) || (!isStart && !(component->Info().hooks & hook_))) return;
    component->listed_ |= hook_;
    added_.push_back(component);
}

void CallList::Sort() {
    if (added_.empty()) return;
    const auto comesFirst = [](const Component* a, const Component* b) {
        const int first = a->Info().order, second = b->Info().order;
        return first != second ? first < second : a->number_ < b->number_;
    };
    std::ranges::sort(added_, comesFirst);
    const auto middle = items_.insert(items_.end(), added_.begin(), added_.end());
    // Both parts are sorted already, so merging is enough: orders 0, 5 with the new -1, 3 give -1,
    // 0, 3, 5.
    std::inplace_merge(items_.begin(), middle, items_.end(), comesFirst);
    added_.clear();
}

// Closes gaps while it walks: of A, B, C with B no longer live, C moves to place 1 and the size
// becomes 2. What hooks add goes to added_ and joins at the next Sort, so items_ doesn't grow
// under the loop.
void CallList::Run(void (Component::*call)()) {
    Sort();
    size_t kept = 0;
    for (size_t i = 0; i < items_.size(); ++i) {
        Component* component = items_[i];
        if (!component->live_) {
            component->listed_ &= ~hook_;
            continue;
        }
        items_[kept++] = component;
        if (!component->doomed_) (component->*call)();
    }
    items_.resize(kept);
}

void CallList::RemoveGone() {
    const auto gone = [](const Component* component) { return component->gone_; };
    std::erase_if(items_, gone);
    std::erase_if(added_, gone);
}

// What still waits after 100 rounds stays listed for the next call.
void World::RunStarts() {
    // What a start brings to life starts in the same go, but not without end.
    for (int round = 0; round < 100; ++round) {
        starts.Sort();
        const std::vector<Component*> ready = std::exchange(starts.Items(), {});
        if (ready.empty()) return;
        // Cleared for all before the first hook, so that a component switched off and on by
        // another's OnStart can be listed again; started_ keeps it from starting twice.
        for (Component* component : ready) component->listed_ &= ~class_info::kStart;
        for (Component* component : ready) {
            if (!component->live_ || component->doomed_ || component->started_) continue;
            component->started_ = true;
            fixedSteps.Add(component);
            updates.Add(component);
            lateUpdates.Add(component);
            if (component->Info().hooks & class_info::kStart) component->OnStart();
        }
    }
}
