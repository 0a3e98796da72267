#pragma once
#include "engine/ui/events.h"

// Lets others listen to the pointer on an element that has no such events of its own.
class EventTrigger : public Component, public IPointerDown, public IDrag, public IPointerUp {
public:
    Event<const PointerEvent&> onDown, onDrag, onUp;

    void OnPointerDown(PointerEvent& event) override { onDown(event); }
    void OnDrag(PointerEvent& event) override { onDrag(event); }
    void OnPointerUp(PointerEvent& event) override { onUp(event); }
};
