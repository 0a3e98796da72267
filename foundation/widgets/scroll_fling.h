#pragma once
#include "engine/ui/scroll_view.h"

// Turns a short, quick swipe over elements of a scroll view into a fling. The elements pass their pointer on to it.
class ScrollRectSwipper : public Component {
public:
    using PointerEventListener = Callback<>;

    float minPixelsToSwipe = 7;
    int dragCount = 0;  // movements since the press
    PointerEventListener pointerDownListener, pointerUpListener;

    void PointerPressed(PointerEvent& event);
    void PointerDragged(PointerEvent&) { ++dragCount; }
    void PointerReleased(PointerEvent& event);
    void OnCreate() override { myScroller = Get<ScrollView>(); }

private:
    Ref<ScrollView> myScroller;
    Vec2 initPosition{0};
};

// Such an element: it also lets the view be dragged by it.
class ScrollRectSwipperElement : public Component,
                                 public IPointerDown,
                                 public IPointerUp,
                                 public IPotentialDrag,
                                 public IBeginDrag,
                                 public IDrag,
                                 public IEndDrag {
public:
    Ref<ScrollRectSwipper> swipper;
    float totalDragDuringClick = 0;  // pixels

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { PassOn(&ScrollView::OnPotentialDrag, event); }
    void OnBeginDrag(PointerEvent& event) override { PassOn(&ScrollView::OnBeginDrag, event); }
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override { PassOn(&ScrollView::OnEndDrag, event); }

private:
    void PassOn(void (ScrollView::*handler)(PointerEvent&), PointerEvent& event);
};
