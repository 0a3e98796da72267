#pragma once
#include "engine/render/mesh.h"

// Collects vertices and triangles, then makes a mesh of them.
struct MeshBuilder {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uvs;
    std::vector<uint32_t> corners;

    // The new vertex's number.
    uint32_t Add(Vec3 position, Vec3 normal, Vec2 uv);
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { corners.insert(corners.end(), {a, b, c}); }
    // Between rows of equal length that were added one after another, from a vertex on. Whoever sees the front has the
    // rows running to the right and the first one above.
    void Sheet(uint32_t first, int rows, int perRow);
    std::shared_ptr<Mesh> Finish();
};
