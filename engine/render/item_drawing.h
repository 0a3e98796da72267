#pragma once
#include <functional>
#include <span>

#include "engine/render/draw_list.h"
#include "engine/render/environment.h"

bool IsSolid(const DrawItem& item);  // it hides what is behind it

// Draws what a camera sees, with the fewest changes of state: neighbours of one mesh and material go together.
struct ItemDrawing {
    const DrawList& list;
    const Camera& camera;
    AmbientLight ambient;
    const LightProbes* probes = nullptr;
    float shadowShift = 0, shadowStrength = 0;
    uint32_t features = 0;  // of the scene, for Shader::Use
    int lines = 0;          // drawn so far: later ones lie above

    void Draw(std::span<const uint32_t> seen);
    // All with one shader and in one state, whatever their materials say. `prepare` sets the shader's values.
    void DrawPlain(std::span<const uint32_t> seen, Shader& shader, const std::function<void()>& prepare = {});
};
