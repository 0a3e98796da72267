/*
 * Draws handles around a target and turns drags on them into moves, turns and scalings. OnUpdate
 * picks the handle under the pointer and, on a press, starts the routine TransformSelected, which
 * changes the target frame by frame until the button is released. OnLateUpdate then takes up the
 * target's new place and rebuilds shapes and mesh if the Look differs. Picking, dragging and
 * drawing share nearAxis, planeAxis, translatingType and isTransforming. The pointer is tested
 * against the shapes of the last rebuild, so what can be grabbed is what was drawn.
 */
#include "authoring/model_editor/transform_gizmo.h"

#include "engine/platform/input.h"
#include "engine/ui/events.h"
#include "lesson_scene/camera/main_camera.h"

REGISTER_COMPONENT(TransformEditorGizmoHandler, FIELD(myCamera), FIELD(myTarget), FIELD(transformType), FIELD(space));

using Gizmo = TransformEditorGizmoHandler;
using Axis = Gizmo::Axis;

// When two handles are equally near, IsNear keeps the earlier one in this order.
static constexpr Axis kAxes[] = {Axis::X, Axis::Y, Axis::Z};

// Goes round X, Y, Z, X. Applied once and twice it gives the two axes that are perpendicular to
// the given one.
static Axis After(Axis axis) { return axis == Axis::X ? Axis::Y : axis == Axis::Y ? Axis::Z : Axis::X; }

// None and Any have no direction and give zero, so a drag with Any must take its direction from
// the camera, as RotateTarget and ScaleTarget do.
Vec3 Gizmo::AxisInfo::Direction(Axis axis) const {
    switch (axis) {
        case Axis::X: return xDirection;
        case Axis::Y: return yDirection;
        case Axis::Z: return zDirection;
        default: return Vec3(0);
    }
}

// ---- life ----

void Gizmo::OnCreate() {
    // A camera that was set beforehand is kept.
    if (!myCamera) myCamera = QelMainCameraManager::GetMainCamera();
    if (!myCamera) myCamera = Camera::Main();
    drawn_ = SceneObject::Create("TransformGizmo")->Add<MeshRenderer>();
    drawn_->castsShadows = drawn_->receivesShadows = false;
    drawn_->mesh = std::make_shared<Mesh>();
    drawn_->SetMaterial(std::make_shared<Material>("Custom/OnTop"));
}

// Being switched off can cut a drag short, before its routine reaches LetGo. The routine is
// stopped first, so that it can't go on with the state that LetGo has just cleared.
void Gizmo::OnEnable() {
    StopRoutines();
    LetGo();
    if (drawn_) drawn_->object->SetActive(true);
}

// The handles are an object of their own, so they don't vanish along with this one unless told to.
void Gizmo::OnDisable() {
    if (drawn_) drawn_->object->SetActive(false);
}

void Gizmo::OnDestroy() {
    if (drawn_) drawn_->object->Destroy();
}

void Gizmo::OnUpdate() {
    // Not during a drag: the handle stays chosen even when the pointer leaves it.
    if (!isTransforming) SetNearAxis();
    // Before the drag starts, since TransformSelected lays its plane through this point.
    SetPivotPoint();
    if (!isTransforming && nearAxis != Axis::None && Input().mouse.left.pressed) StartRoutine(TransformSelected());
}

void Gizmo::OnLateUpdate() {
    // Once more, because the target may have moved since OnUpdate.
    SetPivotPoint();
    SetAxisInfo();
    // Without a target or camera this stays at its defaults. It then differs from the last one
    // drawn, so the handles are cleared once.
    Look look;
    if (myTarget && myCamera) {
        look = {myCamera->ViewMatrix(), myCamera->ProjectionMatrix(), axisInfo,       transformType,    translatingType,
                nearAxis,               planeAxis,                    isTransforming, totalScaleAmount, totalRotationAmount};
    }
    // Whatever the shapes or colours newly come to depend on has to be part of Look, or a change
    // in it alone won't cause a redraw.
    if (look == look_) return;
    look_ = look;
    // Makes SetNearAxis test again even if the pointer rests, since a handle may have moved under
    // it.
    shapesChanged_ = true;
    SetLines();
    Draw();
}

