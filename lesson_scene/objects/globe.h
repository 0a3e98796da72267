#pragma once
#include "lesson_scene/objects/object_contracts.h"

// A globe on which each "pin" block of a step puts a pin, by longitude and latitude in degrees.
class QelLessonObjGlobeMap : public Component, public IQelMCSpecificObjectHandler, public IQelSpecialConfigDescriptor {
public:
    Ref<SceneObject> pinPrefab;  // inside the globe, switched off
    float pinDist = 0.89f;       // from the middle
    std::vector<Ref<SceneObject>> pins;

    void Init(IQelMC3DObject* holder) override { myObject = holder; }
    void ApplySetup(const std::vector<MCLabel>& configs) override;
    std::vector<QelConfigurationEditorDescription> GetSpecialConfigs() override;
    void ConfigsWereChangedInEditor() override;
    MCLabel GetDefaultConfigOfType(const std::string& type) override;

private:
    void CreateNewPin(const MCLabel& block);

    Ref<IQelMC3DObject> myObject;
    std::vector<MCLabel> myConfigs;
};
