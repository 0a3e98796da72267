/*
 * Runs the layout around a step: it sorts the content into holders, shows the buttons that fit the
 * step's position, opens the notes, and sizes the text panel against the 3D view. SetUpLook
 * prepares all this once, either from PrepareToShow or from OnStart, whichever comes first. The
 * panel's size is a share between its hidden and its full anchors, kept in percShowing. Dragging
 * the handle sets it directly, and letting go may start a routine that moves it to a resting size.
 * Steps without 3D content get the full size and a text-only look.
 */
#include "lesson_player/core/step_navigation.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"
#include "engine/ui/event_trigger.h"
#include "engine/ui/layout_group.h"
#include "lesson_player/core/lesson.h"

REGISTER_RECORD(QelMCStepNavigationManager::AlternativeContentParent, FIELD(parentID), FIELD(holder));
REGISTER_COMPONENT(QelMCStepNavigationManager, FIELD(alwaysHideNavigationBtns), FIELD(prevBtn), FIELD(nextBtn), FIELD(doneBtn),
                   FIELD(secondaryFullTextPrevBtn), FIELD(secondaryFullTextNextBtn), FIELD(secondaryFullTextDoneBtn), FIELD(swipper), FIELD(textLabels),
                   FIELD(overrideContentHolder), FIELD(overrideAlternativeContent), FIELD(freeContentHolder), FIELD(contentPanelHolder),
                   FIELD(minAnchorsWhileHidden), FIELD(maxAnchorsWhileHidden), FIELD(minAnchorsWhileFull), FIELD(maxAnchorsWhileFull),
                   FIELD(basePercentageWith3D), FIELD(minBasePercentageShowAtAnyTime), FIELD(minBasePercentageWidth),
                   FIELD(maxBasePercentageWidth), FIELD(draggerHandle), FIELD(draggerArrow), FIELD(verticalDrag), FIELD(overrideAnchorsForTextOnly),
                   FIELD(minAnchorsWhileTextOnly), FIELD(maxAnchorsWhileTextOnly), FIELD(contentHolderPaddingWhileTextOnly),
                   FIELD(textOnlyCoverGO), FIELD(overrideAnchorsForQuiz), FIELD(minAnchorsWhileQuiz), FIELD(maxAnchorsWhileQuiz),
                   FIELD(contentHolderPaddingWhileQuiz), FIELD(showAndHideAnimator), FIELD(showAnimClipName), FIELD(hideAnimClipName),
                   FIELD(showHideAnimLayer), FIELD(notesBtn), FIELD(notesOffBtn), FIELD(hasNotesFeedback), FIELD(notesHandlerGO),
                   FIELD(notesBtnParentDefault), FIELD(notesBtnParentFullscreen), METHOD(StartNoteTaking), METHOD(EndNoteTaking));

static void SetActive(const auto& part, bool active) {
    if (part) part->object->SetActive(active);
}

// ---- content ----

void QelMCStepNavigationManager::SetStep(QelMCStep* step) {
    myStep = step;
    if (step && overrideContentHolder) step->OverrideContentHolder(this);
}

// Neither what fills its holder has one, nor what was given no place at all.
static bool HasOwnPlace(SceneObject* content) {
    const auto* rectangle = content->Get<RectTransform>();
    if (!rectangle) return false;
    const Vec2 min = rectangle->AnchorMin(), max = rectangle->AnchorMax();
    return !(min == Vec2(0) && max == Vec2(1)) && !(min == Vec2(0.5f) && max == Vec2(0.5f));
}

// The dynamic structure is built before a holder is read. A "parent" property that matches a
// listed place wins over the rest, and the first match counts; an unknown name leaves the usual
// choice, which is the free holder for content with a place of its own and the panel's holder
// otherwise.
void QelMCStepNavigationManager::AddContentToDisplay(IQelModularContent* content) {
    InitializeDynamicStructure();
    const bool isFree = freeContentHolder && HasOwnPlace(content->GetGO());
    RectTransform* holder = isFree ? freeContentHolder : overrideContentHolder;
    if (content->GetProperties().Has("parent")) {
        const std::string& wanted = content->GetProperties().Get("parent");
        for (const auto& place : overrideAlternativeContent) {
            if (place.parentID != wanted) continue;
            holder = place.holder;
            break;
        }
    }
    content->SetParent(holder, false);
}