void Gizmo::SetPivotPoint() {
    if (myTarget) pivotPoint = myTarget->Position();
}

// ---- sizes ----

bool Gizmo::Contains(TransformType mode, TransformType type) const {
    // All includes scaling just in local space: scaling goes along the target's own axes, and
    // handles along the world's would show the wrong ones.
    return mode == type || (mode == TransformType::All && (type != TransformType::Scale || IsLocal()));
}

// Growing with the distance keeps the handles equally large on the screen. A target 10 away gives
// 10 * 0.5 = 5 with the default adjustment, so a handle of 0.25 becomes 1.25 long. The lower limit
// matters to RotateTarget, which divides by this.
float Gizmo::GetDistanceMultiplier() const {
    if (!myTarget || !myCamera) return 0;
    if (myCamera->orthographic) return std::max(2 * myCamera->orthographicSize, 0.01f);
    return std::max(Distance(pivotPoint, myCamera->transform->Position()), 0.01f) * handleSizeAdjustment;
}

float Gizmo::GetHandleLength(TransformType type, Axis axis) const {
    float length = handleLength * GetDistanceMultiplier();
    // Different lengths keep the handles apart when they are shown together: by default 0.25 for
    // moving, 0.35 for turning and 0.4 for scaling, times the distance multiplier. This asks for
    // transformType and not ActiveMode(), so lengths don't jump when a drag begins.
    if (transformType == TransformType::All) {
        length *= type == TransformType::Scale    ? allScaleHandleLengthMultiplier
                  : type == TransformType::Rotate ? allRotateHandleLengthMultiplier
                                                  : allMoveHandleLengthMultiplier;
    }
    // The handle that is dragged to scale follows the pointer, and a uniform scaling stretches all
    // three.
    const bool isStretched = isTransforming && type == TransformType::Scale && (axis == nearAxis || nearAxis == Axis::Any);
    return isStretched ? length + totalScaleAmount : length;
}

void Gizmo::SetAxisInfo() {
    // The defaults of AxisInfo are the world's axes.
    axisInfo = {.pivot = pivotPoint};
    if (myTarget && IsLocal()) axisInfo = {pivotPoint, myTarget->Right(), myTarget->Up(), myTarget->Forward()};
}

// ---- shapes ----

void Gizmo::SetLines() {
    // Emptied before the check below, so that neither the mesh nor the picking keeps shapes of a
    // target that is gone.
    for (AxisVectors* each : {&handleLines, &handlePlanes, &handleTriangles, &handleSquares, &circlesLines}) {
        for (Axis axis : {Axis::X, Axis::Y, Axis::Z, Axis::Any}) (*each)[axis].points.clear();
    }
    if (!myTarget || !myCamera) return;
    // During a drag ActiveMode() is the type being dragged, so the other handles disappear until
    // it ends.
    const bool moves = Contains(ActiveMode(), TransformType::Move), scales = Contains(ActiveMode(), TransformType::Scale);
    if (moves || scales) SetHandleLines();
    if (moves) SetHandlePlanes();
    if (moves) SetHandleTriangles();
    if (scales) SetHandleSquares();
    if (Contains(ActiveMode(), TransformType::Rotate)) SetCircles();
}

void Gizmo::SetHandleLines() {
    const bool moves = Contains(ActiveMode(), TransformType::Move);
    for (Axis axis : kAxes) {
        // Moving and scaling share these lines. When both are shown, the lines end at the arrow
        // heads and the boxes stand further out.
        const float length = GetHandleLength(moves ? TransformType::Move : TransformType::Scale, axis);
        handleLines[axis].AddBar(pivotPoint, pivotPoint + axisInfo.Direction(axis) * length, axisInfo.Direction(After(axis)),
                                 axisInfo.Direction(After(After(axis))), handleWidth * GetDistanceMultiplier());
    }
}

