/*
 * Copies the first child four times at the start and gives the controls in each copy a fixed
 * state.
 */
#include "engine/ui/control_states.h"

#include "engine/ui/control.h"

REGISTER_COMPONENT(ControlStates);

void ControlStates::OnStart() {
    const SceneObject* original = object->ChildCount() ? object->Child(0) : nullptr;
    if (!original) return;
    // Disabled has no ShownAs of its own: it is Normal with interactable off, which State() looks
    // at first.
    for (const auto& [name, state] : std::initializer_list<std::pair<const char*, ShownAs>>{
             {"Hover", ShownAs::Hover}, {"Pressed", ShownAs::Pressed}, {"Disabled", ShownAs::Normal}, {"Focused", ShownAs::Focused}}) {
        SceneObject* copy = original->CopyOutside();
        copy->SetName(name);
        for (Control* control : copy->GetAllBelowWithInactive<Control>()) {
            control->shownAs = state;
            control->SetInteractable(name != std::string_view("Disabled"));
        }
        copy->SetParent(object);
    }
}
