#pragma once
#include "engine/render/mesh_renderer.h"

// A flat kite in an angle: its corner, a point on each arm, and one between them.
struct AngleWedge {
    Vec3 corner, first, second, middle;
};

// The angle between the ways to two points. An arm ends at its point where that is nearer than `size`.
AngleWedge WedgeBetween(Vec3 corner, Vec3 toFirst, Vec3 toSecond, float size);

// The angle inside a figure at corner 1, and the one at corner 2 between the longer side 1-2 and the next side.
struct InnerAndOuterWedge {
    AngleWedge inner, outer;
};
InnerAndOuterWedge WedgesOf(const std::vector<Vec3>& corners, float size);

// The two as the parts 0 and 1 of a mesh; a hidden one stays empty.
void ShowWedges(Mesh& mesh, const InnerAndOuterWedge& wedges, bool showInner = true, bool showOuter = true);