// In the corner that faces the camera.
void Gizmo::SetHandlePlanes() {
    const float size = planeSize * GetDistanceMultiplier();
    const Vec3 toCamera = myCamera->transform->Position() - pivotPoint;
    for (Axis axis : kAxes) {
        const Vec3 a = axisInfo.Direction(After(axis)), b = axisInfo.Direction(After(After(axis)));
        // The sign picks the side: a camera on the negative side of a and the positive side of b
        // puts the square at -size along a and +size along b.
        const float towardsA = Dot(a, toCamera) >= 0 ? size : -size, towardsB = Dot(b, toCamera) >= 0 ? size : -size;
        handlePlanes[axis].AddSquare(pivotPoint + a * towardsA + b * towardsB, a, b, size);
    }
}

void Gizmo::SetHandleTriangles() {
    for (Axis axis : kAxes) {
        const Vec3 direction = axisInfo.Direction(axis);
        handleTriangles[axis].AddArrowHead(pivotPoint + direction * GetHandleLength(TransformType::Move), direction,
                                           axisInfo.Direction(After(axis)), axisInfo.Direction(After(After(axis))),
                                           triangleSize * GetDistanceMultiplier());
    }
}

void Gizmo::SetHandleSquares() {
    const float size = boxSize * GetDistanceMultiplier();
    // The list and the direction are separate because the middle box is laid along X but belongs
    // to Any.
    const auto addBox = [&](Axis list, Axis axis, Vec3 start) {
        handleSquares[list].AddBar(start, start + axisInfo.Direction(axis) * size, axisInfo.Direction(After(axis)),
                                   axisInfo.Direction(After(After(axis))), size / 2);
    };
    // The axis is passed on so that the box stays at the end of a handle that is being stretched.
    for (Axis axis : kAxes) addBox(axis, axis, pivotPoint + axisInfo.Direction(axis) * GetHandleLength(TransformType::Scale, axis));
    // Starts half a box before the pivot, so that it is centred there.
    addBox(Axis::Any, Axis::X, pivotPoint - axisInfo.xDirection * (size / 2));
}

// They turn along with the target, also around the world's axes.
void Gizmo::SetCircles() {
    GizmoShape::Ring ring{.centre = pivotPoint,
                          .radius = GetHandleLength(TransformType::Rotate),
                          .halfWidth = handleWidth * GetDistanceMultiplier(),
                          .detail = circleDetail};
    const Vec3 eye = myCamera->transform->Position();
    for (Axis axis : kAxes) {
        ring.axis = axisInfo.Direction(axis);
        // The world's axes don't change as the target turns, so the turn made so far is added
        // here. In local space axisInfo already follows the target.
        if (isTransforming && !IsLocal()) ring.axis = totalRotationAmount * ring.axis;
        circlesLines[axis].AddRingHalf(ring, eye);
    }
    // The outer ring faces the camera. It bounds the area for a free turn and has the radius that
    // IsInsideRing tests.
    ring.axis = Normalized(pivotPoint - eye);
    circlesLines.all.AddRing(ring);
}

// ---- drawing ----

// One mesh in which later shapes cover earlier ones.
struct ColoredFaces {
    std::vector<Vec3> positions;
    std::vector<Color> colors;
    std::vector<uint32_t> triangles;

    // Expects whole faces, each with cornersOfFace points in a row. Every face becomes a fan from
    // its first corner: a square that starts at 8 gives the triangles 8, 9, 10 and 8, 10, 11.
    void Add(const GizmoShape& shape, Color color) {
        const uint32_t first = uint32_t(positions.size()), corners = uint32_t(shape.cornersOfFace);
        positions.insert(positions.end(), shape.points.begin(), shape.points.end());
        // Colours just the corners that were added; earlier ones keep theirs.
        colors.resize(positions.size(), color);
        for (uint32_t face = first; face < positions.size(); face += corners) {
            for (uint32_t i = 2; i < corners; ++i) triangles.insert(triangles.end(), {face, face + i - 1, face + i});
        }
    }
};

