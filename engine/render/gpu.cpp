/*
 * Wraps the OpenGL calls of the drawing code: draw state, clip, target, and buffers for meshes and
 * value lists. State set here stays in force for whatever is drawn next, so target, clip and draw
 * state are chosen before drawing. OpenGL names end with their context, so objects remember the
 * context number they were made in. When it differs they count as empty, make new names at the
 * next filling and delete nothing.
 */
#include "engine/render/gpu.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <string_view>

#include "engine/platform/window.h"
#include "engine/render/texture.h"

// Asks the driver once for each context and keeps the answer. A missing renderer name counts as a
// graphics card.
bool IsDrawnByProcessor() {
    static int context = 0;
    static bool answer = false;
    if (context == ContextNumber()) return answer;
    context = ContextNumber();
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view renderer = name ? name : "";
    answer = std::ranges::any_of(std::array<std::string_view, 3>{"llvmpipe", "softpipe", "SwiftShader"},
                                 [&](std::string_view each) { return renderer.find(each) != renderer.npos; });
    return answer;
}

static void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

static bool mirrored = false;

void SetMirrored(bool on) { mirrored = on; }

void SetDrawState(const DrawState& state) {
    Switch(GL_BLEND, state.blending != Blending::None);
    // Opacity adds up apart, so that what is drawn into a texture keeps its own.
    switch (state.blending) {
        case Blending::None: break;
        // Opacity 0.5 over 0.5 gives 0.5 + 0.5 * (1 - 0.5) = 0.75. With the colour's factors it
        // would be 0.5, and the texture would become clearer where something was drawn on it.
        case Blending::Alpha: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        case Blending::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
        case Blending::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
        case Blending::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    }
    Switch(GL_CULL_FACE, state.culling != Culling::None);
    // Mirroring turns clockwise corners into counterclockwise ones, so the front's direction must
    // turn as well or the wrong faces would be culled.
    glFrontFace(mirrored ? GL_CCW : GL_CW);
    glCullFace(state.culling == Culling::Front ? GL_FRONT : GL_BACK);
    // OpenGL writes no depth while the depth test is off. To write without testing, the test stays
    // on and lets everything pass.
    Switch(GL_DEPTH_TEST, state.depthTest || state.depthWrite);
    glDepthFunc(state.depthTest ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(state.depthWrite);
}

void SetClip(std::optional<Rect> pixels) {
    Switch(GL_SCISSOR_TEST, pixels.has_value());
    if (!pixels) return;
    // Rounds both edges rather than the size, so that neighbouring clips meet without a gap: 10.4
    // to 20.6 becomes 10 to 21, 11 wide. A negative size would be an OpenGL error, hence the zero.
    const Int2 from = glm::round(pixels->min), to = glm::round(pixels->max);
    glScissor(from.x, from.y, std::max(to.x - from.x, 0), std::max(to.y - from.y, 0));
}

void DrawInto(Texture* target) {
    const Int2 size = target ? target->Size() : WindowSize();
    glBindFramebuffer(GL_FRAMEBUFFER, target ? target->Framebuffer() : 0);
    glViewport(0, 0, size.x, size.y);
    // Counts as a change as soon as the texture becomes the target, even if nothing is drawn
    // afterwards.
    if (target) target->MarkDrawn();
}

void ClearTarget(Vec4 color) {
    // Clearing obeys the write masks, so a draw state without depth writing would otherwise leave
    // the old depth in place. A clip still limits what is cleared.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void DrawBare(bool asStrip, int vertices) {
    static GLuint array = 0;  // without one nothing is drawn
    static int context = 0;
    if (context != ContextNumber()) glGenVertexArrays(1, &array);
    context = ContextNumber();
    glBindVertexArray(array);
    glDrawArrays(asStrip ? GL_TRIANGLE_STRIP : GL_TRIANGLES, 0, vertices);
}

// ---- meshes ----

GpuMesh::~GpuMesh() {
    // In a newer context the same numbers may belong to other objects, which must not be deleted.
    if (!context_ || context_ != ContextNumber()) return;
    glDeleteVertexArrays(1, &array_);
    glDeleteBuffers(2, buffers_);
}

bool GpuMesh::IsEmpty() const { return !room_[0] || context_ != ContextNumber(); }

void GpuMesh::Prepare() {
    if (context_ == ContextNumber()) return;
    context_ = ContextNumber();
    room_[0] = room_[1] = 0;
    glGenVertexArrays(1, &array_);
    glGenBuffers(2, buffers_);
    glBindVertexArray(array_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
    GLsizei stride = 0;
    // Parts {0, 2} and {2, 2} give a stride of 16 bytes, with offsets 0 and 8. A part in bytes
    // takes 4, whatever its count says.
    for (const VertexPart& part : parts_) stride += part.bytes ? 4 : part.count * 4;
    size_t offset = 0;
    for (const VertexPart& part : parts_) {
        const auto location = GLuint(part.location);
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, part.bytes ? 4 : part.count, part.bytes ? GL_UNSIGNED_BYTE : GL_FLOAT, part.bytes,
                              stride, reinterpret_cast<const void*>(offset));
        offset += part.bytes ? 4 : size_t(part.count) * 4;
    }
}

void GpuMesh::Fill(int buffer, const void* data, size_t bytes) {
    Prepare();
    const GLenum kind = buffer ? GL_ELEMENT_ARRAY_BUFFER : GL_ARRAY_BUFFER;
    // The triangles' buffer is part of the bound vertex array's state. Without this, binding it
    // would change the array of whichever mesh was used last.
    if (buffer) glBindVertexArray(array_);  // which keeps the triangles' buffer
    glBindBuffer(kind, buffers_[buffer]);
    // New storage is made when the data doesn't fit or fills less than a quarter. With room for
    // 4000 bytes, 900 make it smaller and 1000 reuse it. Setting nothing brings the room to 0,
    // which makes a mesh without vertices empty.
    if (bytes > room_[buffer] || bytes * 4 < room_[buffer]) {
        glBufferData(kind, GLsizeiptr(bytes), data, GL_DYNAMIC_DRAW);
        room_[buffer] = bytes;
    } else if (bytes) {
        glBufferData(kind, GLsizeiptr(room_[buffer]), nullptr, GL_DYNAMIC_DRAW);  // the last frame may still read the old one
        glBufferSubData(kind, 0, GLsizeiptr(bytes), data);
    }
}

void GpuMesh::Bind() {
    Prepare();
    glBindVertexArray(array_);
}

void GpuMesh::Draw(size_t firstCorner, size_t corners, size_t copies) {
    if (IsEmpty() || !corners) return;
    Bind();
    // The offset is in bytes, and each corner number takes 4.
    glDrawElementsInstanced(GL_TRIANGLES, GLsizei(corners), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(firstCorner * 4), GLsizei(copies));
}

void GpuMesh::Draw(size_t firstCorner, size_t corners) { Draw(firstCorner, corners, 1); }

// ---- values ----

GpuValues::~GpuValues() {
    if (!context_ || context_ != ContextNumber()) return;
    glDeleteTextures(1, &texture_);
    glDeleteBuffers(1, &buffer_);
}

bool GpuValues::IsEmpty() const { return !room_ || context_ != ContextNumber(); }

void GpuValues::Set(std::span<const Vec4> values) {
    if (context_ != ContextNumber()) {
        context_ = ContextNumber();
        room_ = 0;
        glGenBuffers(1, &buffer_);
        glGenTextures(1, &texture_);
    }
    glBindBuffer(GL_TEXTURE_BUFFER, buffer_);
    const size_t bytes = values.size_bytes();
    if (bytes > room_) {
        // Half as much again is kept free, so a list that grows slowly isn't moved each time: 1600
        // bytes get room for 2400. The room doesn't shrink within a context.
        room_ = bytes + bytes / 2;
        glBufferData(GL_TEXTURE_BUFFER, GLsizeiptr(room_), nullptr, GL_DYNAMIC_DRAW);
        glBindTexture(GL_TEXTURE_BUFFER, texture_);
        glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, buffer_);
    }
    glBufferSubData(GL_TEXTURE_BUFFER, 0, GLsizeiptr(bytes), values.data());
}

void GpuValues::Use(int unit) const {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_BUFFER, texture_);
}
