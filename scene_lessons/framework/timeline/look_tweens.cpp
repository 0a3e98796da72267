/*
 * Carries the value of the mark in force over to materials, lights, renderers, objects and
 * particle systems. Tween finds the mark and calls Calculate, where Now() gives access to it;
 * values that slide are blended between the mark's two ends by GetDeviation(), while switches are
 * taken as they are. Now() indexes the marks without a check, so Calculate and Idle may run only
 * while a mark is in force. Targets that are missing are passed over, except that ParticleControl
 * gives up at its start.
 */
#include "scene_lessons/framework/timeline/look_tweens.h"

REGISTER_RECORD(ColorMark, BASE(TweenMark), FIELD(startColor), FIELD(endColor), FIELD(properties), OPEN_TO_CONTENT);
REGISTER_RECORD(ColorMarkM, BASE(TweenMark), FIELD(startColor), FIELD(endColor), OPEN_TO_CONTENT);
REGISTER_RECORD(VisibilityMark, BASE(TweenMark), FIELD(startAlpha), FIELD(endAlpha), OPEN_TO_CONTENT);
REGISTER_RECORD(LightMark, BASE(TweenMark), FIELD(startIntensity), FIELD(endIntensity), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimationMaterialMark, BASE(TweenMark), FIELD(material), OPEN_TO_CONTENT);
REGISTER_RECORD(RendererMark, BASE(TweenMark), FIELD(rendererActive), OPEN_TO_CONTENT);
REGISTER_RECORD(ActiveControlMark, BASE(TweenMark), FIELD(goActive), OPEN_TO_CONTENT);
REGISTER_RECORD(ParticleMark, BASE(TweenMark), FIELD(emitParticle), OPEN_TO_CONTENT);
REGISTER_RECORD(SmokeMark, BASE(TweenMark), OPEN_TO_CONTENT);

REGISTER_COMPONENT(ColorControl, BASE(Tween), FIELD(marks), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ColorControlM, BASE(Tween), FIELD(marks), FIELD(properties), OPEN_TO_CONTENT);
REGISTER_COMPONENT(VisibilityControl, BASE(Tween), FIELD(marks), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LightIntensityControl, BASE(Tween), FIELD(marks), FIELD(lights), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ChangeMaterialDuringAnimation, BASE(Tween), FIELD(marks), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RendererControl, BASE(Tween), FIELD(marks), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActiveObjectsControl, BASE(Tween), FIELD(marks), FIELD(childrenToControl), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ParticleControl, BASE(Tween), FIELD(marks), FIELD(emiter), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SmokeControl, BASE(Tween), FIELD(marks), OPEN_TO_CONTENT);

// ---- colours ----

static Material* MaterialBeside(const Component& tween) {
    auto* renderer = tween.Get<Renderer>();
    return renderer ? renderer->OwnMaterial() : nullptr;
}

// The main colour is set in any case, the named ones just where the material has them.
// ColorControl takes the names from its mark, ColorControlM from the component.
static void Paint(const Component& tween, Color color, const std::vector<std::string>& properties = {}) {
    Material* material = MaterialBeside(tween);
    if (!material) return;
    material->SetColor(color);
    for (const std::string& property : properties) {
        if (material->Has(property)) material->SetColor(property, color);
    }
}

void ColorControl::Calculate() { Paint(*this, Between(Now().startColor, Now().endColor, GetDeviation()), Now().properties); }
void ColorControl::Idle() { Paint(*this, Now().endColor); }

// A mark without a material counts as the default colour, so the blend goes on from or to that.
static Color MainColor(const std::shared_ptr<Material>& material) { return material ? material->GetColor() : Color(); }

void ColorControlM::Calculate() {
    Paint(*this, Between(MainColor(Now().startColor), MainColor(Now().endColor), GetDeviation()), properties);
}
void ColorControlM::Idle() { Paint(*this, MainColor(Now().endColor)); }

void VisibilityControl::Show(float alpha) {
    // Red, green and blue are read back from the material, so a colour set by someone else
    // survives the fading.
    if (Material* material = MaterialBeside(*this)) material->SetColor(material->GetColor().WithAlpha(alpha));
}

void LightIntensityControl::Show(float intensity) {
    for (const auto& light : lights) {
        if (light) light->intensity = intensity;
    }
}

// ---- what is there at all ----

void ChangeMaterialDuringAnimation::Calculate() {
    auto* renderer = Get<Renderer>();
    // Since shown starts as null, a first mark without a material leaves the renderer as it is.
    if (!renderer || shown == Now().material) return;  // others may have made a copy of it since
    shown = Now().material;
    renderer->SetSharedMaterial(shown);
}

void RendererControl::Calculate() {
    if (auto* renderer = Get<Renderer>()) renderer->SetEnabled(Now().rendererActive);
}

void ActiveObjectsControl::Calculate() {
    const bool active = Now().goActive;
    // The optional is empty at first, so the first mark gets through even when its value is false.
    if (lastPassValue == active) return;
    lastPassValue = active;
    // Walks a copy, so that the loop stays valid if switching an object changes the list.
    for (const auto& each : std::vector(childrenToControl)) {
        if (each) each->SetActive(active);
    }
}

void ParticleControl::OnStart() {
    if (!emiter) emiter = Get<ParticleSystem>();
    // The emitter must be known before the base starts, because that may call Calculate at once.
    // Without one the base start is skipped.
    if (emiter) return Tween::OnStart();
    LogError("No ParticleSystem found in ", object->Name());
    Destroy();
}

void ParticleControl::Calculate() {
    if (emiter) emiter->emits = Now().emitParticle;
}

void SmokeControl::OnStart() {
    Tween::OnStart();
    // Must come after the base start, which already emits when a mark begins at frame 0.
    Emit(false);
}

void SmokeControl::Emit(bool on) {
    if (auto* smoke = Get<ParticleSystem>()) smoke->emits = on;
}
