#pragma once
#include "engine/ui/scroll_view.h"

// A popup around a list, as high as its entries need. Escape closes it.
class ListPopup : public Component, public ICancel {
public:
    Ref<RectTransform> popupPanel;
    int extraTopHeight = 80, minPopupHeight = 120, maxPopupHeight = 500;
    Ref<RectTransform> panelGrower;  // grows with the entries
    Ref<ScrollView> scrollerToDisable;

    void RecalculatePanelHeight();
    virtual void DestroyWithoutSelecting() { object->Destroy(); }
    void OnCancel() override { DestroyWithoutSelecting(); }

private:
    Routine FitHeight();

    RoutineHandle fitting;
};
