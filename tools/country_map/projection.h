#pragma once
#include "engine/math/vector.h"

// The flat map shows every place as large as it is, and is 20 wide at the equator. Places are degrees east and north.
inline constexpr float kWestEdge = -168.4f;  // through the Bering Strait
inline constexpr float kHalfWidth = 10;

Vec2 OnMap(Vec2 place);
extern const float kSquareKilometres;  // on a unit of the map
