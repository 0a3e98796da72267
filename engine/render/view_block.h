/*
 * Holds matrices, fog and lights in one plain struct, which is uploaded as raw memory.
 */
#pragma once
#include "engine/render/environment.h"

class Camera;
class Light;

// What shaders/include/view.glsl declares, byte for byte.
struct ViewBlock {
    static constexpr int kMostLights = 8;

    Mat4 viewProjection{1}, view{1}, projection{1}, toShadow{1};
    Vec4 eye{0, 0, 0, 1}, forward{0, 0, 1, 0}, screen{1}, fogColor{0}, fog{0}, lightCount{0};
    // Only the first lightCount.x entries are filled. The three arrays run in parallel: one index
    // means the same light in each.
    Vec4 lightPlace[kMostLights], lightColor[kMostLights], lightAim[kMostLights];

    ViewBlock() = default;
    ViewBlock(const Mat4& view, const Mat4& projection, Vec2 size);
    void AddFog(const Environment& environment);
    void AddLights(const Light* main, bool mainOnly);
    void Use() const;  // by all shaders from now on
};
