/*
 * Declares actions whose public fields say what to change, while the private ones hold what the
 * exit has to write back. An empty private field means that nothing is kept yet, which is how an
 * entry knows whether it may store the present value. Where RefreshStep calls EnterStep, the
 * change is applied again and the kept value stays.
 */
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/render/environment.h"
#include "engine/render/renderer.h"
#include "scene_lessons/framework/step_setup.h"

// Step actions that change colours, materials, textures and light. What was there before their entry comes back at the
// exit, also when the step was entered twice.

struct StepMatColorSetup {
    Ref<Renderer> highlightable;
    int materialIndex = 0;
    Color color{0, 0, 1, 1};
};

class SSChangeMatColor : public StepSetupObj {
public:
    std::vector<StepMatColorSetup> colors;

    void EnterStep() override;
    void ExitStep() override;
    // A refresh doesn't set the colours again, so a colour that something else sets during the
    // step stays until the exit.
    void RefreshStep() override {}

private:
    // Shared ownership keeps each changed material alive until the exit has given it back its
    // colour.
    std::vector<std::pair<std::shared_ptr<Material>, Color>> oldColors;
};

struct StepMaterialSetup {
    Ref<Renderer> renderer;
    std::shared_ptr<Material> mat;
    int materialIndex = 0;
};

class SSChangeMaterial : public StepSetupObj {
public:
    StepMaterialSetup setup;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }

private:
    // Null while there is nothing to put back.
    std::shared_ptr<Material> orig;
};

class SSChangeTexture : public StepSetupObj {
public:
    Ref<SceneObject> targetMesh;
    int materialNumber = 0;
    std::shared_ptr<Texture> newTexture;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override {}
    void OnCreate() override { KeepOriginal(); }

private:
    Material* Target() const;
    void KeepOriginal();

    std::optional<std::shared_ptr<Texture>> originalTexture;  // at creation; none until then
};

class SSSetAmbientLight : public StepSetupObj {
public:
    Color ambientLightToSet{0.5f, 0.5f, 0.5f, 1};

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }

private:
    std::optional<std::pair<AmbientMode, Color>> lastAmbientLight;
};

class SSSetACameraBackgroundColor : public StepSetupObj {
public:
    Color newBackGround{0.5f, 0.5f, 0.5f, 1};

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }

private:
    std::optional<Color> lastAmbientLight;  // the main camera's background
};
