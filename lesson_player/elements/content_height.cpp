/*
 * Sets a panel's height to what its content wishes, but no more than its anchors leave it within
 * the parent; the width is left alone.
 */
#include "lesson_player/elements/content_height.h"

#include <algorithm>

#include "engine/ui/layout_group.h"

REGISTER_COMPONENT(ContentHeight, FIELD(content));

void ContentHeight::OnEnable() { static_cast<RectTransform*>(transform)->MarkLayout(); }

void ContentHeight::FitSelf(int axis) {
    auto& panel = *static_cast<RectTransform*>(transform);
    const RectTransform* around = panel.ParentRect();
    const auto* group = around ? around->Get<LayoutGroup>() : nullptr;
    if (axis == 0 || !around || !content || (group && group->IsEnabled())) return;  // a group decides about heights
    // Anchors at 0.1 and 0.9 in a parent 1000 high leave room for 800.
    const float room = (panel.AnchorMax().y - panel.AnchorMin().y) * around->Height();
    panel.ResizeInLayout(1, std::min(room, content->Wish(SizeKind::Preferred, 1)));
}
