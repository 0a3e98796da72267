#pragma once
#include "engine/ui/events.h"

class QelAnnotationHandler;

// Draws without a pointer: the arrow keys move the pen, Enter puts it down and lifts it again.
class KeyboardPen : public Component, public IFocus, public IMove, public ISubmit {
public:
    using Place = RectTransform;

    Ref<QelAnnotationHandler> panel;
    float step = 12;  // for each press of a key

    void OnEnable() override;
    void OnStart() override;
    void OnFocusGained(bool byKeyboard) override;
    void OnFocusLost() override;
    bool OnMove(Int2 direction) override;
    void OnSubmit() override;

private:
    PointerEvent EventHere() const;
    void Lift();
    Routine BeginTyping();

    bool isDown_ = false;
};
