/*
 * Sets the label beside it to a share of the body size, touching it only when that size changes.
 */
#include "lesson_player/elements/text_size.h"

#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(LessonTextSize, FIELD(share));

void LessonTextSize::Apply() {
    const float size = QelMCText::BodySize() * share;
    if (size == applied_ || size <= 0) return;
    applied_ = size;
    if (auto* label = Get<TextGraphic>()) label->SetFontSize(size);
}
