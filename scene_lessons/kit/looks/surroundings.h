#pragma once
#include "engine/animation/animator.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"

// Eases the background of the main camera into another colour.
class BGColorManager : public Component {
public:
    Color newColor;

    void SetNewColor(Color color) { newColor = color; }

    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Camera> mainCamera;
};

// Gives the main camera's background so much of a colour; clips move the influence.
class SetCameraBackgroundColor : public Component {
public:
    float colorInfluence = 0;
    Color targetColor{0, 1, 1, 1};

    void OnLateUpdate() override;
};

// Leads into a setting of the scene and out again: its animator has the states "Enter", "Exit" and "FadeOut", the last
// for whoever leaves before having quite arrived.
class AmbientTransition : public Component {
public:
    Ref<Animator> transitionAnimation;
    Ref<SceneObject> target;  // the camera selects it, if it is made for that
    float animationBufferTime = 0.2f;  // seconds until the learner is inside
    Ref<SetCameraBackgroundColor> cam;

    void Enter();
    void Exit();
    void CheckState();  // the background shows whether the learner is inside

    void OnUpdate() override;

private:
    Routine Arrive();

    bool inside = false;
};

// Sets sky, light from all around and fog whenever it is switched on.
class LegacySetSkybox : public Component {
public:
    std::shared_ptr<Material> skybox;  // none: light of one colour
    Color alternativeSolidColor{0.5f, 0.5f, 0.5f, 1};
    float ambientIntensity = 1;
    bool enableFog = false;
    FogMode fogMode = FogMode::ExponentialSquared;
    Color fogColor;
    float fogDensity = 0.01f;

    void SetSkybox();

    void OnEnable() override { SetSkybox(); }
};
