#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/render/light.h"
#include "engine/render/material.h"

// A state of a scene's lighting: how bright its lights are, what its things are made of, and which pictures they show.
struct LightStance {
    std::string state = "Lights ON";  // its name
    bool changeLights = false, changeMaterials = false, changeTexturesInMaterial = false;
    std::vector<Ref<Light>> targetLights;
    std::vector<float> targetIntensity;  // one for each light, or the first for all
    std::vector<Ref<SceneObject>> targetObjects;
    std::vector<std::shared_ptr<Material>> targetMaterials;  // one for each object
    std::vector<std::shared_ptr<Material>> targetGeneralMaterials;
    std::vector<std::shared_ptr<Texture>> targetTextures;  // one for each of these

    void Config() const;  // tells what is missing
    void ApplyState() const;
};

// The lighting states of a scene, by their names.
class AmbientLightStances : public Component {
public:
    std::string currentStance;
    std::vector<LightStance> stances;

    void ActivateStance(std::string name);
    void SetCurrent(std::string name) { currentStance = std::move(name); }
    void ActivateCurrentStance();
    void ApplyState() { ActivateCurrentStance(); }

    void OnStart() override;
    void OnDestroy() override;

private:
    std::map<std::shared_ptr<Material>, std::shared_ptr<Texture>> ownTextures;  // materials outlive the scene
};
