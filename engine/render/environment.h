#pragma once
#include <memory>

#include "engine/core/component.h"
#include "engine/render/light_probes.h"
#include "engine/render/material.h"

enum class AmbientMode { Skybox, Flat };
enum class FogMode { None, Linear, Exponential, ExponentialSquared };
ENUM_NAMES(AmbientMode, Skybox, Flat)
ENUM_NAMES(FogMode, None, Linear, Exponential, ExponentialSquared)

// What surrounds the scene. It can be read, kept and set as a whole at any time.
struct Environment {
    std::shared_ptr<Material> skybox;  // none: cameras show their background
    AmbientMode ambient = AmbientMode::Skybox;  // light from all around: the sky's, or one colour
    Color ambientColor = Color::FromBytes(130, 140, 150);
    float ambientIntensity = 1;
    bool fog = false;
    FogMode fogMode = FogMode::ExponentialSquared;
    Color fogColor = Color::FromBytes(128, 140, 150);
    float fogDensity = 0.01f, fogStart = 0, fogEnd = 300;
    std::shared_ptr<LightProbes> probes;
};
Environment& TheEnvironment();

// Light from all around, as shaders read it.
AmbientLight AmbientOf(const Environment& environment);

// In a scene: sets the environment when it comes to life.
class SceneEnvironment : public Component {
public:
    Environment environment;
    void OnEnable() override { TheEnvironment() = environment; }
    void OnFieldsChanged() override { TheEnvironment() = environment; }
};