void Gizmo::Draw() {
    if (!drawn_) return;
    const bool isPlane = planeAxis != Axis::None;
    const bool scales = ActiveMode() == TransformType::Scale;
    // A plane and an arrow can have the same type and axis, since a plane goes by the axis
    // perpendicular to it. keepsColor tells them apart, so that just the one under the pointer
    // lights up.
    const auto colorOf = [&](TransformType type, Axis axis, bool keepsColor = false) {
        if (!keepsColor && axis == nearAxis && Contains(translatingType, type)) return isTransforming ? selectedColor : hoverColor;
        return axis == Axis::X ? xColor : axis == Axis::Y ? yColor : axis == Axis::Z ? zColor : allColor;
    };
    ColoredFaces faces;
    for (Axis axis : {Axis::Z, Axis::X, Axis::Y}) {
        // With all handles shown the lines count as moving, so pointing at a scale box leaves its
        // line in the axis's colour.
        faces.Add(handleLines[axis], colorOf(scales ? TransformType::Scale : TransformType::Move, axis, isPlane));
    }
    for (Axis axis : kAxes) faces.Add(handleTriangles[axis], colorOf(TransformType::Move, axis, isPlane));
    for (Axis axis : {Axis::Z, Axis::X, Axis::Y}) {
        faces.Add(handlePlanes[axis], colorOf(TransformType::Move, axis, !isPlane).WithAlpha(planesOpacity));
    }
    for (Axis axis : {Axis::X, Axis::Y, Axis::Z, Axis::Any}) faces.Add(handleSquares[axis], colorOf(TransformType::Scale, axis));
    // The outer ring comes first, so that the axes' rings lie over it.
    for (Axis axis : {Axis::Any, Axis::X, Axis::Y, Axis::Z}) faces.Add(circlesLines[axis], colorOf(TransformType::Rotate, axis));

    Mesh& mesh = *drawn_->mesh;
    mesh.Clear();
    mesh.SetPositions(std::move(faces.positions));
    mesh.SetColors(std::move(faces.colors));
    mesh.SetTriangles(std::move(faces.triangles));
}

// ---- the handle under the pointer ----

static Ray PointerRay(const Camera& camera) { return camera.ScreenRay(Input().mouse.position); }

void Gizmo::Choose(TransformType type, Axis axis) {
    translatingType = type;
    nearAxis = axis;
}

void Gizmo::SetNearAxis() {
    // Over the interface the pointer counts as absent, so a click on a panel doesn't take hold of
    // a handle behind it.
    const bool isFree = Input().mouse.present && !IsPointerOverInterface();
    const auto pointer = isFree ? std::optional(Input().mouse.position) : std::nullopt;
    // The exchange stands first so that the flag is cleared whether or not the pointer has moved.
    // If neither has changed, the last choice still holds.
    if (!std::exchange(shapesChanged_, false) && pointer == lastPointer_) return;
    lastPointer_ = pointer;
    Choose(transformType, Axis::None);
    planeAxis = Axis::None;
    if (!myTarget || !myCamera || !pointer) return;

    // Tolerances grow with the handles: at a multiplier of 5, a line is met within (0.01 + 0.003)
    // * 5 = 0.065.
    const float unit = GetDistanceMultiplier(), lines = (minSelectedDistanceCheck + handleWidth) * unit;
    const bool moves = Contains(transformType, TransformType::Move), scales = Contains(transformType, TransformType::Scale);
    // The first match wins, so the order of these tests decides where handles overlap. Small
    // boxes, planes and arrow heads go before the lines that run into them, and a free turn takes
    // what is left inside the ring.
    if (scales && IsNear(TransformType::Scale, handleSquares, (minSelectedDistanceCheck + boxSize) * unit)) return;
    if (moves && IsNear(TransformType::Move, handlePlanes, (minSelectedDistanceCheck + planeSize) * unit, true)) {
        // IsNear has stored the axis perpendicular to the plane. Setting planeAxis too is what
        // marks the choice as a plane and not an arrow.
        planeAxis = nearAxis;
        return;
    }
    if (moves && IsNear(TransformType::Move, handleTriangles, (minSelectedDistanceCheck + triangleSize) * unit)) return;
    if ((moves || scales) && IsNear(moves ? TransformType::Move : TransformType::Scale, handleLines, lines)) return;
    if (!Contains(transformType, TransformType::Rotate) || IsNear(TransformType::Rotate, circlesLines, lines)) return;
    if (IsInsideRing()) Choose(TransformType::Rotate, Axis::Any);
}

