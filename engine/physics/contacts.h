#pragma once
#include "engine/physics/collider.h"

struct Contact {
    Collider* own;
    Collider* other;
    bool isTrigger;  // one of the two is; else both are solid
};

// Told after each fixed step what the colliders on its own object meet. Components that data knows by name can register
// methods instead, without parameter or with the other object:
//   TriggerBegin TriggerStay TriggerEnd   ContactBegin ContactStay ContactEnd
// Every begin has its end, also when a collider is switched off meanwhile, but not when the other one was destroyed.
class IContactListener {
public:
    virtual ~IContactListener() = default;
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}  // every further step
    virtual void OnContactEnd(const Contact&) {}
};
