/*
 * A lamp that is put in brightens over half a second, and goes dark when taken out. Separately, a
 * glow follows a light: its tint is scaled by the light's share of `full`.
 */
#include "simulations/science/magnets_and_currents/lamp.h"

REGISTER_COMPONENT(LampExperimentItem, FIELD(lightComponent), FIELD(lightIntensity), METHOD(OnReceiveEnd), METHOD(OnRemove), OPEN_TO_CONTENT);
REGISTER_COMPONENT(GlowOfLight, FIELD(light), FIELD(full), OPEN_TO_CONTENT);

void LampExperimentItem::OnCreate() {
    if (!lightComponent) LogError("LampExperimentItem: ", object->Name(), " has no light");
}

void LampExperimentItem::OnReceiveEnd() {
    if (!lightComponent) return;
    StopRoutines();  // of a lamp that was taken out and put in again
    lightComponent->object->SetActive(true);
    lightComponent->SetEnabled(true);
    lightComponent->intensity = 0;
    rises = true;
    StartRoutine(TurnLightOnSoftly(lightComponent, lightIntensity, 0.5f));
}

void LampExperimentItem::OnRemove() {
    if (!lightComponent) return;
    StopRoutines();
    rises = false;
    lightComponent->intensity = 0;
    lightComponent->SetEnabled(false);
}

// A lesson's step that was left while the lamp went on finds it shining.
void LampExperimentItem::OnDisable() {
    // Completes a rise that was cut short. After OnRemove `rises` is false, so a lamp that was
    // taken out stays dark.
    if (std::exchange(rises, false) && lightComponent) lightComponent->intensity = lightIntensity;
}

Routine LampExperimentItem::TurnLightOnSoftly(Ref<Light> light, float intensity, float seconds) {
    for (float elapsed = 0; elapsed < seconds; elapsed += FrameTime()) {
        co_await NextFrame();
        // The light may have gone during the wait.
        if (!light) co_return;
        // A frame of 0.1 s out of 0.5 s adds a fifth of the intensity.
        light->intensity += intensity * FrameTime() / seconds;
    }
}

void GlowOfLight::OnStart() {
    // The tint at full light, from which each later one is worked out.
    if (auto* renderer = Get<Renderer>()) own = renderer->OwnMaterial()->GetColor("_TintColor");
}

void GlowOfLight::OnLateUpdate() {
    auto* renderer = Get<Renderer>();
    const float now = light && light->IsRunning() && full > 0 ? light->intensity / full : 0;
    // Stores the new share and leaves the material alone while it stays the same.
    if (!renderer || now == std::exchange(shown, now)) return;
    renderer->SetEnabled(now > 0);
    renderer->OwnMaterial()->SetColor("_TintColor", Color{own.r * now, own.g * now, own.b * now, own.a});
}
