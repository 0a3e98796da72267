#include "foundation/widgets/scroll_helpers.h"

REGISTER_COMPONENT(ScrollrectWithoutDrag, BASE(ScrollView), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ForceScrollToInitialPosition, FIELD(initialPosition), FIELD(framesToHold), METHOD(ForceScroll), OPEN_TO_CONTENT);
REGISTER_COMPONENT(HideUnusedScrollbar, FIELD(contentHolder), FIELD(scrollableContent), FIELD(sliderGroup), FIELD(initialAlpha),
                   FIELD(horizontal), FIELD(disableScrollWhenNotNeeded), METHOD(SetEnabled), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ScrollSizeAdjuster, FIELD(numberOfActiveChildren), FIELD(baseForSizeOfChildren),
                   FIELD(spacingAsPercentageOfChildren), OPEN_TO_CONTENT);

void ForceScrollToInitialPosition::OnStart() {
    scroller = Get<ScrollView>();
    StartRoutine("ForceScroll");
}

Routine ForceScrollToInitialPosition::ForceScroll() {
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
    const bool isShown = isLarger && (horizontal || scrollableContent->object->IsActive());
    sliderGroup->SetAlpha(isShown ? initialAlpha : 0);
    sliderGroup->SetInteractable(isShown);
    if (!disableScrollWhenNotNeeded || !scrollrectToDisable) return;
    if (!isLarger && !horizontal) scrollrectToDisable->SetVerticalPosition(1);
    scrollrectToDisable->SetEnabled(isLarger);
}

void ScrollSizeAdjuster::OnUpdate() {
    auto* layout = Get<VerticalGroup>();
    if (!baseForSizeOfChildren || !layout) return;
    const float height = baseForSizeOfChildren->Height(), spacing = height * spacingAsPercentageOfChildren;
    layout->SetSpacing(spacing);
    static_cast<RectTransform*>(transform)->SetHeight((height + spacing) * float(numberOfActiveChildren));
}
