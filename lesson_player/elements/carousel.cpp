/*
 * Moves lesson elements between four holders, so that the chosen one sits in the middle, its
 * neighbours at the sides and the rest in the inactive holder. The elements arrive while the tag
 * is read, and its closing calls Show, which starts at the first. Buttons and sideways drags end
 * in Go, which changes currIndex at once; a routine then plays the animation, and Seat moves the
 * elements when it is over. Until then transitioning turns further steps away.
 */
#include "lesson_player/elements/carousel.h"

#include <algorithm>

#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(QelMCPopupCarousel, BASE(QelModularContent), FIELD(prevButton), FIELD(nextButton), FIELD(prevHolder), FIELD(currHolder),
                   FIELD(nextHolder), FIELD(inactiveHolder), FIELD(transitionTime), METHOD(NextBtnPress), METHOD(PrevBtnPress),
                   ORDER(10));  // after its texts have taken a new size

// ---- reading ----

void QelMCPopupCarousel::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    myContent.clear();
    myAnimator = Get<Animator>();
    if (!myAnimator || !prevButton || !nextButton || !prevHolder || !currHolder || !nextHolder || !inactiveHolder) {
        LogError("Improper setup for QelMCPopupCarousel, disabling self");
        return SetEnabled(false);
    }
    nextButton->onClick.Add(this, &QelMCPopupCarousel::NextBtnPress);
    prevButton->onClick.Add(this, &QelMCPopupCarousel::PrevBtnPress);
}

void QelMCPopupCarousel::AddContentToDisplay(IQelModularContent* content) {
    content->SetParent(inactiveHolder ? inactiveHolder.Get() : MyRect(), true);
    content->SetHolder(this);
    myContent.push_back(content);
}

void QelMCPopupCarousel::AddLabel(const MCLabel& label) {
    QelModularContent::AddLabel(label);
    const std::string& which = label.properties.Get("btn");
    Button* button = which == "prev" ? prevButton.Get() : which == "next" ? nextButton.Get() : nullptr;
    if (button) button->SetCaptionText(label.content);
}

void QelMCPopupCarousel::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogError("A [TextCarousel] should not receive extra text content. Did you forget to add a [Text] or use // to comment? \n Content: ",
             line);
}

void QelMCPopupCarousel::ClosedTag() {
    if (myContent.empty()) return LogError("QelMCPopupCarousel without any content, improper setup...");
    Show();
}

// ---- showing ----

void QelMCPopupCarousel::Put(int index, RectTransform* place) {
    if (index < 0 || index >= int(myContent.size()) || !myContent[index]) return;
    if (myContent[index]->GetGO()->Parent() != place->object) myContent[index]->SetParent(place, true);
}

void QelMCPopupCarousel::Seat() {
    for (int index = 0; index < int(myContent.size()); ++index) {
        RectTransform* const places[] = {prevHolder, currHolder, nextHolder};
        // Counts from the holder on the left: with currIndex 1, element 0 gives 0 (prev), 1 gives
        // 1 (curr), 2 gives 2 (next), and 3 gives 3, which is out of range and means inactive.
        const int beside = index - currIndex + 1;
        Put(index, beside < 0 || beside > 2 ? inactiveHolder.Get() : places[beside]);
    }
}

void QelMCPopupCarousel::Show() {
    if (!myAnimator || !inactiveHolder) return;
    transitioning = false;
    currIndex = 0;
    Seat();
    myAnimator->Play(idleAnim, kItemLayer, 0);
    UpdateButtonsAnim();
}

void QelMCPopupCarousel::UpdateButtonsAnim() {
    const int last = int(myContent.size()) - 1;
    if (last == 0) return myAnimator->Play(singleButtonAnim, kButtonLayer, 0);
    myAnimator->CrossFade(currIndex == 0      ? initButtonAnim
                          : currIndex == last ? endButtonAnim
                                              : midButtonAnim,
                          transitionTime / 2, kButtonLayer);
}

void QelMCPopupCarousel::Go(int step, const std::string& anim) {
    const int index = currIndex + step;
    if (transitioning || index < 0 || index >= int(myContent.size())) return;
    currIndex = index;
    UpdateButtonsAnim();
    StartRoutine(PlayAnimAndUpdateStepParents(anim));
}

