#pragma once
#include "engine/render/mesh.h"

// Shapes made from a few numbers, also by mesh files. Bends of less than 40 degrees are shown smooth.

std::shared_ptr<Mesh> MakeBox(Vec3 size, float rounding);
// Wrapped around the y axis: the outline's points are (distance from the axis, height), from top to bottom.
// With `cut`, a slice of so many degrees is taken out, from the front round to the right. The two faces of the cut are
// part 1; a picture on them covers the rectangle from the axis to the widest point, and from bottom to top.
std::shared_ptr<Mesh> MakeTurned(const std::vector<Vec2>& outline, int sides, float cut = 0);
std::shared_ptr<Mesh> MakeShell(float inner, float outer, int sides, float cut);  // a hollow ball, cut the same way
// Cut from a plate that stands across the z axis; the outline must not cross itself.
std::shared_ptr<Mesh> MakePlate(std::vector<Vec2> outline, float depth, float rounding);
std::vector<Vec2> GearOutline(int teeth, float radius, float toothHeight);  // the radius reaches the middle of the teeth
// Around a path that is bent softly at its points.
std::shared_ptr<Mesh> MakeTube(const std::vector<Vec3>& path, float radius, bool closed);

// A softly bent way through the points, with so many steps from one to the next.
std::vector<Vec3> SmoothPath(const std::vector<Vec3>& points, bool closed, int steps);

// The triangles that fill an outline, as numbers of its points. It runs clockwise and must not cross itself; it may touch
// itself, as where a hole hangs on the rim by a cut.
std::vector<uint32_t> CutToTriangles(const std::vector<Vec2>& outline);

void AppendMesh(Mesh& to, const Mesh& part, const Mat4& place, Color color, int slot);
