#pragma once
#include <vector>

#include "engine/physics/collider.h"

// Triangles as a collider, or the convex hull around them. Only their front sides are hit. Unless it is given some, it
// takes those of the mesh beside it.
class MeshCollider : public Collider {
public:
    MeshCollider();
    ~MeshCollider() override;

    // Three corners a triangle, clockwise for whoever sees its front.
    void SetTriangles(std::vector<Vec3> vertices, std::vector<uint32_t> corners);
    bool IsConvex() const { return convex_; }
    void SetConvex(bool convex);

    void OnStart() override;
    void OnCopied(const Component& original) override;

protected:
    Bounds Place() override;
    bool Hit(const Ray& ray, float length, SurfaceHit& hit) override;
    Vec3 Closest(Vec3 to) override;
    std::shared_ptr<btCollisionShape> MakeShape(Vec3 scale) override;

private:
    struct Shape;  // shared between copies
    static std::shared_ptr<const Shape> MakeHull(const Shape& around);
    void TakeFromMesh();

    std::shared_ptr<const Shape> triangles_, hull_;
    const Shape* TheShape() const { return convex_ ? hull_.get() : triangles_.get(); }

    bool convex_ = false, isGiven_ = false;
    unsigned taken_ = 0;  // state of the mesh it took
    Mat4 inverse_{1};
};
