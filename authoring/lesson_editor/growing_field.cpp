#include "authoring/lesson_editor/growing_field.h"

REGISTER_COMPONENT(GrowingField);

void GrowingField::OnEnable() {
    auto* field = Get<InputField>();
    if (field && !std::exchange(isListening_, true)) field->onChange.Add(this, [this](const std::string&) { TextChanged(); });
    TextChanged();
}

float GrowingField::Wish(SizeKind kind, int axis) {
    const auto* field = Get<InputField>();
    const RectTransform* window = field && field->label ? field->label->Box().ParentRect() : nullptr;
    if (!window || axis == 0 || kind == SizeKind::Flexible) return -1;
    return field->label->PreferredHeight(window->Width()) - window->SizeDelta().y;
}

// The field has moved its text to keep the caret in a window that was still too low.
void GrowingField::PlaceChildren(int axis) {
    const auto* field = Get<InputField>();
    if (axis == 1 && field && field->label) field->label->Box().SetAnchoredPosition({field->label->Box().AnchoredPosition().x, 0});
}
