/*
 * Keeps the value as it was set and shows it through the fill's anchors.
 */
#include "engine/ui/progress_bar.h"

REGISTER_COMPONENT(ProgressBar, FIELD(fill), ProgressBar::Register, METHOD(SetValue), OPEN_TO_CONTENT);

void ProgressBar::Register(ClassInfo& info) {
    info.AddField({"value", &TypeOf<float>(), registration::OffsetOf<ProgressBar>(&ProgressBar::value_)});
}

void ProgressBar::SetValue(float value) {
    if (!IsFinite(value) || value == value_) return;
    value_ = value;
    Show();
}

void ProgressBar::Show() {
    // Only the anchor is clamped: 0.25 ends at a quarter, 1.5 at the full width.
    if (fill) fill->SetAnchors({0, 0}, {Clamp01(value_), 1});
}