void QelMCStepNavigationManager::InitializeDynamicStructure() {
    // The flag is set before the builder runs, so a call that comes back here from CreateStructure
    // does nothing.
    if (std::exchange(dynamicStructureInitialized, true)) return;
    if (auto* builder = Get<IQelMCStepNavigationDynamicStructureHandler>()) builder->CreateStructure(myStep, this);
}

void QelMCStepNavigationManager::FillLabels() {
    for (const MCLabel& label : myStep->GetLabels()) {
        // A label without a type would otherwise match a text object without a name.
        if (label.Type().empty()) continue;
        // A label goes into the text objects named like its type, and there may be several. Of two
        // labels with the same type the later one stays.
        for (const auto& text : textLabels) {
            if (text && text->object->Name() == label.Type()) text->SetText(label.content);
        }
    }
}

// ---- start ----

void QelMCStepNavigationManager::OnStart() {
    // A step that made this layout has called SetStep already. One that stands in a scene looks
    // for the step above it.
    if (!myStep && object->Parent()) SetStep(object->Parent()->GetNearest<QelMCStep>());
    if (!myStep) {
        LogError("Could not find Step for step navigation manager, disabling self.");
        SetEnabled(false);
        return;
    }
    ConnectButtons();
    if (notesBtn) notesBtn->onClick.Add(this, &QelMCStepNavigationManager::StartNoteTaking);
    if (notesOffBtn) notesOffBtn->onClick.Add(this, &QelMCStepNavigationManager::EndNoteTaking);
    auto* notes = notesHandlerGO ? notesHandlerGO->Get<IQelStepNotes>() : nullptr;
    // The id is set before EndNoteTaking, which asks whether there are notes.
    if (notes && myStep->GetLesson()) notes->SetContextID(myStep->GetLesson()->GetUniqueStepContextID());
    EndNoteTaking();
    ConnectHandle();
    SetUpLook();
    // SetStep skips this while there is no holder, so one that was set since is made known here.
    if (overrideContentHolder) myStep->OverrideContentHolder(this);
    if (showAndHideAnimator) showAndHideAnimator->Evaluate();
}

// What has to be right in the first frame that shows the step, which comes before the start.
void QelMCStepNavigationManager::SetUpLook() {
    if (std::exchange(isLookSetUp, true)) return;
    FillLabels();
    InitializeDynamicStructure();
    // PlacePanel overwrites verticalDrag, so the layout's own wish is saved first and is still
    // there when the panel is placed again.
    mayDragVertically = verticalDrag;
    PlacePanel();
    // Comes after PlacePanel, because the choice between a button and its twin depends on
    // isTextOnly.
    ShowNavigationButtons();
}

// Leaving the step ends what its routines do.
void QelMCStepNavigationManager::OnDisable() {
    // The settling routine won't finish, so the panel jumps to the size it was heading for and
    // doesn't stay halfway.
    if (settleTarget) SetPercShowing(*std::exchange(settleTarget, std::nullopt));
}

// The screen was turned, and the layout has other measures now.
void QelMCStepNavigationManager::OnFieldsChanged() {
    // PlacePanel needs a step, which is certain once the look is set up. It also takes a dragged
    // panel back to its base size.
    if (isLookSetUp) PlacePanel();
}

void QelMCStepNavigationManager::ConnectButtons() {
    const auto connect = [this](const Ref<Button>& button, void (QelMCStep::*request)()) {
        if (button) button->onClick.Add(myStep.Get(), request);
    };
    connect(prevBtn, &QelMCStep::UserRequestedPrev);
    connect(nextBtn, &QelMCStep::UserRequestedNext);
    connect(doneBtn, &QelMCStep::UserRequestedDone);
    connect(secondaryFullTextPrevBtn, &QelMCStep::UserRequestedPrev);
    connect(secondaryFullTextNextBtn, &QelMCStep::UserRequestedNext);
    connect(secondaryFullTextDoneBtn, &QelMCStep::UserRequestedDone);
    if (!swipper) return;
    swipper->AddRightSwipeListener(Callback<>(myStep.Get(), &QelMCStep::UserRequestedPrev));
    swipper->AddLeftSwipeListener(Callback<>(myStep.Get(), &QelMCStep::UserRequestedNext));
}

// ---- buttons ----

