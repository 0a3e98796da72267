/*
 * Passes style, tag and colour settings on to labels. A change of bold or italic is stored in its
 * flag first, then both flags are folded into one style that goes to each target. Colours are
 * picked from a list by index, and the index last used decides which comes next. Targets left
 * unset are looked up on the same object at start.
 */
#include "foundation/widgets/text_styles.h"

REGISTER_COMPONENT(UITextStyleControl, FIELD(bold), FIELD(italic), FIELD(targetTexts), METHOD(SetBold), METHOD(SetItalic),
                   METHOD(SwitchBold), METHOD(SwitchItalic), METHOD(UpdateState), METHOD(SetStyle), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RichTextControl, FIELD(targetText), METHOD(SetRich), METHOD(UnsetRich), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ChangeUITextColor, FIELD(targetText), FIELD(colours), FIELD(setOnStart), OVERLOAD(SetColour, int),
                   OVERLOAD(SetColour, Color), METHOD(SetNextColour), OPEN_TO_CONTENT);

// ---- bold and italic ----

void UITextStyleControl::OnStart() {
    if (!targetTexts.empty()) return;
    if (auto* label = Get<Label>()) targetTexts.push_back(label);
}

void UITextStyleControl::Set(bool& flag, bool on) {
    flag = on;
    UpdateState();
}

void UITextStyleControl::UpdateState() {
    SetStyle(bold && italic ? FontStyle::BoldAndItalic : bold ? FontStyle::Bold : italic ? FontStyle::Italic : FontStyle::Normal);
}

// Leaves bold and italic as they are, so the next UpdateState puts the style of the flags back.
void UITextStyleControl::SetStyle(FontStyle style) {
    for (const auto& text : targetTexts) {
        if (!text) continue;
        text->SetBold(style == FontStyle::Bold || style == FontStyle::BoldAndItalic);
        text->SetItalic(style == FontStyle::Italic || style == FontStyle::BoldAndItalic);
    }
}

// ---- tags ----

void RichTextControl::OnStart() {
    if (!targetText) targetText = Get<Label>();
    if (!targetText) Destroy();
}

void RichTextControl::SetRich(bool rich) {
    if (targetText) targetText->SetTags(rich);
}

// ---- colours ----

void ChangeUITextColor::OnStart() {
    if (!targetText) targetText = Get<TextGraphic>();
    SetColour(setOnStart);
}

void ChangeUITextColor::SetColour(int index) {
    if (index < 0 || index >= int(colours.size())) return;
    currentColour = index;
    SetColour(colours[index]);
}

// Leaves currentColour alone: after a free colour, SetNextColour goes on from the last index used.
void ChangeUITextColor::SetColour(Color colour) {
    if (targetText) targetText->SetColor(colour);
}

void ChangeUITextColor::SetNextColour() {
    // With 3 colours, index 2 leads to (2 + 1) % 3 = 0. An empty list would mean a remainder by
    // zero.
    if (!colours.empty()) SetColour((currentColour + 1) % int(colours.size()));
}
