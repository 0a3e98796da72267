/*
 * Holds vertex lists and triangle parts in memory and brings them to the device when they are
 * asked for there. Setters replace whole lists and take a new change number; OnDevice compares it
 * with the one last uploaded. The number of positions decides the number of vertices, and Upload
 * fills in whatever the other lists lack. ComputeNormals has to run before ComputeTangents if the
 * mesh has no normals yet. All parts share one list of corners on the device, and PartRange finds
 * each part in it.
 */
#include "engine/render/mesh.h"

#include <algorithm>
#include <atomic>
#include <cstring>

#include "engine/render/gpu.h"

Mesh::Mesh() { Changed(); }
// Defined below the include of gpu.h, so that GpuMesh is a complete type where device_ is
// destroyed.
Mesh::~Mesh() = default;

std::shared_ptr<Mesh> Mesh::Copy() const {
    // The device's side isn't copied: the new mesh uploads its own on the first OnDevice.
    auto copy = std::make_shared<Mesh>();
    copy->name = name;
    copy->positions_ = positions_;
    copy->normals_ = normals_;
    copy->uvs_ = uvs_;
    copy->colors_ = colors_;
    copy->tangents_ = tangents_;
    copy->bones_ = bones_;
    copy->bindPoses_ = bindPoses_;
    copy->parts_ = parts_;
    copy->bounds_ = bounds_;
    copy->boundsStale_ = boundsStale_;
    return copy;
}

void Mesh::Changed() {
    static std::atomic<unsigned> last = 0;  // models are read on other threads
    changes_ = ++last;
}

void Mesh::SetPositions(std::vector<Vec3> positions) {
    positions_ = std::move(positions);
    for (Vec3& position : positions_) {
        // Replaced rather than removed, since triangles refer to vertices by their place in the
        // list.
        if (!IsFinite(position)) position = Vec3(0);
    }
    boundsStale_ = true;
    Changed();
}

void Mesh::SetNormals(std::vector<Vec3> normals) {
    normals_ = std::move(normals);
    Changed();
}
void Mesh::SetUvs(std::vector<Vec2> uvs) {
    uvs_ = std::move(uvs);
    Changed();
}
void Mesh::SetColors(std::vector<Color> colors) {
    colors_ = std::move(colors);
    Changed();
}
void Mesh::SetTangents(std::vector<Vec4> tangents) {
    tangents_ = std::move(tangents);
    Changed();
}
void Mesh::SetBones(std::vector<BoneWeights> bones, std::vector<Mat4> bindPoses) {
    bones_ = std::move(bones);
    bindPoses_ = std::move(bindPoses);
    Changed();
}

void Mesh::SetPartCount(int count) {
    // One part always remains. A lower count drops the triangles of the parts at the end.
    parts_.resize(size_t(std::max(count, 1)));
    Changed();
}

const std::vector<uint32_t>& Mesh::Triangles(int part) const {
    // The method returns a reference, so the empty answer has to outlive the call.
    static const std::vector<uint32_t> none;
    return part >= 0 && part < PartCount() ? parts_[size_t(part)] : none;
}

void Mesh::SetTriangles(std::vector<uint32_t> corners, int part) {
    if (part < 0) return;
    // Parts skipped on the way exist but stay empty.
    if (part >= PartCount()) parts_.resize(size_t(part) + 1);
    // Cuts off an incomplete triangle: 8 corners become 6. Upload relies on each part being a
    // multiple of three.
    corners.resize(corners.size() / 3 * 3);
    parts_[size_t(part)] = std::move(corners);
    Changed();
}

void Mesh::Clear() {
    positions_.clear();
    normals_.clear();
    uvs_.clear();
    colors_.clear();
    tangents_.clear();
    bones_.clear();
    bindPoses_.clear();
    parts_.assign(1, {});
    boundsStale_ = true;
    Changed();
}

template <class Visit>
static void EachTriangle(const std::vector<std::vector<uint32_t>>& parts, size_t vertices, Visit visit) {
    for (const auto& corners : parts) {
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const uint32_t a = corners[i], b = corners[i + 1], c = corners[i + 2];
            // Positions and triangles are set separately, so a corner may lie beyond the vertices;
            // such a triangle is skipped.
            if (std::max({a, b, c}) < vertices) visit(a, b, c);
        }
    }
}

void Mesh::ComputeNormals() {
    normals_.assign(positions_.size(), Vec3(0));
    EachTriangle(parts_, positions_.size(), [&](uint32_t a, uint32_t b, uint32_t c) {
        const Vec3 normal = Cross(positions_[b] - positions_[a], positions_[c] - positions_[a]);  // as long as the area
        // The normal isn't scaled to 1 before it is added, so larger triangles count for more at a
        // shared corner.
        normals_[a] += normal;
        normals_[b] += normal;
        normals_[c] += normal;
    });
    for (Vec3& normal : normals_) {
        const float length = Length(normal);
        // A vertex without any triangle, or with only flat ones, has no direction of its own and
        // points up.
        normal = length > 1e-30f ? normal / length : kUp;
    }
    Changed();
}

