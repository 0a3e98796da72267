#pragma once
#include "engine/core/component.h"
#include "engine/ui/scroll_view.h"

// Slides side by side in a scroll view, of which one is seen at a time.
class QelStepsController : public Component {
public:
    Ref<ScrollView> myScroll;
    Ref<RectTransform> content;
    int currStep = 0;
    int steps = 0;
    float tweenTime = 0.2f;

    void SetStep(int step);  // one beyond the last is allowed: the flow then goes on
    void Next() { SetStep(currStep + 1); }
    void Previous() { SetStep(currStep - 1); }

    void OnStart() override;

private:
    Routine TweenToPos(float target);

    RoutineHandle tween_;
};
