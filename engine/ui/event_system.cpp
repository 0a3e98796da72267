// Turns the input snapshot into events. Order of a release: up, click, end of the drag.
#include <algorithm>
#include <cmath>

#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/orbit_rig.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/focus.h"
#include "engine/ui/interface_changes.h"
#include "engine/ui/popup_keys.h"

// What has to last between frames for one mouse button or finger. Listeners may destroy objects at
// any time, so the hovered ones are held by Ref and tested before use.
struct PointerState {
    PointerEvent event;
    bool isDown = false;
    std::vector<Ref<SceneObject>> hovered;  // the hit object and all above it
    double lastClickTime = -10;
    Vec2 lastClickPosition{0};
    int lastClicks = 0;
    int popupsBefore = 0;    // the last click
    Ref<Canvas> lastCanvas;  // that was clicked
};

// The mouse has one for each button; the left one also hovers.
struct PointerStates {
    PointerState mouse[3];
    std::vector<std::pair<int64_t, PointerState>> touches;
    // Also tells, by not being zero, that a mouse was there whose hovering has to be ended when it
    // is gone.
    unsigned seenChanges = 0;
    Vec2 seenPosition{-1};
};

static PointerStates& States() {
    static PointerStates states;
    return states;
}

float DragThreshold() {
    // With a shorter side of 1080 this is 9.72; below about 889 the 8 applies.
    return std::max(8.0f, float(std::min(Input().screenSize.x, Input().screenSize.y)) * 0.009f);
}

// ---- hovering ----

static void Hover(PointerState& state, SceneObject* over) {
    std::vector<Ref<SceneObject>> now;
    for (SceneObject* object = over; object; object = object->Parent()) now.push_back(object);
    // The new list is in place before any listener runs. What is in both lists hears nothing: when
    // the pointer goes from a button's label to its icon, those two change but the button stays
    // hovered.
    const std::vector<Ref<SceneObject>> before = std::exchange(state.hovered, now);
    const auto isIn = [](const auto& list, const Ref<SceneObject>& object) { return std::ranges::find(list, object) != list.end(); };
    for (const auto& object : before) {
        if (!object || !object->IsActive()) SetCursor(Cursor::Arrow);  // it can't do so itself any more
        if (object && !isIn(now, object)) SendEvent(object.Get(), &IPointerExit::OnPointerExit, state.event);
    }
    for (const auto& object : now) {
        if (object && !isIn(before, object)) SendEvent(object.Get(), &IPointerEnter::OnPointerEnter, state.event);
    }
}

static void FindOver(PointerEvent& event) {
    const auto hits = HitInterface(event.position);
    event.over = hits.empty() ? nullptr : hits.front().object;
    // Over nothing the canvas stays the last one found, so a finger that slides off keeps it.
    if (!hits.empty()) event.canvas = hits.front().canvas;
}

// ---- pressing, dragging, releasing ----

static void Press(PointerState& state) {
    PointerEvent& event = state.event;
    state.isDown = true;
    event.movement = Vec2(0);  // the way to here was no drag
    event.pressPosition = event.position;
    event.pressTime = TheClock().realTime;
    event.isDragging = false;
    event.useThreshold = true;
    // The time runs from press to press, as Release() stores pressTime. A third quick click in one
    // place gives clicks 3.
    const bool isRepeat = event.canvas && state.lastCanvas == event.canvas && event.pressTime - state.lastClickTime < 0.35 &&
                          glm::distance(state.lastClickPosition, event.position) < DragThreshold();
    event.clicks = isRepeat ? state.lastClicks + 1 : 1;
    event.pressed = event.dragged = event.clickable = nullptr;
    event.canClick = false;
    // Many press twice. The second time isn't meant for what a popup has covered or uncovered meanwhile.
    if (isRepeat && PopupChanges() != state.popupsBefore) return;

    if (event.button == PointerButton::Left && !event.IsTouch()) FocusByPress(event.over);
    event.pressed = events::Nearest<IPointerDown>(event.over);
    event.dragged = events::Nearest<IDrag>(event.over);
    event.clickable = events::Nearest<IPointerClick>(event.over);
    // Whoever takes the press keeps it from what lies around it, as a slider does on a card.
    event.canClick = event.clickable && (!event.pressed || event.clickable->IsBelow(event.pressed));
    if (event.pressed) SendEvent(event.pressed.Get(), &IPointerDown::OnPointerDown, event);
    if (event.dragged) SendEvent(event.dragged.Get(), &IPotentialDrag::OnPotentialDrag, event);
}

