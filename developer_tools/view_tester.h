#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

class QelMC3DObjectBasic;

// Lists the views of the scene's 3D objects, so that their makers can try each.
class AssetImporterSetupTester : public Component {
public:
    Ref<SceneObject> goDividerGUIPrefab, toggleViewpointGUIPrefab;  // hidden, in the list that their copies go to
    std::vector<Ref<QelMC3DObjectBasic>> currObjects;
    Ref<QelMC3DObjectBasic> currObj;  // whose view is seen

    void SelectViewToggleChange(QelMC3DObjectBasic* obj, const std::string& viewID);
    void OnStart() override;

private:
    void AddToggle(QelMC3DObjectBasic* obj, const std::string& viewID);
};
