/*
 * Draws the casters as the light sees them into a depth map, then softens it into a smaller map
 * for shaders to read. Update leads: Prepare makes the textures for the current graphics context,
 * Fit picks the casters and sets the matrices, and a stamp of both tells whether the last map
 * still holds. If not, the depths are drawn and Soften takes them through two passes. Use and
 * ToShadow rely on what the last Update left.
 */
#include "engine/render/shadow_map.h"

#include <epoxy/gl.h>

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/item_drawing.h"
#include "engine/render/light.h"
#include "engine/render/surface.h"
#include "engine/render/view_block.h"

static constexpr int kSize = 1024;
static constexpr float kReach = 40;  // around what the camera sees, where the scene is larger

static void Enclose(Bounds& box, const DrawItem& item, const Mat4& view) {
    Bounds own{-item.half, item.half};
    own = own.Transformed(Mat4(glm::mat3(view)));
    const Vec3 center = Vec3(view * Vec4(item.center, 1));
    box.min = glm::min(box.min, center + own.min);
    box.max = glm::max(box.max, center + own.max);
}

// Floors and walls get shadows; they are no reason to spread the map over all of them.
static bool IsFlat(const DrawItem& item) {
    return std::min({item.half.x, item.half.y, item.half.z}) < 0.001f * std::max({item.half.x, item.half.y, item.half.z});
}

bool ShadowMap::Fit(const DrawList& list, const Light& light, const Camera& camera) {
    const Mat4 turn = glm::mat4_cast(glm::inverse(light.transform->Rotation()));
    // The projection looks along negative z, so z is mirrored after the turn into the light's
    // space. This also reverses the winding of triangles.
    view_ = glm::scale(Mat4(1), Vec3(1, 1, -1)) * turn;
    // Both start inside out, so the first item sets both ends. A box still inside out has met no
    // item.
    Bounds box{Vec3(1e9f), Vec3(-1e9f)}, flat = box;
    casters_.clear();
    for (uint32_t i = 0; i < list.items.size(); ++i) {
        const DrawItem& item = list.items[i];
        if (!item.castsShadow || !item.material) continue;
        casters_.push_back(i);
        Enclose(IsFlat(item) ? flat : box, item, view_);
    }
    if (casters_.empty()) return false;
    if (box.min.x > box.max.x) box = flat;

    const Vec3 eye = Vec3(view_ * Vec4(camera.transform->Position() + camera.transform->Forward() * kReach * 0.5f, 1));
    // Sideways a box wider than 80 is cut to 80 around a point 20 ahead of the camera. z keeps its
    // whole range, so casters far up the light still count.
    if (box.Size().x > 2 * kReach) box.min.x = eye.x - kReach, box.max.x = eye.x + kReach;
    if (box.Size().y > 2 * kReach) box.min.y = eye.y - kReach, box.max.y = eye.y + kReach;
    // A square in whole steps: shadows don't shimmer while things move.
    const float size = std::max(box.Size().x, box.Size().y) * 1.02f + 1e-4f;
    // Rounds the size up to a quarter power of two, so pixels keep their size while the box
    // changes a little: 10.2 becomes 2^3.5, about 11.31, and the step 11.31 / 1016. The 8 spare
    // pixels leave room for rounding the center.
    const float step = std::exp2(std::ceil(std::log2(size) * 4) / 4) / float(kSize - 8);
    const Vec2 center = glm::round(Vec2(box.Center()) / step) * step;
    const float half = step * kSize / 2;
    pixelSize_ = step;
    // Near comes from max.z because the view looks along negative z. The extra step at both ends
    // leaves some depth even if all casters lie in one plane.
    projection_ = glm::orthoRH_NO(center.x - half, center.x + half, center.y - half, center.y + half, -box.max.z - step,
                                  -box.min.z + step);
    return true;
}

ShadowMap::~ShadowMap() {
    // In another context the same numbers may belong to other objects.
    if (!context_ || context_ != ContextNumber()) return;
    glDeleteFramebuffers(3, framebuffers_);
    glDeleteTextures(3, textures_);
}

