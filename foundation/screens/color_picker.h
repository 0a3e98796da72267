#pragma once
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/slider.h"

// Lets the user choose a colour: whoever shows it hears each change, and at the end whether it was accepted.
class QelColorPicker : public Component {
public:
    Color currColor{0.5f, 0.5f, 0.5f, 1};
    std::vector<Ref<Button>> presetButtons;  // each has its colour on the image of a child "color"
    Ref<Slider> redSlider, greenSlider, blueSlider;  // from 0 to 1
    Ref<Image> previewImg;
    Ref<Button> closeBtn, acceptBtn;

    void Show(Color initColor, Callback<Color> changeCallback, Callback<bool> doneCallback);
    void Initialize();
    void SetColor(Color c);
    void UpdateGUI();
    void SliderChangedRed(float value) { TakeComponent(&Color::r, value); }
    void SliderChangedGreen(float value) { TakeComponent(&Color::g, value); }
    void SliderChangedBlue(float value) { TakeComponent(&Color::b, value); }
    void CloseButtonClicked() { Finish(false); }
    void DoneButtonClicked() { Finish(true); }

    void OnCreate() override { Initialize(); }

private:
    void TakeComponent(float Color::*component, float value);
    void Finish(bool isAccepted);

    Callback<Color> changeCallback;
    Callback<bool> doneCallback;
    bool initialized = false;
};
