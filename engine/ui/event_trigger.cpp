/*
 * Decides which pointer events the component takes, so that the search for a taker passes over it
 * for the rest.
 */
#include "engine/ui/event_trigger.h"

REGISTER_COMPONENT(EventTrigger, FIELD(onEnter), FIELD(onExit), FIELD(onDown), FIELD(onUp), FIELD(onClick),
                   FIELD(onPotentialDrag), FIELD(onBeginDrag), FIELD(onDrag), FIELD(onEndDrag), FIELD(onScroll),
                   METHOD(RemoveAll), OPEN_TO_CONTENT);

bool EventTrigger::Takes(EventKind kind) const {
    const auto isHeard = [this](EventKind each) {
        const Listeners& listeners = this->*kAll[int(each)];
        // Listeners added by code and handlers bound by data both count, so a trigger may still
        // take events after RemoveAll.
        return listeners.HasListeners() || !listeners.Bound().empty();
    };
    // Who hears the beginning or the end of a drag has the whole of it.
    if (kind == EventKind::Drag && (isHeard(EventKind::BeginDrag) || isHeard(EventKind::EndDrag))) return true;
    return isHeard(kind);
}

void EventTrigger::RemoveAll() {
    for (auto listeners : kAll) (this->*listeners).RemoveAll();
}
