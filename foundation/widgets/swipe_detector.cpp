/*
 * Tells left, right, up and down swipes apart from the drags of a scroll view. The view hands its
 * drag events to the detector on the same object before it handles them itself, so scrolling goes
 * on unchanged. The detector adds up the moves and decides when the drag ends.
 */
#include "foundation/widgets/swipe_detector.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"

REGISTER_COMPONENT(SwipperDetector, FIELD(maxSwipeTime), FIELD(minSwipeDistInScreenPerc), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ScrollRectWithSwipperSupport, BASE(ScrollView), OPEN_TO_CONTENT);

void SwipperDetector::OnBeginDrag(const PointerEvent& event) {
    totalDrag = Vec2(0);
    lastDragPos = event.pressPosition;  // a quick finger is far away by now
    // Time counts from the start of the drag, so a finger may rest before it moves.
    initTime = TheClock().time;
    isSwipe = event.button == PointerButton::Left;
}

void SwipperDetector::OnDrag(const PointerEvent& event) {
    // The sum is the way from the press to the last move, so going out and back cancels out.
    totalDrag += event.position - lastDragPos;
    lastDragPos = event.position;
}

void SwipperDetector::OnEndDrag(const PointerEvent&) {
    if (!isSwipe || TheClock().time - initTime > maxSwipeTime) return;
    const float threshold = minSwipeDistInScreenPerc * float(std::min(Input().screenSize.x, Input().screenSize.y));
    const Vec2 way = glm::abs(totalDrag);
    if (way.x > threshold && way.x > 1.5f * way.y) {
        (totalDrag.x < 0 ? leftListeners : rightListeners)();
    } else if (way.y > threshold && way.y > 1.5f * way.x) {
        (totalDrag.y < 0 ? downListeners : upListeners)();
    }
}

void ScrollRectWithSwipperSupport::OnPotentialDrag(PointerEvent& event) {
    // Looked up before the drag begins, as the handlers below rely on it; without a detector the
    // view just scrolls.
    mySwipper = Get<SwipperDetector>();
    ScrollView::OnPotentialDrag(event);
}

void ScrollRectWithSwipperSupport::OnBeginDrag(PointerEvent& event) {
    if (mySwipper) mySwipper->OnBeginDrag(event);
    ScrollView::OnBeginDrag(event);
}

void ScrollRectWithSwipperSupport::OnDrag(PointerEvent& event) {
    if (mySwipper) mySwipper->OnDrag(event);
    ScrollView::OnDrag(event);
}

void ScrollRectWithSwipperSupport::OnEndDrag(PointerEvent& event) {
    if (mySwipper) mySwipper->OnEndDrag(event);
    ScrollView::OnEndDrag(event);
}