void Mesh::ComputeTangents() {
    // Without a uv and a normal for each vertex nothing happens, and former tangents stay.
    if (uvs_.size() != positions_.size() || normals_.size() != positions_.size()) return;
    std::vector<Vec3> along(positions_.size(), Vec3(0)), across = along;
    EachTriangle(parts_, positions_.size(), [&](uint32_t a, uint32_t b, uint32_t c) {
        const Vec3 edge1 = positions_[b] - positions_[a], edge2 = positions_[c] - positions_[a];
        const Vec2 uv1 = uvs_[b] - uvs_[a], uv2 = uvs_[c] - uvs_[a];
        const float area = uv1.x * uv2.y - uv2.x * uv1.y;
        // Leaves only this triangle out: its uvs span no area, and the division below would blow
        // up.
        if (std::abs(area) < 1e-20f) return;
        // Solves for the directions in which u and v grow. With uv1 (1, 0) and uv2 (0, 1) the area
        // is 1, u is edge1 and v is edge2.
        const Vec3 u = (edge1 * uv2.y - edge2 * uv1.y) / area, v = (edge2 * uv1.x - edge1 * uv2.x) / area;
        for (uint32_t corner : {a, b, c}) {
            along[corner] += u;
            across[corner] += v;
        }
    });
    tangents_.resize(positions_.size());
    for (size_t i = 0; i < positions_.size(); ++i) {
        const Vec3 normal = normals_[i];
        // Taking out the part along the normal lays the tangent flat in the surface.
        const Vec3 tangent = Normalized(along[i] - normal * Dot(normal, along[i]));
        // w tells whether the uvs are mirrored. With normal z and tangent x the cross product is
        // y; if v grows towards -y, w is -1.
        tangents_[i] = Vec4(tangent, Dot(Cross(normal, tangent), across[i]) < 0 ? -1.f : 1.f);
    }
    Changed();
}

const Bounds& Mesh::GetBounds() const {
    // The box is worked out on the first call after the positions change, then kept.
    if (!boundsStale_) return bounds_;
    boundsStale_ = false;
    bounds_ = positions_.empty() ? Bounds{} : Bounds{positions_[0], positions_[0]};
    for (Vec3 position : positions_) {
        bounds_.min = glm::min(bounds_.min, position);
        bounds_.max = glm::max(bounds_.max, position);
    }
    return bounds_;
}

void Mesh::SetBounds(const Bounds& bounds) {
    bounds_ = bounds;
    // A given box counts until SetPositions or Clear marks it stale again.
    boundsStale_ = false;
    Changed();
}

// ---- the device's side ----

struct MeshVertex {
    Vec3 position, normal;
    Vec2 uv;
    uint32_t color;
    Vec4 tangent;
};
struct BonedVertex : MeshVertex {
    BoneWeights bones;
};
// 52 bytes of MeshVertex and 8 of bones, without gaps. Upload copies these bytes as they are, so a
// new field needs a matching entry in the layout there.
static_assert(sizeof(BonedVertex) == 60);

static uint32_t Packed(Color color) {
    // The half rounds to the nearest step: 0.5 becomes 127.5 + 0.5 = 128.
    const Vec4 bytes = glm::clamp(color.AsVector(), 0.f, 1.f) * 255.f + 0.5f;
    return uint32_t(bytes.r) | uint32_t(bytes.g) << 8 | uint32_t(bytes.b) << 16 | uint32_t(bytes.a) << 24;
}

template <class T>
static T ValueAt(const std::vector<T>& values, size_t i, T other) {
    return i < values.size() ? values[i] : other;
}

void Mesh::Upload() {
    const bool boned = !bones_.empty();
    // The layout is fixed when the GpuMesh is made, so gaining or losing bones takes a new one.
    if (!device_ || boned != uploadedBones_) {
        std::vector<VertexPart> layout{{0, 3}, {1, 3}, {2, 2}, {3, 4, true}, {4, 4}};
        if (boned) layout.insert(layout.end(), {{5, 4, true}, {6, 4, true}});
        device_ = std::make_unique<GpuMesh>(std::move(layout));
        uploadedBones_ = boned;
    }

    const size_t stride = boned ? sizeof(BonedVertex) : sizeof(MeshVertex);
    std::vector<char> vertices(stride * positions_.size());
    for (size_t i = 0; i < positions_.size(); ++i) {
        BonedVertex vertex;
        vertex.position = positions_[i];
        vertex.normal = ValueAt(normals_, i, kUp);
        vertex.uv = ValueAt(uvs_, i, Vec2(0));
        vertex.color = i < colors_.size() ? Packed(colors_[i]) : 0xFFFFFFFF;
        vertex.tangent = ValueAt(tangents_, i, Vec4(1, 0, 0, 1));
        vertex.bones = ValueAt(bones_, i, BoneWeights{});
        // Bones come last in BonedVertex, so for a mesh without them the shorter stride simply
        // leaves them off.
        std::memcpy(&vertices[i * stride], &vertex, stride);
    }
    std::vector<uint32_t> corners;
    for (const auto& part : parts_) corners.insert(corners.end(), part.begin(), part.end());
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        if (std::max({corners[i], corners[i + 1], corners[i + 2]}) >= positions_.size()) {
            // Collapsed to a single vertex instead of removed: it covers no area, and the corner
            // counts still agree with PartRange.
            corners[i] = corners[i + 1] = corners[i + 2] = 0;
        }
    }
    device_->SetVertices(std::span<const char>(vertices));
    device_->SetTriangles(corners);
    uploaded_ = changes_;
}

GpuMesh& Mesh::OnDevice() {
    // The last condition uploads again if the device's copy is empty although the mesh has
    // positions.
    if (!device_ || uploaded_ != changes_ || (device_->IsEmpty() && !positions_.empty())) Upload();
    return *device_;
}

std::pair<size_t, size_t> Mesh::PartRange(int part) const {
    if (part < 0 || part >= PartCount()) return {};
    size_t first = 0;
    for (int i = 0; i < part; ++i) first += parts_[size_t(i)].size();
    // First corner and number of corners: with parts of 6, 3 and 9 corners, part 2 gives {9, 9}.
    return {first, parts_[size_t(part)].size()};
}
