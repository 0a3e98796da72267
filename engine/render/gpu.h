#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/math/shapes.h"

class Texture;

// The graphics device for drawing code: all of it needs an open window.

bool IsDrawnByProcessor();  // no graphics card works for the window

enum class Blending { None, Alpha, Add, Multiply, Premultiplied };
enum class Culling { Back, Front, None };  // a face is a front to whoever sees its corners clockwise

struct DrawState {
    Blending blending = Blending::None;
    Culling culling = Culling::Back;
    bool depthTest = true, depthWrite = true;
    bool operator==(const DrawState&) const = default;
};
void SetDrawState(const DrawState& state);
void SetMirrored(bool mirrored);  // fronts are seen the other way round, from the next SetDrawState on

void SetClip(std::optional<Rect> pixels);  // nothing is drawn outside

// Where drawing goes from now on: a target texture, or the window. Sets the viewport to all of it.
void DrawInto(Texture* target);
void ClearTarget(Vec4 color);

// Triangles whose corners the shader makes up from gl_VertexID; as a strip, each one shares two with the one before.
void DrawBare(bool asStrip, int vertices);

// One value of every vertex: `count` floats, or four bytes from 0 to 1.
struct VertexPart {
    int location;
    int count;
    bool bytes = false;
};

// Vertices and triangles on the device. Vertices lie one after another, each with its parts in their order.
class GpuMesh {
public:
    explicit GpuMesh(std::vector<VertexPart> parts) : parts_(std::move(parts)) {}
    ~GpuMesh();
    GpuMesh(const GpuMesh&) = delete;
    GpuMesh& operator=(const GpuMesh&) = delete;

    template <class Vertex>
    void SetVertices(std::span<const Vertex> vertices) {
        Fill(0, vertices.data(), vertices.size_bytes());
    }
    void SetTriangles(std::span<const uint32_t> corners) { Fill(1, corners.data(), corners.size_bytes()); }
    bool IsEmpty() const;  // nothing set, or lost with its window

    void Draw(size_t firstCorner, size_t corners);
    // Several copies at once, told apart by gl_InstanceID and by instance attributes bound beside.
    void Draw(size_t firstCorner, size_t corners, size_t copies);
    void Bind();

private:
    void Prepare();
    void Fill(int buffer, const void* data, size_t bytes);

    std::vector<VertexPart> parts_;
    unsigned array_ = 0, buffers_[2] = {};
    size_t room_[2] = {};
    int context_ = 0;
};

// A long list of values that vertex shaders read by number: `samplerBuffer`.
class GpuValues {
public:
    GpuValues() = default;
    ~GpuValues();
    GpuValues(const GpuValues&) = delete;
    GpuValues& operator=(const GpuValues&) = delete;

    void Set(std::span<const Vec4> values);
    bool IsEmpty() const;  // nothing set, or lost with its window
    void Use(int unit) const;

private:
    unsigned buffer_ = 0, texture_ = 0;
    size_t room_ = 0;
    int context_ = 0;
};
