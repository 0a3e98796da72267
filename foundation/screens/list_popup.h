#pragma once
#include "engine/ui/scroll_view.h"

// A popup around a list, as high as its entries need.
class ListPopup : public Component {
public:
    Ref<RectTransform> popupPanel;
    int extraTopHeight = 80, minPopupHeight = 120, maxPopupHeight = 500;
    Ref<RectTransform> panelGrower;  // grows with the entries
    Ref<ScrollView> scrollerToDisable;

    void RecalculatePanelHeight();

private:
    Routine FitHeight();

    RoutineHandle fitting;
};
