#pragma once
#include "engine/math/shapes.h"
#include "engine/render/camera.h"
#include "foundation/scene/pointer_messages.h"

// Keeps its object on a line while it is dragged, between two ends if wanted. The grabbed point stays under the pointer.
class DragAlongLine : public Component {
public:
    Vec3 targetAxis = kForward;
    bool localPosition = true;  // the axis turns and grows with the object, as it stands at the start
    float min = 0, max = 0;     // along the axis, from where it stands at the start; equal: no limits
    Ref<Camera> cam;            // none: the main camera

    void Init();
    Vec3 GetClickOnPlane(Vec2 point) const;
    void ClampPosition();
    void WasClicked(Vec2 point);
    void WasDraggedAbs(const PosDelta& drag);

    void OnStart() override { Init(); }
    void OnUpdate() override;

protected:
    virtual void SetPlane() = 0;  // holds the axis, and faces the camera
    virtual void Grabbed() {}
    bool IsBounded() const { return min != max; }

    Vec3 axis{0};
    Vec3 minPos{0}, maxPos{0};
    Plane plane;

private:
    std::optional<Vec3> PointOnPlane(Vec2 point) const;

    Vec3 pivot{0};  // from the object to the grabbed point
    std::optional<Vec3> lastCamPos;
    bool initialized = false;
};

// Can also go to a place by itself.
class DragObjectAlongAxis : public DragAlongLine {
public:
    float moveAloneTimeScale = 1;  // how many times the way is done in a second
    float timeToWaitBeforeMoveAlone = 0;

    void MoveToImmediatly(float proportion);  // 0 and 1 are the two ends
    void MoveTowards(float proportion);
    void SetMoveAloneTimeScale(float scale) { moveAloneTimeScale = scale; }
    void SetWaitBeforeMoveAloneTime(float seconds) { timeToWaitBeforeMoveAlone = seconds; }
    Routine MoveAlongAlone();

    void OnDisable() override;

protected:
    void SetPlane() override;
    void Grabbed() override;

private:
    Vec3 PlaceAt(float proportion) const { return minPos + (maxPos - minPos) * proportion; }

    Vec3 currentMoveTargetInit{0}, currentMoveTargetPos{0};
    bool movesAlone = false;
};

// The same with a plane that doesn't depend on where the object stands.
class DragObjectBetweenObjects : public DragAlongLine {
protected:
    void SetPlane() override;
};
