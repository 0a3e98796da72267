/*
 * Lets what is seen of a token follow the pointer while the token itself stays where its own logic
 * puts it. A press notes its start, the first drag decides between element and table, and the end
 * of the drag may turn into a click on the token. All of them only change an offset; OnLateUpdate
 * applies it after the token has moved and lets it shrink to nothing. The shared "held" admits one
 * element at a time.
 */
#include "simulations/science/chemistry/element_drag.h"

#include "engine/render/camera.h"
#include "simulations/science/chemistry/periodic_table.h"
#include "simulations/science/chemistry/table_view.h"

REGISTER_COMPONENT(ElementDrag, FIELD(body), FIELD(lift), FIELD(returnTime), METHOD(WasClicked), METHOD(WasDraggedAbs),
                   METHOD(DragEnd), ORDER(20), OPEN_TO_CONTENT);  // after what moves the token

void ElementDrag::WasClicked(Vec2 pointer) {
    pressedAt = pointer;
    isRefused = false;
}

// The table stands upright, and so does what lies before it.
static std::optional<Vec3> PlaceUnder(Vec2 pointer, float depth) {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const Ray ray = camera->ScreenRay(pointer);
    // Distance along the ray to the plane z = depth: from z = -10 with a direction of 0.5 in z,
    // the plane at -3 is 14 away. A ray parallel to the plane gives no finite number, and a plane
    // behind the viewer a negative one; both give no place.
    const float way = (depth - ray.origin.z) / ray.direction.z;
    return way > 0 && IsFinite(way) ? std::optional(ray.origin + ray.direction * way) : std::nullopt;
}

void ElementDrag::WasDraggedAbs(const PosDelta& drag) {
    if (isRefused || !body) return;
    if (held.Get() != this) {
        const Vec2 way = glm::abs(drag.pos - pressedAt);
        // Decided once for each press: 30 pixels sideways and 10 upwards move the table if it can
        // go along, and the element stays refused until the next press. Equal ways go to the
        // element.
        isRefused = TableView::goesAlong && way.x > way.y;
        if (isRefused) return;
        held = this;
    }
    if (const auto place = PlaceUnder(drag.pos, -lift)) offset = *place - transform->Position();
}

static bool LiesOn(const Bounds& area, Vec3 place) {
    return place.x >= area.min.x && place.x <= area.max.x && place.y >= area.min.y && place.y <= area.max.y;
}

void ElementDrag::DragEnd(Vec2 pointer) {
    if (held.Get() != this) return;
    held = nullptr;
    // Set before the checks below, so that it glides back wherever it is let go.
    returning = returnTime;
    auto* token = Get<PeriodicToken>();
    Collider* board = token && token->table ? token->table->board.Get() : nullptr;
    if (!board || !board->IsRunning()) return;
    // Measured on the plane of the board and not on the lifted one, since a slanted ray meets the
    // two at different x and y.
    const auto place = PlaceUnder(pointer, board->transform->Position().z);
    if (!place) return;
    if (!token->table->chooser && token->table->currentMode == PeriodicTable::SelectMode::Raise) return;  // it belongs nowhere else
    const Vec3 before = transform->Position();
    // A click only if place and state disagree: on the board but not away, or off it but away.
    if (LiesOn(board->WorldBounds(), *place) != token->isAway) token->SingleClick();
    // If the click has moved the token at once, the offset makes up for it and nothing jumps: seen
    // at 5 with the token at 0, then the token at 4, leaves an offset of 1.
    offset += before - transform->Position();
}

void ElementDrag::OnLateUpdate() {
    if (!body || offset == Vec3(0)) return;
    if (held.Get() != this) {
        const float left = std::max(returning - FrameTime(), 0.f);
        // Makes the glide even: with 0.25 seconds and frames of 0.1, the factors are 0.6, 1/3 and
        // 0, which leaves 60, 20 and 0 percent of the way.
        offset *= returning > 0 ? left / returning : 0;
        returning = left;
    }
    body->SetPosition(transform->Position() + offset);
    // Ends exactly on the token, without what rounding in world coordinates may leave.
    if (offset == Vec3(0)) body->SetLocalPosition(Vec3(0));
}

void ElementDrag::LetGo() {
    if (held.Get() == this) held = nullptr;
    // Drags that still come from the same press are ignored; only WasClicked lifts this.
    isRefused = true;
    offset = Vec3(0);
    returning = 0;
    if (body) body->SetLocalPosition(Vec3(0));
}
