#pragma once
#include "engine/ui/scroll_view.h"

// Tells of quick swipes over a ScrollRectWithSwipperSupport on the same object, which scrolls as always.
class SwipperDetector : public Component {
public:
    float maxSwipeTime = 0.5f;
    float minSwipeDistInScreenPerc = 0.05f;  // of the shorter side of the screen

    void AddUpSwipeListener(Callback<> listener) { upListeners.Add(std::move(listener)); }
    void AddDownSwipeListener(Callback<> listener) { downListeners.Add(std::move(listener)); }
    void AddLeftSwipeListener(Callback<> listener) { leftListeners.Add(std::move(listener)); }
    void AddRightSwipeListener(Callback<> listener) { rightListeners.Add(std::move(listener)); }

    void OnBeginDrag(const PointerEvent& event);
    void OnDrag(const PointerEvent& event);
    void OnEndDrag(const PointerEvent& event);

private:
    Event<> upListeners, downListeners, leftListeners, rightListeners;
    double initTime = 0;
    Vec2 totalDrag{0}, lastDragPos{0};
    bool isSwipe = false;  // the left button or a finger
};

class ScrollRectWithSwipperSupport : public ScrollView {
public:
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    Ref<SwipperDetector> mySwipper;
};
