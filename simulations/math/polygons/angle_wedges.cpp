/*
 * Computes two angle marks of a figure and writes them into one mesh. WedgesOf picks the arms from
 * the corners, of which it needs at least three, and ShowWedges lays both wedges out as eight
 * vertices.
 */
#include "simulations/math/polygons/angle_wedges.h"

static Vec3 AlongArm(Vec3 corner, Vec3 to, float size) {
    return size > Distance(to, corner) ? to : corner + Normalized(to - corner) * size;
}

AngleWedge WedgeBetween(Vec3 corner, Vec3 toFirst, Vec3 toSecond, float size) {
    const Vec3 first = AlongArm(corner, toFirst, size), second = AlongArm(corner, toSecond, size);
    // The sum of both arms, seen from the corner, points between them; the middle lies `size` away
    // even where an arm was cut shorter.
    return {corner, first, second, corner + Normalized(first + second - corner * 2.f) * size};
}

InnerAndOuterWedge WedgesOf(const std::vector<Vec3>& corners, float size) {
    // In a triangle 3 % 3 is 0, so the side after corner 2 leads back to corner 0.
    const Vec3 next = corners[3 % corners.size()];
    const Vec3 beyond = corners[2] + Normalized(corners[2] - corners[1]) * (size * 2);  // the longer side has no end
    return {WedgeBetween(corners[1], corners[2], corners[0], size), WedgeBetween(corners[2], beyond, next, size)};
}

void ShowWedges(Mesh& mesh, const InnerAndOuterWedge& wedges, bool showInner, bool showOuter) {
    const auto& [inner, outer] = wedges;
    static const std::vector<Vec2> uvs{{0, 0}, {1, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 0}, {0, 1}, {1, 1}};
    mesh.Clear();
    mesh.SetPositions(
        {inner.corner, inner.first, inner.second, inner.middle, outer.corner, outer.first, outer.second, outer.middle});
    mesh.SetUvs(uvs);
    mesh.SetPartCount(2);
    // Two triangles share the edge from first to second; the outer wedge repeats this with indices
    // 4 higher.
    if (showInner) mesh.SetTriangles({0, 1, 2, 1, 3, 2}, 0);
    if (showOuter) mesh.SetTriangles({4, 5, 6, 5, 7, 6}, 1);
    mesh.ComputeNormals();
}
