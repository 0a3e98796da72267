/*
 * Fades marked lights as a group and sets a room to match. LightSwitch collects the markers when
 * it is created and hands them a fraction; each marker then moves its light towards that share of
 * its own brightness, one step in each late update. The ambient light changes at once, without a
 * fade. LabLuminaires joins a level of the switch with the animations of window and roof and with
 * new lamp materials.
 */
#include "scene_lessons/kit/looks/marked_lights.h"

#include <algorithm>

#include "engine/render/environment.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(LightMarker, FIELD(constant), METHOD(SetIntensity), METHOD(SetRange), METHOD(SetColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LightSwitch, FIELD(setAmbientLight), FIELD(luminousValue), METHOD(TurnOn), METHOD(TurnOff), METHOD(SetAllTo),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(LabLuminaires, FIELD(switcher), FIELD(luminaires), FIELD(onMaterial), FIELD(offMaterial), FIELD(window),
                   FIELD(teto), FIELD(startsOn), METHOD(SwitchOn), METHOD(SwitchOff), METHOD(HalfLit), METHOD(BareLit), METHOD(LowLit),
                   OPEN_TO_CONTENT);

// ---- one light ----

bool LightMarker::Initialize() {
    // The full brightness is read only once. A second reading during a fade would take the dimmed
    // value for the full one.
    if (thisLight) return true;
    thisLight = Get<Light>();
    if (thisLight) defaultValue = thisLight->intensity;
    return thisLight;
}

void LightMarker::SetIntensity(float fraction) {
    // A fraction can arrive before OnStart, so the light and its full brightness are looked up
    // here as well.
    Initialize();
    newValue = fraction;
}

void LightMarker::SetRange(float range) {
    if (Initialize()) thisLight->range = range;
}

void LightMarker::SetColor(Color color) {
    if (Initialize()) thisLight->color = color;
}

void LightMarker::OnLateUpdate() {
    if (multiplier == newValue || !thisLight) return;
    // min and max stop the step at the goal. The two values then become exactly equal, which ends
    // the writing to the light and leaves it free for others.
    multiplier = multiplier < newValue ? std::min(multiplier + constant, newValue) : std::max(multiplier - constant, newValue);
    thisLight->intensity = multiplier * defaultValue;
}

// ---- all of them ----

static void SetAmbientLight(Color color) {
    TheEnvironment().ambient = AmbientMode::Flat;
    TheEnvironment().ambientColor = color;
}

void LightSwitch::OnCreate() {
    for (auto* light : FindComponents<LightMarker>()) lights.push_back(light);
}

void LightSwitch::Fade(float fraction) {
    for (const auto& light : lights) {
        if (light) light->SetIntensity(fraction);
    }
}

void LightSwitch::SetAllTo(float fraction) {
    // With the default 0.23, a fraction of 0.4 gives a grey of 0.092.
    const float grey = luminousValue * fraction;
    if (setAmbientLight) SetAmbientLight({grey, grey, grey, 1});
    Fade(fraction);
}

void LightSwitch::TurnOff() {
    // Off leaves a very dark grey, whereas SetAllTo(0) would make the ambient light black.
    if (setAmbientLight) SetAmbientLight(Color::FromBytes(2, 2, 2));
    Fade(0);
}

// ---- a room ----

void LabLuminaires::Set(bool open, Color lamp) {
    if (window) window->Play(open ? "lab_Persiana_Open" : "lab_Persiana_Close");
    if (teto) teto->Play(open ? "lab_TetoSolar_Open" : "lab_TetoSolar_Close");
    const auto& look = open ? onMaterial : offMaterial;
    for (const auto& luminaire : luminaires) {
        auto* renderer = luminaire ? luminaire->Get<Renderer>() : nullptr;
        if (!renderer || !look) continue;
        // Each lamp gets a material of its own that takes just the shader from the look, so the
        // colour set here does not reach the shared material. Index 1 is the second slot, and the
        // first stays as it is.
        auto material = std::make_shared<Material>(look->GetShader());
        material->SetColor(lamp);
        renderer->SetMaterial(std::move(material), 1);
    }
}

static const Color kDarkLamp = Color::FromBytes(0x22, 0x22, 0x22), kDimLamp = Color::FromBytes(0x44, 0x44, 0x44);

void LabLuminaires::SwitchOn() {
    if (switcher) switcher->TurnOn();
    Set(true, {});
}
void LabLuminaires::SwitchOff() {
    if (switcher) switcher->TurnOff();
    Set(false, kDarkLamp);
}
void LabLuminaires::HalfLit() {
    if (switcher) switcher->SetAllTo(0.4f);
    // The partial levels close window and roof as SwitchOff does; they differ from it in the light
    // that remains and, for LowLit, in a lighter lamp colour.
    Set(false, kDarkLamp);
}
void LabLuminaires::BareLit() {
    if (switcher) switcher->SetAllTo(0.7f);
    Set(false, kDarkLamp);
}
void LabLuminaires::LowLit() {
    if (switcher) switcher->SetAllTo(0.25f);
    Set(false, kDimLamp);
}
