#pragma once
#include <vector>

#include "engine/core/component.h"
#include "engine/math/color.h"

enum class LightKind { Directional, Point, Spot };
ENUM_NAMES(LightKind, Directional, Point, Spot)

// Shines from its object's place, along its z axis. A white directional light of intensity 1 shows surfaces that face
// it in their own colour. The brightest directional light with shadows is the main one.
class Light : public Component {
public:
    LightKind kind = LightKind::Directional;
    Color color;
    float intensity = 1;
    float range = 10;       // point and spot: nothing is lit beyond
    float spotAngle = 30;   // degrees from edge to edge
    bool shadows = true;    // soft ones, of the main light
    float shadowStrength = 0.75f;
    bool baked = false;     // textures and probes have its light already: it isn't drawn

    void OnEnable() override;
    void OnDisable() override;
};

const std::vector<Light*>& RunningLights();
Light* MainLight();  // none without a directional one
