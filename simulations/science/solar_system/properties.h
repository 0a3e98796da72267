#pragma once
#include "engine/ui/slider.h"
#include "simulations/science/solar_system/controller.h"

// The sliders for sizes, distances and speed. Planets never grow more than the distances between them allow: the slider of
// the sizes stays below that of the distances.
class SSPropertiesHandler : public Component {
public:
    Ref<Solar_ControleSistema> controle;
    float sizePow = 1, speedPow = 3;  // above 1: finer at the lower end
    Ref<Slider> sizeSlider, speedSlider, distanceSlider;

    void PlanetSizeSliderChange(float value);
    void OrbitSpeedSliderChange(float value);
    void OrbitDistanceSliderChange(float value);

private:
    bool IsSizeAhead() const;
};
