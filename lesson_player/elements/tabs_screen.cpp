/*
 * Makes a toggle and a hidden page for a tab label, puts content on the page it names and swaps
 * pages when a toggle goes on. AddLabel leads to CreateNewTab, so a tab must be declared before
 * content that names it. Maps keyed by the tab's id tie toggle, page and animation together.
 * ClosedTag may switch the first tab on, which reaches TabToggleValueChanged through the toggle's
 * listener.
 */
#include "lesson_player/elements/tabs_screen.h"

#include <algorithm>

REGISTER_COMPONENT(QelMCTabsScreen, BASE(QelModularContent), FIELD(tabTogglePrefab), FIELD(tabContentHolderPrefab));

void QelMCTabsScreen::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    if (!tabTogglePrefab || !tabContentHolderPrefab) {
        return LogError("Improper setup for a QelMCTabsScreen object, the required components were not injected, expect more errors.");
    }
    toggleGroup = tabTogglePrefab->group;
    // The bar's own animator joins those of the toggles, so that a change of tab can move both.
    if (auto* animator = tabTogglePrefab->object->Parent()->Get<Animator>()) myAnimators.push_back(animator);
}

void QelMCTabsScreen::AddLabel(const MCLabel& label) {
    QelModularContent::AddLabel(label);
    if (label.Type() != "tab") return;
    const std::string& id = label.properties.Get("id");
    if (id.empty() || tabTogglesByID.contains(id)) {
        return LogError("Make sure to specify a UNIQUE tab id in the tab property (e.g., id = Tab1)");
    }
    const std::string& anim = label.properties.Get("anim");
    animationNameByTabID[id] = anim.empty() ? "Tab1" : anim;
    // A missing or unreadable width becomes -1, which leaves the width of the template.
    CreateNewTab(id, label.content, ParseInt(label.properties.Get("width")).value_or(-1));
}

void QelMCTabsScreen::CreateNewTab(const std::string& id, const std::string& textContent, int preferredWidth) {
    if (!tabTogglePrefab || !tabContentHolderPrefab) return;
    auto* toggle = CopyWith(tabTogglePrefab.Get(), tabTogglePrefab->object->Parent());
    toggle->object->SetName("TabToggle_" + id);
    // Switched off before the listener is added, so a model that is on does not pass its state to
    // the copy.
    toggle->SetOnSilently(false);
    toggle->object->SetActive(true);
    toggle->SetCaptionText(textContent);
    if (auto* width = toggle->Get<LayoutElement>(); width && preferredWidth > 0) width->SetPreferredWidth(float(preferredWidth));
    // Going off needs no answer, since the newly chosen tab hides the former page. The id is
    // captured by value because the listener outlives this call.
    toggle->onChange.Add(this, [this, id](bool isOn) {
        if (isOn) TabToggleValueChanged(id);
    });
    if (auto* animator = toggle->Get<Animator>()) myAnimators.push_back(animator);
    tabTogglesByID[id] = toggle;

    const SceneObject* model = tabContentHolderPrefab->object;
    SceneObject* page = model->Copy(model->Parent());
    page->SetName("TabToggle_" + id);
    page->SetActive(false);
    // Takes the model's place among its siblings.
    page->SetSiblingIndex(model->SiblingIndex());
    currDefaultTabHolder = tabContentHoldersByID[id] = page->Get<RectTransform>();
}

// Content without a parent-tab goes to the tab declared last, or to the screen itself if there is
// none. Content that names an unknown tab is destroyed.
void QelMCTabsScreen::AddContentToDisplay(IQelModularContent* content) {
    if (!content->GetProperties().Has("parent-tab")) {
        LogError("Content added to tab screen without a 'parent-tab' property. Consider using it to avoid unexpected behaviour.");
        return content->SetParent(currDefaultTabHolder ? currDefaultTabHolder.Get() : MyRect(), false);
    }
    const std::string& id = content->GetProperties().Get("parent-tab");
    const auto found = tabContentHoldersByID.find(id);
    if (found != tabContentHoldersByID.end()) return content->SetParent(found->second, false);
    LogError("Parent-tab ", id, " does not exist, please specify a tag with that ID. Content won't be added.");
    content->GetGO()->Destroy();
}

void QelMCTabsScreen::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogError("A [TabsScreen] should not receive extra text content. Did you forget to add a [Text] or use // to comment? \n Content: ",
             line);
}

// A group in which one tab is always on begins with the first.
void QelMCTabsScreen::ClosedTag() {
    // Nothing is opened if the group may be all off or a tab has been chosen already.
    if (!toggleGroup || toggleGroup->allowAllOff || !currTabID.empty()) return;
    const auto isFirst = [](const MCLabel& label) { return label.Type() == "tab"; };
    const auto first = std::ranges::find_if(labels, isFirst);
    if (first == labels.end()) return;
    // The lookup gives null for a first label without an id, hence the test.
    if (const auto& toggle = tabTogglesByID[first->properties.Get("id")]) toggle->SetOn(true);
}

void QelMCTabsScreen::TabToggleValueChanged(const std::string& id) {
    // Choosing the open tab again neither hides its page nor restarts the animation.
    if (id == currTabID) return;
    if (const auto former = tabContentHoldersByID.find(currTabID); former != tabContentHoldersByID.end() && former->second) {
        former->second->object->SetActive(false);
    }
    currTabID = id;
    if (const auto& page = tabContentHoldersByID[id]) page->object->SetActive(true);
    for (const auto& animator : myAnimators) {
        // Bar and toggles need not have the same states, so an animator without this one is passed
        // over.
        if (animator && animator->HasState(animationNameByTabID[id])) animator->Play(animationNameByTabID[id], 0, 0);
    }
}
