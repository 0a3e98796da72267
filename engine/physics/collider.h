#pragma once
#include <limits>
#include <memory>
#include <optional>

#include "engine/core/component.h"
#include "engine/math/shapes.h"

class btCollisionShape;
class Collider;

struct RayHit {
    Ref<Collider> collider;
    Vec3 point{0};
    Vec3 normal{0};  // of the surface that was hit
    float distance = 0;
};

inline constexpr float kEndless = std::numeric_limits<float>::infinity();

// A shape that rays, the pointer and other colliders meet. It is where its object is, at once.
class Collider : public Component {
public:
    bool isTrigger = false;  // others pass through it; notices only

    const Bounds& WorldBounds();  // the box along the world's axes that holds it
    Vec3 ClosestPoint(Vec3 to);   // the point itself where it is inside
    bool Contains(Vec3 point);

    // A ray against this collider only, whatever its layer. One that starts inside doesn't hit it.
    std::optional<RayHit> Cast(const Ray& ray, float length = kEndless);

    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override { MarkChanged(); }

    // ---- for engine/physics ----
    bool Refresh();  // true when it stands or looks otherwise than before
    std::shared_ptr<btCollisionShape> MakeShape() { return MakeShape(shapeScale_); }
    unsigned Version() const { return version_; }
    void* leaf = nullptr;  // its place in the tree that rays search

protected:
    struct SurfaceHit {
        float distance = kEndless;
        Vec3 normal{0};
    };
    void MarkChanged();

    // All in world coordinates, after Place() has run.
    virtual Bounds Place() = 0;
    virtual bool Hit(const Ray& ray, float length, SurfaceHit& hit) = 0;
    virtual Vec3 Closest(Vec3 to) = 0;
    virtual std::shared_ptr<btCollisionShape> MakeShape(Vec3 scale) = 0;  // for contacts

private:
    Bounds bounds_;
    Vec3 shapeScale_{1};
    unsigned moves_ = 0, version_ = 0;
    bool changed_ = true;
};

// ---- rays through the scene ----

unsigned ColliderChanges();  // grows when one comes, goes or gets another shape; Transform::AllChanges() tells of moves

inline constexpr int kUnseenLayer = 2;
inline constexpr unsigned kAllLayers = ~0u;
inline constexpr unsigned kSeenLayers = kAllLayers & ~(1u << kUnseenLayer);

// Layers are a bit each. Triggers are hit, too.
std::optional<RayHit> CastRay(const Ray& ray, float length = kEndless, unsigned layers = kSeenLayers);
std::vector<RayHit> CastRayThrough(const Ray& ray, float length = kEndless,
                                   unsigned layers = kSeenLayers);  // nearest first
std::vector<Collider*> CollidersIn(const Bounds& bounds);           // whose own bounds meet it
