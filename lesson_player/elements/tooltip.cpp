/*
 * Puts the labels held by the element into a title and a text field, both in the default size; of
 * several labels with one type, the last wins.
 */
#include "lesson_player/elements/tooltip.h"

#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(QelMCTooltip, BASE(QelModularContent), FIELD(title), FIELD(text));

void QelMCTooltip::Initialize(const TagProperties& properties) {
    QelMCText::Initialize();
    QelModularContent::Initialize(properties);
    if (!title || !text) {
        LogError("No Text or Title component in QelMCTooltip.");
        return SetEnabled(false);
    }
    fontSize = QelMCText::defaultFontSize;
    title->SetFontSize(float(fontSize));
    text->SetFontSize(float(fontSize));
}

void QelMCTooltip::DoneAppending() {
    // Disabling the component in Initialize does not rule out this call, hence the second check.
    if (!title || !text) return;
    for (const MCLabel& label : labels) {
        if (label.Type() == "title") title->SetText(label.content);
        if (label.Type() == "text") text->SetText(label.content);
    }
    MyRect()->MarkLayout();
}
