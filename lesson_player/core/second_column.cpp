/*
 * Moves a second group of texts into the first column while there is no room for two, and back
 * again. Follow compares the wanted state with HasJoined each frame, and calls Join or Part when
 * they differ. Join records the old places in homes, which doubles as the mark of being joined,
 * and Part restores and clears them.
 */
#include "lesson_player/core/second_column.h"

#include "engine/platform/input.h"
#include "engine/ui/layout_group.h"
#include "lesson_player/core/step_navigation.h"

REGISTER_COMPONENT(SecondColumn, FIELD(side), FIELD(texts), FIELD(first));

// The first column may have got more texts since.
void SecondColumn::OnEnable() {
    Follow();
    if (HasJoined() && texts) texts->object->MoveToLast();
}

void SecondColumn::Follow() {
    if (!texts || !first) return;
    auto* layout = Get<QelMCStepNavigationManager>();
    const Int2 screen = Input().screenSize;
    // A 1080 by 1920 screen joins in any case, a 1920 by 1080 one when the panel shows more than
    // 0.9 of its way.
    const bool joins = screen.x < screen.y || (layout && layout->PercShowing() > 0.9f);
    if (joins == HasJoined()) return;
    if (joins) {
        Join();
    } else {
        Part();
    }
    if (side) side->SetActive(!joins);
    if (layout) layout->ShowPanelIfUsed();
}

void SecondColumn::Remember(RectTransform& rectangle) {
    homes.push_back({&rectangle, rectangle.AnchorMin(), rectangle.AnchorMax(), rectangle.Pivot(), rectangle.AnchoredPosition(),
                     rectangle.SizeDelta()});
}

void SecondColumn::Join() {
    Remember(*texts);
    parent = texts->object->Parent();
    if (auto* column = texts->Get<VerticalGroup>()) {
        wasColumn = column->IsEnabled();
        padding = column->padding;
        // Children need their places remembered if no layout was arranging them before, because
        // the group enabled below will move them.
        for (SceneObject* child : texts->object->Children()) {
            if (!wasColumn) Remember(*child->Get<RectTransform>());
        }
        column->SetPadding(Vec4(0));
        column->SetEnabled(true);
    }
    texts->object->SetParent(first->object);
    texts->object->MoveToLast();
}

void SecondColumn::Part() {
    if (auto* column = texts->Get<VerticalGroup>()) {
        column->SetPadding(padding);
        // The group is switched off again and the parent put back before the places are restored,
        // since anchors and positions are relative to the parent.
        column->SetEnabled(wasColumn);
    }
    texts->object->SetParent(parent);
    for (const Home& home : homes) {
        if (!home.rectangle) continue;
        home.rectangle->SetPivot(home.pivot);
        home.rectangle->SetAnchors(home.anchorMin, home.anchorMax);
        home.rectangle->SetSizeDelta(home.size);
        home.rectangle->SetAnchoredPosition(home.position);
    }
    homes.clear();
}
