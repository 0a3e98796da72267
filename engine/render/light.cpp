/*
 * Keeps the enabled lights in one list and picks the main light from it. Lights enter when enabled
 * and leave when disabled, so the plain pointers in it stay valid.
 */
#include "engine/render/light.h"

REGISTER_COMPONENT(Light, FIELD(kind), FIELD(color), FIELD(intensity), FIELD(range), FIELD(spotAngle), FIELD(shadows),
                   FIELD(shadowStrength), FIELD(baked), OPEN_TO_CONTENT);

static std::vector<Light*>& Running() {
    // Never freed, so lights that are disabled while the program exits still find the list.
    static auto& running = *new std::vector<Light*>;
    return running;
}

const std::vector<Light*>& RunningLights() { return Running(); }

void Light::OnEnable() { Running().push_back(this); }
void Light::OnDisable() { std::erase(Running(), this); }

static float Brightness(const Light& light) {
    const Color& color = light.color;
    // A white light of intensity 1 scores 6 with shadows and beats one of intensity 1.5 without,
    // at 4.5.
    return light.intensity * (color.r + color.g + color.b) * (light.shadows ? 2.f : 1.f);
}

Light* MainLight() {
    Light* main = nullptr;
    for (Light* light : Running()) {
        if (light->kind != LightKind::Directional || light->baked) continue;
        if (!main || Brightness(*light) > Brightness(*main)) main = light;
    }
    return main;
}