bool Gizmo::IsNear(TransformType type, const AxisVectors& handles, float tolerance, bool byCentres) {
    const Ray ray = PointerRay(*myCamera);
    const auto distanceTo = [&](Axis axis) { return byCentres ? handles[axis].DistanceToCentres(ray) : handles[axis].DistanceToEdges(ray); };
    // The middle box goes first, even if the box of an axis is nearer.
    if (type == TransformType::Scale && distanceTo(Axis::Any) <= tolerance) {
        Choose(type, Axis::Any);
        return true;
    }
    Axis nearest = Axis::None;
    for (Axis axis : kAxes) {
        const float distance = distanceTo(axis);
        // The first handle may lie right at the tolerance, later ones must be nearer than the best
        // so far. With a tolerance of 0.2 and distances 0.15, 0.1 and 0.1, X is replaced by Y, and
        // Z is passed over.
        if (nearest == Axis::None ? distance > tolerance : distance >= tolerance) continue;
        nearest = axis;
        tolerance = distance;
    }
    if (nearest != Axis::None) Choose(type, nearest);
    return nearest != Axis::None;
}

bool Gizmo::IsInsideRing() {
    const Ray ray = PointerRay(*myCamera);
    // Measured on the plane through the pivot that faces the camera, where the outer ring lies.
    const auto hit = Plane{pivotPoint, Normalized(myCamera->transform->Position() - pivotPoint)}.Hit(ray);
    return hit && Distance(ray.At(*hit), pivotPoint) <= GetHandleLength(TransformType::Rotate);
}

// ---- dragging ----

// How the handle was taken: the drag stays on this plane.
struct Gizmo::Grip {
    Vec3 axis{0};
    Plane plane;
    Vec3 axisOnPlane{0};
};

// The signed length of the way in that direction, which needn't have length 1.
static float Along(Vec3 way, Vec3 direction) { return Dot(way, Normalized(direction)); }

Routine Gizmo::TransformSelected() {
    isTransforming = true;
    // Taken once, so the drag keeps its axis even while the target turns.
    Grip grip{.axis = axisInfo.Direction(nearAxis)};
    const bool isPlane = planeAxis != Axis::None;
    // A plane handle moves on its own plane, so nothing changes along its axis. Other handles use
    // the plane through the pivot that faces the camera.
    grip.plane = {pivotPoint, isPlane ? grip.axis : Normalized(myCamera->transform->Position() - pivotPoint)};
    // Without its part along the normal, this is the axis as it appears on the plane, which is the
    // direction that the pointer's way is compared with.
    grip.axisOnPlane = Normalized(grip.axis - grip.plane.normal * Dot(grip.axis, grip.plane.normal));
    std::optional<Vec3> previous;
    while (myTarget && myCamera && Input().mouse.left.held) {
        QelMainCameraManager::LockCameraForAMoment();
        const Ray ray = PointerRay(*myCamera);
        const auto hit = grip.plane.Hit(ray);
        const auto current = hit ? std::optional(ray.At(*hit)) : std::nullopt;
        // The first frame just records where the pointer is. While the mouse rests nothing is
        // applied, even if its ray has shifted because the camera moved.
        if (previous && current && Input().mouse.movement != Vec2(0)) {
            if (translatingType == TransformType::Move) MoveTarget(grip, *current - *previous);
            if (translatingType == TransformType::Rotate) RotateTarget(grip, *previous, *current);
            if (translatingType == TransformType::Scale) ScaleTarget(grip, *current - *previous);
            onTransform();
        }
        // Also when the plane was missed: the next hit then starts afresh and the target doesn't
        // jump across the gap.
        previous = current;
        co_await NextFrame();
    }
    LetGo();
}

