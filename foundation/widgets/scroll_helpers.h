#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

// Moves by wheel, bars and code only.
class ScrollrectWithoutDrag : public ScrollView {
public:
    void OnBeginDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent&) override {}
    void OnDrag(PointerEvent&) override {}
};

// Keeps the scroll view beside it at a place while the first layouts settle.
class ForceScrollToInitialPosition : public Component {
public:
    Vec2 initialPosition{0};
    float framesToHold = 10;

    void OnStart() override;
    Routine ForceScroll();

private:
    Ref<ScrollView> scroller;
};

// Hides a scroll bar while all of the content is seen. It rests from its start on, until something switches it on.
class HideUnusedScrollbar : public Component {
public:
    Ref<RectTransform> contentHolder, scrollableContent;  // the holder carries the scroll view
    Ref<CanvasGroup> sliderGroup;
    float initialAlpha = 1;
    bool horizontal = false;
    bool disableScrollWhenNotNeeded = true;

    void OnStart() override;
    void OnUpdate() override;

private:
    bool IsSetUp() const { return contentHolder && scrollableContent && sliderGroup; }

    Ref<ScrollView> scrollrectToDisable;
};

// Makes a column as high as a number of children like the given one.
class ScrollSizeAdjuster : public Component {
public:
    using Place = RectTransform;

    int numberOfActiveChildren = 12;
    Ref<RectTransform> baseForSizeOfChildren;
    float spacingAsPercentageOfChildren = 0.1f;

    void OnUpdate() override;
};

// The slider beside it and a scroll view's height move each other.
class SliderHandlerForScrollRect : public Component {
public:
    Ref<ScrollView> myScrollRect;

    void SliderValueChange(float value);
    void ScrollValueChange(Vec2 position);
    void OnStart() override;

private:
    Ref<Slider> mySlider;
};

// Makes the scroll view beside it as small as its content.
class ReduceScrollHolderBasedOnChild : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> maxSizeRef;  // as large as it may become
    Ref<RectTransform> childContent;
    bool resizeHorizontal = true, resizeVertical = false;

    void OnUpdate() override;
};
