/*
 * Gathers what shaders need to know about one view and hands it to the GPU. The constructor
 * derives eye and direction from the matrices, AddFog and AddLights fill in the rest, and Use
 * uploads the whole block. AddLights measures from the eye, so the block must come from the
 * constructor with matrices, and what is added after Use waits for the next Use.
 */
#include "engine/render/view_block.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/platform/window.h"
#include "engine/render/light.h"

ViewBlock::ViewBlock(const Mat4& view, const Mat4& projection, Vec2 size)
    : viewProjection(projection * view), view(view), projection(projection), screen(size, 1 / size.x, 1 / size.y) {
    const Mat4 back = glm::inverse(view);
    // A perspective projection has 0 in this corner and an orthographic one 1, so w tells a real
    // eye point from parallel sight.
    eye = Vec4(Vec3(back[3]), projection[3][3] == 0 ? 1 : 0);
    forward = Vec4(Normalized(-Vec3(back[2])), 0);
}

void ViewBlock::AddFog(const Environment& environment) {
    const Color& color = environment.fogColor;
    fogColor = {color.r, color.g, color.b, environment.fog ? float(environment.fogMode) : 0};
    fog = {environment.fogDensity, environment.fogStart, environment.fogEnd, fog.w};
}

// Negative inside the light's range: at distance 4 with range 10 it is -6, which sorts before a
// directional light's 0.
static float DistanceBeyond(const Light& light, Vec3 eye) {
    return light.kind == LightKind::Directional ? 0 : Distance(light.transform->Position(), eye) - light.range;
}

void ViewBlock::AddLights(const Light* main, bool mainOnly) {
    std::vector<Light*> lights;
    for (Light* light : RunningLights()) {
        if (!light->baked && light->intensity > 0 && (light == main || !mainOnly)) lights.push_back(light);
    }
    // The main light gets a key below all others, so it comes first and survives the cut to
    // kMostLights.
    std::ranges::stable_sort(lights, {}, [&](const Light* light) {
        return light == main ? -1e30f : DistanceBeyond(*light, Vec3(eye));
    });
    const size_t count = std::min(lights.size(), size_t(kMostLights));
    for (size_t i = 0; i < count; ++i) {
        const Light& light = *lights[i];
        const bool directional = light.kind == LightKind::Directional;
        const Vec3 aim = light.transform->Forward(), place = directional ? -aim : light.transform->Position();
        const Vec3 color = Vec3(light.color.AsVector());
        lightPlace[i] = Vec4(place, directional ? 0 : 1);
        lightColor[i] = Vec4(color * color * light.intensity, 1 / std::max(light.range, 1e-4f));
        const float cone = std::cos(std::clamp(light.spotAngle, 0.f, 179.f) / 2 / kDegrees);
        // No cosine reaches -2, so it can't be mistaken for a cone.
        lightAim[i] = Vec4(aim, light.kind == LightKind::Spot ? cone : -2);
    }
    lightCount.x = float(count);
}

void ViewBlock::Use() const {
    static GLuint buffer = 0;
    static int context = 0;
    // Buffer names belong to a GL context, so a new context needs a new one.
    if (context != ContextNumber()) glGenBuffers(1, &buffer);
    context = ContextNumber();
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof *this, this, GL_STREAM_DRAW);
}
