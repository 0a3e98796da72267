/*
 * Gives a scroll view a push when a press ends as a swipe with hardly any drags in between.
 * Elements report press, drag and release to the swipper they share, which compares where the
 * pointer went down and up.
 */
#include "foundation/widgets/scroll_fling.h"

REGISTER_COMPONENT(ScrollRectSwipper, FIELD(minPixelsToSwipe), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ScrollRectSwipperElement, FIELD(swipper), OPEN_TO_CONTENT);

void ScrollRectSwipper::PointerPressed(PointerEvent& event) {
    dragCount = 0;
    initPosition = event.position;
    pointerDownListener();
}

void ScrollRectSwipper::PointerReleased(PointerEvent& event) {
    pointerUpListener();
    // The count starts at 0 with each press; above 2 the release leaves the view's velocity alone.
    if (dragCount > 2 || !myScroller) return;
    const Vec2 way = event.position - initPosition;
    // If 30 to the right is beyond the limit, it sets a velocity of 600.
    if (Length(way) > minPixelsToSwipe) myScroller->SetVelocity(way * 20.0f);
}

void ScrollRectSwipperElement::OnPointerDown(PointerEvent& event) {
    totalDragDuringClick = 0;
    if (swipper) swipper->PointerPressed(event);
}

void ScrollRectSwipperElement::OnPointerUp(PointerEvent& event) {
    if (swipper) swipper->PointerReleased(event);
}

void ScrollRectSwipperElement::OnDrag(PointerEvent& event) {
    totalDragDuringClick += Length(event.movement);
    if (!swipper) return;
    PassOn(&ScrollView::OnDrag, event);
    swipper->PointerDragged(event);
}

void ScrollRectSwipperElement::PassOn(void (ScrollView::*handler)(PointerEvent&), PointerEvent& event) {
    auto* view = swipper ? swipper->Get<ScrollView>() : nullptr;
    if (view) (view->*handler)(event);
}
