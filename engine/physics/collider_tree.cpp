/*
 * Finds colliders through a Bullet tree of their bounding boxes and casts rays against what it
 * finds. Colliders enter and leave as they are enabled and disabled; moved ones are brought up to
 * date at the start of a query. The tree only yields candidates by their boxes, and for rays
 * Collider::Cast then decides on the real shape.
 */
#include "engine/physics/collider_tree.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <algorithm>

struct ColliderTree::Sorted {
    btDbvt tree;
    btAlignedObjectArray<const btDbvtNode*> stack;
};

ColliderTree::ColliderTree() : sorted_(std::make_unique<Sorted>()) {}
ColliderTree::~ColliderTree() = default;

ColliderTree& TheColliders() {
    static auto* tree = new ColliderTree;  // outlives every scene
    return *tree;
}

static btDbvtVolume VolumeOf(const Bounds& bounds) {
    return btDbvtVolume::FromMM({bounds.min.x, bounds.min.y, bounds.min.z}, {bounds.max.x, bounds.max.y, bounds.max.z});
}

void ColliderTree::Add(Collider* collider) {
    collider->leaf = sorted_->tree.insert(VolumeOf(collider->WorldBounds()), collider);
    all_.push_back(collider);
    MarkChanged();
}

void ColliderTree::Remove(Collider* collider) {
    // Without a leaf it isn't in the tree, so a second call does nothing.
    if (!collider->leaf) return;
    sorted_->tree.remove(static_cast<btDbvtNode*>(collider->leaf));
    collider->leaf = nullptr;
    std::erase(all_, collider);
    MarkChanged();
}

bool ColliderTree::Refresh() {
    if (!changed_ && moves_ == Transform::AllChanges()) return false;
    // An added collider was already refreshed by Add, and a removed one is no longer in the list.
    // Neither shows in the loop, so the flag carries them into the result.
    bool any = std::exchange(changed_, false);
    for (Collider* collider : all_) {
        if (!collider->Refresh()) continue;
        btDbvtVolume volume = VolumeOf(collider->WorldBounds());
        sorted_->tree.update(static_cast<btDbvtNode*>(collider->leaf), volume);
        any = true;
    }
    moves_ = Transform::AllChanges();
    return any;
}

namespace {
struct Finder : btDbvt::ICollide {
    std::vector<Collider*>& found;
    explicit Finder(std::vector<Collider*>& found) : found(found) {}
    void Process(const btDbvtNode* leaf) override { found.push_back(static_cast<Collider*>(leaf->data)); }
};
}  // namespace

void ColliderTree::Along(const Ray& ray, float length, std::vector<Collider*>& found) {
    Refresh();
    btVector3 inverse;
    unsigned signs[3];
    for (int i = 0; i < 3; ++i) {
        // Stands in for infinity, which times zero would be no number in the box test.
        inverse[i] = ray.direction[i] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / ray.direction[i];
        signs[i] = inverse[i] < 0;
    }
    const btVector3 from(ray.origin.x, ray.origin.y, ray.origin.z), zero(0, 0, 0);
    Finder finder(found);
    // Capped, since kEndless is infinite.
    sorted_->tree.rayTestInternal(sorted_->tree.m_root, from, from, inverse, signs, std::min(length, 1e18f), zero, zero,
                                  sorted_->stack, finder);
}

void ColliderTree::In(const Bounds& bounds, std::vector<Collider*>& found) {
    Refresh();
    Finder finder(found);
    sorted_->tree.collideTV(sorted_->tree.m_root, VolumeOf(bounds), finder);
}

// ---- rays through the scene ----

// Calls `use(hit)`; it answers how far hits still matter.
template <class Use>
static void ForEachHit(const Ray& ray, float length, unsigned layers, Use use) {
    if (!IsFinite(ray.origin) || !IsFinite(ray.direction)) return;
    // Kept between calls to reuse its memory. `use` must therefore cast no rays itself, and two
    // threads must not be in here at once.
    static std::vector<Collider*> near;
    near.clear();
    TheColliders().Along(ray, length, near);
    for (Collider* collider : near) {
        // Layer 2 asks for bit 2, which kSeenLayers leaves out.
        if (!(layers >> collider->object->layer & 1)) continue;
        if (const auto hit = collider->Cast(ray, length)) length = use(*hit);
    }
}

unsigned ColliderChanges() { return TheColliders().Changes(); }

std::optional<RayHit> CastRay(const Ray& ray, float length, unsigned layers) {
    std::optional<RayHit> nearest;
    ForEachHit(ray, length, layers, [&](const RayHit& hit) {
        if (!nearest || hit.distance < nearest->distance) nearest = hit;
        // Shortens the ray for the colliders still to come: after a hit at 5, nothing beyond 5 is
        // looked for.
        return nearest->distance;
    });
    return nearest;
}

std::vector<RayHit> CastRayThrough(const Ray& ray, float length, unsigned layers) {
    std::vector<RayHit> hits;
    ForEachHit(ray, length, layers, [&](const RayHit& hit) {
        hits.push_back(hit);
        // The full length, so that farther hits are still found.
        return length;
    });
    // The tree yields candidates in no order of distance; hits equally far keep the order they
    // were found in.
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    return hits;
}

std::vector<Collider*> CollidersIn(const Bounds& bounds) {
    std::vector<Collider*> found;
    TheColliders().In(bounds, found);
    return found;
}
