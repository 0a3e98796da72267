#pragma once
#include <optional>

#include "engine/core/component.h"
#include "engine/math/shapes.h"

class Canvas;
class RectTransform;

enum class PointerButton { Left, Right, Middle };
ENUM_NAMES(PointerButton, Left, Right, Middle)

// What a pointer does: the mouse with one of its buttons, or one finger. One record follows it from the press to the
// release; handlers may change it.
struct PointerEvent {
    int64_t pointer = kMouse;  // kMouse, or the touch's number
    PointerButton button = PointerButton::Left;
    Vec2 position{0}, pressPosition{0};  // screen pixels
    Vec2 movement{0};                    // since the last event
    Vec2 wheel{0};                       // notches
    double pressTime = 0;                // real time
    int clicks = 0;                      // 2 for the second of two quick ones

    Ref<SceneObject> over;      // the uppermost thing under the pointer
    Ref<SceneObject> pressed;   // who took the press
    Ref<SceneObject> clickable; // who gets a click if it is released there again
    Ref<SceneObject> dragged;   // who takes the drag
    Ref<Canvas> canvas;         // where it was pressed
    bool isDragging = false;
    bool canClick = false;      // false once another object took the drag
    bool useThreshold = true;   // cleared at a potential drag: the drag begins with the first movement

    static constexpr int64_t kMouse = -1;
    bool IsTouch() const { return pointer != kMouse; }
};

// A component takes part by deriving from these. An event goes to the nearest object from the hit one upwards that has
// a running component for it, and there to all of them.
struct IPointerEnter { virtual ~IPointerEnter() = default; virtual void OnPointerEnter(PointerEvent& event) = 0; };
struct IPointerExit { virtual ~IPointerExit() = default; virtual void OnPointerExit(PointerEvent& event) = 0; };
struct IPointerDown { virtual ~IPointerDown() = default; virtual void OnPointerDown(PointerEvent& event) = 0; };
struct IPointerUp { virtual ~IPointerUp() = default; virtual void OnPointerUp(PointerEvent& event) = 0; };
struct IPointerClick { virtual ~IPointerClick() = default; virtual void OnPointerClick(PointerEvent& event) = 0; };
struct IPotentialDrag { virtual ~IPotentialDrag() = default; virtual void OnPotentialDrag(PointerEvent& event) = 0; };
struct IBeginDrag { virtual ~IBeginDrag() = default; virtual void OnBeginDrag(PointerEvent& event) = 0; };
struct IDrag { virtual ~IDrag() = default; virtual void OnDrag(PointerEvent& event) = 0; };
struct IEndDrag { virtual ~IEndDrag() = default; virtual void OnEndDrag(PointerEvent& event) = 0; };
struct IScroll { virtual ~IScroll() = default; virtual void OnScroll(PointerEvent& event) = 0; };

// Keyboard focus.
struct IFocus {
    virtual ~IFocus() = default;
    virtual void OnFocusGained(bool byKeyboard) = 0;
    virtual void OnFocusLost() = 0;
    virtual bool CanBeFocused() const { return true; }  // with Tab and the arrow keys
};
struct ISubmit { virtual ~ISubmit() = default; virtual void OnSubmit() = 0; };  // Enter, or the space bar
struct ICancel { virtual ~ICancel() = default; virtual void OnCancel() = 0; };  // Escape; goes upwards
// Arrow keys; false: the focus moves on instead.
struct IMove { virtual ~IMove() = default; virtual bool OnMove(Int2 direction) = 0; };
// Takes all keys itself while it has the focus; shortcuts rest then.
struct ITyping { virtual ~ITyping() = default; virtual bool IsTyping() const = 0; };

// A component that takes some events only: those it refuses go on upwards.
enum class EventKind { Enter, Exit, Down, Up, Click, PotentialDrag, BeginDrag, Drag, EndDrag, Scroll };
struct IChoosesEvents { virtual ~IChoosesEvents() = default; virtual bool Takes(EventKind kind) const = 0; };

// ---- what lies under a point ----
struct InterfaceHit {
    SceneObject* object;
    Canvas* canvas;
};
std::vector<InterfaceHit> HitInterface(Vec2 screenPoint, const Canvas* only = nullptr);  // the uppermost first

// Counts only what can be hit. The mouse, or any finger that is down.
bool IsPointerOverInterface();
bool IsPointerOverInterface(int64_t pointer);

// Who knows the solid things of the scene: a canvas that stands in it gets no pointer through them.
using CoversCanvas = bool (*)(const Canvas& canvas, const Ray& ray, float distance);
void CoverCanvasesBy(CoversCanvas isCovered);

// From the screen into the rectangle's own coordinates, as the canvas above it is seen; none where that can't be.
std::optional<Vec2> ScreenToLocal(const RectTransform& rect, Vec2 screenPoint);

// ---- keyboard focus ----
SceneObject* FocusedObject();
void SetFocus(SceneObject* object, bool byKeyboard = false);  // none takes it away
bool IsTypingText();  // a text field has the focus: keyboard shortcuts rest

float DragThreshold();  // pixels that a pointer may move before it drags

// Hands an event to all components of one object that take it: for code that passes events on, such as a drag to the
// scroll view around. False when nobody took it.
template <class Handler>
bool SendEvent(SceneObject* object, void (Handler::*call)(PointerEvent&), PointerEvent& event);

namespace events {
template <class Handler> constexpr EventKind KindOf();
template <> constexpr EventKind KindOf<IPointerEnter>() { return EventKind::Enter; }
template <> constexpr EventKind KindOf<IPointerExit>() { return EventKind::Exit; }
template <> constexpr EventKind KindOf<IPointerDown>() { return EventKind::Down; }
template <> constexpr EventKind KindOf<IPointerUp>() { return EventKind::Up; }
template <> constexpr EventKind KindOf<IPointerClick>() { return EventKind::Click; }
template <> constexpr EventKind KindOf<IPotentialDrag>() { return EventKind::PotentialDrag; }
template <> constexpr EventKind KindOf<IBeginDrag>() { return EventKind::BeginDrag; }
template <> constexpr EventKind KindOf<IDrag>() { return EventKind::Drag; }
template <> constexpr EventKind KindOf<IEndDrag>() { return EventKind::EndDrag; }
template <> constexpr EventKind KindOf<IScroll>() { return EventKind::Scroll; }

template <class Handler>
Handler* Taker(Component* component) {
    if (!component->IsRunning() || !component->HasStarted() || component->IsDoomed()) return nullptr;
    auto* handler = component->As<Handler>();
    if (!handler) return nullptr;
    const auto* chooser = component->As<IChoosesEvents>();
    return chooser && !chooser->Takes(KindOf<Handler>()) ? nullptr : handler;
}

template <class Handler>
SceneObject* Nearest(SceneObject* from) {
    for (SceneObject* object = from; object; object = object->Parent()) {
        for (Component* component : object->Components()) {
            if (Taker<Handler>(component)) return object;
        }
    }
    return nullptr;
}
}  // namespace events

template <class Handler>
bool SendEvent(SceneObject* object, void (Handler::*call)(PointerEvent&), PointerEvent& event) {
    if (!object) return false;
    std::vector<Ref<Component>> takers;  // one may change or destroy the others
    for (Component* component : object->Components()) {
        if (events::Taker<Handler>(component)) takers.push_back(component);
    }
    for (const auto& component : takers) {
        Handler* handler = component ? events::Taker<Handler>(component) : nullptr;
        if (handler) (handler->*call)(event);
    }
    return !takers.empty();
}
