#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"

// Rectangles that take their measure from the screen. Shares are of its height and width; below 0: off.

// Asks for a share of the screen, or for as much height as a text needs.
class SetPreferredSize : public Component {
public:
    using Place = RectTransform;

    float preferredHeightInScreenPercentage = -1, preferredWidthInScreenPercentage = -1;
    Ref<TextGraphic> childText;

    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<LayoutElement> myElement;
};

class MCLayoutHandler : public Component {
public:
    using Place = RectTransform;

    float heightInScreenPercentage = -1, widthInScreenPercentage = -1;
    bool compensateForCanvasScale = true;  // shares stay true on a scaled canvas

    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<LayoutElement> myLayout;
    Ref<CanvasScaler> canvasScaler;
};

// Another place on screens that are upright at the start.
class UIChangeRectTransformWhenVertical : public Component {
public:
    using Place = RectTransform;

    Vec2 minAnchor{0}, maxAnchor{0}, minOffset{0}, maxOffset{0};

    void OnStart() override;
};
