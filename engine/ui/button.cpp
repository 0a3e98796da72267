#include "engine/ui/button.h"

REGISTER_COMPONENT(Button, BASE(Control), FIELD(onClick), METHOD(Click), OPEN_TO_CONTENT);

void Button::OnPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left) OnSubmit();
}

void Button::OnSubmit() {
    if (IsUsable()) onClick();
}
