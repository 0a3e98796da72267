/*
 * Builds and rearranges the tree of scene objects and keeps each object's state in step with the
 * world. An object is put together outside the world and enters it afterwards, through EnterWorld
 * or by being hung below a parent that is already in it. activeSelf_ is the object's own setting,
 * while active_ also depends on the parents above and on being in the world. Changes among
 * children are reported to the parent's transform. Searches walk the tree depth first, and
 * messages go to a list gathered beforehand, because a receiver may change the tree.
 */
#include "engine/core/scene_object.h"

#include <algorithm>

#include "engine/core/world_state.h"

SceneObject::SceneObject(std::string name) : name_(std::move(name)) {}

SceneObject::~SceneObject() = default;

SceneObject* SceneObject::CreateOutside(std::string name, SceneObject* parent) {
    // Below an interface object everything is one.
    return CreateOutside(std::move(name), parent, parent ? parent->transform->Info() : ClassOf<Transform>());
}

// The transform has to be the first component, since SetParent reads position, scale and rotation
// through it. If the parent is in the world, SetParent also brings the new object in.
SceneObject* SceneObject::CreateOutside(std::string name, SceneObject* parent, const ClassInfo& transform) {
    auto* object = new SceneObject(std::move(name));
    object->AddComponent(transform);
    if (parent) object->SetParent(parent);
    return object;
}

SceneObject* SceneObject::Create(std::string name, SceneObject* parent) {
    SceneObject* object = CreateOutside(std::move(name), parent);
    // With a parent, SetParent has already settled whether the object is in the world; below an
    // outside parent it stays outside.
    if (!parent) object->EnterWorld();
    return object;
}

void SceneObject::EnterWorld() {
    // A child can't enter by itself; it comes in together with its parent.
    if (inWorld_ || parent_) return;
    TheWorld().AddRoot(this);
    TheWorld().Enter(this);
}

void SceneObject::KeepAcrossScenes() {
    if (kept_ || !inWorld_) return;
    // Only roots can be kept, so a child is first cut loose, without changing its place in the
    // world.
    if (parent_) SetParent(nullptr, Placement::KeepWorld);
    // The object leaves the roots while kept_ still has its old value and is added again under the
    // new one.
    TheWorld().RemoveRoot(this);
    kept_ = true;
    TheWorld().AddRoot(this);
}

void SceneObject::SetLayerBelow(int newLayer) {
    layer = newLayer;
    for (SceneObject* child : children_) child->SetLayerBelow(newLayer);
}

// ---- hierarchy ----

SceneObject* SceneObject::Child(std::string_view name) const {
    const auto found = std::ranges::find(children_, name, &SceneObject::name_);
    return found == children_.end() ? nullptr : *found;
}

// Walks upwards from this object, so an object counts as below itself, and a null `other` gives
// false. SetParent relies on this to refuse loops.
bool SceneObject::IsBelow(const SceneObject* other) const {
    for (const SceneObject* object = this; object; object = object->parent_) {
        if (object == other) return true;
    }
    return false;
}

int SceneObject::SiblingIndex() const {
    const auto& siblings = parent_ ? parent_->children_ : TheWorld().RootsOf(this);
    return int(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent_ && !inWorld_) return;
    auto& siblings = parent_ ? parent_->children_ : TheWorld().RootsOf(this);
    const auto at = std::ranges::find(siblings, this);
    if (at == siblings.end()) return;
    // Any index is allowed: MoveToLast passes INT32_MAX and ends up at size - 1.
    index = std::clamp(index, 0, int(siblings.size()) - 1);
    const auto to = siblings.begin() + index;
    if (to == at) return;
    // Rotating only the stretch between both places keeps the others in order. With A B C D,
    // moving D to 1 gives A D B C; moving B to 3 gives A C D B.
    if (to < at) {
        std::rotate(to, at, at + 1);
    } else {
        std::rotate(at, at + 1, to + 1);
    }
    if (parent_) parent_->transform->OnChildrenChanged();
}

void SceneObject::MoveToLast() { SetSiblingIndex(INT32_MAX); }

// Only cuts the link to the parent or the root list. inWorld_, active_ and kept_ keep their
// values, and the caller has to settle them.
void SceneObject::Detach() {
    if (parent_) {
        SceneObject* parent = std::exchange(parent_, nullptr);
        std::erase(parent->children_, this);
        if (!parent->gone_) parent->transform->OnChildrenChanged();
    } else if (inWorld_) {
        TheWorld().RemoveRoot(this);
    }
}

