#pragma once
#include "engine/ui/scroll_view.h"
#include "lesson_player/core/content_element.h"

// A place inside a template that content can be put into by the name of it.
struct QelMCParentSpecification {
    std::string id;
    Ref<RectTransform> parent;
};

// Stacks content in a scrolling area.
class QelMCSingleScreenPanel : public QelModularContent, public IQelMCDisplay {
public:
    Ref<RectTransform> contentHolder;
    std::vector<QelMCParentSpecification> alternativeContentHolders;
    Ref<ScrollView> scrollRect;
    std::vector<Ref<SceneObject>> myContent;
    bool vertical = true;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& line) override;
    void Show() override;
    void Hide() override;
    void ClosedTag() override;
    void OnEnable() override { CheckScrollForSizeOfContent(); }
    void OnUpdate() override { CheckScrollForSizeOfContent(); }

private:
    void CheckScrollForSizeOfContent();
    RectTransform* HolderFor(IQelModularContent* content);

    std::optional<float> usualPadding;  // on the right, while there is no bar
};

// Calls Show or Hide of the elements on these objects.
void TellContent(const std::vector<Ref<SceneObject>>& content, void (IQelModularContent::*call)());
