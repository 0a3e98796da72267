/*
 * Links planets, their buttons and the controller. SelectPlanet and Select pass a choice to the
 * controller, while the RetroSelect methods only switch a button on, so that it shows a choice
 * made elsewhere.
 */
#include "simulations/science/solar_system/planet_choice.h"

REGISTER_RECORD(PlanetSelector::RetroReference, FIELD(id), FIELD(button));
REGISTER_COMPONENT(PlanetSelector, FIELD(controle), FIELD(retroToggles), METHOD(SelectPlanet), METHOD(RetroSelect), OPEN_TO_CONTENT);
// Files write planet="earth": an id there is the component's own.
REGISTER_COMPONENT(Solar_CallbackToggle, registration::FieldItem<Self>("planet", &Self::id), FIELD(controle), FIELD(targetToggle), METHOD(Select), METHOD(RetroSelect), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Solar_MCTRetroSelect, FIELD(toggle), OPEN_TO_CONTENT);

void PlanetSelector::SelectPlanet(const std::string& planet) {
    if (controle) controle->Selecionar(planet);
}

void PlanetSelector::RetroSelect(const std::string& planet) {
    const auto stateOf = [](const Toggle& button) { return button.IsOn() ? "True" : "False"; };
    // Walks a copy, so a change to the list during SetOn cannot upset the loop. Several buttons
    // with the same id are all switched on.
    for (const auto& [id, button] : std::vector(retroToggles)) {
        if (id != planet || !button) continue;
        LogInfo(stateOf(*button), " ", planet);
        button->SetOn(true);
        LogInfo(">> ", stateOf(*button));
    }
}

void Solar_CallbackToggle::OnStart() {
    if (!targetToggle) targetToggle = Get<Toggle>();
}

void Solar_CallbackToggle::Select(bool isOn) {
    // A button going off is ignored, so a change between two buttons makes one choice.
    if (isOn && controle) controle->Selecionar(id);
}

void Solar_CallbackToggle::RetroSelect() {
    if (targetToggle) targetToggle->SetOn(true);
}

void Solar_MCTRetroSelect::Selected(MCam*) {
    // Further calls before the next OnUpdate do nothing.
    if (toggle && !std::exchange(alreadyDone, true)) toggle->RetroSelect();
}