void QelMCStepNavigationManager::ShowNavigationButtons() {
    int count = 0;
    const int index = myStep ? myStep->GetStepIndex(count) : -1;
    // While the text covers the screen, a button with a twin for that leaves the place to it.
    const auto show = [this](const Ref<Button>& button, const Ref<Button>& twin, bool wanted) {
        wanted = wanted && !alwaysHideNavigationBtns;
        SetActive(button, wanted && !(isTextOnly && twin));
        SetActive(twin, wanted && (isTextOnly || !contentPanelHolder));
    };
    // Of five steps, index 0 gets only the next button, index 2 previous and next, and index 4
    // previous and done.
    show(prevBtn, secondaryFullTextPrevBtn, index > 0);
    show(nextBtn, secondaryFullTextNextBtn, index < count - 1);
    show(doneBtn, secondaryFullTextDoneBtn, index == count - 1);
}

void QelMCStepNavigationManager::HideNavigationButtons(bool allowTurnBackOn) {
    // Lasting: ShowNavigationButtons respects this flag, so later calls don't bring the buttons
    // back. With allowTurnBackOn they stay away just until its next call.
    if (!allowTurnBackOn) alwaysHideNavigationBtns = true;
    for (const auto* button : {&prevBtn, &nextBtn, &doneBtn, &secondaryFullTextPrevBtn, &secondaryFullTextNextBtn,
                               &secondaryFullTextDoneBtn}) {
        SetActive(*button, false);
    }
}

QelMCStepNavigationManager::Focus QelMCStepNavigationManager::GetFocus() const {
    const SceneObject* focused = FocusedObject();
    const auto isAny = [&](std::initializer_list<Ref<Button>> buttons) {
        return focused && std::ranges::any_of(buttons, [&](const auto& button) { return button && button->object == focused; });
    };
    if (isAny({prevBtn, secondaryFullTextPrevBtn})) return Focus::Back;
    return isAny({nextBtn, secondaryFullTextNextBtn, doneBtn, secondaryFullTextDoneBtn}) ? Focus::On : Focus::Elsewhere;
}

// Goes to the first button of the wanted direction that is active. Going back falls through to the
// buttons onwards where no back button is shown, as on the first step. False means that no button
// could take the focus.
bool QelMCStepNavigationManager::TakeFocus(Focus way, bool byKeyboard) {
    const Ref<Button> back[] = {prevBtn, secondaryFullTextPrevBtn};
    const Ref<Button> on[] = {nextBtn, secondaryFullTextNextBtn, doneBtn, secondaryFullTextDoneBtn};
    const auto take = [&](const auto& buttons) {
        const auto shown = std::ranges::find_if(buttons, [](const auto& button) { return button && button->object->IsActive(); });
        if (shown == std::end(buttons)) return false;
        SetFocus((*shown)->object, byKeyboard);
        return true;
    };
    return (way == Focus::Back && take(back)) || take(on);
}

void QelMCStepNavigationManager::PrepareToShow(float perc) {
    // The look has to be ready before the animation shows the first frame, and OnStart may not
    // have run by then.
    if (myStep) SetUpLook();
    PlayAnimation(showAnimClipName, perc);
}

void QelMCStepNavigationManager::PrepareToHide(float perc) { PlayAnimation(hideAnimClipName, perc); }

void QelMCStepNavigationManager::PlayAnimation(const std::string& state, float perc) {
    if (showAndHideAnimator && object->IsActive()) showAndHideAnimator->Play(state, showHideAnimLayer, perc);
}

// ---- notes ----

void QelMCStepNavigationManager::StartNoteTaking() {
    SetActive(notesBtn, false);
    SetActive(notesOffBtn, true);
    if (notesHandlerGO) notesHandlerGO->SetActive(true);
    ShowHasNotes();
}

void QelMCStepNavigationManager::EndNoteTaking() {
    // Starting and ending swap the two buttons, and ShowHasNotes is asked again both times because
    // notes may have been written or removed meanwhile.
    SetActive(notesBtn, notesHandlerGO);  // a layout may have the button before it has the notes
    SetActive(notesOffBtn, false);
    if (notesHandlerGO) notesHandlerGO->SetActive(false);
    ShowHasNotes();
}

void QelMCStepNavigationManager::ShowHasNotes() {
    if (!hasNotesFeedback) return;
    auto* notes = notesHandlerGO ? notesHandlerGO->Get<IQelStepNotes>() : nullptr;
    hasNotesFeedback->SetActive(notes && notes->HasNotes());
}

void QelMCStepNavigationManager::PlaceNotesButton() {
    if (!notesBtn || !notesBtnParentDefault) return;
    PlaceInside(notesBtn->object, isTextOnly ? notesBtnParentFullscreen : notesBtnParentDefault, true);
}

// ---- the panel ----

