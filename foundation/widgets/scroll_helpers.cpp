/*
 * Drives scroll views, their bars and their columns from sizes and positions read at run time. The
 * components that fit something to its content compare rect sizes in OnUpdate, so a change of
 * content needs no event to be taken up. The slider handler listens to both sides instead and has
 * to keep them from answering each other. The forced start position is written by a routine, frame
 * after frame.
 */
#include "foundation/widgets/scroll_helpers.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ScrollrectWithoutDrag, BASE(ScrollView), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ForceScrollToInitialPosition, FIELD(initialPosition), FIELD(framesToHold), METHOD(ForceScroll), OPEN_TO_CONTENT);
REGISTER_COMPONENT(HideUnusedScrollbar, FIELD(contentHolder), FIELD(scrollableContent), FIELD(sliderGroup), FIELD(initialAlpha),
                   FIELD(horizontal), FIELD(disableScrollWhenNotNeeded), METHOD(SetEnabled), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ScrollSizeAdjuster, FIELD(numberOfActiveChildren), FIELD(baseForSizeOfChildren),
                   FIELD(spacingAsPercentageOfChildren), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SliderHandlerForScrollRect, FIELD(myScrollRect), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ReduceScrollHolderBasedOnChild, FIELD(maxSizeRef), FIELD(childContent), FIELD(resizeHorizontal),
                   FIELD(resizeVertical), OPEN_TO_CONTENT);

void ForceScrollToInitialPosition::OnStart() {
    scroller = Get<ScrollView>();
    StartRoutine("ForceScroll");
}

Routine ForceScrollToInitialPosition::ForceScroll() {
    // framesToHold is itself the counter: it ends at 0 or below, so a later call of ForceScroll
    // holds nothing until the field is set again.
    for (; scroller && framesToHold > 0; --framesToHold) {
        scroller->SetPosition(initialPosition);
        co_await NextFrame();
    }
}

void HideUnusedScrollbar::OnStart() {
    if (!IsSetUp()) LogError("HideUnusedScrollbar not properly setup");
    if (IsSetUp()) scrollrectToDisable = contentHolder->Get<ScrollView>();
    SetEnabled(false);
}

void HideUnusedScrollbar::OnUpdate() {
    if (!IsSetUp()) return;
    const bool isLarger = horizontal ? scrollableContent->Width() > contentHolder->Width()
                                     : scrollableContent->Height() > contentHolder->Height();
    // Inactive content hides a vertical bar, but the view further down goes by the sizes alone and
    // may stay enabled.
    const bool isShown = isLarger && (horizontal || scrollableContent->object->IsActive());
    sliderGroup->SetAlpha(isShown ? initialAlpha : 0);
    sliderGroup->SetInteractable(isShown);
    if (!disableScrollWhenNotNeeded || !scrollrectToDisable) return;
    // The view goes back to the top before it is switched off, or content that shrank while
    // scrolled down could stay out of place.
    if (!isLarger && !horizontal) scrollrectToDisable->SetVerticalPosition(1);
    scrollrectToDisable->SetEnabled(isLarger);
}

void ScrollSizeAdjuster::OnUpdate() {
    auto* layout = Get<VerticalGroup>();
    if (!baseForSizeOfChildren || !layout) return;
    // One spacing is counted per child, so the height holds one more than there are gaps between
    // the children.
    const float height = baseForSizeOfChildren->Height(), spacing = height * spacingAsPercentageOfChildren;
    layout->SetSpacing(spacing);
    static_cast<RectTransform*>(transform)->SetHeight((height + spacing) * float(numberOfActiveChildren));
}

void SliderHandlerForScrollRect::OnStart() {
    mySlider = Get<Slider>();
    if (!mySlider || !myScrollRect) {
        LogError("Improperly setup SliderHandlerForScrollRect, disabling self");
        SetEnabled(false);
        return;
    }
    mySlider->onChange.Add(this, &SliderHandlerForScrollRect::SliderValueChange);
    myScrollRect->onChange.Add(this, &SliderHandlerForScrollRect::ScrollValueChange);
}

void SliderHandlerForScrollRect::SliderValueChange(float value) {
    if (myScrollRect) myScrollRect->SetVerticalPosition(value);
}

void SliderHandlerForScrollRect::ScrollValueChange(Vec2 position) {
    if (!mySlider || std::abs(position.y - mySlider->Value()) < 1e-4f) return;  // what the slider itself has done
    // SetValue raises onChange, so with the listener left on, the view would be moved again by the
    // value it has just reported.
    mySlider->onChange.Remove(this, &SliderHandlerForScrollRect::SliderValueChange);
    mySlider->SetValue(position.y);
    mySlider->onChange.Add(this, &SliderHandlerForScrollRect::SliderValueChange);
}

void ReduceScrollHolderBasedOnChild::OnUpdate() {
    auto* view = Get<ScrollView>();
    if (!maxSizeRef || !childContent || !view) return;
    Vec2 size = static_cast<RectTransform*>(transform)->Size();
    const Vec2 content = childContent->Size(), largest = maxSizeRef->Size();
    if (resizeHorizontal) size.x = std::min(content.x, largest.x);
    if (resizeVertical) size.y = std::min(content.y, largest.y);
    if (size == static_cast<RectTransform*>(transform)->Size()) return;  // else it would hold on to the content for ever
    static_cast<RectTransform*>(transform)->SetSize(size);
    // The position is reset only after a change of size. With content of 300 and a largest of 500
    // the view becomes 300 wide and goes to 0; with content of 800 it becomes 500 and keeps its
    // position.
    if (resizeHorizontal && content.x < largest.x) view->SetHorizontalPosition(0);
    if (resizeVertical && content.y < largest.y) view->SetVerticalPosition(0);
}