// The totals describe the drag that has ended; back at zero, stretched handles and turned rings
// return to their usual form.
void Gizmo::LetGo() {
    isTransforming = false;
    totalScaleAmount = 0;
    totalRotationAmount = kNoRotation;
    Choose(transformType, Axis::None);
    planeAxis = Axis::None;
    shapesChanged_ = true;
}

void Gizmo::MoveTarget(const Grip& grip, Vec3 way) {
    const bool isPlane = planeAxis != Axis::None;
    // On a plane the target follows the pointer exactly, and moveSpeedMultiplier applies to single
    // axes. There, a way of 1 along the visible axis moves the target by 1 along the real one.
    myTarget->Move(isPlane ? way : grip.axis * (Along(way, grip.axisOnPlane) * moveSpeedMultiplier));
}

void Gizmo::RotateTarget(const Grip& grip, Vec3 from, Vec3 to) {
    if (nearAxis == Axis::Any) {
        // The side that faces the author follows the pointer.
        const Vec2 pixels = Input().mouse.movement;
        // At right angles to the pointer's movement, in the camera's view. 10 pixels to the right
        // give the axis (0, -10, 0) and, at 0.2 degrees a pixel, a turn of 2 degrees.
        const Vec3 axis = myCamera->transform->DirectionToWorld({pixels.y, -pixels.x, 0});
        return TurnTarget(Normalized(axis), Length(pixels) * allRotateSpeedMultiplier);
    }
    if (circularRotationMethod) {
        const Vec3 before = from - grip.plane.point, after = to - grip.plane.point;
        // The angle itself has no sign, so the cross product tells whether the pointer went
        // backwards around the axis.
        const float angle = AngleBetween(before, after) * (Dot(Cross(before, after), grip.axis) < 0 ? -1.f : 1.f);
        return TurnTarget(grip.axis, angle * rotateSpeedMultiplier);
    }
    const Vec3 across = Cross(grip.axis, grip.plane.normal);
    // Seen along its axis a ring has no single direction to pull in, and the cross product is
    // close to zero. The tangent at the pointer's last place is used instead.
    const bool facesRing = Dot(across, across) < 1e-4f;
    const Vec3 tangent = facesRing ? Cross(grip.axis, from - grip.plane.point) : across;
    // Dividing by the multiplier makes the same movement on the screen turn equally far from near
    // and far: a way of 0.05 at a multiplier of 5 gives 0.05 * 100 / 5 = 1 degree.
    TurnTarget(grip.axis, Along(to - from, tangent) * rotateSpeedMultiplier * 100 / GetDistanceMultiplier());
}

void Gizmo::TurnTarget(Vec3 axis, float degrees) {
    if (degrees == 0) return;
    myTarget->TurnInWorld(axis, degrees);
    // The new turn goes on the left because it is about a world axis and follows the earlier ones.
    // SetCircles turns the rings by this total.
    totalRotationAmount = AboutAxis(axis, degrees) * totalRotationAmount;
}

void Gizmo::ScaleTarget(const Grip& grip, Vec3 way) {
    const bool isUniform = nearAxis == Axis::Any;
    // A uniform scaling has no axis to follow, so moving to the camera's right enlarges and moving
    // to its left shrinks.
    const float amount = Along(way, isUniform ? myCamera->transform->Right() : grip.axisOnPlane) * scaleSpeedMultiplier;
    const Vec3 scale = myTarget->LocalScale();
    // Shares in proportion to the scale keep the shape: (1, 2, 2) gives (1/3, 2/3, 2/3), and an
    // amount of 0.3 leads to (1.1, 2.2, 2.2).
    const Vec3 shares = isUniform ? glm::abs(Normalized(scale)) : myTarget->DirectionToLocal(grip.axis);
    const Vec3 newScale = scale + shares * amount;
    // The product is positive just where the sign is kept. From 0.2 an amount of -0.3 would lead
    // to -0.1, the product is -0.02, and the whole step is dropped.
    if (!glm::all(glm::greaterThan(newScale * scale, Vec3(0)))) return;  // without a size it could never grow again
    myTarget->SetLocalScale(newScale);
    // Counts applied steps alone, so the stretched handle doesn't run ahead of the target.
    totalScaleAmount += amount;
}
