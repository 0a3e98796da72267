/*
 * Applies a step's change of colour, material, texture, ambient light or camera background on
 * entry and undoes it on exit. Each action keeps the former value at its first entry, or for
 * textures already at creation, and a repeated entry doesn't replace it with what the step itself
 * has set. The exit writes the kept value back; all but the texture action then forget it, so that
 * the next entry reads afresh.
 */
#include "scene_lessons/steps/looks.h"

#include <algorithm>

#include "engine/render/camera.h"

REGISTER_RECORD(StepMatColorSetup, FIELD(highlightable), FIELD(materialIndex), FIELD(color), OPEN_TO_CONTENT);
REGISTER_RECORD(StepMaterialSetup, FIELD(renderer), FIELD(mat), FIELD(materialIndex), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSChangeMatColor, BASE(StepSetupObj), FIELD(colors), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSChangeMaterial, BASE(StepSetupObj), FIELD(setup), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSChangeTexture, BASE(StepSetupObj), FIELD(targetMesh), FIELD(materialNumber), FIELD(newTexture),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSSetAmbientLight, BASE(StepSetupObj), FIELD(ambientLightToSet), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSSetACameraBackgroundColor, BASE(StepSetupObj), FIELD(newBackGround), OPEN_TO_CONTENT);

static bool HasSlot(const Renderer* renderer, int slot) { return renderer && slot >= 0 && slot < renderer->MaterialCount(); }

// ---- colours ----

void SSChangeMatColor::EnterStep() {
    for (const StepMatColorSetup& setup : colors) {
        if (!HasSlot(setup.highlightable, setup.materialIndex)) continue;
        // OwnMaterial has to come first, because the search below relies on SharedMaterial then
        // handing out that same material. If a red slot is listed as blue and then as green, only
        // red is kept: the slot ends up green and goes back to red at the exit.
        Material* own = setup.highlightable->OwnMaterial(setup.materialIndex);
        const bool isKept = std::ranges::any_of(oldColors, [&](const auto& old) { return old.first.get() == own; });
        if (!isKept) oldColors.emplace_back(setup.highlightable->SharedMaterial(setup.materialIndex), own->GetColor());
        own->SetColor(setup.color);
    }
}

void SSChangeMatColor::ExitStep() {
    // The pairs hold the materials themselves, so no renderer is needed here. Emptying the list
    // makes a second exit do nothing.
    for (const auto& [material, color] : std::exchange(oldColors, {})) material->SetColor(color);
}

// ---- materials ----

void SSChangeMaterial::EnterStep() {
    if (!HasSlot(setup.renderer, setup.materialIndex) || !setup.mat) return;
    // At a second entry the slot already holds setup.mat, which must not be taken for the
    // original.
    if (!orig) orig = setup.renderer->SharedMaterial(setup.materialIndex);
    setup.renderer->SetSharedMaterial(setup.mat, setup.materialIndex);
}

void SSChangeMaterial::ExitStep() {
    if (auto former = std::exchange(orig, nullptr); former && setup.renderer) {
        setup.renderer->SetSharedMaterial(std::move(former), setup.materialIndex);
    }
}

// ---- textures ----

Material* SSChangeTexture::Target() const {
    Renderer* renderer = targetMesh ? targetMesh->Get<Renderer>() : nullptr;
    return HasSlot(renderer, materialNumber) ? renderer->OwnMaterial(materialNumber) : nullptr;
}

void SSChangeTexture::KeepOriginal() {
    // The optional tells "not read yet" from "read, and there was no texture": a null texture
    // counts as kept and is put back as null.
    if (originalTexture) return;
    if (const Material* material = Target()) originalTexture = material->GetTexture();
}

void SSChangeTexture::EnterStep() {
    KeepOriginal();  // an action on an object that is switched off was never created
    if (Material* material = Target()) material->SetTexture(newTexture);
}

void SSChangeTexture::ExitStep() {
    // originalTexture isn't emptied here, so later entries and exits go on using the first texture
    // that was read.
    if (Material* material = Target(); material && originalTexture) material->SetTexture(*originalTexture);
}

// ---- light ----

void SSSetAmbientLight::EnterStep() {
    Environment& environment = TheEnvironment();
    if (!lastAmbientLight) lastAmbientLight = {environment.ambient, environment.ambientColor};
    environment.ambient = AmbientMode::Flat;
    environment.ambientColor = ambientLightToSet;
}

void SSSetAmbientLight::ExitStep() {
    if (!lastAmbientLight) return;
    std::tie(TheEnvironment().ambient, TheEnvironment().ambientColor) = *lastAmbientLight;
    lastAmbientLight.reset();
}

void SSSetACameraBackgroundColor::EnterStep() {
    Camera* camera = Camera::Main();
    if (!camera) return;
    if (!lastAmbientLight) lastAmbientLight = camera->background;
    camera->background = newBackGround;
}

void SSSetACameraBackgroundColor::ExitStep() {
    if (Camera* camera = Camera::Main(); camera && lastAmbientLight) camera->background = *lastAmbientLight;
    lastAmbientLight.reset();
}