void SceneObject::SetParent(SceneObject* parent, Placement placement) {
    if (parent == parent_ && (parent || inWorld_)) return;
    if (gone_ || (parent && (parent->gone_ || parent->IsBelow(this)))) {
        LogError("SceneObject: ", name_, " can't be moved below ", parent ? parent->name_ : "the scene");
        return;
    }
    // Read before Detach, because these values depend on the parents above, which are about to
    // change.
    const Vec3 position = transform->Position(), scale = transform->Scale();
    const Quat rotation = transform->Rotation();

    World& world = TheWorld();
    Detach();
    // Cleared only after Detach, which must still find the object under its old flag, and before
    // AddRoot, so that it joins the ordinary roots.
    kept_ = false;
    parent_ = parent;
    if (parent) {
        parent->children_.push_back(this);
        parent->transform->OnChildrenChanged();
    } else if (inWorld_) {
        world.AddRoot(this);
    }
    transform->MarkMoved();
    transform->OnParentChanged();

    if (placement == Placement::KeepWorld) {
        const Vec3 above = parent ? parent->transform->Scale() : Vec3(1);
        transform->SetRotation(rotation);
        // The local scale is the old one divided by the new parent's, axis by axis: 2 below a
        // parent of 4 becomes 0.5. Where the parent's scale is 0 the axis gets 1, which avoids
        // dividing by zero.
        transform->SetLocalScale({above.x ? scale.x / above.x : 1, above.y ? scale.y / above.y : 1,
                                  above.z ? scale.z / above.z : 1});
        transform->SetPosition(position);
    }

    // Doom follows the new parent: below a doomed one the object is doomed too, and moving to the
    // root or below one that isn't lifts it.
    const bool doomed = parent && parent->doomed_;
    if (doomed != doomed_) world.MarkDoomed(this, doomed);
    if (parent && parent->inWorld_ && !inWorld_) return world.Enter(this);
    // Recomputed from the new parent, and the world is told only if the result differs from
    // active_, so a move between two active parents causes no activation or deactivation.
    const bool active = inWorld_ && activeSelf_ && (!parent || parent->active_);
    if (active && !active_) world.Activate({this});
    if (!active && active_) world.Deactivate(this);
}

// ---- activity ----

void SceneObject::SetActive(bool active) {
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    if (parent_) parent_->transform->OnChildrenChanged();
    // Below an inactive parent, or outside the world, only activeSelf_ changes; there is nothing
    // to switch on or off yet.
    if (!inWorld_ || (parent_ && !parent_->active_)) return;
    if (active) {
        TheWorld().Activate({this});
    } else {
        TheWorld().Deactivate(this);
    }
}

// ---- components ----

Component* SceneObject::AddComponent(const ClassInfo& info) {
    if (!info.make) {
        LogError("SceneObject: ", info.name, " can't be made by itself");
        return nullptr;
    }
    // A class may demand a certain kind of transform. It is added first, by a nested call that
    // replaces the present one, so the component finds the right place when it is made.
    if (info.place && !transform->Info().IsA(*info.place)) AddComponent(*info.place);
    static unsigned number = 0;
    Component* component = info.make();
    component->object = this;
    component->info_ = &info;
    // Counts up from 1 over the components of all objects, so a lower number means made earlier.
    component->number_ = ++number;
    component->doomed_ = doomed_;

    auto* place = dynamic_cast<Transform*>(component);
    if (place && transform) {  // an interface object's place takes over from the plain one
        Transform* former = transform;
        // The new transform takes over the former one's slot in components_, so the order of
        // components stays. The former is off the list before it is destroyed.
        place->TakeOver(*former);
        *std::ranges::find(components_, static_cast<Component*>(former)) = component;
        TheWorld().DestroyComponent(former);
    } else {
        components_.push_back(component);
    }
    if (place) {
        transform = place;
        // Each component keeps its own pointer to the transform; without this loop they would
        // still point to the former one.
        for (Component* other : components_) other->transform = place;
    }
    component->transform = transform;
    // Comes last, when object, transform and list are complete, because the component may use them
    // as soon as it lives.
    if (active_) TheWorld().BringToLife(component);
    return component;
}

// ---- searches ----

