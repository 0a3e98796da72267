#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"

// An arrow that is seen while there is more to scroll. A click turns a page, holding it scrolls on.
class UIScrollIndicator : public Component {
public:
    using Place = RectTransform;

    Ref<ScrollView> scroller;
    bool vertical = true;
    float incrementMultiplier = 1;                // pages for a click; above 0 towards the top or the right
    float inactiveBelow = -1, inactiveAbove = 1;  // positions where there is nothing more
    float minTimeTillHeld = 0.35f;                // seconds
    float tweenTime = 0.8f;
    bool infiniteScroll = false;                  // goes on beyond the ends, at one speed

    void Clicked();
    void PressedDown();
    void PressedUp() { held = false; }
    void OnStart() override;
    void OnUpdate() override;

private:
    float Position() const { return vertical ? scroller->VerticalPosition() : scroller->HorizontalPosition(); }
    void SetPosition(float position);
    bool WorkOutIncrement();
    Routine Turn();

    Ref<CanvasGroup> myGroup;
    float incrementPercentage = 0.1f;
    bool held = false;
    float heldTimer = 0;
    float tween = -1;  // seconds left
    float origNorm = 0, destNorm = 1;
    RoutineHandle turning;
};
