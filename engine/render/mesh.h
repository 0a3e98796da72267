#pragma once
#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/asset.h"
#include "engine/math/color.h"
#include "engine/math/shapes.h"
#include "engine/math/vector.h"

class GpuMesh;

// Which four bones move a vertex, and how much.
struct BoneWeights {
    std::array<uint8_t, 4> bones{};
    std::array<uint8_t, 4> weights{};  // 255 in all
};

// Triangles in space, also made and remade at run time. A triangle faces whoever sees its corners clockwise.
// Lists of vertex values are as long as `positions`, or empty.
class Mesh : public Asset {
public:
    Mesh();
    ~Mesh() override;
    std::shared_ptr<Mesh> Copy() const;

    const std::vector<Vec3>& Positions() const { return positions_; }
    const std::vector<Vec3>& Normals() const { return normals_; }
    const std::vector<Vec2>& Uvs() const { return uvs_; }
    const std::vector<Color>& Colors() const { return colors_; }
    const std::vector<Vec4>& Tangents() const { return tangents_; }
    const std::vector<BoneWeights>& Bones() const { return bones_; }
    const std::vector<Mat4>& BindPoses() const { return bindPoses_; }  // from the mesh's to each bone's coordinates

    // Positions that are not finite become the origin.
    void SetPositions(std::vector<Vec3> positions);
    void SetNormals(std::vector<Vec3> normals);
    void SetUvs(std::vector<Vec2> uvs);
    void SetColors(std::vector<Color> colors);
    void SetTangents(std::vector<Vec4> tangents);
    void SetBones(std::vector<BoneWeights> bones, std::vector<Mat4> bindPoses);

    // Each part is drawn with the material of its number. Triangles that name no vertex are left out.
    int PartCount() const { return int(parts_.size()); }
    void SetPartCount(int count);
    const std::vector<uint32_t>& Triangles(int part = 0) const;
    void SetTriangles(std::vector<uint32_t> corners, int part = 0);

    void Clear();
    void ComputeNormals();  // smooth where triangles share a vertex
    void ComputeTangents();
    const Bounds& GetBounds() const;  // around all positions
    void SetBounds(const Bounds& bounds);  // until positions change: for meshes that bones move

    unsigned Changes() const { return changes_; }  // no two states of any meshes share a number

    // ---- for drawing code, with a window open ----
    GpuMesh& OnDevice();
    std::pair<size_t, size_t> PartRange(int part) const;  // first corner and their number

private:
    void Changed();
    void Upload();

    std::vector<Vec3> positions_, normals_;
    std::vector<Vec2> uvs_;
    std::vector<Color> colors_;
    std::vector<Vec4> tangents_;
    std::vector<BoneWeights> bones_;
    std::vector<Mat4> bindPoses_;
    std::vector<std::vector<uint32_t>> parts_{1};
    mutable Bounds bounds_;
    mutable bool boundsStale_ = false;
    unsigned changes_ = 0, uploaded_ = 0;
    bool uploadedBones_ = false;
    std::unique_ptr<GpuMesh> device_;
};