static void Collect(const SceneObject* object, bool withInactive, std::vector<SceneObject*>& all) {
    // An inactive object ends the search of its whole branch, since nothing below it can be
    // active.
    if (!withInactive && !object->IsActive()) return;
    all.push_back(const_cast<SceneObject*>(object));
    for (int i = 0; i < object->ChildCount(); ++i) Collect(object->Child(i), withInactive, all);
}

std::vector<SceneObject*> SceneObject::Below() const {
    std::vector<SceneObject*> all;
    Collect(this, false, all);
    return all;
}

std::vector<SceneObject*> SceneObject::BelowWithInactive() const {
    std::vector<SceneObject*> all;
    Collect(this, true, all);
    return all;
}

// Depth first, starting with the object itself; with several of the same name the first in child
// order wins.
static SceneObject* Named(const SceneObject* object, std::string_view name, bool withInactive) {
    if (!withInactive && !object->IsActive()) return nullptr;
    if (object->Name() == name) return const_cast<SceneObject*>(object);
    for (int i = 0; i < object->ChildCount(); ++i) {
        if (SceneObject* found = Named(object->Child(i), name, withInactive)) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::Find(std::string_view name) const { return Named(this, name, false); }
SceneObject* SceneObject::FindWithInactive(std::string_view name) const { return Named(this, name, true); }

std::vector<SceneObject*> RootObjects() {
    std::vector<SceneObject*> all = TheWorld().roots;
    all.insert(all.end(), TheWorld().kept.begin(), TheWorld().kept.end());
    return all;
}

// Goes through the ordinary roots before the kept ones, so a name found in both comes from the
// ordinary ones.
static SceneObject* FirstOf(std::string_view name, bool withInactive) {
    for (const auto* list : {&TheWorld().roots, &TheWorld().kept}) {
        for (SceneObject* root : *list) {
            if (SceneObject* found = Named(root, name, withInactive)) return found;
        }
    }
    return nullptr;
}

SceneObject* FindObject(std::string_view name) { return FirstOf(name, false); }
SceneObject* FindObjectWithInactive(std::string_view name) { return FirstOf(name, true); }

SceneObject* FindWithTag(std::string_view tag) {
    for (SceneObject* root : RootObjects()) {
        for (SceneObject* object : root->Below()) {
            if (object->tag == tag) return object;
        }
    }
    return nullptr;
}

// ---- messages ----

bool SceneObject::SendMessage(const MethodName& name, const Argument& argument) { return Call(name, argument, true); }
bool SceneObject::CallByName(const MethodName& name, const Argument& argument) { return Call(name, argument, false); }

bool SceneObject::Call(const MethodName& name, const Argument& argument, bool asMessage) {
    if (!active_) return false;
    bool answered = false;
    const std::vector<Component*> receivers = components_;  // a receiver may add or remove some
    for (Component* component : receivers) {
        // A component removed by an earlier receiver is marked gone_ and skipped; one added
        // meanwhile isn't in the copied list and misses this call. `|=` calls every receiver, even
        // after one has answered.
        if (!component->gone_) answered |= component->info_->Call(component, name, argument, asMessage);
    }
    return answered;
}

bool SceneObject::SendUpwards(const MethodName& name, const Argument& argument) {
    bool answered = false;
    // The line is fixed before the first call, so a receiver that moves objects doesn't change who
    // is asked. A Ref to an object destroyed on the way tests false.
    std::vector<Ref<SceneObject>> line;
    for (SceneObject* object = this; object; object = object->parent_) line.push_back(object);
    for (const auto& object : line) {
        if (object) answered |= object->SendMessage(name, argument);
    }
    return answered;
}

bool SceneObject::Broadcast(const MethodName& name, const Argument& argument) {
    bool answered = false;
    std::vector<Ref<SceneObject>> all;
    // Objects inactive at the start are left out here; those switched off by an earlier receiver
    // are turned away in Call.
    for (SceneObject* object : Below()) all.push_back(object);
    for (const auto& object : all) {
        if (object) answered |= object->SendMessage(name, argument);
    }
    return answered;
}

// ---- life ----

void SceneObject::Destroy() { TheWorld().DoomObject(this); }
void SceneObject::DestroyNow() { TheWorld().DestroyTree(this); }

std::string SceneObject::Path() const { return (parent_ ? parent_->Path() : std::string()) + "/" + name_; }

REGISTER_RECORD(SceneObject, METHOD(SetActive), METHOD(Destroy), METHOD(MoveToFirst), METHOD(MoveToLast),
                OPEN_TO_CONTENT);
