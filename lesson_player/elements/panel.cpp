/*
 * Gathers the elements read between a panel's tags into its holder, or into a place of its
 * template that an element names with "parent". Initialize has to come first, since it settles the
 * holder and the direction that later steps use. Show and Hide are passed on to the gathered
 * elements, and a check on enabling and on each update adapts scrolling and padding to the current
 * sizes.
 */
#include "lesson_player/elements/panel.h"

#include <algorithm>

#include "engine/ui/layout_group.h"
#include "foundation/screens/content_root.h"

REGISTER_RECORD(QelMCParentSpecification, FIELD(id), FIELD(parent));
REGISTER_COMPONENT(QelMCSingleScreenPanel, BASE(QelModularContent), FIELD(contentHolder), FIELD(alternativeContentHolders),
                   FIELD(scrollRect));

static constexpr float kBesideBar = 8;

void TellContent(const std::vector<Ref<SceneObject>>& content, void (IQelModularContent::*call)()) {
    // Works on a copy, so a Show or Hide that changes the list can't break the loop. Objects that
    // are gone or carry no element are skipped.
    const auto snapshot = content;
    for (const auto& each : snapshot) {
        auto* element = each ? each->Get<IQelModularContent>() : nullptr;
        if (element) (element->*call)();
    }
}

void QelMCSingleScreenPanel::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    if (!contentHolder) {
        LogError("Single panel content doesn't have a contentHolder setup.");
        contentHolder = MyRect();  // what comes is seen all the same
    }
    myContent.clear();
    vertical = !contentHolder->Get<HorizontalGroup>();
}

// No "parent" key means the usual holder. An unknown name gives null, and AddContentToDisplay then
// destroys the element rather than show it in the wrong place.
RectTransform* QelMCSingleScreenPanel::HolderFor(IQelModularContent* content) {
    if (!content->GetProperties().Has("parent")) return contentHolder;
    const std::string& id = content->GetProperties().Get("parent");
    const auto found = std::ranges::find(alternativeContentHolders, id, &QelMCParentSpecification::id);
    if (found != alternativeContentHolders.end()) return found->parent;
    LogError("Could not find requested parent of ID ", id, " for element ", content->GetGO()->Name());
    return nullptr;
}

void QelMCSingleScreenPanel::AddContentToDisplay(IQelModularContent* content) {
    RectTransform* holderOfContent = HolderFor(content);
    if (!holderOfContent) return content->GetGO()->Destroy();
    content->SetParent(holderOfContent, false);
    myContent.push_back(content->GetGO());
}

void QelMCSingleScreenPanel::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogError("A [Panel] should not receive extra text content. Did you forget to add a [Text] or use // to comment? \n Content: ", line);
}

void QelMCSingleScreenPanel::Show() { TellContent(myContent, &IQelModularContent::Show); }
void QelMCSingleScreenPanel::Hide() { TellContent(myContent, &IQelModularContent::Hide); }

void QelMCSingleScreenPanel::ClosedTag() { QelMCManager::RebuildLayoutForElement(contentHolder, 1); }

// Where nothing is hidden a drag belongs to the scroll view around. Larger letters can change that at any time.
void QelMCSingleScreenPanel::CheckScrollForSizeOfContent() {
    if (!scrollRect || !contentHolder) return;
    const Vec2 content = contentHolder->Size(), view = static_cast<RectTransform*>(scrollRect->transform)->Size();
    const int axis = vertical ? 1 : 0;
    // The half unit keeps rounding in the layout from switching the scrolling on.
    const bool scrolls = content[axis] > view[axis] + 0.5f;
    (vertical ? scrollRect->vertical : scrollRect->horizontal) = scrolls;
    auto* stack = contentHolder->Get<VerticalGroup>();
    if (!stack || !scrollRect->verticalBar) return;
    const float room = scrolls ? scrollRect->verticalBar->Get<RectTransform>()->Width() + kBesideBar : 0;
    // Remembered once, before the first change, because later the padding may already include the
    // bar. With a usual 10 and a bar 20 wide it becomes 28, and returns to 10 when nothing
    // scrolls.
    if (!usualPadding) usualPadding = stack->padding.z;
    stack->SetPadding({stack->padding.x, stack->padding.y, std::max(*usualPadding, room), stack->padding.w});
}