Routine QelMCPopupCarousel::PlayAnimAndUpdateStepParents(std::string anim) {
    transitioning = true;
    // With 0.5 seconds and a first frame of 0.1, timer falls to 0.4 and the animation stands at 1
    // - 0.8 = 0.2. A frame that overshoots makes timer negative, hence the cap at 1. A
    // transitionTime of 0 skips the loop and so the division.
    for (float timer = transitionTime; timer > 0;) {
        co_await NextFrame();
        timer -= FrameTime();
        myAnimator->Play(anim, kItemLayer, std::min(1 - timer / transitionTime, 1.0f));
    }
    // Idle pose and new parents must change together, with no wait between them, or a frame would
    // show the elements displaced.
    myAnimator->Play(idleAnim, kItemLayer, 0);
    Seat();
    transitioning = false;
}

// ---- drags ----

static SceneObject* ListAround(const SceneObject* object) {
    // The search begins at the parent, since the carousel takes drags too and would otherwise find
    // itself.
    return object->Parent() ? events::Nearest<IDrag>(object->Parent()) : nullptr;
}

void QelMCPopupCarousel::OnPotentialDrag(PointerEvent& event) {
    if (SceneObject* around = ListAround(object)) SendEvent(around, &IPotentialDrag::OnPotentialDrag, event);
}

void QelMCPopupCarousel::OnBeginDrag(PointerEvent& event) {
    const Vec2 way = glm::abs(event.position - event.pressPosition);
    // Decided once for the whole drag: (30, 40) goes to the list, while (40, 30) stays here and is
    // judged in OnEndDrag.
    draggedAround_ = way.x > way.y ? nullptr : ListAround(object);
    if (draggedAround_) SendEvent(draggedAround_.Get(), &IBeginDrag::OnBeginDrag, event);
}

void QelMCPopupCarousel::OnDrag(PointerEvent& event) {
    if (draggedAround_) SendEvent(draggedAround_.Get(), &IDrag::OnDrag, event);
}

void QelMCPopupCarousel::OnEndDrag(PointerEvent& event) {
    if (draggedAround_) {
        SendEvent(draggedAround_.Get(), &IEndDrag::OnEndDrag, event);
        return;
    }
    const Vec2 way = event.position - event.pressPosition;
    // Turning needs a clear sideways pull: (-50, 30) fails as 50 is less than 60, and pulls
    // shorter than twice the drag threshold fail too.
    if (std::abs(way.x) < 2 * std::abs(way.y) || std::abs(way.x) < 2 * DragThreshold()) return;
    way.x < 0 ? NextBtnPress() : PrevBtnPress();
}

// ---- size ----

void QelMCPopupCarousel::OnUpdate() {
    // currIndex had moved before the carousel was hidden, so seating by it completes the step that
    // was cut off.
    if (std::exchange(wasCutOff_, false)) {
        myAnimator->Play(idleAnim, kItemLayer, 0);
        Seat();
    }
    if (lettersSeen_ == QelMCText::BodySize()) return;
    lettersSeen_ = QelMCText::BodySize();
    for (QelMCText* text : object->GetAllBelowWithInactive<QelMCText>()) text->OnUpdate();  // hidden ones count for the height
    MyRect()->MarkLayout();
}

// Those that are not seen take part in the layout all the same: the highest one counts.
void QelMCPopupCarousel::PlaceChildren(int axis) {
    if (axis != 0) return;
    for (const auto& each : myContent) {
        if (each && !each->GetGO()->IsActive()) each->GetGO()->Get<RectTransform>()->RebuildLayout();
    }
}

float QelMCPopupCarousel::Wish(SizeKind kind, int axis) {
    if (kind != SizeKind::Preferred || axis == 0 || !currHolder) return -1;
    float highest = 0;
    for (const auto& each : myContent) {
        // IsActiveSelf counts elements whose holder is hidden, but leaves out one that is switched
        // off itself.
        if (each && each->GetGO()->IsActiveSelf()) highest = std::max(highest, each->GetGO()->Get<RectTransform>()->Wish(kind, 1));
    }
    // Adds what lies outside the middle holder: with a highest of 300, an own height of 400 and a
    // holder of 340, the wish is 360.
    return highest + MyRect()->Height() - currHolder->Height();
}
