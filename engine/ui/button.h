#pragma once
#include "engine/ui/control.h"

class Button : public Control, public IPointerClick, public ISubmit {
public:
    Event<> onClick;

    void Click() { onClick(); }  // from code, also when it can't be pressed

    void OnEnable() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;
};
