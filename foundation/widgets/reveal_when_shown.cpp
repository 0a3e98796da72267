/*
 * Scrolls the nearest list to a target, unless either is missing after two frames of waiting.
 */
#include "foundation/widgets/reveal_when_shown.h"

#include "engine/ui/scroll_view.h"

REGISTER_COMPONENT(RevealWhenShown);

Routine RevealInList(Ref<RectTransform> target) {
    co_await Frames(2);  // it has its place then
    auto* list = target ? target->object->GetNearest<ScrollView>() : nullptr;
    if (list) list->Reveal(*target);
}
