#pragma once
#include "engine/math/vector.h"

// What the message "WasDraggedAbs" carries: where the pointer is, and how far it came in this frame. Screen pixels.
struct PosDelta {
    Vec2 pos{0}, delta{0};
};
