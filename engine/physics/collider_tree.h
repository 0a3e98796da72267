#pragma once
#include <memory>
#include <vector>

#include "engine/physics/collider.h"

// All running colliders, sorted by place. Only engine/physics includes this.
class ColliderTree {
public:
    ColliderTree();
    ~ColliderTree();

    void Add(Collider* collider);
    void Remove(Collider* collider);
    void MarkChanged() {
        changed_ = true;
        ++changes_;
    }
    unsigned Changes() const { return changes_; }
    bool Refresh();  // true when a collider moved, came or went since the last call

    const std::vector<Collider*>& All() const { return all_; }
    void Along(const Ray& ray, float length, std::vector<Collider*>& found);
    void In(const Bounds& bounds, std::vector<Collider*>& found);

private:
    struct Sorted;
    std::unique_ptr<Sorted> sorted_;
    std::vector<Collider*> all_;
    bool changed_ = false;
    unsigned moves_ = 0, changes_ = 0;
};

ColliderTree& TheColliders();
