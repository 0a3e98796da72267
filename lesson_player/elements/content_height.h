#pragma once
#include "engine/ui/layout_element.h"

// Makes a panel no higher than what it shows, so that a few lines don't hide the 3D view. Its pivot says which edge stays.
class ContentHeight : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    Ref<RectTransform> content;

    void OnEnable() override;
    void FitSelf(int axis) override;
};
