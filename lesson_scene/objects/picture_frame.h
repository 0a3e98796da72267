#pragma once
#include "lesson_scene/objects/object_contracts.h"

// A frame whose width a step sets with a "width" block: its two sides are moved, and the frame between them stretches.
class QelLessonObjPictureFrame : public Component, public IQelMCSpecificObjectHandler, public IQelSpecialConfigDescriptor {
public:
    Ref<SceneObject> leftBone, rightBone;

    void Init(IQelMC3DObject* holder) override;
    void ApplySetup(const std::vector<MCLabel>& configs) override;
    std::vector<QelConfigurationEditorDescription> GetSpecialConfigs() override;
    void ConfigsWereChangedInEditor() override;
    MCLabel GetDefaultConfigOfType(const std::string& type) override;

private:
    void SetWidth(float width);

    Ref<IQelMC3DObject> myObject;
    std::vector<MCLabel> myConfigs;
    float ownWidth = 0;  // without a block
};
