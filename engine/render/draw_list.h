#pragma once
#include <cstdint>
#include <vector>

#include "engine/math/shapes.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/shader.h"

inline constexpr int kShadowUnit = 12, kValuesUnit = 13;  // texture units that materials leave free

class Camera;
class Material;
class Mesh;
struct DrawItem;

// Something that draws itself: lines, particles, boned models, panels of the interface in the scene.
class SelfDrawing {
public:
    virtual ~SelfDrawing() = default;
    // The material's shader is in use, with its values, the place and the tint set; without a material, nothing is.
    // Called again with the shadow map's own shader where it casts a shadow.
    virtual void DrawSelf(const DrawItem& item, Shader* shader, const Camera& camera) = 0;
};

// One thing to draw with one material. Plain bytes, so that two frames are compared quickly.
struct DrawItem {
    Vec4 place[3] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};  // rows of the matrix from own to world coordinates
    Vec4 tint{1};
    Vec3 center{0}, half{0};        // the box around it in the world
    const Material* material = nullptr;
    Mesh* mesh = nullptr;           // this part of a mesh, or else what draws itself
    SelfDrawing* self = nullptr;
    int part = 0;
    int order = 1000;               // lower first
    unsigned changes = 0;           // of the mesh or of what draws itself
    unsigned number = 0;            // of the renderer, in the order of making
    uint8_t layer = 0;
    bool blended = false;           // farthest first
    bool castsShadow = true, receivesShadow = true;
    VertexSource source = VertexSource::Mesh;
    uint8_t padding[3] = {};

    void SetPlace(const Mat4& matrix);
    void SetBox(const Bounds& own, const Mat4& matrix);
    Bounds Box() const { return {center - half, center + half}; }
};
static_assert(sizeof(DrawItem) == 136, "holes would make equal frames differ");

// All that the scene shows now, and what a camera sees of it in drawing order.
class DrawList {
public:
    std::vector<DrawItem> items;

    void Collect();  // from all running renderers
    void Describe(DrawingStamp& stamp) const;
    // Indices of items in drawing order. Equal ones keep it over frames.
    const std::vector<uint32_t>& SeenBy(const Camera& camera);

private:
    struct Entry {
        uint64_t key;
        uint32_t number, item;
    };
    std::vector<Entry> entries_;
    std::vector<uint32_t> seen_;
};
