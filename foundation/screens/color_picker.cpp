/*
 * Keeps one colour in step between three sliders, preset buttons and a preview, and reports each
 * change to whoever opened the picker. Input from presets and sliders meets in SetColor, which
 * stores the colour, tells the caller and redraws. Closing goes through Finish, which reports only
 * yes or no: the colour isn't put back on a refusal, so the caller must restore its own.
 */
#include "foundation/screens/color_picker.h"

#include <utility>

REGISTER_COMPONENT(QelColorPicker, FIELD(currColor), FIELD(presetButtons), FIELD(redSlider), FIELD(greenSlider), FIELD(blueSlider),
                   FIELD(previewImg), FIELD(closeBtn), FIELD(acceptBtn), METHOD(SetColor), METHOD(CloseButtonClicked),
                   METHOD(DoneButtonClicked));

void QelColorPicker::Show(Color initColor, Callback<Color> onChange, Callback<bool> onDone) {
    currColor = initColor;
    Initialize();
    UpdateGUI();
    changeCallback = std::move(onChange);
    doneCallback = std::move(onDone);
    object->SetActive(true);
}

// Runs from OnCreate and from Show, whichever comes first; the flag keeps a second run from
// binding every handler twice.
void QelColorPicker::Initialize() {
    if (std::exchange(initialized, true)) return;
    for (const auto& button : presetButtons) {
        if (!button) continue;
        for (SceneObject* child : button->object->Children()) {
            if (ToLowerAscii(child->Name()) != "color") continue;
            const auto* image = child->Get<Image>();
            // The preset is read once here and kept by the handler, so recolouring the child later
            // has no effect. A child without an image gives mid grey.
            const Color preset = image ? image->GetColor() : Color{0.5f, 0.5f, 0.5f, 1};
            button->onClick.Add(this, [this, preset] { SetColor(preset); });
        }
    }
    if (redSlider) redSlider->onChange.Add(this, &QelColorPicker::SliderChangedRed);
    if (greenSlider) greenSlider->onChange.Add(this, &QelColorPicker::SliderChangedGreen);
    if (blueSlider) blueSlider->onChange.Add(this, &QelColorPicker::SliderChangedBlue);
    if (closeBtn) closeBtn->onClick.Add(this, &QelColorPicker::CloseButtonClicked);
    if (acceptBtn) acceptBtn->onClick.Add(this, &QelColorPicker::DoneButtonClicked);
}

void QelColorPicker::SetColor(Color c) {
    currColor = c;
    changeCallback(c);
    UpdateGUI();
}

void QelColorPicker::UpdateGUI() {
    const Color shown = currColor;  // the sliders tell their new values one by one
    if (redSlider) redSlider->SetValue(shown.r);
    if (greenSlider) greenSlider->SetValue(shown.g);
    if (blueSlider) blueSlider->SetValue(shown.b);
    if (previewImg) previewImg->SetColor(currColor);
}

void QelColorPicker::TakeComponent(float Color::*component, float value) {
    // Ends the loop in which SetColor moves a slider and the slider reports back the value that is
    // already stored.
    if (value == currColor.*component) return;
    Color color = currColor.WithAlpha(1);
    color.*component = value;
    SetColor(color);
}

void QelColorPicker::Finish(bool isAccepted) {
    // Hidden before the callback, so that a callback which calls Show again leaves the picker
    // open.
    object->SetActive(false);
    doneCallback(isAccepted);
}
