/*
 * Turns a pull on the knob, by pointer or arrow keys, into steady camera turning or moving of the
 * selected object's centre. Selecting and unselecting set what is allowed; OnUpdate then settles
 * the mode, shows or hides the knob, places it and steers. The pointer events only record state,
 * so a knob held still goes on steering.
 */
#include "scene_lessons/camera_input/rig/controls/navigation_knob.h"

#include <cmath>

#include "engine/platform/input.h"
#include "scene_lessons/camera_input/rig/default_target.h"
#include "scene_lessons/camera_input/rig/moving_centre.h"

REGISTER_COMPONENT(NavigationControlKnob, BASE(Control), FIELD(limit), FIELD(buttonsParent), FIELD(dragBtnIcon), FIELD(rotateBtnIcon),
                   FIELD(canvasGroup), FIELD(moveScale), FIELD(rotateScale), FIELD(allowRotate), FIELD(allowDrag), FIELD(locked),
                   FIELD(invertX), FIELD(invertY), METHOD(SetRotating), METHOD(SetDragging), OPEN_TO_CONTENT);

void NavigationControlKnob::OnStart() {
    SetMode(allowRotate);
    mcam = MCam::GetInstance();
    if (!mcam) return;
    mcam->onSelect.Add(this, &NavigationControlKnob::UpdateDragAndRotatePermission);
    mcam->onUnselect.Add(this, &NavigationControlKnob::UpdateDragAndRotatePermission);
    UpdateDragAndRotatePermission();
}

// ---- modes ----

void NavigationControlKnob::UpdateDragAndRotatePermission() {
    allowRotate = allowDrag = false;
    const SceneObject* target = mcam ? mcam->targetObject.Get() : nullptr;
    const auto* range = target ? target->Get<MCTGDefault>() : nullptr;
    if (!range) return;
    // One limit away from zero is enough: a maxY of 90 allows turning, four zeros forbid it.
    for (float angle : {range->minX, range->maxX, range->minY, range->maxY}) allowRotate |= std::abs(angle) > 0.001f;
    allowDrag = target->Get<MCAMoveCentre>() != nullptr;
}

void NavigationControlKnob::SetMode(bool rotate) {
    rotating = rotate;
    if (rotateBtnIcon) rotateBtnIcon->SetOnSilently(rotate);
    if (dragBtnIcon) dragBtnIcon->SetOnSilently(!rotate);
}

void NavigationControlKnob::ShowModes() {
    if (buttonsParent) buttonsParent->SetActive(allowRotate && allowDrag);
    // Where just one mode is allowed, it is forced, as the buttons are hidden then. With both
    // allowed the learner's choice stands.
    if (allowRotate != allowDrag && rotating != allowRotate) SetMode(allowRotate);
}

// ---- the knob ----

void NavigationControlKnob::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    pressed = true;
    pointer = event.position;
}

void NavigationControlKnob::OnPointerUp(PointerEvent& event) {
    Control::OnPointerUp(event);
    pressed = false;
}

void NavigationControlKnob::Show(bool visible) {
    if (!canvasGroup) return;
    canvasGroup->SetAlpha(visible ? 1 : 0);
    canvasGroup->SetBlocksPointer(visible);
    canvasGroup->SetInteractable(visible);
}

// From the middle to the rim: -1 to 1 along both axes.
Vec2 NavigationControlKnob::Pull() const {
    if (pressed) {
        const Rect holder = static_cast<RectTransform*>(transform)->ParentRect()->WorldRect();
        // In a holder 200 wide with limit 0.45 the rim is at 90, so a pointer 45 to the right
        // gives 0.5. The lower bound of 1 avoids dividing by zero in a holder without width.
        const Vec2 way = (pointer - holder.Center()) / std::max(holder.Size().x * limit, 1.f);
        return Length(way) < 1 ? way : Normalized(way);
    }
    if (FocusedObject() != object) return Vec2(0);
    const auto& keys = Input().keyboard;
    // Opposite keys cancel out, and two at right angles still make length 1, so diagonals are no
    // faster.
    return Normalized(Vec2(keys.Held(Key::Right) - keys.Held(Key::Left), keys.Held(Key::Up) - keys.Held(Key::Down)));
}

void NavigationControlKnob::OnUpdate() {
    ShowModes();
    const bool visible = !locked && !(mcam && mcam->IsLocked()) && (allowRotate || allowDrag);
    Show(visible);
    // A hidden knob goes back to the middle and steers nothing, even if it is still pressed.
    const Vec2 pull = visible ? Pull() : Vec2(0);
    auto& place = *static_cast<RectTransform*>(transform);
    place.SetAnchoredPosition(pull * (place.ParentRect()->Width() * limit));
    if (pull != Vec2(0)) Steer(pull * Vec2(invertX ? -1 : 1, invertY ? -1 : 1));
}

void NavigationControlKnob::Steer(Vec2 pull) {
    if (!mcam) return;
    // 1 at 60 frames a second, 2 at 30.
    const float frames = FrameTime() * 60;  // as fast on slow devices
    if (rotating) return mcam->RotateBy(pull * (rotateScale * frames));
    auto* centre = mcam->targetObject ? mcam->targetObject->Get<MCAMoveCentre>() : nullptr;
    // The pull is along the camera's own axes, so the centre moves as seen on the screen, without
    // any depth.
    if (centre) centre->MoveBy(mcam->transform->VectorToWorld(Vec3(pull * (moveScale * 0.5f * frames), 0)));
}
