/*
 * Hands a drag to one of two nested scroll views, or to both without oneScrollPerTouch, and can
 * turn the inner one to a page afterwards. Both views hear of the start; the summed movement then
 * picks the owner, and the end of the drag chooses the neighbouring page or the nearest. One
 * routine does the turning towards a shared destination; a new drag stops it, and the update picks
 * up a view left between pages.
 */
#include "foundation/widgets/nested_scroll.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/platform/input.h"
#include "foundation/scene/tweener.h"

REGISTER_COMPONENT(NestedScrollRect, FIELD(parentScrollRect), FIELD(oneScrollPerTouch), FIELD(screenPercMinDrag), FIELD(snap),
                   FIELD(screenCount), FIELD(totalTweenTime), FIELD(maxTimeToGesture), OPEN_TO_CONTENT);

// The two ends count first where two pages are equally near.
static float NearestPage(float position, int pages) {
    // Four pages give 0, 1, 1/3 and 2/3. Below three pages only the ends remain, and the loop with
    // its division by pages - 1 is skipped.
    std::vector<float> stops{0, 1};
    for (int i = 3; i <= pages; ++i) stops.push_back(float(i - 2) / float(pages - 1));
    return std::ranges::min(stops, {}, [&](float stop) { return std::abs(stop - position); });
}

void NestedScrollRect::OnCreate() {
    myOwn = Get<ScrollView>();
    if (!myOwn || !parentScrollRect) {
        LogError("Improperly setup NestedScrollRect. Make sure to add this to a ScrollRect and to inject parent scroll");
        SetEnabled(false);
        return;
    }
    wasHorizontal = myOwn->horizontal;
    wasVertical = myOwn->vertical;
    myOwn->handsOn = false;  // who gets a drag is decided here
}

void NestedScrollRect::OnDisable() {
    // After a failed OnCreate there may be no inner view, and no axes were saved to give back.
    if (!myOwn || !parentScrollRect) return;
    snapping.Stop();
    SetInnerAxes(wasHorizontal, wasVertical);
}

void NestedScrollRect::SetInnerAxes(bool horizontal, bool vertical) {
    myOwn->horizontal = horizontal;
    myOwn->vertical = vertical;
}

float NestedScrollRect::InnerPosition() const { return wasHorizontal ? myOwn->HorizontalPosition() : myOwn->VerticalPosition(); }

void NestedScrollRect::SetInnerPosition(float position) {
    wasHorizontal ? myOwn->SetHorizontalPosition(position) : myOwn->SetVerticalPosition(position);
}

// ---- drags ----

void NestedScrollRect::OnBeginDrag(PointerEvent& event) {
    if (!myOwn || !parentScrollRect || event.button != PointerButton::Left) return;
    parentScrollRect->OnBeginDrag(event);
    myOwn->OnBeginDrag(event);
    startedDragging = false;
    totalDragDir = Vec2(0);
    minDragInPixels = screenPercMinDrag * float(std::min(Input().screenSize.x, Input().screenSize.y));
    if (oneScrollPerTouch) SetInnerAxes(false, false);  // rests until the drag is somebody's
    initGestureTime = RealTime();
    initGesturePos = InnerPosition();
    snapping.Stop();
}

void NestedScrollRect::OnDrag(PointerEvent& event) {
    if (!myOwn || !parentScrollRect || event.button != PointerButton::Left) return;
    if (!oneScrollPerTouch) {
        myOwn->OnDrag(event);
        parentScrollRect->OnDrag(event);
    } else if (startedDragging) {
        (draggingParent ? parentScrollRect : myOwn)->OnDrag(event);
    } else {
        totalDragDir += event.movement;
        // The event that crosses the limit only settles the owner; the owner gets the drags after
        // it.
        if (Length(totalDragDir) <= minDragInPixels) return;
        startedDragging = true;
        const Vec2 way = glm::abs(totalDragDir);
        // The inner view wins only along an axis that it scrolls, and only by the larger movement.
        // For a vertical one (20, 30) is its own, while (30, 20) and the tie (30, 30) go to the
        // parent.
        draggingParent = !(wasVertical && way.y > way.x) && !(wasHorizontal && way.x > way.y);
        if (!draggingParent) SetInnerAxes(wasHorizontal, wasVertical);
    }
}

void NestedScrollRect::OnEndDrag(PointerEvent& event) {
    if (!myOwn || !parentScrollRect || event.button != PointerButton::Left) return;
    parentScrollRect->OnEndDrag(event);
    myOwn->OnEndDrag(event);
    SetInnerAxes(wasHorizontal, wasVertical);  // for the wheel and the bars
    // A drag that stayed below the limit turns no page here. If its start stopped a turn halfway,
    // OnUpdate takes the view to a page once it rests.
    if (!snap || (oneScrollPerTouch && (!startedDragging || draggingParent))) return;
    const bool isFlick = RealTime() - initGestureTime < maxTimeToGesture;
    // A short flick ends before the view has moved: then the finger tells the way.
    const float moved = InnerPosition() - initGesturePos, finger = wasHorizontal ? totalDragDir.x : totalDragDir.y;
    const bool isBack = (moved != 0 ? moved : -finger) < 0;
    TurnTo(isFlick ? NextPage(isBack) : NearestPage(InnerPosition(), screenCount));
}

// ---- pages ----

// The neighbour of the page that the finger found, however far a hard flick has thrown the view.
float NestedScrollRect::NextPage(bool isBack) const {
    // With four pages and a start at 1/3, a forward flick that has thrown the view to 0.9 wants
    // 1.23 and is held to 2/3. On the last page anything past 1 falls back to 1.
    const float page = 1 / float(std::max(screenCount, 2) - 1), from = NearestPage(initGesturePos, screenCount);
    const float wanted = InnerPosition() + (isBack ? -page : page);
    return NearestPage(std::clamp(wanted, from - page, from + page), screenCount);
}

void NestedScrollRect::TurnTo(float page) {
    destination = page;
    snapping = StartRoutine(Snap());
}

float NestedScrollRect::StopTurning() {
    if (!snapping.IsRunning()) return InnerPosition();
    snapping.Stop();
    return destination;
}

// What else moves the view, such as the keyboard's focus, may leave it between two pages. An arrow that is pressed again
// stops for a moment only.
void NestedScrollRect::OnUpdate() {
    if (!snap || !myOwn || myOwn->IsDragged() || snapping.IsRunning()) return;
    constexpr float kRest = 0.1f;
    const float position = InnerPosition();
    restTime = std::exchange(lastPosition, position) == position ? restTime + FrameTime() : 0;
    if (restTime <= kRest) return;
    const float page = NearestPage(position, screenCount);
    // The tolerance keeps a view that reads back slightly off its page from being turned again and
    // again.
    if (std::abs(position - page) > 0.001f) TurnTo(page);
}

Routine NestedScrollRect::Snap() {
    myOwn->StopMovement();
    const float start = InnerPosition();
    // A time of 0 skips the loop and its division. The last frame can carry left below 0, so the
    // exact end is set after the loop.
    for (float left = totalTweenTime; left > 0;) {
        co_await NextFrame();
        if (!myOwn) co_return;
        left -= FrameTime();
        SetInnerPosition(start + Tweener::InverseQuadraticTween(1 - left / totalTweenTime) * (destination - start));
    }
    SetInnerPosition(destination);
}
