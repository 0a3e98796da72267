#pragma once
#include "authoring/model_editor/gizmo_shapes.h"
#include "engine/core/component.h"
#include "engine/math/color.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"

enum class TransformType { Move, Rotate, Scale, All };
ENUM_NAMES(TransformType, Move, Rotate, Scale, All)
enum class TransformSpace { Global, Local };
ENUM_NAMES(TransformSpace, Global, Local)

// Handles around a target with which authors move, turn and scale it. They look equally large from near and far.
//
//   auto* gizmo = panel->Add<TransformEditorGizmoHandler>();
//   gizmo->myTarget = heart->transform;
//   gizmo->transformType = TransformType::Rotate;
//
// Switched off, nothing of it is seen.
class TransformEditorGizmoHandler : public Component {
public:
    enum class Axis { None, X, Y, Z, Any };  // Any: a free turn, or a scale that keeps the proportions

    struct AxisInfo {
        Vec3 pivot{0}, xDirection = kRight, yDirection = kUp, zDirection = kForward;

        Vec3 Direction(Axis axis) const;
        bool operator==(const AxisInfo&) const = default;
    };
    struct AxisVectors {
        GizmoShape x, y, z, all;

        const GizmoShape& operator[](Axis axis) const { return axis == Axis::X ? x : axis == Axis::Y ? y : axis == Axis::Z ? z : all; }
        GizmoShape& operator[](Axis axis) { return const_cast<GizmoShape&>(std::as_const(*this)[axis]); }
    };

    Ref<Camera> myCamera;  // none: the main one
    Ref<Transform> myTarget;
    TransformType transformType = TransformType::Move;
    TransformSpace space = TransformSpace::Global;  // scaling is always along the target's own axes
    bool circularRotationMethod = false;            // turns by the angle that the pointer goes around the target

    Color xColor{1, 0, 0, 0.8f}, yColor{0, 1, 0, 0.8f}, zColor{0, 0, 1, 0.8f}, allColor{0.7f, 0.7f, 0.7f, 0.8f};
    Color selectedColor{1, 1, 0, 0.8f}, hoverColor{1, 0.75f, 0, 0.8f};
    float planesOpacity = 0.5f;

    // Sizes at a distance of 1, before `handleSizeAdjustment`.
    float handleLength = 0.25f, handleWidth = 0.003f, planeSize = 0.035f, triangleSize = 0.03f, boxSize = 0.03f;
    float allMoveHandleLengthMultiplier = 1, allRotateHandleLengthMultiplier = 1.4f, allScaleHandleLengthMultiplier = 1.6f;
    float minSelectedDistanceCheck = 0.01f, handleSizeAdjustment = 0.5f;
    int circleDetail = 40;
    float moveSpeedMultiplier = 1, scaleSpeedMultiplier = 1, rotateSpeedMultiplier = 1;
    float allRotateSpeedMultiplier = 0.2f;  // degrees for a pixel of a free turn

    Event<> onTransform;  // the author has moved, turned or scaled it

    Axis GetTranslatingAxis() const { return nearAxis; }        // of the handle under the pointer, or of the one that is dragged
    Axis GetTranslatingAxisPlane() const { return planeAxis; }  // where that handle moves within a plane
    TransformType GetTransformingType() const { return translatingType; }
    bool IsTransforming() const { return isTransforming; }
    Vec3 GetPivotPoint() const { return pivotPoint; }
    void SetPivotPoint();  // to the target's place

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    // All that the handles' shapes and colours follow from.
    struct Look {
        Mat4 view{1}, projection{1};
        AxisInfo axes;
        TransformType mode = TransformType::Move, nearType = TransformType::Move;
        Axis nearAxis = Axis::None, planeAxis = Axis::None;
        bool isTransforming = false;
        float scale = 0;
        Quat rotation = kNoRotation;
        bool operator==(const Look&) const = default;
    };
    struct Grip;

    bool Contains(TransformType mode, TransformType type) const;
    TransformType ActiveMode() const { return isTransforming ? translatingType : transformType; }
    bool IsLocal() const { return transformType == TransformType::Scale || space == TransformSpace::Local; }
    float GetDistanceMultiplier() const;
    float GetHandleLength(TransformType type, Axis axis = Axis::None) const;

    void SetAxisInfo();
    void SetLines();
    void SetHandleLines();
    void SetHandlePlanes();
    void SetHandleTriangles();
    void SetHandleSquares();
    void SetCircles();
    void Draw();

    void SetNearAxis();
    bool IsNear(TransformType type, const AxisVectors& handles, float tolerance, bool byCentres = false);
    bool IsInsideRing();
    void Choose(TransformType type, Axis axis);

    Routine TransformSelected();
    void MoveTarget(const Grip& grip, Vec3 way);
    void RotateTarget(const Grip& grip, Vec3 from, Vec3 to);
    void ScaleTarget(const Grip& grip, Vec3 way);
    void TurnTarget(Vec3 axis, float degrees);
    void LetGo();

    AxisInfo axisInfo;
    AxisVectors handleLines, handlePlanes, handleTriangles, handleSquares, circlesLines;
    Axis nearAxis = Axis::None, planeAxis = Axis::None;
    TransformType translatingType = TransformType::Move;
    bool isTransforming = false;
    float totalScaleAmount = 0;
    Quat totalRotationAmount = kNoRotation;
    Vec3 pivotPoint{0};

    Ref<MeshRenderer> drawn_;  // an object of its own: the gizmo may stand on a panel
    Look look_;
    bool shapesChanged_ = true;  // since the pointer was compared with them
    std::optional<Vec2> lastPointer_;
};
