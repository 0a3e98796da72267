#pragma once
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/layout_group.h"

// A palette of coloured buttons. Its parts are found by their names: "ColorPickerButtons" is the grid, and what
// contains "ColorBtn", "OKBtn" or "CancelBtn" is a button. Whoever shows it listens, and closes it.
class UIColorPicker : public Component {
public:
    using Place = RectTransform;
    using VoidColorListener = Callback<Color>;
    using VoidEventListener = Callback<>;

    VoidColorListener pickListener;
    VoidEventListener doneListener, cancelListener;

    void SetListenerForPick(VoidColorListener listener) { pickListener = std::move(listener); }
    void SetListenerForDoneEvent(VoidEventListener listener) { doneListener = std::move(listener); }
    void SetListenerForCancelEvent(VoidEventListener listener) { cancelListener = std::move(listener); }
    void ColorButtonPicked(Color color);
    void DoneBtnClicked();
    void CloseBtnClicked();

    void OnStart() override;
    void OnUpdate() override;

private:
    void Wire(RectTransform& part);

    Ref<RectTransform> gridTransform;
    Ref<GridGroup> grid;
    int colorsCount = 0;
};

// Fades the colour of the image beside it, in real time.
class UIImageColorController : public Component {
public:
    float tweenDuration = 0.3f;
    bool FadeAtStart = false;

    void TweenToAlpha(float alpha);
    void TweenToColor(Color color);
    void TweenToHexColor(std::string hex);  // its opacity stays
    void SetColor(Color color);
    void OnStart() override;

private:
    void FadeTo(Color color, Graphic::Fade what);

    Ref<Image> thisImage;
};
