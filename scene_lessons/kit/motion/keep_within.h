#pragma once
#include <vector>

#include "engine/physics/collider.h"

// Takes its object back into boxes and to within a distance, once all others have moved it.
class KeepWithinBounds : public Component {
public:
    std::vector<Ref<Collider>> bounds;  // into the box around each of them, one after another
    bool useBoundsOnly = true;          // false: the boxes don't count
    Ref<Transform> centre;              // none: the distance doesn't
    float maxDist = 10;

    void CheckDistance();
    void CheckPosition();
    void PutOnBounds(Collider* collider);

    void OnLateUpdate() override;
};

// Stands in older scenes and holds nothing back.
class KeepWithinDistance : public Component {
public:
    Ref<Transform> origin;  // without one the component goes
    Ref<Transform> target;

    void OnStart() override;
};
