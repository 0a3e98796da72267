#pragma once
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"
#include "simulations/math/polygons/live_polygon.h"

// How the corners of a live polygon are dragged across its plane, so that the figure keeps its kind. Each sits on a
// corner object with a collider, below the polygon's object. Unless a corner has limits of its own, the next box above
// it counts.

class CornerDrag : public DragObjectAlongPlane {
public:
    CornerDrag();
    void OnCreate() override;
    void OnUpdate() override;

protected:
    virtual Vec3 Allowed(Vec3 target) = 0;  // where the corner may go instead; it still is where it was
    size_t IndexIn(const MathPolygonDrawer& polygon) const;  // their number where it isn't one of them

    Ref<MathPolygonDrawer> mesh;

private:
    Vec3 lastPlaneOrigin{0}, lastPlaneNormal{0};
};

// Refuses steps that make the figure hollow, or its angle here almost straight.
class ForceConvexPolygon : public CornerDrag {
public:
    void OnCreate() override;

protected:
    Vec3 Allowed(Vec3 target) override;

private:
    bool IsAlmostStraight() const;

    Ref<SceneObject> prevVertex, nextVertex;
};

// Refuses steps that make the outline cross itself.
class ForceNonStarPolygon : public CornerDrag {
protected:
    Vec3 Allowed(Vec3 target) override;
};

// The opposite corner goes the opposite way.
class ForceParalelogram : public CornerDrag {
public:
    Ref<SceneObject> inverseDependent;

protected:
    Vec3 Allowed(Vec3 target) override;
};

// The whole figure follows, regular around its object "Center".
class ForceRegularPolygon : public CornerDrag {
public:
    void Reconstruct();
    void OnCreate() override { Initialize(); }

protected:
    Vec3 Allowed(Vec3 target) override;

private:
    void Initialize();

    Ref<SceneObject> center;
    bool initialized = false;
};

// The other corner of its parallel side keeps the same height, and stays on its side.
class ForceTrapezio : public CornerDrag {
public:
    Ref<SceneObject> dependent;
    void OnCreate() override;

protected:
    Vec3 Allowed(Vec3 target) override;

private:
    bool toTheRight = false;
};
