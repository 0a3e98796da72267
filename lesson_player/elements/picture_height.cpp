/*
 * Lowers a picture's preferred height to what its width allows at its ratio.
 */
#include "lesson_player/elements/picture_height.h"

#include <algorithm>

REGISTER_COMPONENT(PictureHeight, FIELD(ratio));

void PictureHeight::SetRatio(float to) {
    if (ratio == to || !IsFinite(to)) return;
    ratio = to;
    static_cast<RectTransform*>(transform)->MarkLayout();
}

float PictureHeight::Wish(SizeKind kind, int axis) {
    const auto* layout = Get<LayoutElement>();
    if (kind != SizeKind::Preferred || axis == 0 || ratio <= 0 || !layout || layout->preferredHeight < 0) return -1;
    // At a ratio of 8, a width of 800 allows 100, which wins over a preferred 450.
    return std::min(layout->preferredHeight, static_cast<RectTransform*>(transform)->Width() / ratio);
}
