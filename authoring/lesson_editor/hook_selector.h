#pragma once
#include <functional>

#include "engine/ui/button.h"
#include "foundation/screens/list_popup.h"

class QelMCObjectSetupEditor;
class QelMCStepEditor;

// Lets an author choose which control to put into a step: for each 3D object its views and what its animator offers, and
// those that send messages.
class Editor3DHookSelectorGUIHandler : public ListPopup {
public:
    // Hidden; copies stand beside them in the order of the list.
    Ref<SceneObject> objectNamePrefab, addViewSelectorBtnPrefab, addAnimatorBooleanHookBtnPrefab, addAnimatorSpeedHookBtnPrefab,
        addGeneralMessageBtnPrefab, addGeneralSliderBtnPrefab, addGeneralBoolBtnPrefab;
    Ref<Button> closeButton;

    static void ShowFor(QelMCStepEditor* step);

private:
    void AddObject(QelMCObjectSetupEditor& object3D);
    void AddMessages();
    void CreateNewObjectSeparator(const std::string& objectName);
    void AddRow(const Ref<SceneObject>& prefab, const std::string& label, std::function<void(QelMCStepEditor&)> choose);

    Ref<QelMCStepEditor> myStep;
};
