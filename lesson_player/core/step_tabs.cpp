/*
 * Builds the tabs of a step's layout by copying one model tab and one model page as often as the
 * step asks. For each number the page is made first, because the tab's toggle is then connected to
 * it. Along the way the pages and captions are entered in the navigation manager, which later uses
 * them to place the step's content and fill its labels.
 */
#include "lesson_player/core/step_tabs.h"

#include "engine/ui/toggle.h"

REGISTER_COMPONENT(QelMCStepNavigationTabsCreator, FIELD(tabContentPrefab), FIELD(tabPrefab), FIELD(tabContentHolderGOName),
                   FIELD(tabContentTitleGOName), FIELD(tabTextGOName), FIELD(tabImageGOName));

// The number that the step's "tab-count" block holds; 0 without one or with a mistake in it.
static int TabCount(QelMCStep& step) {
    // Zero means no block was found, an empty value that its text was no number. With several
    // blocks the last one decides.
    std::optional<int> count = 0;
    bool isGiven = false;
    for (const MCLabel& label : step.GetLabels()) {
        if (label.Type() != "tab-count") continue;
        count = ParseInt(label.content);
        isGiven = true;
    }
    // A missing block gives 0 without a message; unreadable text, or a number of 1 or less, is
    // logged and gives 0 as well.
    if (!count) {
        LogError("Improper setup of tabbed step navigation, please specify tab count as a config with 'type = tab-count'");
    } else if (isGiven && *count <= 1) {
        LogError("A tabbed step navigation should really only be used with more than one tab...");
        count = 0;
    }
    return count.value_or(0);
}

void QelMCStepNavigationTabsCreator::CreateStructure(QelMCStep* step, QelMCStepNavigationManager* navigationManager) {
    if (!step || !navigationManager || !tabContentPrefab || !tabPrefab) return;
    constexpr int kMostTabs = 20;  // a mistyped number shall not fill the memory
    const int count = std::min(TabCount(*step), kMostTabs);
    // The copies take over this state, so they start switched off and MakeTab turns on the first
    // alone.
    if (auto* toggle = tabPrefab->Get<Toggle>()) toggle->SetOnSilently(false);
    for (int number = 1; number <= count; ++number) MakeTab(number, MakeContent(number, *navigationManager), *navigationManager);
    if (count == 0) return;  // the model of a tab's content then serves as the only one
    tabContentPrefab->SetActive(false);
    tabPrefab->SetActive(false);
}

// Renames a piece of a copy, so that the step's labels reach it.
static void NamePiece(SceneObject* copy, const std::string& piece, const std::string& name, QelMCStepNavigationManager& layout) {
    // Pages after the first are already inactive by now, so a plain search could miss their
    // pieces. Only the copy is renamed; the model keeps the name by which the next copy's piece is
    // found.
    SceneObject* found = copy->FindWithInactive(piece);
    if (!found) return;
    found->SetName(name);
    if (auto* text = found->Get<TextGraphic>()) layout.textLabels.push_back(text);
}

SceneObject* QelMCStepNavigationTabsCreator::MakeContent(int number, QelMCStepNavigationManager& layout) {
    SceneObject* content = tabContentPrefab->Copy(tabContentPrefab->Parent());
    content->SetActive(number == 1);
    content->SetName(Concat("TabContentHolder", number));
    // Each page goes before the earlier ones, so three pages stand in the order 3, 2, 1.
    content->MoveToFirst();
    // Content without a "parent" key thus lands on the first tab.
    if (number == 1) layout.overrideContentHolder = content->Get<RectTransform>();
    SceneObject* holder = content->FindWithInactive(tabContentHolderGOName);
    NamePiece(content, tabContentTitleGOName, Concat("tab-", number, "-title"), layout);
    layout.overrideAlternativeContent.push_back({Concat("tab-", number), (holder ? holder : content)->Get<RectTransform>()});
    return content;
}

void QelMCStepNavigationTabsCreator::MakeTab(int number, SceneObject* content, QelMCStepNavigationManager& layout) {
    SceneObject* tab = tabPrefab->Copy(tabPrefab->Parent());
    tab->SetActive(true);
    tab->SetName(Concat("Tab", number));
    NamePiece(tab, tabTextGOName, Concat("tab-", number, "-text"), layout);
    NamePiece(tab, tabImageGOName, Concat("tab-", number, "-icon"), layout);
    auto* toggle = tab->Get<Toggle>();
    if (!toggle) return;
    toggle->onChange.Add(content, [content](bool on) { content->SetActive(on); });
    // Comes after the listener is connected, so that page 1 hears of the change.
    if (number == 1) toggle->SetOn(true);
}
