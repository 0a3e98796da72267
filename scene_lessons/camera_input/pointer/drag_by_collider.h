#pragma once
#include <vector>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "foundation/scene/pointer_messages.h"

// Tells its object and others what the mouse's left button, or a finger, does to a collider. The messages:
//   WasClicked(Vec2 place)   a press began on it
//   WasDraggedAbs(PosDelta)  it is dragged; then WasDragged(Vec2 motion)
//   Holding()                each frame of the press
//   MouseUp(Vec2 place)      any press ends on it
//   DragEnd(Vec2 place)      after a drag, or SingleClick(Vec2 place) where there was none
// A press that is broken off, since the thing vanishes, ends with MouseUp and DragEnd, too.
class DragByCollider : public Component {
public:
    using PosDelta = ::PosDelta;

    Ref<Collider> collider;    // none: the one beside it
    Ref<Camera> targetCamera;  // none: the main camera
    std::vector<Ref<SceneObject>> messageTargets;  // hear it before its own object
    bool propagateMessageUpwards = false;
    float minToDrag = 15;          // pixels from where the press began
    bool globalRayCasting = true;  // false: what stands before it doesn't matter
    unsigned targetLayer = 0;      // like nullLayer: those that the camera sees
    unsigned nullLayer = 0;
    bool ignoreWhileOnAnnotation = true;
    bool ignoreWhileUnderGUI = false;  // rests while the pointer is over the interface; a press there never counts
    float _epsilon = 0.1f;             // seconds in which the nearest of several hits at one place wins
    bool lockCamera = false;           // during a press

    void SendMyMessage(const MethodName& message, const Argument& argument = {});
    void SendMyMessage(SceneObject* target, const MethodName& message, const Argument& argument = {});
    bool IsHit(Vec2 position);
    bool IsPressed() const { return clicking; }

    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Pointer {
        Vec2 position{0};
        bool pressed = false, held = false;
    };

    Pointer ReadPointer();
    void Begin(Vec2 position);
    void Follow(Vec2 position);
    void Finish(Vec2 position);
    void BreakOff(const MethodName& message);
    bool IsCovered(Vec2 position) const;

    int64_t pointer = -1;  // the mouse, or the finger of this press
    Vec2 firstPos{0}, lastPos{0};
    bool wasDown = false, clicking = false, beingDragged = false;

    inline static Ref<DragByCollider> lastHit;
    inline static Vec2 placeLastHit{0};
    inline static float timeLastHit = -1, distLastHit = -1;
};
