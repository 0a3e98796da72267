/*
 * Turns a value and a seen share into the anchors of a handle, and pointer positions back into a
 * value. Changes go through Set(), which clamps, stores and places before it tells, so a listener
 * already reads the new value. Place() and OnDrag() are each other's inverse and have to change
 * together.
 */
#include "engine/ui/scrollbar.h"

#include <algorithm>

REGISTER_COMPONENT(Scrollbar, BASE(Control), FIELD(handle), FIELD(direction), FIELD(onChange), METHOD(SetValue), OPEN_TO_CONTENT);

static constexpr float kShortestHandle = 48;

void Scrollbar::Set(float value, float size, bool tell) {
    if (!IsFinite(value) || !IsFinite(size)) return;
    value = Clamp01(value);
    size = Clamp01(size);
    const bool moved = value != value_;
    // A new size alone moves the handle but isn't told.
    if (!moved && size == size_) return;
    value_ = value;
    size_ = size;
    Place();
    if (moved && tell) onChange(value);
}

void Scrollbar::OnEnable() {
    Control::OnEnable();
    Place();
}

void Scrollbar::Place() {
    if (!handle) return;
    const int axis = AxisOf(direction);
    const float room = static_cast<RectTransform*>(transform)->Size()[axis];
    // On a track of 400 the handle takes at least 0.12. At a value of 0.5 it then reaches from
    // 0.44 to 0.56, since the value runs over the room that the handle leaves.
    const float size = std::min(1.0f, std::max(size_, room > 0 ? kShortestHandle / room : 0));
    const float start = (IsBackwards(direction) ? 1 - value_ : value_) * (1 - size);
    Vec2 from(0), to(1);
    from[axis] = start;
    to[axis] = start + size;
    handle->SetAnchors(from, to);
}

std::optional<float> Scrollbar::ShareAt(Vec2 screenPoint) const {
    const auto& track = *static_cast<RectTransform*>(transform);
    const auto local = ScreenToLocal(track, screenPoint);
    const int axis = AxisOf(direction);
    const float size = track.Size()[axis];
    if (!local || size <= 0) return {};
    return ((*local)[axis] - track.LocalRect().min[axis]) / size;
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    const auto share = ShareAt(event.position);
    if (!share || !handle || !IsUsable()) return;
    const int axis = AxisOf(direction);
    const float from = handle->AnchorMin()[axis], to = handle->AnchorMax()[axis];
    const bool onHandle = *share >= from && *share <= to;
    // On the handle, the grip keeps it from jumping; beside it, half its length centers it on the
    // pointer.
    grip_ = onHandle ? *share - from : (to - from) / 2;
    if (!onHandle) OnDrag(event);
}

void Scrollbar::OnDrag(PointerEvent& event) {
    const auto share = ShareAt(event.position);
    if (!share || !handle || !IsUsable()) return;
    const int axis = AxisOf(direction);
    const float room = 1 - (handle->AnchorMax()[axis] - handle->AnchorMin()[axis]);
    // The handle fills the track, so there is no way to divide by.
    if (room <= 0) return;
    const float value = Clamp01((*share - grip_) / room);
    SetValue(IsBackwards(direction) ? 1 - value : value);
}