static void Drag(PointerState& state) {
    PointerEvent& event = state.event;
    if (!event.dragged || event.movement == Vec2(0)) return;
    if (!event.isDragging) {
        // Measured from where the press began, not by the last step, so slow drags start too.
        if (event.useThreshold && glm::distance(event.position, event.pressPosition) < DragThreshold()) return;
        event.isDragging = true;
        SendEvent(event.dragged.Get(), &IBeginDrag::OnBeginDrag, event);
    }
    // A button in a list that is pulled gets no click; an object that takes both drag and click
    // still can.
    if (event.clickable != event.dragged) event.canClick = false;
    if (event.pressed && event.pressed != event.dragged) {  // taken over
        SendEvent(event.pressed.Get(), &IPointerUp::OnPointerUp, event);
        // Release() would otherwise send it a second up.
        event.pressed = nullptr;
    }
    // Tested again, since the listeners before may have destroyed it.
    if (event.dragged) SendEvent(event.dragged.Get(), &IDrag::OnDrag, event);
}

static void Release(PointerState& state) {
    PointerEvent& event = state.event;
    state.isDown = false;
    SendEvent(event.pressed.Get(), &IPointerUp::OnPointerUp, event);
    // Fingers focus by a tap, so that a list can be pulled by its text fields.
    if (event.IsTouch() && !event.isDragging) FocusByPress(event.over);
    SceneObject* target = events::Nearest<IPointerClick>(event.over);
    // The release has to be over the receiver that was pressed; going off it and back again is
    // fine as long as no drag ruled the click out.
    if (event.canClick && target && event.clickable.Get() == target) {
        state.lastClickTime = event.pressTime;
        state.lastClickPosition = event.position;
        state.lastClicks = event.clicks;
        // Read before the click is sent: a popup that it opens then counts as a change, and
        // Press() drops a hasty second press.
        state.popupsBefore = PopupChanges();
        state.lastCanvas = event.canvas;
        SendEvent(target, &IPointerClick::OnPointerClick, event);
    }
    // isDragging is still true during up and click, so their receivers can tell that the press
    // became a drag.
    if (event.isDragging) SendEvent(event.dragged.Get(), &IEndDrag::OnEndDrag, event);
    event.isDragging = false;
    event.pressed = event.dragged = event.clickable = nullptr;
}

static void UpdateMouse(PointerStates& states) {
    const MouseInput& mouse = Input().mouse;
    const ButtonState* buttons[] = {&mouse.left, &mouse.right, &mouse.middle};
    const auto isActive = [](const ButtonState& b) { return b.held || b.pressed || b.released; };
    const bool anyButton = std::ranges::any_of(buttons, [&](const ButtonState* b) { return isActive(*b); });
    // Changes count as well as movement: something may appear or vanish under a pointer that
    // stands still.
    const bool stoodStill = mouse.position == states.seenPosition && InterfaceChangeCount() == states.seenChanges;
    if (stoodStill && !anyButton && mouse.wheel == Vec2(0)) return;
    states.seenPosition = mouse.position;
    states.seenChanges = InterfaceChangeCount();

    PointerEvent found;
    found.position = mouse.position;
    FindOver(found);
    for (int i = 0; i < 3; ++i) {
        PointerState& state = states.mouse[i];
        PointerEvent& event = state.event;
        event.button = PointerButton(i);
        event.movement = mouse.position - event.position;
        event.position = mouse.position;
        event.over = found.over;
        event.wheel = mouse.wheel;
        // While a button is held the canvas of its press stays, even when the pointer leaves it.
        if (!state.isDown) event.canvas = found.canvas;
        if (i == 0) Hover(state, found.over);
        // All three steps can happen in one frame: a quick click that is pressed and no longer
        // held still gives down and up.
        if (buttons[i]->pressed && !state.isDown) Press(state);
        if (state.isDown) Drag(state);
        if (state.isDown && !buttons[i]->held) Release(state);
    }
    if (mouse.wheel != Vec2(0)) {
        SendEvent(events::Nearest<IScroll>(found.over), &IScroll::OnScroll, states.mouse[0].event);
    }
}

