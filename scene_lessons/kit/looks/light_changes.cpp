/*
 * Changes the intensity of lights in three independent ways. LightTransition records each
 * brightness at the start and, in the late update, replaces one that has moved by a result
 * computed from the record. LightInstability picks random values around the starting brightness at
 * intervals, and LightFade goes from zero to a final value at an even speed.
 */
#include "scene_lessons/kit/looks/light_changes.h"

#include <algorithm>

#include "engine/math/random.h"

REGISTER_COMPONENT(LightTransition, FIELD(operation), FIELD(factor), FIELD(lights), METHOD(SetTo), METHOD(Multiply), METHOD(Add),
                   METHOD(Subtract), METHOD(Divide), METHOD(OneMinus), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LightInstability, FIELD(ocilation), FIELD(interval), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LightFade, FIELD(finalIntensity), FIELD(speed), FIELD(targetLight), OPEN_TO_CONTENT);

// ---- against a clip ----

void LightTransition::Use(Operation newOperation, float value) {
    operation = newOperation;
    factor = value;
}

void LightTransition::OnStart() {
    originalValues.clear();
    for (const auto& light : lights) originalValues.push_back(light ? light->intensity : 0);
}

float LightTransition::Calculate(float original) const {
    switch (operation) {
        case Operation::SetTo: return factor;
        case Operation::Multiply: return original * factor;
        case Operation::Add: return original + factor;
        case Operation::Subtract: return original - factor;
        // A zero factor gives back the recorded brightness, which avoids a division by zero.
        case Operation::Divide: return factor == 0 ? original : original / factor;
        case Operation::OneMinus: return 1 - factor;
    }
    return original;
}

void LightTransition::OnLateUpdate() {
    for (size_t i = 0; i < std::min(lights.size(), originalValues.size()); ++i) {
        Light* light = lights[i];
        // The result comes from the record and not from the current value, so it does not build
        // up: with a record of 2 and Add 1, a light moved to 1.5 becomes 3 and is 3 again in the
        // next frame.
        if (light && light->intensity != originalValues[i]) light->intensity = Calculate(originalValues[i]);
    }
}

// ---- by itself ----

void LightInstability::OnStart() {
    if (const auto* light = Get<Light>()) middle = light->intensity;
    next = TheClock().time + interval;
}

void LightInstability::OnUpdate() {
    auto* light = Get<Light>();
    if (!light || TheClock().time < next) return;
    light->intensity = RandomFloat(middle - ocilation, middle + ocilation);
    next = TheClock().time + interval;
}

void LightFade::OnStart() {
    if (!targetLight) targetLight = Get<Light>();
    if (!targetLight) return Destroy();
    targetLight->intensity = 0;
}

void LightFade::OnEnable() {
    if (targetLight) targetLight->intensity = 0;
}

void LightFade::OnUpdate() {
    if (!targetLight) return;
    const float step = speed * FrameTime();
    // The clamp works in both directions and ends exactly on the goal: with a step of 0.05 and
    // 0.01 left, only 0.01 is added.
    targetLight->intensity += Clamp(finalIntensity - targetLight->intensity, -step, step);
}