// How the panel's moving edge goes while the panel grows from nothing to the whole screen.
Vec2 QelMCStepNavigationManager::Way() const {
    // The far edge counts if it moves at all. A panel that rises from y 0 to 1 has the way (0, 1).
    // One that grows from the right keeps its far edge and moves the near one from x 1 to 0, which
    // gives (-1, 0).
    const Vec2 way = maxAnchorsWhileFull - maxAnchorsWhileHidden;
    return way == Vec2(0) ? minAnchorsWhileFull - minAnchorsWhileHidden : way;
}

void QelMCStepNavigationManager::PlacePanel() {
    if (!contentPanelHolder) return;
    // A routine still running would move the panel away from the place it gets here, and a target
    // left over would do so in OnDisable.
    settling.Stop();
    settleTarget.reset();
    percShowing = myStep->Get3DContent().empty() ? 1 : basePercentageWith3D;
    // A base share above 0.9 counts as text only as well, even with 3D content.
    isTextOnly = percShowing > 0.9f;
    SetPanelAnchors(Blend(minAnchorsWhileHidden, minAnchorsWhileFull, percShowing),
                    Blend(maxAnchorsWhileHidden, maxAnchorsWhileFull, percShowing));
    if (textOnlyCoverGO) textOnlyCoverGO->SetActive(isTextOnly);
    SetActive(draggerHandle, !isTextOnly);
    // Dragging is vertical if the layout wants it and the panel moves at least as far in y as in
    // x: a way of (0, 1) allows it, (1, 0) does not.
    verticalDrag = mayDragVertically && std::abs(Way().x) <= std::abs(Way().y);
    if (isTextOnly) PlaceTextOnlyPanel();
    ShowPanelIfUsed();
    PlaceNotesButton();
}

static void SetPadding(SceneObject* object, Vec4 padding) {
    if (!object) return;
    for (LinearGroup* group : object->GetAll<LinearGroup>()) group->SetPadding(padding);
}

// Replaces the anchors PlacePanel has just set, so it has to run after that. The quiz measures
// come last and win over the text-only ones where a layout has both.
void QelMCStepNavigationManager::PlaceTextOnlyPanel() {
    SceneObject* content = overrideContentHolder ? overrideContentHolder->object : nullptr;
    if (overrideAnchorsForTextOnly) {
        SetPanelAnchors(minAnchorsWhileTextOnly, maxAnchorsWhileTextOnly);
        SetPadding(content, contentHolderPaddingWhileTextOnly);
        auto* notes = notesHandlerGO ? notesHandlerGO->GetBelowWithInactive<VerticalGroup>() : nullptr;
        if (notes) notes->SetPadding(contentHolderPaddingWhileTextOnly);
    }
    if (!overrideAnchorsForQuiz || !myStep->HasQuiz()) return;
    SetPanelAnchors(minAnchorsWhileQuiz, maxAnchorsWhileQuiz);
    SetPadding(content, contentHolderPaddingWhileQuiz);
}

void QelMCStepNavigationManager::ShowPanelIfUsed() {
    if (!freeContentHolder || !overrideContentHolder) return;
    // The free holder may itself stand inside the panel's holder. Empty, it doesn't count as
    // content, so a panel with nothing else in it is hidden.
    const auto isUsed = [this](const SceneObject* content) { return content != freeContentHolder->object || content->ChildCount() > 0; };
    SetActive(contentPanelHolder, std::ranges::any_of(overrideContentHolder->object->Children(), isUsed));
    KeepFreeContentAbovePanel();
}

void QelMCStepNavigationManager::SetPanelAnchors(Vec2 min, Vec2 max) {
    contentPanelHolder->SetAnchors(min, max);
    // With the offsets at zero the panel's edges lie exactly on its anchors, whatever size it had
    // before.
    contentPanelHolder->SetOffsetMin(Vec2(0));
    contentPanelHolder->SetOffsetMax(Vec2(0));
    KeepFreeContentAbovePanel();
}

// The panel rises from below, and would hide the last lines of what stands there.
void QelMCStepNavigationManager::KeepFreeContentAbovePanel() {
    if (!freeContentHolder || freeContentHolder->object->Parent() != object) return;
    // Kept from the first call, because the lines below overwrite the offset.
    if (!usualFreeOffset) usualFreeOffset = freeContentHolder->OffsetMin();
    const bool isPanelThere = !isTextOnly && contentPanelHolder->object->IsActiveSelf();
    const Vec2 usual = *usualFreeOffset;
    freeContentHolder->SetAnchorMin({0, isPanelThere ? contentPanelHolder->AnchorMax().y : 0});
    // Above a panel that ends at 0.4 of the height, the free content begins at 0.4 plus its usual
    // left margin, which serves as the gap. Without the panel it goes back to the bottom with its
    // usual offset.
    freeContentHolder->SetOffsetMin({usual.x, isPanelThere ? usual.x : usual.y});
}

