/*
 * Passes slider values on to the controller and keeps the share of the sizes from passing that of
 * the distances, by moving whichever slider the learner is not using.
 */
#include "simulations/science/solar_system/properties.h"

#include <cmath>

REGISTER_COMPONENT(SSPropertiesHandler, FIELD(controle), FIELD(sizePow), FIELD(speedPow), FIELD(sizeSlider), FIELD(speedSlider),
                   FIELD(distanceSlider), METHOD(PlanetSizeSliderChange), METHOD(OrbitSpeedSliderChange), METHOD(OrbitDistanceSliderChange),
                   OPEN_TO_CONTENT);

bool SSPropertiesHandler::IsSizeAhead() const {
    return sizeSlider && distanceSlider && sizeSlider->NormalizedValue() > distanceSlider->NormalizedValue();
}

void SSPropertiesHandler::PlanetSizeSliderChange(float value) {
    // With sizes at 0.7 and distances at 0.5, the distances move up to 0.7. Equal shares do not
    // count as ahead, so the two sliders do not keep pushing each other.
    if (IsSizeAhead()) distanceSlider->SetNormalizedValue(sizeSlider->NormalizedValue());
    if (controle) controle->Tamanho(value);
}

void SSPropertiesHandler::OrbitSpeedSliderChange(float value) {
    if (controle) controle->Velocidade(std::pow(value, speedPow));
}

void SSPropertiesHandler::OrbitDistanceSliderChange(float value) {
    if (IsSizeAhead()) sizeSlider->SetNormalizedValue(distanceSlider->NormalizedValue());
    if (controle) controle->Distancia(std::pow(value, sizePow));
}
