/*
 * Places the board anew in each frame: fixed in the table's gap on wide screens, and sliding along
 * the view's lower edge where the table is too wide for the screen.
 */
#include "simulations/science/chemistry/table_board.h"

#include <algorithm>

#include "engine/physics/simple_colliders.h"
#include "engine/ui/canvas.h"
#include "scene_lessons/kit/motion/placing.h"
#include "simulations/science/chemistry/element_drag.h"

REGISTER_COMPONENT(TableBoard, FIELD(table), FIELD(view), FIELD(size), FIELD(phoneSize), ORDER(10), OPEN_TO_CONTENT);  // after the view

void TableBoard::OnStart() { place = transform->Position(); }

void TableBoard::OnLateUpdate() {
    const bool isOnPhone = TableView::goesAlong;
    // Empty at first, so the first frame sets the size in either case.
    if (wasOnPhone != isOnPhone) SetSize(isOnPhone ? phoneSize : size);
    wasOnPhone = isOnPhone;
    if (!isOnPhone || !view) return PutAt(*transform, place);
    // For a height of 400, half is 2 scene units: the middle goes 2.25 above the edge when needed,
    // else 4 below it, out of the picture.
    const float half = phoneSize.y / 200, goal = view->LowerEdge() + (IsNeeded() ? half + 0.25f : -half * 2);
    const float now = transform->Position().y, step = FrameTime() * 30;
    PutAt(*transform, {view->transform->Position().x, now + Clamp(goal - now, -step, step), -1});  // it covers elements
}

void TableBoard::SetSize(Vec2 to) {
    for (const Canvas* sheet : object->GetAllBelowWithInactive<Canvas>()) static_cast<RectTransform*>(sheet->transform)->SetSize(to);
    if (auto* box = Get<BoxCollider>()) box->SetSize(Vec3(to / 100.f, 0.1f));
}

bool TableBoard::IsNeeded() const {
    return ElementDrag::held || (table && std::ranges::any_of(table->tokens, [](const auto& token) { return token && token->isAway; }));
}
