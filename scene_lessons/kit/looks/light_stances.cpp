/*
 * Applies named lighting states, which write light intensities, the materials of renderers and the
 * textures of materials. At the start the component reports incomplete states and records the
 * texture of each general material. Those materials are shared, so a changed texture would stay
 * after the scene, and destruction puts the recorded ones back. Activation looks for the current
 * name and applies the state found; an unknown name changes nothing.
 */
#include "scene_lessons/kit/looks/light_stances.h"

#include <algorithm>

#include "engine/render/renderer.h"

REGISTER_RECORD(LightStance, FIELD(state), FIELD(changeLights), FIELD(changeMaterials), FIELD(changeTexturesInMaterial),
                FIELD(targetLights), FIELD(targetIntensity), FIELD(targetObjects), FIELD(targetMaterials),
                FIELD(targetGeneralMaterials), FIELD(targetTextures), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AmbientLightStances, FIELD(currentStance), FIELD(stances), METHOD(ActivateStance), METHOD(SetCurrent),
                   METHOD(ActivateCurrentStance), METHOD(ApplyState), OPEN_TO_CONTENT);

static void CheckPartners(bool isUsed, size_t targets, size_t values) {
    if (!isUsed) return;
    if (!targets || !values) return LogInfo("your are missing Some component References");
    // Surplus values pass without a message, since the loops in ApplyState end with the targets.
    if (values < targets) LogError("LightStance: only ", int(values), " of ", int(targets), " targets have a value.");
}

void LightStance::Config() const {
    // An empty list is no case for the first value; it goes on to CheckPartners, which reports it
    // as missing.
    const bool oneForAll = !targetLights.empty() && !targetIntensity.empty() && targetLights.size() != targetIntensity.size();
    if (changeLights && oneForAll) {
        LogInfo("The number of lights and values are diferent , using the first for all values instead");
    } else {
        CheckPartners(changeLights, targetLights.size(), targetIntensity.size());
    }
    CheckPartners(changeMaterials, targetObjects.size(), targetMaterials.size());
    CheckPartners(changeTexturesInMaterial, targetGeneralMaterials.size(), targetTextures.size());
}

void LightStance::ApplyState() const {
    // Any difference in length selects the first value: three lights with 0.5 and 0.25 all get
    // 0.5. An empty list of values is caught by the loop's condition before the index is used.
    const bool oneForAll = targetLights.size() != targetIntensity.size();
    for (size_t i = 0; changeLights && !targetIntensity.empty() && i < targetLights.size(); ++i) {
        if (targetLights[i]) targetLights[i]->intensity = targetIntensity[oneForAll ? 0 : i];
    }
    // Pairs end with the shorter list, so objects without a partner keep their material.
    for (size_t i = 0; changeMaterials && i < std::min(targetObjects.size(), targetMaterials.size()); ++i) {
        auto* renderer = targetObjects[i] ? targetObjects[i]->Get<Renderer>() : nullptr;
        if (renderer) renderer->SetSharedMaterial(targetMaterials[i]);
    }
    for (size_t i = 0; changeTexturesInMaterial && i < std::min(targetGeneralMaterials.size(), targetTextures.size()); ++i) {
        if (targetGeneralMaterials[i]) targetGeneralMaterials[i]->SetTexture(targetTextures[i]);
    }
}

void AmbientLightStances::OnStart() {
    for (const LightStance& stance : stances) {
        stance.Config();
        for (const auto& material : stance.targetGeneralMaterials) {
            // emplace ignores a material that is already recorded, so one that several states
            // share has a single entry.
            if (material) ownTextures.emplace(material, material->GetTexture());
        }
    }
}

void AmbientLightStances::OnDestroy() {
    for (const auto& [material, texture] : ownTextures) material->SetTexture(texture);
}

void AmbientLightStances::ActivateStance(std::string name) {
    currentStance = std::move(name);
    ActivateCurrentStance();
}

// Of several with one name the last counts.
void AmbientLightStances::ActivateCurrentStance() {
    const auto found = std::find_if(stances.rbegin(), stances.rend(), [&](const LightStance& each) { return each.state == currentStance; });
    if (found != stances.rend()) found->ApplyState();
}
