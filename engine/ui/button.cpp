/*
 * Sends left clicks and submits through the same test of usability before raising onClick, and
 * makes a label on the button catch the pointer.
 */
#include "engine/ui/button.h"

REGISTER_COMPONENT(Button, BASE(Control), FIELD(onClick), METHOD(Click), OPEN_TO_CONTENT);

void Button::OnEnable() {
    if (auto* words = Get<TextGraphic>()) words->catchesPointer = true;  // a label alone lets the pointer through
    Control::OnEnable();
}

void Button::OnPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left) OnSubmit();
}

void Button::OnSubmit() {
    if (IsUsable()) onClick();
}
