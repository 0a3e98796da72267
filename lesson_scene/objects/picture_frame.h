#pragma once
#include "lesson_scene/objects/object_contracts.h"

// A frame whose width a step sets with a "width" block: its two sides are moved, and the frame between them stretches.
class QelLessonObjPictureFrame : public Component, public IQelMCSpecificObjectHandler, public IQelSpecialConfigDescriptor {
public:
    Ref<SceneObject> leftBone, rightBone;

    void Init(IQelMC3DObject* holder) override { myObject = holder; }
    void ApplySetup(const std::vector<MCLabel>& configs) override;
    std::vector<QelConfigurationEditorDescription> GetSpecialConfigs() override;
    void ConfigsWereChangedInEditor() override { ApplySetup(std::vector<MCLabel>(myConfigs)); }
    MCLabel GetDefaultConfigOfType(const std::string& type) override;

private:
    void SetWidth(const MCLabel& block);

    Ref<IQelMC3DObject> myObject;
    std::vector<MCLabel> myConfigs;
};
