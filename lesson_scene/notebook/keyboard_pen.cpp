/*
 * Lets the keyboard act as a pointer on the drawing panel. Enter becomes a pointer down, moves
 * become drags while the pen is down, and lifting it becomes a pointer up. The pen is visible
 * while it has the focus, and losing the focus lifts it.
 */
#include "lesson_scene/notebook/keyboard_pen.h"

#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "lesson_scene/notebook/drawing_panel.h"

REGISTER_COMPONENT(KeyboardPen, FIELD(panel), FIELD(step));

static constexpr int64_t kPen = -2;  // neither the mouse nor a finger

// Whoever opens the drawing with a key goes on with keys.
void KeyboardPen::OnEnable() {
    const KeyboardInput& keyboard = Input().keyboard;
    if (keyboard.Pressed(Key::Enter) || keyboard.Pressed(Key::Space)) SetFocus(object, true);
}

void KeyboardPen::OnStart() {
    // The focus may have come before the start, as OnEnable can set it; the pen must show then,
    // too.
    if (FocusedObject() == object) OnFocusGained(true);
}

void KeyboardPen::OnFocusGained(bool) { object->GetOrAdd<CanvasGroup>()->SetAlpha(1); }

void KeyboardPen::OnFocusLost() {
    Lift();
    object->GetOrAdd<CanvasGroup>()->SetAlpha(0);
}

PointerEvent KeyboardPen::EventHere() const {
    PointerEvent event;
    event.pointer = kPen;
    event.position = event.pressPosition = transform->As<RectTransform>()->WorldRect().Center();
    return event;
}

bool KeyboardPen::OnMove(Int2 direction) {
    if (!panel) return false;
    const Rect paper = panel->transform->As<RectTransform>()->WorldRect();
    const Vec2 to = EventHere().position + Vec2(direction) * step * CanvasScaleOf(*object);
    transform->SetPosition(Vec3(glm::clamp(to, paper.min, paper.max), 0));
    // Read again after the move, so that the panel gets the position clamped to the paper.
    PointerEvent event = EventHere();
    if (isDown_) panel->OnDrag(event);
    return true;
}

void KeyboardPen::OnSubmit() {
    if (!panel || isDown_) return Lift();
    PointerEvent event = EventHere();
    panel->OnPointerDown(event);
    isDown_ = true;
    if (panel->drawMode == QelAnnotationHandler::Text) StartRoutine(BeginTyping());
}

Routine KeyboardPen::BeginTyping() {
    co_await NextFrame();  // the new text field lives from then on
    Lift();
}

void KeyboardPen::Lift() {
    // The flag is cleared before the panel hears of it, so a second Lift during OnPointerUp does
    // nothing.
    if (!std::exchange(isDown_, false) || !panel) return;
    PointerEvent event = EventHere();
    panel->OnPointerUp(event);
}
