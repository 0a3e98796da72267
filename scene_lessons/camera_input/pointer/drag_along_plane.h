#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/math/shapes.h"
#include "engine/physics/simple_colliders.h"
#include "foundation/scene/pointer_messages.h"

// Keeps its object on a plane while it is dragged.
class DragObjectAlongPlane : public Component {
public:
    // Changes each place that the object is dragged to, as long as its owner lives.
    struct PositionModifier {
        Ref<Tracked> owner;
        std::function<Vec3(Vec3)> change;
    };

    Vec3 planeOrigin{0};  // zero: where the object stands at the start
    Vec3 planeNormal = kUp;
    bool useLocalSpace = false;     // both are in the object's own coordinates
    Ref<BoxCollider> limitBounds;
    bool truncate = true;           // slides along the limits instead of stopping before them
    bool resetPositionOnStart = false;  // jumps under the pointer instead of keeping the grabbed point there
    bool sendMessage = false;       // for each step of a drag, to the targets, or to its own object where there are none
    std::string message = "WasDraggedAlongPlane";
    std::vector<Ref<SceneObject>> messageTargets;
    PositionModifier modifier;

    void Initialize();
    virtual void CheckPlane() { RecalculatePlane(); }  // before each drag
    void RecalculatePlane();
    void WasClicked(Vec2 point);
    void WasDraggedAbs(const PosDelta& drag);

    void OnStart() override { Initialize(); }

private:
    Vec3 Limited(Vec3 place, Vec3 former) const;
    void Tell();

    Plane plane;
    Vec3 dist{0};  // from the object to the grabbed point
};
