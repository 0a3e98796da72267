#pragma once
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

// Components that move a slider or toggle when other controls change, or when they are shown. Without a target they
// take the control beside them.

class SliderController : public Component {
public:
    Ref<Slider> targetSlider;

    void UpdateValue(float value);
    void OnStart() override;
};

// Keeps the slider beside it within moving limits, or at a distance to another value.
class SliderInteraction : public Component {
public:
    float diff = 0;

    void SetMax(float max);
    void SetMin(float min);
    void SetRelativeReference(float value);
    void SetRelative(float value);
    void OnStart() override { targetSlider = Get<Slider>(); }

private:
    Ref<Slider> targetSlider;
};

class SliderRelay : public Component {
public:
    Ref<Slider> targetSlider;
    float coeficiente = 1, constante = 0;

    void SetValue(float value);
    void OnCreate() override;
};

// Back to its first value whenever it is shown again.
class SliderReset : public Component {
public:
    Ref<Slider> targetSlider;

    void OnCreate() override;
    void OnEnable() override;

private:
    float startPos = 0;
};

// Tells the slider's listeners its value whenever it is shown.
class SliderStartRelay : public Component {
public:
    Ref<Slider> targetSlider;

    void OnCreate() override;
    void OnEnable() override;
};

class ToggleReset : public Component {
public:
    Ref<Toggle> targetToggle;

    void OnCreate() override;
    void OnEnable() override;

private:
    bool startOn = false;
};
