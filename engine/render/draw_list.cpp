#include "engine/render/draw_list.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/render/renderer.h"

void DrawItem::SetPlace(const Mat4& matrix) {
    for (int row = 0; row < 3; ++row) place[row] = {matrix[0][row], matrix[1][row], matrix[2][row], matrix[3][row]};
}

void DrawItem::SetBox(const Bounds& own, const Mat4& matrix) {
    const Vec3 ownHalf = own.Size() * 0.5f;
    center = Vec3(matrix * Vec4(own.Center(), 1));
    half = glm::abs(Vec3(matrix[0])) * ownHalf.x + glm::abs(Vec3(matrix[1])) * ownHalf.y +
           glm::abs(Vec3(matrix[2])) * ownHalf.z;
}

void DrawList::Collect() {
    items.clear();
    for (Renderer* renderer : RunningRenderers()) renderer->AddTo(items);
}

void DrawList::Describe(DrawingStamp& stamp) const {
    stamp.AddBytes(items.data(), items.size() * sizeof(DrawItem));
    const Material* last = nullptr;
    for (const DrawItem& item : items) {
        if (item.material && item.material != last) item.material->Describe(stamp);
        last = item.material;
    }
}

// Turns a distance into bits that sort the other way round.
static uint32_t FarthestFirst(float distance) {
    uint32_t bits;
    std::memcpy(&bits, &distance, sizeof bits);
    return bits & 0x80000000 ? bits : ~(bits | 0x80000000);
}

// Near things come first, floors and walls last: what is hidden by then costs little. Roughly, so that equal ones stay
// neighbours.
static uint64_t RoughDistance(float farthest) {
    return uint64_t(std::clamp((std::log2(std::max(farthest, 0.01f)) + 5) * 3, 0.f, 63.f));
}

static uint64_t SortKey(const DrawItem& item, float distance, float depth) {
    const auto order = uint64_t(std::clamp(item.order, 0, 0x7FFF)) << 49;
    if (item.blended) return order | 1ull << 48 | uint64_t(FarthestFirst(distance)) << 16;
    // What shares a material and a mesh is drawn in one go.
    const uint64_t material = item.material ? item.material->Number() & 0x1FFFFF : 0;
    const uint64_t geometry = item.mesh ? (uintptr_t(item.mesh) >> 4 ^ unsigned(item.part)) & 0x1FFFFF : 0;
    return order | RoughDistance(distance + depth) << 42 | material << 21 | geometry;
}

const std::vector<uint32_t>& DrawList::SeenBy(const Camera& camera) {
    const Mat4 toClip = camera.DrawnProjection() * camera.ViewMatrix();
    const Mat4 rows = glm::transpose(toClip), view = camera.ViewMatrix();
    const Vec4 sides[] = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
                          rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
    const Vec4 away(-view[0][2], -view[1][2], -view[2][2], -view[3][2]);
    const auto isOutside = [](Vec4 side, const DrawItem& item) {
        return glm::dot(Vec3(side), item.center) + side.w + glm::dot(glm::abs(Vec3(side)), item.half) < 0;
    };
    entries_.clear();
    for (uint32_t i = 0; i < items.size(); ++i) {
        const DrawItem& item = items[i];
        if (!(camera.layers >> item.layer & 1)) continue;
        if (std::ranges::any_of(sides, [&](Vec4 side) { return isOutside(side, item); })) continue;
        const float distance = glm::dot(away, Vec4(item.center, 1)), depth = glm::dot(glm::abs(Vec3(away)), item.half);
        entries_.push_back({SortKey(item, distance, depth), item.number, i});
    }
    std::ranges::sort(entries_, [](const Entry& a, const Entry& b) {
        return a.key != b.key ? a.key < b.key : a.number != b.number ? a.number < b.number : a.item < b.item;
    });
    seen_.clear();
    for (const Entry& entry : entries_) seen_.push_back(entry.item);
    return seen_;
}
