/*
 * Changes the mood of a scene: camera background, transitions into and out of a setting, skybox,
 * ambient light and fog. Enter and Exit play animator states and keep a private flag for whether
 * the learner has arrived. CheckState passes that flag on as a colour influence, from which
 * SetCameraBackgroundColor writes the background late in the frame. BGColorManager eases the
 * background in the ordinary update, so if both work on one camera, the late write wins.
 */
#include "scene_lessons/kit/looks/surroundings.h"

#include "engine/platform/input.h"
#include "engine/ui/events.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_COMPONENT(BGColorManager, FIELD(newColor), METHOD(SetNewColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SetCameraBackgroundColor, FIELD(colorInfluence), FIELD(targetColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AmbientTransition, FIELD(transitionAnimation), FIELD(target), FIELD(animationBufferTime), FIELD(cam), METHOD(Enter),
                   METHOD(Exit), METHOD(CheckState), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LegacySetSkybox, FIELD(skybox), FIELD(alternativeSolidColor), FIELD(ambientIntensity), FIELD(enableFog),
                   FIELD(fogMode), FIELD(fogColor), FIELD(fogDensity), METHOD(SetSkybox), OPEN_TO_CONTENT);

// ---- background ----

void BGColorManager::OnStart() {
    mainCamera = Camera::Main();
    if (mainCamera) newColor = mainCamera->background;
}

void BGColorManager::OnUpdate() {
    if (!mainCamera) return;
    const Vec4 way = newColor.AsVector() - mainCamera->background.AsVector();
    // Covers 2% of the remaining way each frame, so 0 towards 1 gives 0.02, then 0.0396. Below a
    // distance of 1e-5 it stops writing and the colour rests.
    if (glm::dot(way, way) >= 1e-10f) mainCamera->background = Blend(mainCamera->background, newColor, 0.02f);
}

void SetCameraBackgroundColor::OnLateUpdate() {
    if (Camera* camera = Camera::Main()) {
        camera->background = {colorInfluence * targetColor.r, colorInfluence * targetColor.g, colorInfluence * targetColor.b, 1};
    }
}

// ---- settings of the scene ----

void AmbientTransition::Enter() {
    // Drops a wait that is still running, so entering twice starts the buffer time afresh.
    StopRoutines();
    StartRoutine(Arrive());
    if (transitionAnimation) transitionAnimation->Play("Enter");
    MCam* rig = MCam::GetInstance();
    if (rig && target && target->Get<MCTargetBehaviour>()) rig->Select(target);
}

Routine AmbientTransition::Arrive() {
    co_await Seconds(animationBufferTime);
    inside = true;
}

void AmbientTransition::Exit() {
    // Without this, a pending Arrive would set the flag after the learner has already left.
    StopRoutines();
    // The flag picks the state, so it must be read before it is cleared below.
    if (transitionAnimation) transitionAnimation->Play(inside ? "Exit" : "FadeOut");
    inside = false;
}

void AmbientTransition::CheckState() {
    if (cam) cam->colorInfluence = inside ? 1 : 0;
}

void AmbientTransition::OnUpdate() {
    const KeyboardInput& keys = Input().keyboard;
    if (!keys.Held(Key::LeftShift) || IsTypingText()) return;
    if (keys.Pressed(Key::E)) {
        LogInfo("Enter");
        Enter();
    }
    if (keys.Pressed(Key::R)) {
        LogInfo("Exit");
        Exit();
    }
}

// ---- sky and fog ----

void LegacySetSkybox::SetSkybox() {
    Environment& environment = TheEnvironment();
    if (skybox) {
        environment.skybox = skybox;
        environment.ambient = AmbientMode::Skybox;
        environment.ambientIntensity = ambientIntensity;
    } else {
        environment.ambient = AmbientMode::Flat;
        environment.ambientColor = alternativeSolidColor;
    }
    environment.fog = enableFog;
    // With fog off, its mode, colour and density keep their earlier values.
    if (!enableFog) return;
    environment.fogMode = fogMode;
    environment.fogColor = fogColor;
    environment.fogDensity = fogDensity;
}
