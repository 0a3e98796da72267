#pragma once
#include "engine/ui/input_field.h"

// Makes the text field beside it as high as its text, so that the page scrolls and not the field. The page follows
// the caret.
class GrowingField : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    void OnEnable() override;
    float Wish(SizeKind kind, int axis) override;
    int WishRank() const override { return 3; }
    void PlaceChildren(int axis) override;
    void OnUpdate() override;

private:
    void TextChanged() { static_cast<RectTransform*>(transform)->MarkLayout(); }
    void RevealCaret(const InputField& field);

    bool isListening_ = false, hasMoved_ = false;
    size_t lastCaret_ = 0;
};
