#pragma once
#include "engine/ui/scroll_view.h"

// On a scroll view inside another one that scrolls the other way: each drag moves one of the two, and the inner one can
// come to rest on pages.
class NestedScrollRect : public Component, public IBeginDrag, public IDrag, public IEndDrag {
public:
    Ref<ScrollView> parentScrollRect;
    bool oneScrollPerTouch = true;
    float screenPercMinDrag = 0.03f;  // of the shorter side of the screen, before a drag belongs to one of the views
    bool snap = false;
    int screenCount = 4;              // pages
    float totalTweenTime = 0.5f;      // to the page
    float maxTimeToGesture = 0.25f;   // shorter drags are flicks: they turn a page

    float StopTurning();  // the position where the page would have come to rest

    void OnCreate() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    void SetInnerAxes(bool horizontal, bool vertical);
    float InnerPosition() const;
    void SetInnerPosition(float position);
    float NextPage(bool isBack) const;
    void TurnTo(float page);
    Routine Snap();

    Ref<ScrollView> myOwn;
    bool wasHorizontal = false, wasVertical = false;  // what the inner view scrolls
    float minDragInPixels = 0;
    Vec2 totalDragDir{0};
    bool startedDragging = false, draggingParent = false;
    float initGestureTime = 0, initGesturePos = 0;
    float lastPosition = 0, restTime = 0, destination = 0;
    RoutineHandle snapping;
};
