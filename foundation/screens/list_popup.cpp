/*
 * Fits a popup's height to its list one frame after being asked, and moves the keyboard focus to
 * the first usable entry.
 */
#include "foundation/screens/list_popup.h"

#include <algorithm>

#include "engine/ui/button.h"

REGISTER_COMPONENT(ListPopup, FIELD(popupPanel), FIELD(extraTopHeight), FIELD(minPopupHeight), FIELD(maxPopupHeight),
                   FIELD(panelGrower), FIELD(scrollerToDisable), METHOD(RecalculatePanelHeight), METHOD(DestroyWithoutSelecting));

static SceneObject* FirstEntry(const RectTransform& list) {
    for (Button* button : list.object->GetAllBelow<Button>()) {
        if (button->IsUsable()) return button->object;
    }
    return nullptr;
}

void ListPopup::RecalculatePanelHeight() {
    // Calls made while a fit is still waiting share it.
    if (!fitting.IsRunning()) fitting = StartRoutine(FitHeight());
}

Routine ListPopup::FitHeight() {
    co_await NextFrame();  // all entries are there then
    if (!panelGrower || !popupPanel) co_return;
    const SceneObject* focused = FocusedObject();  // a message above the list keeps it
    if (!IsTypingText() && (!focused || focused->IsBelow(object))) SetFocus(FirstEntry(*panelGrower));
    popupPanel->RebuildLayout();
    // With the defaults 80, 120 and 500, entries 20 high give 120, entries 200 high give 280, and
    // entries 600 high give 500, where scrolling is switched on.
    const int height = std::clamp(extraTopHeight + int(panelGrower->Height()), minPopupHeight, maxPopupHeight);
    popupPanel->SetHeight(float(height));
    if (scrollerToDisable) scrollerToDisable->SetEnabled(height == maxPopupHeight);
}
