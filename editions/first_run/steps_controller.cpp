/*
 * Moves a scroll view to one of its slides, gliding there or jumping. The slides are counted once
 * at the start, and until then the count is 0.
 */
#include "editions/first_run/steps_controller.h"

#include <algorithm>

#include "foundation/scene/tweener.h"

REGISTER_COMPONENT(QelStepsController, FIELD(myScroll), FIELD(tweenTime), METHOD(SetStep), METHOD(Next), METHOD(Previous));

void QelStepsController::OnStart() {
    if (!myScroll) return;
    content = myScroll->content;
    steps = content ? content->object->ChildCount() : 0;
}

void QelStepsController::SetStep(int step) {
    currStep = std::clamp(step, 0, steps);
    if (!myScroll) return;
    // Positions run from 0 to 1: of four slides, step 2 lies at 2/3. A single slide stays at 0,
    // which also avoids a division by zero.
    const float target = steps > 1 ? float(currStep) / float(steps - 1) : 0;
    // Two glides at once would both set the position in every frame.
    tween_.Stop();
    if (tweenTime > 0 && object->IsActive()) {
        tween_ = StartRoutine(TweenToPos(target));
    } else {
        myScroll->SetHorizontalPosition(target);
    }
}

Routine QelStepsController::TweenToPos(float target) {
    const float start = myScroll->HorizontalPosition();
    for (float timer = tweenTime; timer > 0; timer -= FrameTime()) {
        myScroll->SetHorizontalPosition(start + Tweener::EaseTween(1 - timer / tweenTime) * (target - start));
        co_await NextFrame();
    }
    // The last round of the loop still falls short of the target, so it is set exactly here.
    myScroll->SetHorizontalPosition(target);
}
