#pragma once
#include <string>
#include <vector>

#include "lesson_player/core/contracts.h"

// What the parts of a lesson's 3D object know of each other.

// A named camera view of an object. Its scene object's name is the view's name; while that object is active, the view
// has the main camera.
class IQel3DViewHandler {
public:
    virtual ~IQel3DViewHandler() = default;
    virtual void ResetViewToDefault() = 0;
    virtual SceneObject* GetGO() = 0;
    virtual void SetViewFocusPosition(Vec3 focusPosition) = 0;  // from the view's own parent
    virtual SceneObject* GetFocusPointGO() = 0;
    virtual void SetViewIdealDistance(float dist) = 0;
    virtual void SetViewMinZoomMultiplier(float mult) = 0;
    virtual void SetViewMaxZoomMultiplier(float mult) = 0;
    virtual void SetVerticalSpread(float spread) = 0;
    virtual void SetInitialAngleX(float initAngleX) = 0;  // degrees
    virtual void SetInitialAngleY(float initAngleY) = 0;  // 0 lowest to 1 highest, as the two limits
    virtual void SetAngleLimitX(float angleLimitX) = 0;
    virtual void SetAngleMinY(float angleMinY) = 0;
    virtual void SetAngleMaxY(float angleMaxY) = 0;
    virtual void SetOnClickEvent(Event<> onClickEvent) = 0;
    virtual Event<>* GetOnClickEvent() = 0;  // called when the view is chosen
};

// Reads the block types that only one kind of object has. It stands on the object's root.
class IQelMCSpecificObjectHandler {
public:
    virtual ~IQelMCSpecificObjectHandler() = default;
    virtual void Init(IQelMC3DObject* holder) = 0;
    virtual void ApplySetup(const std::vector<MCLabel>& configs) = 0;
};

// One key of a block, for the lesson editor's input cards.
struct QelConfigurationEditorParameter {
    enum ValueType { STRING, INT, FLOAT, BOOL, COLOR, LIST_ITEM, IMG_SRC };

    std::string name;
    bool required = false;
    ValueType valueType = STRING;
    std::vector<std::string> possibleValuesList;
    int minIntValue = 0, maxIntValue = 0;
    float minFloatValue = 0, maxFloatValue = 0;
};

// A block type that an object accepts beside those of every object.
struct QelConfigurationEditorDescription {
    std::string type;
    bool requestValue = false;     // the author is asked for the block's content
    bool canHaveMultiple = false;
    std::vector<QelConfigurationEditorParameter> parameters;
};

class IQelSpecialConfigDescriptor {
public:
    virtual ~IQelSpecialConfigDescriptor() = default;
    virtual std::vector<QelConfigurationEditorDescription> GetSpecialConfigs() = 0;
    virtual void ConfigsWereChangedInEditor() = 0;
    virtual MCLabel GetDefaultConfigOfType(const std::string& type) = 0;
};
