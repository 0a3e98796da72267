#pragma once
#include "lesson_player/core/step_navigation.h"

// Gives a layout as many tabs as its step asks for with a "tab-count" block. Content goes into a tab by its key "parent":
// "tab-1", "tab-2" and so on. The step's blocks "tab-1-text", "tab-1-title" and so on caption them.
class QelMCStepNavigationTabsCreator : public Component, public IQelMCStepNavigationDynamicStructureHandler {
public:
    Ref<SceneObject> tabContentPrefab, tabPrefab;  // in the layout; copied beside themselves, then hidden
    std::string tabContentHolderGOName = "ContentHolder", tabContentTitleGOName = "TabTitle";
    std::string tabTextGOName = "TabText", tabImageGOName = "TabImage";

    void CreateStructure(QelMCStep* step, QelMCStepNavigationManager* navigationManager) override;

private:
    SceneObject* MakeContent(int number, QelMCStepNavigationManager& layout);
    void MakeTab(int number, SceneObject* content, QelMCStepNavigationManager& layout);
};
