#include "lesson_player/core/second_column.h"

#include "engine/platform/input.h"
#include "engine/ui/layout_group.h"
#include "lesson_player/core/step_navigation.h"

REGISTER_COMPONENT(SecondColumn, FIELD(side), FIELD(texts), FIELD(first));

// The first side may have got more texts since.
void SecondColumn::OnEnable() {
    Follow();
    if (home && texts) texts->object->MoveToLast();
}

void SecondColumn::Follow() {
    if (!side || !texts || !first) return;
    const auto* layout = Get<QelMCStepNavigationManager>();
    const Int2 screen = Input().screenSize;
    const bool joins = screen.x < screen.y || (layout && layout->PercShowing() > 0.9f);
    if (joins == home.has_value()) return;
    auto* column = texts->Get<VerticalGroup>();
    if (joins) {
        home = {texts->object->Parent(), texts->AnchorMin(), texts->AnchorMax(), texts->Pivot(), texts->AnchoredPosition(), texts->SizeDelta(),
                column ? column->padding : Vec4(0)};
        texts->object->SetParent(first->object);
        texts->object->MoveToLast();
        if (column) column->SetPadding(Vec4(0));
    } else {
        texts->object->SetParent(home->parent);
        texts->SetPivot(home->pivot);
        texts->SetAnchors(home->anchorMin, home->anchorMax);
        texts->SetSizeDelta(home->size);
        texts->SetAnchoredPosition(home->position);
        if (column) column->SetPadding(home->padding);
        home.reset();
    }
    side->SetActive(!joins);
}
