#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_group.h"

// These keep the pieces of a text in shape while they are shown.

// Takes away most of the empty line at the end of a text.
class ContentTextLayoutAdjuster : public Component {
public:
    using Place = RectTransform;

    float fontPercToPullUp = 0.8f;
    Ref<TextGraphic> myText;

    void CalculateOffset();
    void OnUpdate() override { CalculateOffset(); }

private:
    Ref<HorizontalGroup> myLayout;
    int offsetBottom = 0;
    bool initialized = false;
};

// As high as the picture asks for at its width, up to a share of the screen.
class ContentImageSizeController : public Component {
public:
    using Place = RectTransform;

    float maxScreenHeightPerc = 0.6f;

    void SetPreferedSize();
    void OnUpdate() override { SetPreferedSize(); }

private:
    Ref<Image> myImage;
    Ref<LayoutElement> myLayout;
    bool initialized = false;
};

// The columns of a table fill the side panel; its rows are as high as the highest text.
class ContentGridSizeAdjuster : public Component {
public:
    using Place = RectTransform;

    float lineHeight = 1.5f;

    void SetPreferedSize();
    void OnUpdate() override { SetPreferedSize(); }

private:
    void Initialize();

    Ref<GridGroup> myGrid;
    Ref<VerticalGroup> myParentLayout;
    Ref<RectTransform> myParentTransform;
    bool initialized = false;
};
