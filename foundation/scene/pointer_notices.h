#pragma once
#include "engine/physics/collider.h"

// The mouse or one finger, on a thing in the scene.
struct ScenePointer {
    int64_t pointer = -1;  // PointerEvent::kMouse, or the touch's number
    Vec2 position{0};      // screen pixels
    RayHit hit;            // where it meets the collider; at a release beside it, where it last did
};

// A component beside a collider hears of the pointer by deriving from this, mouse and fingers alike. The nearest collider
// under the pointer counts, and none below the interface. Notices come after the interface's events and before the
// updates of a frame.
class IHearsPointer {
public:
    IHearsPointer() { ++listeners; }
    IHearsPointer(const IHearsPointer&) { ++listeners; }
    virtual ~IHearsPointer() { --listeners; }

    virtual void PointerEntered(const ScenePointer&) {}
    virtual void PointerOver(const ScenePointer&) {}  // each frame between the two
    virtual void PointerLeft(const ScenePointer&) {}
    virtual void PointerPressed(const ScenePointer&) {}   // the left button, or a finger: once for each press
    virtual void PointerReleased(const ScenePointer&) {}  // of a press on it, wherever the pointer is by then

    inline static int listeners = 0;
};
