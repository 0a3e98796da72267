/*
 * Compares the corners with those last drawn in each late update, and calls Draw when they differ.
 */
#include "simulations/math/polygons/construction.h"

void PolygonConstruction::OnLateUpdate() {
    if (!mesh) return;
    std::vector<Vec3> corners = mesh->Corners();
    if (int(corners.size()) < LeastCorners() || corners == drawn) return;
    Draw(corners);
    drawn = std::move(corners);
}
