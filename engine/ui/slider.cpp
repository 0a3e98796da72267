/*
 * Keeps a number within a range and shows it by the anchors of a fill and a handle. Pointer and
 * keys end in a setter; Set() fits the number, stores it, updates the look and then tells, in that
 * order, and does nothing if the fitted number is the old one.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(Slider, BASE(Control), FIELD(fill), FIELD(handle), FIELD(direction), FIELD(onChange), Slider::Register,
                   METHOD(SetValue), METHOD(SetValueSilently), METHOD(SetNormalizedValue), METHOD(SetMin), METHOD(SetMax),
                   OPEN_TO_CONTENT);

// These fields are written directly, past the setters, which is why OnEnable() and
// OnFieldsChanged() fit the value again, without telling.
void Slider::Register(ClassInfo& info) {
    info.AddField({"min", &TypeOf<float>(), registration::OffsetOf<Slider>(&Slider::min_)});
    info.AddField({"max", &TypeOf<float>(), registration::OffsetOf<Slider>(&Slider::max_)});
    info.AddField({"value", &TypeOf<float>(), registration::OffsetOf<Slider>(&Slider::value_)});
    info.AddField({"wholeNumbers", &TypeOf<bool>(), registration::OffsetOf<Slider>(&Slider::whole_)});
}

// ---- value ----

float Slider::Fitting(float value) const {
    // If max lies below min, min wins: a range from 5 to 3 gives 5 for every value.
    value = std::min(std::max(value, min_), std::max(min_, max_));
    return whole_ ? std::round(value) : value;
}

void Slider::Set(float value, bool tell) {
    if (!IsFinite(value)) return;
    value = Fitting(value);
    if (value == value_) return;
    value_ = value;
    Show();
    if (tell) onChange(value);
}

void Slider::SetMin(float min) {
    if (!IsFinite(min) || min == min_) return;
    min_ = min;
    // Needed even if the value stays, because SetValue() then returns early: 5 is half of 0 to 10,
    // but a quarter of 0 to 20.
    Show();
    SetValue(value_);
}

void Slider::SetMax(float max) {
    if (!IsFinite(max) || max == max_) return;
    max_ = max;
    Show();
    SetValue(value_);
}

void Slider::SetWholeNumbers(bool whole) {
    whole_ = whole;
    SetValue(value_);
}

// ---- how it looks ----

void Slider::Show() {
    const int axis = AxisOf(direction);
    const bool backwards = IsBackwards(direction);
    // Backwards, 0.3 becomes 0.7: the handle stands there and the fill covers 0.7 to 1.
    const float share = backwards ? 1 - NormalizedValue() : NormalizedValue();
    if (fill) {
        Vec2 from(0), to(1);
        (backwards ? from : to)[axis] = share;
        fill->SetAnchors(from, to);
    }
    if (handle) {
        Vec2 from = handle->AnchorMin(), to = handle->AnchorMax();
        // Equal anchors let the handle keep its own length along the axis; those across it stay as
        // they were.
        from[axis] = to[axis] = share;
        handle->SetAnchors(from, to);
    }
}

void Slider::OnEnable() {
    value_ = Fitting(value_);
    Control::OnEnable();
    Show();
}

void Slider::OnFieldsChanged() {
    value_ = Fitting(value_);
    Control::OnFieldsChanged();
    Show();
}

// ---- use ----

// Along the rectangle that the handle moves in.
std::optional<float> Slider::ShareAt(Vec2 screenPoint) const {
    const RectTransform* track = handle ? handle->ParentRect() : fill ? fill->ParentRect() : nullptr;
    if (!track) track = static_cast<RectTransform*>(transform);
    const auto local = ScreenToLocal(*track, screenPoint);
    const int axis = AxisOf(direction);
    const Rect area = track->LocalRect();
    if (!local || area.Size()[axis] <= 0) return {};
    const float share = ((*local)[axis] - area.min[axis]) / area.Size()[axis];
    // Already turned round for backward directions, so callers can compare it with
    // NormalizedValue(). It can lie outside 0 to 1 when the pointer leaves the track.
    return IsBackwards(direction) ? 1 - share : share;
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsUsable() || event.button != PointerButton::Left) return;
    const auto share = ShareAt(event.position);
    const auto place = handle ? ScreenToLocal(*handle, event.position) : std::nullopt;
    const bool onHandle = place && handle->LocalRect().Contains(*place);
    // Pressed at 0.53 with a value of 0.5, the handle keeps a grip of 0.03, so a drag to 0.63
    // gives 0.6. A press beside the handle moves it there, with no grip.
    grip_ = share && onHandle ? *share - NormalizedValue() : 0;
    if (share && !onHandle) SetNormalizedValue(*share);
}

void Slider::OnDrag(PointerEvent& event) {
    if (!IsUsable() || event.button != PointerButton::Left) return;
    if (const auto share = ShareAt(event.position)) SetNormalizedValue(*share - grip_);
}

bool Slider::OnMove(Int2 step) {
    const int axis = AxisOf(direction);
    // A step across the slider returns false as not used; one along it returns true, even at the
    // end of the range where the value can't change.
    if (!step[axis] || !IsUsable()) return false;
    // A twentieth of the range, so 10 for a range from 0 to 200.
    const float by = whole_ ? 1 : (max_ - min_) * 0.05f;
    SetValue(value_ + by * float(IsBackwards(direction) ? -step[axis] : step[axis]));
    return true;
}
