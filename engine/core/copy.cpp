// How objects are copied: first all twins are made, then their fields filled, so that references between the
// originals can be pointed at the twins.
#include <algorithm>

#include "engine/core/world_state.h"

// Answers with the twin only while a copy is under way. For a target outside the copied tree it
// returns the original, so outward references stay as they are.
Tracked* CopyOf(Tracked* original) {
    if (auto* component = dynamic_cast<Component*>(original)) return component->twin_ ? component->twin_ : original;
    auto* object = dynamic_cast<SceneObject*>(original);
    return object && object->twin_ ? object->twin_ : original;
}

SceneObject* SceneObject::MakeTwin(std::vector<std::pair<const SceneObject*, SceneObject*>>& twins) const {
    auto* twin = new SceneObject(name_);
    twin->tag = tag;
    twin->layer = layer;
    twin->activeSelf_ = activeSelf_;
    twin->components_.reserve(components_.size());
    for (Component* component : components_) {
        // A doomed component isn't copied, unless the object is doomed as a whole. Its twin_ stays
        // null, which CopyOutside checks for.
        if (component->doomed_ && !doomed_) continue;
        Component* copy = component->twin_ = twin->AddComponent(component->Info());
        copy->enabled_ = component->enabled_;
    }
    twin_ = twin;
    twins.emplace_back(this, twin);
    twin->children_.reserve(children_.size());
    for (SceneObject* child : children_) {
        if (child->doomed_ && !doomed_) continue;
        SceneObject* childTwin = child->MakeTwin(twins);
        childTwin->parent_ = twin;
        twin->children_.push_back(childTwin);
    }
    return twin;
}

static void CopyFields(const Component& from, Component& to) {
    const void* source = &from;
    for (const Field& field : from.Info().Fields()) {
        if (field.isShorthand) continue;
        if (field.get) {
            // Such a field is written through its setter instead of at an offset in the copy.
            field.Reach(const_cast<void*>(source), false, [&](void* value) {
                field.set(&to, value);
                return 0;
            });
        } else {
            field.type->Copy(reinterpret_cast<char*>(&to) + field.offset,
                             static_cast<const char*>(source) + field.offset);
        }
    }
    to.OnCopied(from);
}

SceneObject* SceneObject::CopyOutside() const {
    std::vector<std::pair<const SceneObject*, SceneObject*>> twins;
    SceneObject* copy = MakeTwin(twins);
    for (const auto& [original, twin] : twins) {
        for (Component* component : original->components_) {
            if (component->twin_) CopyFields(*component, *component->twin_);
        }
    }
    // Twins are forgotten only after the last field is filled. One left behind would make a later
    // CopyOf point unrelated copies at this one.
    for (const auto& [original, twin] : twins) {
        original->twin_ = nullptr;
        for (Component* component : original->components_) component->twin_ = nullptr;
    }
    return copy;
}

SceneObject* SceneObject::Copy(SceneObject* parent, Placement placement) const {
    SceneObject* copy = CopyOutside();
    // The copy joins its parent or the world last, so that hooks set off by this find its fields
    // filled.
    if (parent) {
        copy->SetParent(parent, placement);
    } else {
        copy->EnterWorld();
    }
    return copy;
}
