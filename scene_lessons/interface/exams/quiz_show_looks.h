#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/scrollbar.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

// Small parts of the quiz show's template.

// Colours a label or a picture by a toggle that stands elsewhere.
class ChangeColorBasedOnToggle : public Component {
public:
    using Place = RectTransform;

    Ref<Toggle> myToggle;
    Color disabled{0.5f, 0.5f, 0.5f, 1}, activeColor{0, 0, 1, 1}, inactiveColor{0, 0, 0, 1};
    Ref<TextGraphic> myText;
    Ref<Image> myImage;

    void OnStart() override;
    void OnUpdate() override;
};

// As large as another rectangle; without one a share of the screen. Below 0: off.
class CopyReferenceSize : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> myTransform, reference;
    bool setReferenceWidth = true, setReferenceHeight = true;
    float useScreenWidthPercentage = -1, useScreenHeightPercentage = -1;

    void OnStart() override;
    void OnUpdate() override;
};

// Asks its layout for that size.
class CopyReferenceSizeToLayout : public Component {
public:
    using Place = RectTransform;

    Ref<LayoutElement> myElement;
    Ref<RectTransform> reference;
    bool setReferenceWidth = true, setReferenceHeight = true;
    float preferredHeightInScreenPercentage = -1, preferredWidthInScreenPercentage = -1;

    void OnStart() override;
    void OnUpdate() override;
};

// For buttons that stand for a toggle.
class InvertToggleValue : public Component {
public:
    Ref<Toggle> myToggle;

    void InvertToggle();
    void OnStart() override;
};

// Writes a slider's or a scroll bar's value as a percentage.
class SetTextToSliderValue : public Component {
public:
    using Place = RectTransform;

    Ref<TextGraphic> myText;
    Ref<Slider> mySlider;
    Ref<Scrollbar> myScroll;
    std::string termination = "%";
    Ref<Image> fillImage;

    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(float value);
};
