#pragma once
#include "engine/render/environment.h"
#include "lesson_player/core/contracts.h"

// Keeps what surrounds the scene as it was at its start, and brings it back at every step change: no step inherits the
// sky or fog of the one before.
class QelEnvironmentManager : public Component {
public:
    static Ref<QelEnvironmentManager> instance;  // of the current scene
    static inline const std::string enviromentFolder = "Environment";

    std::vector<std::string> enviromentPrefabs;  // templates in that folder, added at the start

    static void ResetEnvironmentToDefault();
    void SaveDefaultEnvironment() { defaults = TheEnvironment(); }
    void ResetDefaultEnvironment();

    void OnCreate() override;

private:
    Environment defaults;
};

// A lesson's 3D object that is a sky: steps that declare it have its light, its background and its fog.
class SetSkyboxOnAwake : public Component, public IQelMC3DObject {
public:
    std::shared_ptr<Material> skybox;  // none leaves the scene's
    float ambientIntensity = 1;
    bool enableFog = false;
    FogMode fogMode = FogMode::ExponentialSquared;
    Color fogColor;
    float fogDensity = 0.01f;

    void SetSkybox() const;

    SceneObject* GetGO() override { return object; }
    IQelMCObjectSetup* GetCurrentSetup() override { return currSetup; }
    bool IsActive() override { return object->IsActive(); }
    void Refresh(IQelMCObjectSetup* setup) override;
    void Show(IQelMCObjectSetup* setup) override;
    void Hide() override { object->SetActive(false); }
    std::string GetProperty(const std::string&) override { return ""; }
    void SetProperty(const std::string&, const std::string&) override {}
    float GetFloatProperty(const std::string&) override { return 0; }
    void SetFloatProperty(const std::string&, float) override {}
    void SetHighlighted(bool) override {}

private:
    Ref<IQelMCObjectSetup> currSetup;
};

// Lights the scene with its template's own probes while its object is there.
class PrefabLightProbeData : public Component {
public:
    std::shared_ptr<LightProbes> lightProbeData;
    bool addAmbientAtRuntime = false;
    Color ambientColor{0.05f, 0.05f, 0.05f, 1};
    bool includeRealtimeLights = false;  // adds the scene's lights that nothing has baked in

    void Apply();
    void Remove();

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine ApplyNextFrame();
    static void AddRealtimeLights(LightProbes& probes);

    bool m_Applied = false;
    RoutineHandle m_ApplyCoroutine;
};
