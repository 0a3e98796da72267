#pragma once
#include <vector>

#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"

// The label's letters are a share of a rectangle's height, or of the screen's.
class CopyFontSize : public Component {
public:
    Ref<RectTransform> referenceHeight;  // none: the screen
    int maxSize = 0;                     // 0 or less: none
    float multiply = 1;

    void CalculateSize();
    void OnCreate() override { CalculateSize(); }
    void OnUpdate() override { CalculateSize(); }

private:
    Ref<Label> myText;
};

// The label's letters are a share of the screen's height, taken once and when the share changes.
class MCFontSize : public Component {
public:
    float screenPerc = 0.03f;
    bool verbose = false;

    void SetSize();
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Label> myText;
    float lastSize = 0;
};

// A slider sets the size of letters, and labels show it.
class TextSizeSetter : public Component {
public:
    std::vector<Ref<Label>> toChangeSize, toPrintSize;
    Ref<Slider> targetSlider;
    int baseSize = 10;    // at a value of 0
    int multiplier = 2;   // for each unit more
    float currSize = 1;

    float currentSize() const { return currSize; }
    void SetSize(float size);
    void SetStartSize(float size);
};

// Labels that fit their letters to their boxes all take the size of the smallest. They are unseen while it is found.
class EnsureSameSizeOnText : public Component {
public:
    std::vector<Ref<Label>> texts;
    int originalMax = 40;

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    Routine Measure();
    void ShowTexts();

    int indexOfLargerText = -1;
    bool initiated = false;
    std::vector<Color> initialColors;  // empty once the texts are seen again
};

// The input field grows with its text.
class ResizeTextInputToTextArea : public Component {
public:
    using Place = RectTransform;

    Vec2 minSize{120, 30};

    void OnUpdate() override;

private:
    Vec2 lastPreferred{0};
};
