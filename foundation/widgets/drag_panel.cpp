/*
 * Moves a panel by a grip, keeps it inside its parent, and tells a press that moved from a tap. A
 * press records where pointer and panel were; each drag event places the panel from that record
 * and then clamps it. A release, reported by pointer-up, by the end of the drag or by both, leads
 * to one delayed Finish that frees the button and tells the targets. Hiding the grip runs Finish
 * at once.
 */
#include "foundation/widgets/drag_panel.h"

#include <utility>

REGISTER_COMPONENT(DragPanel, FIELD(panelRectTransform), FIELD(panelLimits), FIELD(messageTargets), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OnDragDeactivateButton, FIELD(targetButton), METHOD(OnDragStart), METHOD(OnDragEnd), OPEN_TO_CONTENT);

// Compared with the length of the path, not the distance: 10 pixels out and 10 back make 20 and
// end the tap.
static constexpr float kTapPixels = 15;

void DragPanel::OnStart() {
    myButton = Get<Button>();
    if (!panelRectTransform) panelRectTransform = static_cast<RectTransform*>(transform)->ParentRect();
    if (!panelRectTransform) return;
    parentRectTransform = panelRectTransform->ParentRect();
}

void DragPanel::OnPotentialDrag(PointerEvent& event) {
    if (event.pressed.Get() == object) event.useThreshold = false;  // else a tap on something on the grip would end at once
    Grasp(event);
}

// Sets the start that OnDrag measures from, in the coordinates of the panel's parent. Since the
// panel is placed from this start and not step by step, clamping leaves no lasting offset between
// pointer and panel.
void DragPanel::Grasp(const PointerEvent& event) {
    dragDelta = 0;
    if (panelRectTransform) originalPanelLocalPosition = panelRectTransform->LocalPosition();
    if (parentRectTransform) {
        originalLocalPointerPosition = ScreenToLocal(*parentRectTransform, event.position).value_or(originalLocalPointerPosition);
    }
}

void DragPanel::OnDrag(PointerEvent& event) {
    dragDelta += Length(event.movement);
    if (dragDelta > kTapPixels && myButton) myButton->SetInteractable(false);  // it was no tap
    // The flag limits the message to once per drag; Release clears it.
    if (!dragging) Tell("OnDragStart");
    dragging = true;
    if (!panelRectTransform || !parentRectTransform) return;
    if (const auto pointer = ScreenToLocal(*parentRectTransform, event.position)) {
        panelRectTransform->SetLocalPosition(originalPanelLocalPosition + Vec3(*pointer - originalLocalPointerPosition, 0));
    }
    ClampToWindow();
}

// In the panel's coordinates. Limits that don't move with the panel only give their size.
Rect DragPanel::Limits() const {
    if (!panelLimits || panelLimits == panelRectTransform) return panelRectTransform->LocalRect();
    const Rect own = panelLimits->LocalRect();
    // Lays the size around the panel's pivot: 200 by 100 with a pivot of 0.5 spans (-100, -50) to
    // (100, 50).
    if (!panelLimits->object->IsBelow(panelRectTransform->object)) return Rect::FromSize(-panelRectTransform->Pivot() * own.Size(), own.Size());
    // Goes through world space, so limits nested deeper or scaled still fit. Two corners suffice
    // only while the limits aren't turned against the panel.
    const Mat4 toPanel = panelRectTransform->InverseMatrix() * panelLimits->Matrix();
    return {Vec2(TransformPoint(toPanel, Vec3(own.min, 0))), Vec2(TransformPoint(toPanel, Vec3(own.max, 0)))};
}

void DragPanel::ClampToWindow() {
    const Rect parent = parentRectTransform->LocalRect(), limits = Limits();
    const Vec2 low = parent.min - limits.min, high = parent.max - limits.max;
    const Vec3 at = panelRectTransform->LocalPosition();
    // The lower bound is applied last and wins when the limits are larger than the parent. In a
    // parent from -400 to 400, a panel 1000 wide has low 100 and high -100, so it lands on 100
    // with its left edge at -400.
    panelRectTransform->SetLocalPosition(Vec3(glm::max(glm::min(Vec2(at), high), low), at.z));
}

// ---- the release: what follows waits a frame, so that the button has had its click or not ----

void DragPanel::Release() {
    // A second release in the same frame finds a flag set and starts no second routine.
    const bool isWaiting = hasToTellEnd || hasToFreeButton;
    hasToTellEnd |= std::exchange(dragging, false);
    hasToFreeButton = myButton;
    if (!isWaiting && (hasToTellEnd || hasToFreeButton)) StartRoutine(FinishLater());
}

Routine DragPanel::FinishLater() {
    co_await NextFrame();
    Finish();
}

void DragPanel::Finish() {
    // Each flag is cleared before it is acted on, so another Finish does nothing twice.
    if (std::exchange(hasToFreeButton, false) && myButton) myButton->SetInteractable(true);
    if (std::exchange(hasToTellEnd, false)) Tell("OnDragEnd");
}

// Nothing may stay locked by a grip that was hidden while it was held.
void DragPanel::OnDisable() {
    StopRoutines();
    hasToTellEnd |= std::exchange(dragging, false);
    // Below the threshold OnDrag never locked the button, so there is nothing to free.
    hasToFreeButton |= bool(myButton) && dragDelta > kTapPixels;
    Finish();
}

void DragPanel::Tell(const MethodName& message) {
    // Walks a copy, so a receiver may change messageTargets while it is being told.
    const std::vector<Ref<SceneObject>> targets = messageTargets;
    for (const auto& target : targets) {
        if (target) target->SendMessage(message);
    }
}

void OnDragDeactivateButton::Switch(bool on) {
    if (targetButton) targetButton->SetEnabled(on);
}
