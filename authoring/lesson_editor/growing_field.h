#pragma once
#include "engine/ui/input_field.h"

// Makes the text field beside it as high as its text, so that the page scrolls and not the field.
class GrowingField : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    void OnEnable() override;
    float Wish(SizeKind kind, int axis) override;
    int WishRank() const override { return 3; }
    void PlaceChildren(int axis) override;

private:
    void TextChanged() { static_cast<RectTransform*>(transform)->MarkLayout(); }
    bool isListening_ = false;
};
