#pragma once
#include <vector>

#include "engine/math/vector.h"

// Geometry of figures that lie in a plane parallel to the xy plane.

bool Ccw(Vec2 a, Vec2 b, Vec2 c);                // c is strictly to the left of the way from a to b
bool Intersect(Vec2 a, Vec2 b, Vec2 x, Vec2 y);  // the segments ab and xy cross
float Cross(Vec2 a, Vec2 b);

// Where the lines ab and cd cross. Not finite where they are parallel.
Vec2 IntersectPoint(Vec2 a, Vec2 b, Vec2 c, Vec2 d);
// The foot of the perpendicular from q onto the line ab. Not finite where a and b are one point.
Vec3 ProjectQintoAB(Vec3 q, Vec3 a, Vec3 b);

Vec3 TurnedAbout(Vec3 center, Vec3 point, float degrees);  // positive from x towards y
// The way of a point that is turned so far, a step for each degree.
std::vector<Vec3> ArcFrom(Vec3 start, Vec3 center, int degrees);
