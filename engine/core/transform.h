#pragma once
#include "engine/core/component_base.h"
#include "engine/math/rotation.h"

// Where an object stands. Every object has one; interface objects have a RectTransform, which is one too.
// Setters refuse values that are not finite and keep the former one.
class Transform : public Component {
public:
    Vec3 LocalPosition() const { Refresh(); return position_; }
    Quat LocalRotation() const { Refresh(); return rotation_; }
    Vec3 LocalScale() const { Refresh(); return scale_; }
    Vec3 LocalEuler() const { return ToEuler(LocalRotation()); }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalScale(Vec3 scale);
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }

    Vec3 Position() const { return Vec3(Matrix()[3]); }
    Quat Rotation() const;
    Vec3 Scale() const;  // accumulated, exact only where no turned object is stretched
    Vec3 Euler() const { return ToEuler(Rotation()); }
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetEuler(Vec3 degrees) { SetRotation(FromEuler(degrees)); }

    Vec3 Forward() const { return Rotation() * kForward; }
    Vec3 Up() const { return Rotation() * kUp; }
    Vec3 Right() const { return Rotation() * kRight; }

    void Move(Vec3 by) { SetPosition(Position() + by); }              // along world axes
    void Turn(Vec3 axis, float degrees);                              // about an own axis
    void TurnInWorld(Vec3 axis, float degrees);
    void TurnAround(Vec3 point, Vec3 axis, float degrees);            // moves and turns
    void LookAt(Vec3 point, Vec3 up = kUp);                           // nothing where it already stands there

    const Mat4& Matrix() const;  // from own to world coordinates
    Mat4 InverseMatrix() const;
    Vec3 ToWorld(Vec3 point) const { return TransformPoint(Matrix(), point); }
    Vec3 ToLocal(Vec3 point) const { return TransformPoint(InverseMatrix(), point); }
    Vec3 VectorToWorld(Vec3 vector) const { return TransformDirection(Matrix(), vector); }  // turned and scaled
    Vec3 VectorToLocal(Vec3 vector) const { return TransformDirection(InverseMatrix(), vector); }
    Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }  // turned only
    Vec3 DirectionToLocal(Vec3 direction) const { return glm::inverse(Rotation()) * direction; }

    // Grows when the world matrix has changed since it was last read; whoever keeps a copy compares it.
    unsigned Changes() const { return changes_; }
    static unsigned AllChanges() { return allChanges_; }  // of any transform: nothing moved where it stays
    void MarkMoved();

    // For transforms that lay out their children.
    virtual void OnParentChanged() {}
    virtual void OnChildrenChanged() {}  // one came, went, moved or changed its activity
    virtual void OnPositionSet() {}      // by code, against what WorkOutPlace says
    virtual void OnMoved() {}            // once until its matrix is read again
    void TakeOver(const Transform& former);

    static void Register(ClassInfo& info);
    void OnFieldsChanged() override;

protected:
    // For transforms that work out their place from something else, such as a layout.
    virtual void WorkOutPlace() {}
    void MarkPlaceStale();
    void SetPlace(Vec3 position);  // from WorkOutPlace

private:
    void Refresh() const {
        if (placeStale_) const_cast<Transform*>(this)->RefreshNow();
    }
    void RefreshNow();

    Vec3 position_{0};
    Quat rotation_ = kNoRotation;
    Vec3 scale_{1};
    mutable Mat4 matrix_{1};
    mutable bool matrixStale_ = true;
    bool placeStale_ = false;
    mutable unsigned changes_ = 0;
    inline static unsigned allChanges_ = 0;
};
