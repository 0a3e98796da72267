/*
 * Shows or hides an arrow by the scroll position and moves the view by a page's share of its way.
 * Holding scrolls inside OnUpdate once heldTimer passes the limit, while a click starts the Turn
 * routine; the same timer tells Clicked that a hold has done the work. WorkOutIncrement has to
 * succeed before incrementPercentage is used, as the share depends on the current sizes.
 */
#include "foundation/widgets/scroll_indicator.h"

#include "foundation/scene/tweener.h"
#include "foundation/widgets/nested_scroll.h"

REGISTER_COMPONENT(UIScrollIndicator, FIELD(scroller), FIELD(vertical), FIELD(incrementMultiplier), FIELD(inactiveBelow),
                   FIELD(inactiveAbove), FIELD(minTimeTillHeld), FIELD(tweenTime), FIELD(infiniteScroll), METHOD(Clicked),
                   METHOD(PressedDown), METHOD(PressedUp), OPEN_TO_CONTENT);

void UIScrollIndicator::OnStart() {
    if (!scroller) {
        LogInfo("No scroller set in the indicator, disabling self.");
        SetEnabled(false);
        return;
    }
    myGroup = object->GetOrAdd<CanvasGroup>();
}

void UIScrollIndicator::OnUpdate() {
    if (!scroller || !myGroup) return;
    constexpr float kRounding = 1e-4f;
    const float position = Position();
    const bool isShown = position > inactiveBelow + kRounding && position < inactiveAbove - kRounding && scroller->IsRunning() && WorkOutIncrement();
    myGroup->SetAlpha(isShown ? 1 : 0);
    myGroup->SetInteractable(isShown);
    if (!held) return;
    heldTimer += FrameTime();
    // A hold covers one click's share per second and stops at the ends, even with infiniteScroll.
    if (heldTimer > minTimeTillHeld && WorkOutIncrement()) SetPosition(Clamp01(position + incrementPercentage * FrameTime()));
}

void UIScrollIndicator::SetPosition(float position) {
    vertical ? scroller->SetVerticalPosition(position) : scroller->SetHorizontalPosition(position);
}

// What a page is in shares of the way. Nothing where all is seen.
bool UIScrollIndicator::WorkOutIncrement() {
    const auto* view = scroller->viewport ? scroller->viewport.Get() : scroller->Get<RectTransform>();
    if (!scroller->content || !view) return false;
    const int axis = vertical ? 1 : 0;
    // Positions run from 0 to 1 over the hidden part: a view of 1000 on content of 4000 hides
    // 3000, so a page is 1/3.
    const float page = view->Size()[axis], hidden = scroller->content->Size()[axis] - page;
    if (hidden <= 0) return false;
    incrementPercentage = incrementMultiplier * page / hidden;
    return true;
}

void UIScrollIndicator::PressedDown() {
    held = true;
    heldTimer = 0;
}

void UIScrollIndicator::Clicked() {
    if (!scroller || heldTimer > minTimeTillHeld || !WorkOutIncrement()) return;  // holding it has scrolled already
    origNorm = Position();
    auto* pages = scroller->Get<NestedScrollRect>();
    const float from = pages ? pages->StopTurning() : origNorm;
    destNorm = (tween > 0 ? destNorm : from) + incrementPercentage;  // quick clicks add up
    if (!infiniteScroll) destNorm = Clamp01(destNorm);
    tween = tweenTime;
    // Two routines at once would both count down tween and write the position.
    turning.Stop();
    turning = StartRoutine(Turn());
}

Routine UIScrollIndicator::Turn() {
    do {
        co_await NextFrame();
        if (!scroller) co_return;
        tween -= FrameTime();
        if (scroller->IsDragged()) {  // the finger has it
            // With tween at 0 the next click counts from where the view is then, not from the old
            // destNorm.
            tween = 0;
            co_return;
        }
        if (infiniteScroll) {
            SetPosition(Position() + FrameTime() * (destNorm - origNorm) / tweenTime);
        } else {
            // The last step sets destNorm itself, since frame times seldom bring tween to exactly
            // 0.
            SetPosition(tween > 0 ? origNorm + (destNorm - origNorm) * Tweener::SenoidalTween(1 - tween / tweenTime) : destNorm);
        }
    } while (tween > 0);
}
