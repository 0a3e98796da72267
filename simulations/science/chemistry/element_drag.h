#pragma once
#include <optional>

#include "foundation/scene/pointer_messages.h"
#include "simulations/science/chemistry/periodic_token.h"

// Lets an element be dragged. Only what is seen of it follows the pointer; from wherever it is let go, it glides to where its
// token stands by then. A drag to the table's board, or away from there, counts as a click.
class ElementDrag : public Component {
public:
    Ref<Transform> body;       // what is seen
    float lift = 3;            // towards the viewer, meanwhile
    float returnTime = 0.25f;  // seconds of the glide

    inline static Ref<ElementDrag> held;  // by the pointer

    void LetGo();  // it is at its place at once, and the press goes on without it

    void WasClicked(Vec2 pointer);
    void WasDraggedAbs(const PosDelta& drag);
    void DragEnd(Vec2 pointer);

    void OnLateUpdate() override;
    void OnDisable() override { LetGo(); }

private:

    Vec2 pressedAt{0};
    Vec3 offset{0};         // in the world, from the token to what is seen
    float returning = 0;    // seconds that are left of the glide
    bool isRefused = false; // the press moves the table instead
};
