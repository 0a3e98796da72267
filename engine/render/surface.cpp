/*
 * Draws into a framebuffer that can hold several samples per pixel and carries the result to a
 * texture or the window by blitting. The other way round, a shader that fills the viewport puts a
 * texture into a surface, another texture or the window. These functions leave their framebuffer
 * bindings and other GL state changed, so drawing code must set what it needs afterwards.
 */
#include "engine/render/surface.h"

#include <epoxy/gl.h>

#include "engine/platform/window.h"
#include "engine/render/gpu.h"
#include "engine/render/material.h"

Surface::Surface(Int2 size, int samples) : size_(size), samples_(samples), context_(ContextNumber()) {
    glGenFramebuffers(1, &framebuffer_);
    glGenRenderbuffers(2, buffers_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    const GLenum formats[] = {GL_RGBA8, GL_DEPTH24_STENCIL8};
    const GLenum places[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    for (int i = 0; i < 2; ++i) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffers_[i]);
        // Zero samples means ordinary storage. Colour and depth must have the same number, or the
        // framebuffer is incomplete.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, formats[i], size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, places[i], GL_RENDERBUFFER, buffers_[i]);
    }
}

Surface::~Surface() {
    // The names belong to the context they were made in; in a later one they could mean somebody
    // else's objects.
    if (!IsAlive()) return;
    glDeleteFramebuffers(1, &framebuffer_);
    glDeleteRenderbuffers(2, buffers_);
}

bool Surface::IsAlive() const { return context_ == ContextNumber(); }

void Surface::Bind() { glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_); }

void Surface::CopyTo(Texture* target, Rect area, Int2 corner) {
    // The target area has the size of the source, so samples are merged without stretching.
    const Int2 from = area.min, to = area.max, end = corner + to - from;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target ? target->Framebuffer() : 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
    // A scissor left on would cut the blit.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glBlitFramebuffer(from.x, from.y, to.x, to.y, corner.x, corner.y, end.x, end.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    if (target) target->MarkDrawn();
}

static void Blit(unsigned from, Int2 size, unsigned to, Int2 target) {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, target.x, target.y, GL_COLOR_BUFFER_BIT, size == target ? GL_NEAREST : GL_LINEAR);
}

void Surface::Show() {
    // The surface may have been drawn into since the last merge. After new drawing, Show() must
    // come before ShowAgain(), which otherwise repeats the old picture.
    merged_ = nullptr;
    Blit(framebuffer_, size_, 0, WindowSize());
}

// The first repeat merges the samples into a second surface, later ones only copy from that. A
// picture shown once never pays for it, and with one sample there is nothing to merge.
void Surface::ShowAgain() {
    if (samples_ <= 1) return Show();
    if (!merged_) {
        merged_ = std::make_unique<Surface>(size_, 1);
        Blit(framebuffer_, size_, merged_->framebuffer_, size_);
    }
    Blit(merged_->framebuffer_, size_, 0, WindowSize());
}

static Shader& CopyShader() {
    static auto& shader = *new std::shared_ptr<Shader>(Shader::Find("Effects/Copy"));
    return *shader;
}

static void PutPicture(Texture& picture) {
    Shader& shader = CopyShader();
    shader.Use();
    SetDrawState(shader.State());
    shader.Set(shader.Slot("_MainTex"), 0);
    picture.Use(0);
    FillTarget();
}

void Surface::TakeFrom(Texture& picture, Rect area) {
    Bind();
    // The viewport alone confines the picture to the area, as the shader covers all of it.
    const Int2 corner = area.min, size = area.Size();
    glViewport(corner.x, corner.y, size.x, size.y);
    PutPicture(picture);
}

void CopyPicture(Texture& from, Texture* to) {
    DrawInto(to);
    SetClip({});
    PutPicture(from);
}

void FillTarget() { DrawBare(false, 3); }

// While the first picture is drawn, each small one after it needs another list.
void MakeDriverForget() {
    constexpr int kLists = 70;
    const auto large = Texture::MakeTarget({2048, 2048}), small = Texture::MakeTarget({8, 8});
    // Twelve fills of 2048 x 2048, some 50 million pixels, keep the driver busy; glFlush hands
    // them over without waiting for them.
    for (int i = 0; i < 12; ++i) CopyPicture(*Texture::Plain("white"), large.get());
    glFlush();
    for (int i = 0; i < kLists; ++i) {
        CopyPicture(*Texture::Plain("white"), small.get());
        // Without a flush after each, the small pictures could gather in one list.
        glFlush();
    }
    DrawInto(nullptr);
}
