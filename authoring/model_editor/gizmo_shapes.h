#pragma once
#include <vector>

#include "engine/math/shapes.h"

// What a handle of a gizmo looks like, and how near the pointer is to it: the corners of its faces one after the other.
struct GizmoShape {
    size_t cornersOfFace = 4;  // 3 for arrow heads
    std::vector<Vec3> points;

    struct Ring {
        Vec3 centre{0}, axis = kUp;
        float radius = 1, halfWidth = 0;
        int detail = 40;  // segments
    };

    // a and b are unit vectors, at right angles to each other and to the shape's own direction.
    void AddSquare(Vec3 centre, Vec3 a, Vec3 b, float half);
    void AddBar(Vec3 start, Vec3 end, Vec3 a, Vec3 b, float half);
    void AddArrowHead(Vec3 base, Vec3 direction, Vec3 a, Vec3 b, float size);
    void AddRing(const Ring& ring);
    void AddRingHalf(const Ring& ring, Vec3 towards);  // only what one sees of it from there

    // How far a ray passes from the edges, and from the faces' centres where it goes through their planes. An empty shape
    // is out of reach.
    float DistanceToEdges(const Ray& ray) const;
    float DistanceToCentres(const Ray& ray) const;

private:
    void AddSegments(const Ring& ring, const Plane* visible);
};
