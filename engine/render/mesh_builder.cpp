/*
 * Add puts one entry in each vertex list, so the lists stay equally long and a vertex's number
 * fits them all. Finish moves the lists out, so a builder makes one mesh.
 */
#include "engine/render/mesh_builder.h"

uint32_t MeshBuilder::Add(Vec3 position, Vec3 normal, Vec2 uv) {
    positions.push_back(position);
    normals.push_back(Normalized(normal));
    uvs.push_back(uv);
    return uint32_t(positions.size()) - 1;
}

void MeshBuilder::Sheet(uint32_t first, int rows, int perRow) {
    for (int row = 0; row + 1 < rows; ++row) {
        for (int i = 0; i + 1 < perRow; ++i) {
            // In rows of three from vertex 0, the first square becomes 0 1 4 and 0 4 3.
            const uint32_t upper = first + uint32_t(row * perRow + i), lower = upper + uint32_t(perRow);
            Triangle(upper, upper + 1, lower + 1);
            Triangle(upper, lower + 1, lower);
        }
    }
}

std::shared_ptr<Mesh> MeshBuilder::Finish() {
    auto mesh = std::make_shared<Mesh>();
    mesh->SetPositions(std::move(positions));
    mesh->SetNormals(std::move(normals));
    mesh->SetUvs(std::move(uvs));
    mesh->SetTriangles(std::move(corners));
    mesh->ComputeTangents();
    return mesh;
}
