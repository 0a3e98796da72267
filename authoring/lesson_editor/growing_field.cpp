/*
 * Gives a text field the height of its text and keeps the caret in sight on the page around it. A
 * change of text marks the layout, which then asks Wish for the new height, while OnUpdate watches
 * the caret.
 */
#include "authoring/lesson_editor/growing_field.h"

#include "engine/ui/scroll_view.h"

REGISTER_COMPONENT(GrowingField);

void GrowingField::OnEnable() {
    auto* field = Get<InputField>();
    // The flag keeps a field that is switched off and on again from getting a second listener.
    if (field && !std::exchange(isListening_, true)) field->onChange.Add(this, [this](const std::string&) { TextChanged(); });
    TextChanged();
}

float GrowingField::Wish(SizeKind kind, int axis) {
    const auto* field = Get<InputField>();
    const RectTransform* window = field && field->label ? field->label->Box().ParentRect() : nullptr;
    if (!window || axis == 0 || kind == SizeKind::Flexible) return -1;
    // SizeDelta adds the margins: a window stretched in its field with 10 free above and below has
    // -20, so a text 100 high asks for 120.
    return field->label->PreferredHeight(window->Width()) - window->SizeDelta().y;
}

// The field has moved its text to keep the caret in a window that was still too low.
void GrowingField::PlaceChildren(int axis) {
    const auto* field = Get<InputField>();
    if (axis == 1 && field && field->label) field->label->Box().SetAnchoredPosition({field->label->Box().AnchoredPosition().x, 0});
}

void GrowingField::OnUpdate() {
    const auto* field = Get<InputField>();
    if (!field || !field->IsTyping()) return;
    const bool movesNow = std::exchange(lastCaret_, field->Caret()) != field->Caret();
    // While the caret moves in every frame this waits, and the page follows in the first frame of
    // rest.
    if (!movesNow && hasMoved_) RevealCaret(*field);  // a frame later, when the text has its new height
    hasMoved_ = movesNow;
}

void GrowingField::RevealCaret(const InputField& field) {
    auto* page = object->GetNearest<ScrollView>();
    while (page && !page->vertical) page = page->object->Parent() ? page->object->Parent()->GetNearest<ScrollView>() : nullptr;
    if (!page || !field.label) return;
    const Rect caret = field.label->Layout().Caret(field.Caret());
    const Vec2 start = field.label->UpperLeft();
    page->Reveal(field.label->Box(), {caret.min + start, caret.max + start});
}
