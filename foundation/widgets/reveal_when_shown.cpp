#include "foundation/widgets/reveal_when_shown.h"

#include "engine/ui/scroll_view.h"

REGISTER_COMPONENT(RevealWhenShown);

Routine RevealWhenShown::RevealOnceItHasItsPlace() {
    co_await Frames(2);
    if (auto* list = object->GetNearest<ScrollView>()) list->Reveal(*static_cast<RectTransform*>(transform));
}
