#pragma once
#include "engine/ui/layout_element.h"

// Leaves no room above and below a picture that is too wide to reach the height its layout element asks for.
class PictureHeight : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    float ratio = 0;  // width / height; 0: whatever the layout element says

    void SetRatio(float to);
    float Wish(SizeKind kind, int axis) override;
    int WishRank() const override { return 3; }
};
