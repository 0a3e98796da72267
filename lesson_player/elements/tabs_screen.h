#pragma once
#include <map>

#include "engine/animation/animator.h"
#include "engine/ui/toggle.h"
#include "lesson_player/core/content_element.h"

// Pages behind a bar of tabs. Its labels declare the tabs; content names the one it goes into.
class QelMCTabsScreen : public QelModularContent, public IQelMCDisplay {
public:
    Ref<Toggle> tabTogglePrefab;  // models, cloned beside themselves for each tab
    Ref<RectTransform> tabContentHolderPrefab;
    Ref<ToggleGroup> toggleGroup;
    std::map<std::string, Ref<RectTransform>> tabContentHoldersByID;
    std::map<std::string, Ref<Toggle>> tabTogglesByID;
    std::map<std::string, std::string> animationNameByTabID;
    Ref<RectTransform> currDefaultTabHolder;  // of the tab declared last
    std::string currTabID;
    std::vector<Ref<Animator>> myAnimators;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void Show() override {}
    void Hide() override {}
    void AddLabel(const MCLabel& label) override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& line) override;
    void ClosedTag() override;

    void CreateNewTab(const std::string& id, const std::string& textContent, int preferredWidth);
    void TabToggleValueChanged(const std::string& id);
};