void ShadowMap::Prepare() {
    if (context_ == ContextNumber()) return;
    context_ = ContextNumber();
    drawn_ = 0;
    glGenTextures(3, textures_);
    glGenFramebuffers(3, framebuffers_);
    for (int i = 0; i < 3; ++i) {
        // 1024 x 1024, then 512 x 1024, then 512 x 512. The viewports in Soften must match.
        const int width = i > 0 ? kSize / 2 : kSize, height = i > 1 ? kSize / 2 : kSize;
        glActiveTexture(GL_TEXTURE0 + kShadowUnit);
        glBindTexture(GL_TEXTURE_2D, textures_[i]);
        glTexImage2D(GL_TEXTURE_2D, 0, i ? GL_RG32F : GL_DEPTH_COMPONENT24, width, height, 0, i ? GL_RG : GL_DEPTH_COMPONENT,
                     GL_FLOAT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, i == 2 ? GL_LINEAR : GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, i == 2 ? GL_LINEAR : GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffers_[i]);
        glFramebufferTexture2D(GL_FRAMEBUFFER, i ? GL_COLOR_ATTACHMENT0 : GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, textures_[i], 0);
        if (i) continue;
        // With no color attachment, OpenGL 3.3 counts a framebuffer as complete only without draw
        // and read buffers.
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    }
    // The loop leaves the last framebuffer bound, the one whose texture Use binds. A scissor would
    // confine the clear.
    glDisable(GL_SCISSOR_TEST);
    ClearTarget(Vec4(0));  // without shadows shaders read it all the same
}

void ShadowMap::Soften() {
    static auto& shader = *new std::shared_ptr<Shader>(Shader::Find("Effects/Soft Shadow"));
    if (!shader) return;
    shader->Use();
    SetDrawState(shader->State());
    shader->Set(shader->Slot("source"), kShadowUnit);
    glActiveTexture(GL_TEXTURE0 + kShadowUnit);
    // Each pass reads the texture that the step before it filled. textures_[1] stays bound on the
    // unit, so Use has to bind the result.
    for (int pass = 1; pass < 3; ++pass) {
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffers_[pass]);
        glBindTexture(GL_TEXTURE_2D, textures_[pass - 1]);
        glViewport(0, 0, kSize / 2, pass > 1 ? kSize / 2 : kSize);
        shader->Set(shader->Slot("secondPass"), float(pass - 1));
        FillTarget();
    }
}

bool ShadowMap::Update(const DrawList& list, const Light* light, const Camera& camera) {
    Prepare();  // also without shadows: shaders need a map on the unit
    if (!light || !light->shadows || !Fit(list, *light, camera)) return false;
    DrawingStamp stamp;
    stamp.Add(view_);
    stamp.Add(projection_);
    for (uint32_t i : casters_) {
        const DrawItem& item = list.items[i];
        stamp.Add(item.place);
        stamp.Add(item.changes);
        stamp.Add(item.number);
        stamp.Add(item.part);
    }
    if (stamp.Value() == drawn_) return true;
    drawn_ = stamp.Value();

    glBindFramebuffer(GL_FRAMEBUFFER, framebuffers_[0]);
    glViewport(0, 0, kSize, kSize);
    glDisable(GL_SCISSOR_TEST);
    // Set before the clear, which obeys the depth mask.
    SetDrawState({.culling = Culling::None});
    glClear(GL_DEPTH_BUFFER_BIT);
    ViewBlock(view_, projection_, Vec2(kSize)).Use();
    static auto& shader = *new std::shared_ptr<Shader>(Shader::Find("Effects/Shadow"));
    glEnable(GL_DEPTH_CLAMP);  // what stands before the box still throws its shadow into it
    if (shader) ItemDrawing{list, camera}.DrawPlain(casters_, *shader);
    glDisable(GL_DEPTH_CLAMP);
    Soften();
    return true;
}

void ShadowMap::Use() const {
    glActiveTexture(GL_TEXTURE0 + kShadowUnit);
    glBindTexture(GL_TEXTURE_2D, textures_[2]);
}

Mat4 ShadowMap::ToShadow() const {
    const Mat4 half = glm::translate(Mat4(1), Vec3(0.5f)) * glm::scale(Mat4(1), Vec3(0.5f));
    return half * projection_ * view_;
}
