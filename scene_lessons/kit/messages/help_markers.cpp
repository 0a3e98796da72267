/*
 * Shows or hides help markers and replays indicators. A marker finds its manager by object name at
 * the start and registers through the message "AddObject". The manager then sets all known markers
 * anew, so a newcomer matches the current state at once.
 */
#include "scene_lessons/kit/messages/help_markers.h"

#include <algorithm>

#include "scene_lessons/basics/typed_value.h"

REGISTER_COMPONENT(DidaticHelpManager, FIELD(isON), METHOD(AddObject), OVERLOAD(ToggleState), OVERLOAD(ToggleState, bool),
                   METHOD(ToggleStateON), METHOD(ToggleStateOFF), METHOD(CheckStates), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DidaticHelpMarker, FIELD(type), OPEN_TO_CONTENT);
REGISTER_COMPONENT(InteractionIndicatorManager, FIELD(indicators), METHOD(AddItem), METHOD(Play), OPEN_TO_CONTENT);
REGISTER_COMPONENT(PlayActiveModule, FIELD(indicators), METHOD(AddItem), METHOD(Play), OPEN_TO_CONTENT);

void DidaticHelpManager::AddObject(SceneObject* go) {
    const bool isKnown = std::ranges::any_of(markers, [&](const auto& marker) { return marker.Get() == go; });
    // Null and known objects are not added, so repeated registering is harmless.
    if (go && !isKnown) markers.push_back(go);
    CheckStates();
}

void DidaticHelpManager::ToggleState(bool newState) {
    isON = newState;
    CheckStates();
}

void DidaticHelpManager::CheckStates() {
    for (const auto& each : std::vector(markers)) {
        auto* marker = each ? each->Get<DidaticHelpMarker>() : nullptr;
        // With help off, false == false shows an InverseActive marker and hides an Active one.
        // Objects without a DidaticHelpMarker are left alone.
        if (marker) each->SetActive(isON == (marker->type == DidaticHelpMarker::toggleType::Active));
    }
}

void DidaticHelpMarker::Initialize() {
    manager = FindObject("DidaticHelpManager");
    if (manager) SendExpected(manager, "AddObject", object);
}

void InteractionIndicatorManager::PlayAll(bool activeOnly) {
    // A copy is used, since "Play" may lead to another AddItem.
    for (const auto& indicator : std::vector(indicators)) {
        if (indicator && (!activeOnly || indicator->IsActive())) indicator->SendMessage("Play");
    }
}
