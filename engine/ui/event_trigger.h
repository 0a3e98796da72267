/*
 * Turns each pointer handler into a call of a public list, so that other code can react to an
 * element without a class of its own. Before a handler runs, events::Taker asks Takes whether
 * anyone listens to that kind; after a refusal the search goes on to the other components and the
 * parents. One table holds all the lists: Takes indexes it and RemoveAll walks it.
 */
#pragma once
#include "engine/core/component.h"
#include "engine/ui/events.h"
#include "engine/ui/rect_transform.h"

// Pointer events of any element, for whoever wants to listen. It takes only those that somebody listens to; the others
// go on upwards.
class EventTrigger : public Component,
                     public IChoosesEvents,
                     public IPointerEnter,
                     public IPointerExit,
                     public IPointerDown,
                     public IPointerUp,
                     public IPointerClick,
                     public IPotentialDrag,
                     public IBeginDrag,
                     public IDrag,
                     public IEndDrag,
                     public IScroll {
public:
    using Place = RectTransform;
    using Listeners = Event<PointerEvent&>;

    Listeners onEnter, onExit, onDown, onUp, onClick, onPotentialDrag, onBeginDrag, onDrag, onEndDrag, onScroll;

    void RemoveAll();  // listeners; what data has bound stays

    // Reads the lists afresh at each call, so adding or removing a listener needs no further
    // notice.
    bool Takes(EventKind kind) const override;
    void OnPointerEnter(PointerEvent& event) override { onEnter(event); }
    void OnPointerExit(PointerEvent& event) override { onExit(event); }
    void OnPointerDown(PointerEvent& event) override { onDown(event); }
    void OnPointerUp(PointerEvent& event) override { onUp(event); }
    void OnPointerClick(PointerEvent& event) override { onClick(event); }
    void OnPotentialDrag(PointerEvent& event) override { onPotentialDrag(event); }
    void OnBeginDrag(PointerEvent& event) override { onBeginDrag(event); }
    void OnDrag(PointerEvent& event) override { onDrag(event); }
    void OnEndDrag(PointerEvent& event) override { onEndDrag(event); }
    void OnScroll(PointerEvent& event) override { onScroll(event); }

private:
    // In the order of EventKind, whose value is the index: Drag is 7 and finds onDrag. A new kind
    // needs its list at the same place here.
    static constexpr Listeners EventTrigger::*kAll[] = {
        &EventTrigger::onEnter,   &EventTrigger::onExit,          &EventTrigger::onDown,      &EventTrigger::onUp,
        &EventTrigger::onClick,   &EventTrigger::onPotentialDrag, &EventTrigger::onBeginDrag, &EventTrigger::onDrag,
        &EventTrigger::onEndDrag, &EventTrigger::onScroll};
};
