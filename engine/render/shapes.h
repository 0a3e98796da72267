#pragma once
#include <string_view>

#include "engine/render/mesh.h"

// Simple shapes by name, each made once: box, sphere, cylinder, cone, torus, capsule, plane (lying, seen from above)
// and quad (standing, seen from the front, where z is negative). They measure 1 across; the capsule is 2 high. A globe
// is a sphere that looks round also where it fills the screen.
// None for an unknown name.
std::shared_ptr<Mesh> FindShape(std::string_view name);

// A surface wrapped around the y axis: the outline's points are (distance from the axis, height) from top to bottom.
struct OutlinePoint {
    Vec2 place, normal;
};
// `from`: the share of the way round at which it begins.
std::shared_ptr<Mesh> TurnedShape(const std::vector<OutlinePoint>& outline, int sides, float from = 0);
