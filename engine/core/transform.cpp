/*
 * Stores position, rotation and scale relative to the parent and works out the world matrix when
 * it is asked for. Setters store the value and call MarkMoved(), which marks this matrix and those
 * below it as stale. Matrix() rebuilds it from the parent's, which is brought up to date on the
 * way, so a stale matrix has stale ones below it. World setters convert into the parent's space
 * and go through the local ones.
 */
#include "engine/core/transform.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/component.h"

static const struct TransformRegistration {
    TransformRegistration() {
        PublishClass(ClassOf<Transform>(), "Transform");
        Transform::Register(ClassOf<Transform>());
    }
} transformRegistration;

void Transform::Register(ClassInfo& info) {
    info.openToContent = true;
    info.AddField({"position", &TypeOf<Vec3>(), registration::OffsetOf<Transform>(&Transform::position_)});
    info.AddField({"rotation", &TypeOf<Quat>(), registration::OffsetOf<Transform>(&Transform::rotation_)});
    info.AddField({"scale", &TypeOf<Vec3>(), registration::OffsetOf<Transform>(&Transform::scale_)});
}

void Transform::OnFieldsChanged() {
    if (!IsFinite(position_)) position_ = Vec3(0);
    if (!IsFinite(scale_)) scale_ = Vec3(1);
    if (!IsFinite(rotation_)) rotation_ = kNoRotation;
    MarkMoved();
}

void Transform::TakeOver(const Transform& former) {
    position_ = former.position_;
    rotation_ = former.rotation_;
    scale_ = former.scale_;
}

void Transform::SetLocalPosition(Vec3 position) {
    if (!IsFinite(position) || (position == position_ && !placeStale_)) return;
    // Pending layout work has to run first; left for later, the next Refresh() would overwrite the
    // position set here.
    Refresh();
    position_ = position;
    OnPositionSet();
    MarkMoved();
}

void Transform::SetLocalRotation(Quat rotation) {
    const float length = glm::length(rotation);
    if (!IsFinite(rotation) || length < 1e-6f) return;
    // Near-unit rotations stay untouched, so that rounding does not turn an equal rotation into a
    // change.
    if (std::abs(length - 1) > 1e-6f) rotation = rotation / length;
    if (rotation == rotation_) return;
    rotation_ = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (!IsFinite(scale) || scale == scale_) return;
    scale_ = scale;
    MarkMoved();
}

static Transform* ParentOf(const Transform& transform) {
    SceneObject* parent = transform.object ? transform.object->Parent() : nullptr;
    return parent ? parent->transform : nullptr;
}

Quat Transform::Rotation() const {
    const Transform* parent = ParentOf(*this);
    return parent ? parent->Rotation() * LocalRotation() : LocalRotation();
}

Vec3 Transform::Scale() const {
    const Transform* parent = ParentOf(*this);
    return parent ? parent->Scale() * LocalScale() : LocalScale();
}

void Transform::SetPosition(Vec3 position) {
    const Transform* parent = ParentOf(*this);
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Transform::SetRotation(Quat rotation) {
    const Transform* parent = ParentOf(*this);
    // World is parent times local, so the parent's rotation is taken off on the left.
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}

// The order of the factors decides: on the right, the turn is about the object's own axis; on the
// left, about a world axis.
void Transform::Turn(Vec3 axis, float degrees) { SetLocalRotation(LocalRotation() * AboutAxis(axis, degrees)); }
void Transform::TurnInWorld(Vec3 axis, float degrees) { SetRotation(AboutAxis(axis, degrees) * Rotation()); }

void Transform::TurnAround(Vec3 point, Vec3 axis, float degrees) {
    const Quat turn = AboutAxis(axis, degrees);
    // With the point at (1, 0, 0), the object at (3, 0, 0) and 180 degrees about y, the offset (2,
    // 0, 0) becomes (-2, 0, 0) and the object lands at (-1, 0, 0).
    SetPosition(point + turn * (Position() - point));
    SetRotation(turn * Rotation());
}

void Transform::LookAt(Vec3 point, Vec3 up) {
    const Vec3 forward = Normalized(point - Position());
    if (forward != Vec3(0)) SetRotation(LookAlong(forward, up));
}

const Mat4& Transform::Matrix() const {
    Refresh();
    if (!matrixStale_) return matrix_;
    Mat4 own = glm::mat4_cast(rotation_);
    // Scaling the columns of the rotation is the same as scaling first and turning after.
    own[0] *= scale_.x;
    own[1] *= scale_.y;
    own[2] *= scale_.z;
    own[3] = Vec4(position_, 1);
    const Transform* parent = ParentOf(*this);
    matrix_ = parent ? parent->Matrix() * own : own;
    matrixStale_ = false;
    return matrix_;
}

Mat4 Transform::InverseMatrix() const {
    const Mat4& matrix = Matrix();
    return glm::determinant(matrix) != 0 ? glm::inverse(matrix) : Mat4(0);  // a scale of 0 has no way back
}

void Transform::MarkMoved() {
    if (matrixStale_) return;  // then everything below is, too
    matrixStale_ = true;
    ++changes_;
    ++allChanges_;
    OnMoved();
    if (!object) return;
    for (int i = 0; i < object->ChildCount(); ++i) object->Child(i)->transform->MarkMoved();
}

void Transform::MarkPlaceStale() {
    placeStale_ = true;
    MarkMoved();
}

void Transform::SetPlace(Vec3 position) {
    if (IsFinite(position)) position_ = position;
}

void Transform::RefreshNow() {
    // Cleared beforehand, so that reading LocalPosition() within WorkOutPlace() does not lead back
    // here.
    placeStale_ = false;
    WorkOutPlace();
}
