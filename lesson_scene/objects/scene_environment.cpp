/*
 * Three components write to the one Environment that TheEnvironment() returns. The first copies it
 * at creation and puts that copy back on request, the second overwrites sky, ambient light and
 * fog, and the third installs light probes a frame after it is enabled and takes them out when it
 * is disabled. Restoring leaves the probes alone, so they follow the life of their object and not
 * the step changes.
 */
#include "lesson_scene/objects/scene_environment.h"

#include "engine/render/light.h"
#include "foundation/core/resource_manager.h"

// After the scene has set its surroundings, before the viewer shows its first step.
REGISTER_COMPONENT(QelEnvironmentManager, FIELD(enviromentPrefabs), ORDER(-900));
REGISTER_COMPONENT(SetSkyboxOnAwake, FIELD(skybox), FIELD(ambientIntensity), FIELD(enableFog), FIELD(fogMode), FIELD(fogColor),
                   FIELD(fogDensity), OPEN_TO_CONTENT);
REGISTER_COMPONENT(PrefabLightProbeData, FIELD(lightProbeData), FIELD(addAmbientAtRuntime), FIELD(ambientColor),
                   FIELD(includeRealtimeLights), OPEN_TO_CONTENT);

// ---- the scene's own ----

Ref<QelEnvironmentManager> QelEnvironmentManager::instance;

void QelEnvironmentManager::OnCreate() {
    instance = this;
    // Must come before the templates are copied, so that whatever a template changes on its
    // creation stays out of the defaults.
    SaveDefaultEnvironment();
    for (const std::string& name : enviromentPrefabs) {
        const SceneObject* prefab = QelResourceManager::GetResource(enviromentFolder + "/" + name);
        if (!prefab) {
            LogError("QelEnvironmentManager: there is no template ", enviromentFolder, "/", name);
            continue;
        }
        prefab->Copy()->SetName(name);
    }
}

void QelEnvironmentManager::ResetEnvironmentToDefault() {
    if (instance) instance->ResetDefaultEnvironment();
}

void QelEnvironmentManager::ResetDefaultEnvironment() {
    // Moved aside because the assignment below replaces the whole Environment. Without this,
    // probes still in use would vanish while their component's m_Applied stayed true.
    auto probes = std::move(TheEnvironment().probes);  // they belong to the objects that installed them
    TheEnvironment() = defaults;
    TheEnvironment().probes = std::move(probes);
}

// ---- a sky as an object ----

void SetSkyboxOnAwake::Show(IQelMCObjectSetup* setup) {
    currSetup = setup;
    object->SetActive(true);
    SetSkybox();
}

void SetSkyboxOnAwake::Refresh(IQelMCObjectSetup* setup) {
    currSetup = setup;
    SetSkybox();
}

void SetSkyboxOnAwake::SetSkybox() const {
    Environment& environment = TheEnvironment();
    if (skybox) environment.skybox = skybox;
    environment.ambient = AmbientMode::Skybox;
    environment.ambientIntensity = ambientIntensity;
    environment.fog = enableFog;
    // With fog off, its mode, colour and density keep their former values; a later sky with fog
    // writes all three itself.
    if (!enableFog) return;
    environment.fogMode = fogMode;
    environment.fogColor = fogColor;
    environment.fogDensity = fogDensity;
}

// ---- light probes ----

void PrefabLightProbeData::OnEnable() { m_ApplyCoroutine = StartRoutine(ApplyNextFrame()); }

void PrefabLightProbeData::OnDisable() {
    // Stopping first keeps a pending Apply from installing probes after the object is off. Remove
    // then does nothing if Apply never ran.
    m_ApplyCoroutine.Stop();
    Remove();
}

Routine PrefabLightProbeData::ApplyNextFrame() {
    co_await NextFrame();
    Apply();
}

void PrefabLightProbeData::Apply() {
    if (!lightProbeData) return LogWarning("[PrefabLightProbeData] No Light Probe Data assigned on '", object->Name(), "'.");
    // A copy, since the additions below would otherwise pile up in the shared data at every
    // enabling.
    auto own = std::make_shared<LightProbes>(*lightProbeData);
    if (addAmbientAtRuntime) {
        for (auto& probe : own->probes) probe.light.AddAmbient(ambientColor);
    }
    if (includeRealtimeLights) AddRealtimeLights(*own);
    LogInfo("[PrefabLightProbeData] Applied ", own->probes.size(), " light probes from '", object->Name(), "'.");
    TheEnvironment().probes = std::move(own);
    m_Applied = true;
}

void PrefabLightProbeData::AddRealtimeLights(LightProbes& probes) {
    for (const Light* light : RunningLights()) {
        if (light->baked || light->kind == LightKind::Spot) continue;
        for (auto& probe : probes.probes) {
            if (light->kind == LightKind::Directional) {
                // Negated to point from the probe towards the light, as way does for point lights.
                probe.light.AddDirectional(-light->transform->Forward(), light->color, light->intensity);
                continue;
            }
            const Vec3 way = light->transform->Position() - probe.position;
            // Falls off with the square of the distance: 1 at the light, 1 / 7.25 at half its
            // range, 1 / 26 at the full range and still above 0 beyond. A range of 0 gives no
            // light instead of a division by zero.
            const float share = light->range > 0 ? 1 / (25 * Dot(way, way) / (light->range * light->range) + 1) : 0;
            probe.light.AddDirectional(Normalized(way), light->color, light->intensity * share);
        }
    }
}

void PrefabLightProbeData::Remove() {
    // Keeps a component that has installed nothing, such as one without data, from clearing the
    // probes of another.
    if (!m_Applied) return;
    TheEnvironment().probes = nullptr;
    m_Applied = false;
    LogInfo("[PrefabLightProbeData] Removed light probes ('", object->Name(), "' deactivated).");
}
