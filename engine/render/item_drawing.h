#pragma once
#include <span>

#include "engine/render/draw_list.h"
#include "engine/render/environment.h"

// Draws what a camera sees, with the fewest changes of state: neighbours of one mesh and material go together.
struct ItemDrawing {
    const DrawList& list;
    const Camera& camera;
    AmbientLight ambient;
    const LightProbes* probes = nullptr;
    float shadowShift = 0;

    void Draw(std::span<const uint32_t> seen);
    // All with one shader and in one state, whatever their materials say.
    void DrawPlain(std::span<const uint32_t> seen, Shader& shader, Vec2 shift = Vec2(0));
};
