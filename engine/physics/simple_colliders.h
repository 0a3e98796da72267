#pragma once
#include "engine/physics/collider.h"

class BoxCollider : public Collider {
public:
    Vec3 Center() const { return center_; }  // in the object's own coordinates
    Vec3 Size() const { return size_; }
    void SetCenter(Vec3 center);
    void SetSize(Vec3 size);

protected:
    Bounds Place() override;
    bool Hit(const Ray& ray, float length, SurfaceHit& hit) override;
    Vec3 Closest(Vec3 to) override;
    std::shared_ptr<btCollisionShape> MakeShape(Vec3 scale) override;

private:
    Vec3 center_{0}, size_{1};
    Mat4 matrix_{1}, inverse_{1};  // of a box from -1 to 1
};

// What is round: all points near enough to a line. Uneven scales count with their largest part.
class RoundCollider : public Collider {
public:
    Vec3 Center() const { return center_; }
    float Radius() const { return radius_; }
    void SetCenter(Vec3 center);
    void SetRadius(float radius);

protected:
    virtual Vec3 HalfLine(float /*radius*/) const { return Vec3(0); }  // from the middle of the line to its end
    Bounds Place() override;
    bool Hit(const Ray& ray, float length, SurfaceHit& hit) override;
    Vec3 Closest(Vec3 to) override;

    Vec3 center_{0};
    float radius_ = 0.5f;

private:
    Vec3 from_{0}, to_{0};
    float reach_ = 0;
};

class SphereCollider : public RoundCollider {
protected:
    std::shared_ptr<btCollisionShape> MakeShape(Vec3 scale) override;
};

enum class Axis { X, Y, Z };
ENUM_NAMES(Axis, X, Y, Z)

class CapsuleCollider : public RoundCollider {
public:
    float Height() const { return height_; }  // with both ends
    Axis Direction() const { return direction_; }
    void SetHeight(float height);
    void SetDirection(Axis direction);

protected:
    Vec3 HalfLine(float radius) const override;
    std::shared_ptr<btCollisionShape> MakeShape(Vec3 scale) override;

private:
    float height_ = 2;
    Axis direction_ = Axis::Y;
};