// Below minBasePercentageWidth the panel keeps that size and slides out, so its text isn't
// squeezed. With a minimum of 0.3, a share of 0.1 and a way of (0, 1) from the lower edge, the
// slide is 0.2 and the panel reaches from -0.2 to 0.1. Steps without 3D content are left as they
// are.
void QelMCStepNavigationManager::SetPercShowing(float showingOverride) {
    if (!myStep || myStep->Get3DContent().empty() || !contentPanelHolder) return;
    percShowing = Clamp(showingOverride, minBasePercentageShowAtAnyTime, maxBasePercentageWidth);
    const float size = std::max(percShowing, minBasePercentageWidth);
    // The arrow turns at half the minimum width, the same border below which a click on the handle
    // opens the panel.
    if (draggerArrow) draggerArrow->SetEuler({0, 0, percShowing < minBasePercentageWidth / 2 ? 180.0f : 0});
    const Vec2 slide = Way() * (size - percShowing);
    SetPanelAnchors(Blend(minAnchorsWhileHidden, minAnchorsWhileFull, size) - slide,
                    Blend(maxAnchorsWhileHidden, maxAnchorsWhileFull, size) - slide);
}

// ---- the handle ----

void QelMCStepNavigationManager::ConnectHandle() {
    if (!draggerHandle) return;
    auto* trigger = draggerHandle->object->GetOrAdd<EventTrigger>();
    trigger->onDown.Add(this, &QelMCStepNavigationManager::OnDragHandlePointerDown);
    trigger->onDrag.Add(this, &QelMCStepNavigationManager::OnDragHandleDrag);
    trigger->onUp.Add(this, &QelMCStepNavigationManager::OnDragHandlePointerUp);
}

void QelMCStepNavigationManager::OnDragHandlePointerDown() {
    settling.Stop();
    // Otherwise leaving the step during the drag would jump to the abandoned target.
    settleTarget.reset();
    wasDraggedThisTime = false;
}

void QelMCStepNavigationManager::OnDragHandleDrag(const PointerEvent& event) {
    wasDraggedThisTime = true;
    const int axis = verticalDrag ? 1 : 0;
    // The lower bound of 1 prevents a division by zero while the screen has no size.
    const float share = event.position[axis] / float(std::max(Input().screenSize[axis], 1));
    SetPercShowing(Way()[axis] < 0 ? 1 - share : share);  // a panel on the right or at the top grows the other way
}

// Taking an opening size of 0.3: a drag that ends at 0.2 settles at 0.3, one at 0.1 closes, and
// one at 0.5 stays. A plain click at 0.4 hides the panel and remembers 0.4 for the next click,
// while a click at 0.6, beyond 1.5 times the opening size, goes back to 0.3.
void QelMCStepNavigationManager::OnDragHandlePointerUp() {
    const float open = minBasePercentageWidth;
    float target = percShowing;
    if (wasDraggedThisTime) {
        if (percShowing < open) target = percShowing > open / 2 ? open : 0;
    } else {
        const bool hides = percShowing >= open / 2 && percShowing < open * 1.5f;
        const bool isHidden = percShowing < open / 2;
        if (hides) sizeBeforeHiding = percShowing;
        // A target of 0 ends at minBasePercentageShowAtAnyTime, since SetPercShowing limits the
        // share.
        target = hides ? 0 : isHidden ? sizeBeforeHiding.value_or(open) : open;
    }
    if (target != percShowing) settling = StartRoutine(Settle(target));
}

Routine QelMCStepNavigationManager::Settle(float target) {
    constexpr float kSeconds = 0.2f;
    // Noted for OnDisable, which completes the move if the step is left before the routine ends.
    settleTarget = target;
    const float start = percShowing;
    float remaining = kSeconds;
    while (true) {
        co_await EndOfFrame();
        remaining -= FrameTime();
        if (remaining <= 0) break;
        // After half the time 0.1 seconds remain, which gives 1 - 0.1 / 0.2 = 0.5, the middle
        // between start and target.
        SetPercShowing(Blend(start, target, 1 - remaining / kSeconds));
    }
    settleTarget.reset();
    // Sets the target itself, because the last step in the loop stops short of it.
    SetPercShowing(target);
}
