#pragma once
#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/material.h"

// A light that the scene's switch reaches. It fades to a share of its own brightness.
class LightMarker : public Component {
public:
    float constant = 0.05f;  // change of the share in each frame

    void SetIntensity(float fraction);
    void SetRange(float range);
    void SetColor(Color color);

    void OnStart() override { Initialize(); }
    void OnLateUpdate() override;

private:
    bool Initialize();

    Ref<Light> thisLight;
    float defaultValue = 0;
    float multiplier = 1, newValue = 1;
};

// Drives all marked lights that are there at the beginning, and the light from all around.
class LightSwitch : public Component {
public:
    bool setAmbientLight = true;
    float luminousValue = 0.23f;  // grey of the ambient light when all is on

    void TurnOn() { SetAllTo(1); }
    void TurnOff();
    void SetAllTo(float fraction);

    void OnCreate() override;

private:
    void Fade(float fraction);

    std::vector<Ref<LightMarker>> lights;
};

// The lights of a room with lamps, blinds and a sun roof.
class LabLuminaires : public Component {
public:
    Ref<LightSwitch> switcher;
    std::vector<Ref<SceneObject>> luminaires;  // their second material is the lamp
    std::shared_ptr<Material> onMaterial, offMaterial;  // their shaders count
    Ref<Animator> window, teto;
    bool startsOn = true;

    void SwitchOn();
    void SwitchOff();
    void HalfLit();
    void BareLit();
    void LowLit();

    void OnStart() override { startsOn ? SwitchOn() : SwitchOff(); }

private:
    void Set(bool open, Color lamp);
};