static void UpdateTouches(PointerStates& states) {
    for (const Touch& touch : Input().touches) {
        auto found = std::ranges::find(states.touches, touch.id, &std::pair<int64_t, PointerState>::first);
        if (found == states.touches.end()) {
            // A finger whose start wasn't seen has nothing pressed and is left alone.
            if (!touch.pressed) continue;
            states.touches.emplace_back(touch.id, PointerState());
            found = states.touches.end() - 1;
            found->second.event.position = touch.start;
        }
        PointerState& state = found->second;
        PointerEvent& event = state.event;
        event.pointer = touch.id;
        event.movement = touch.position - event.position;
        // A new finger may have moved already. It is pressed where it started, say at x 100, and
        // then moved to x 130 below, so that Drag() gets the 30.
        event.position = touch.pressed ? touch.start : touch.position;
        FindOver(event);
        if (touch.pressed) {
            Hover(state, event.over);
            Press(state);
            // Press() has set the movement to zero, so it is worked out again from the start.
            event.movement = touch.position - event.position;
            event.position = touch.position;
        }
        Drag(state);
        if (touch.released) {
            Release(state);
            // A lifted finger is over nothing, so the objects it was on hear their exit.
            Hover(state, nullptr);
        }
    }
    // Done after the loop, which works with references into this list.
    std::erase_if(states.touches, [](const auto& entry) {
        return std::ranges::none_of(Input().touches, [&](const Touch& t) { return t.id == entry.first && !t.released; });
    });
}

static void ProcessInterfaceEvents() {
    PointerStates& states = States();
    if (Input().mouse.present) {
        UpdateMouse(states);
    } else if (states.seenChanges) {
        // The mouse is gone: what it hovered hears the exit once, as the reset makes seenChanges
        // zero again.
        Hover(states.mouse[0], nullptr);
        states = PointerStates();
    }
    if (!Input().touches.empty() || !states.touches.empty()) UpdateTouches(states);
    UpdateKeyboard();
}
static const FrameTask eventTask(FrameStep::Events, &ProcessInterfaceEvents, -10);

// Asked by many in each frame: the answer is found once.
static bool IsOverInterface(Vec2 point) {
    struct Question {
        Vec2 point;
        int frame;
        unsigned changes, moves;
        bool operator==(const Question&) const = default;
    };
    static Question last{};
    static bool answer = false;
    // Something that moves within the same frame changes the question too. One answer is kept, so
    // several fingers asked about in turn each cause a new search.
    const Question question{point, FrameNumber(), InterfaceChangeCount(), Transform::AllChanges()};
    if (question != last) answer = !HitInterface(point).empty();
    last = question;
    return answer;
}

bool IsPointerOverInterface(int64_t pointer) {
    if (pointer == PointerEvent::kMouse) return Input().mouse.present && IsOverInterface(Input().mouse.position);
    return std::ranges::any_of(Input().touches, [&](const Touch& touch) { return touch.id == pointer && IsOverInterface(touch.position); });
}

bool IsPointerOverInterface() {
    return IsPointerOverInterface(PointerEvent::kMouse) ||
           std::ranges::any_of(Input().touches, [](const Touch& touch) { return IsOverInterface(touch.position); });
}

// Runs while the program's statics are set up and hands the orbit rig the question above; the
// comma turns the call into a value that a static can hold.
[[maybe_unused]] static const bool told = (OrbitRig::LeavePointerWhen(&IsPointerOverInterface), true);
