/*
 * Turns mouse and touch input into gestures and calls the handlers registered for them. Each frame
 * OnUpdate first takes in added and removed handlers, then CheckCycle reads the input into one
 * cursor, a set of buttons and a wheel value, and passes these to the handlers as start, move, end
 * and wheel steps. A handler sums up time and path while pressed, and its bounds decide whether it
 * is a click, a hold or a drag. There is one dispatcher per camera, made on demand. Lists must not
 * change during a cycle, so changes wait for the next frame.
 */
#include "scene_lessons/camera_input/pointer/gesture_dispatcher.h"

#include "engine/core/text.h"
#include "engine/ui/events.h"
#include "scene_lessons/camera_input/pointer/interactivity_handler.h"
#include "scene_lessons/camera_input/pointer/pointer_ray.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

// ---- one handler ----

template <class Self>
GestureDispatcher<Self>::ClickEventHandler::ClickEventHandler(Callback<> function, Ref<Collider> collider, Self* dispatcher,
                                                              const GestureBounds& bounds)
    : GestureBounds(bounds), targetFunction(std::move(function)), targetCollider(collider), instance(dispatcher), index(instCount++) {}

template <class Self>
void GestureDispatcher<Self>::ClickEventHandler::ClickStart(int button) {
    if (wheelMove || !MyClick(button)) return;
    if (!IsAnywhere() && !OnMe(instance->_GetHits())) return;
    startTime = GameTime();
    clicked = true;
    totalPath = 0;
    // Lets a continuous handler be called on the press itself. The path doesn't grow by it, as
    // ProcessButton has just set the motion to zero.
    CursorMove(button);
}

template <class Self>
void GestureDispatcher<Self>::ClickEventHandler::CursorMove(int button) {
    if (!clicked || !MyClick(button)) return;
    // Sums the way, not the distance: 30 pixels to the right and 30 back make 60, which is still a
    // drag.
    totalPath += instance->Travel();
    if (continous && ValidEvent()) CallFunction();
}

template <class Self>
void GestureDispatcher<Self>::ClickEventHandler::ClickEnd(int button) {
    if (!clicked || !MyClick(button)) return;
    if (ValidEvent()) CallFunction();
    // Cleared after the call, so a handler without repeat that was already called during the press
    // isn't called again on release.
    clicked = false;
    timesDone = 0;
}

template <class Self>
void GestureDispatcher<Self>::ClickEventHandler::MouseWheel() {
    if (!wheelMove) return;
    if ((IsAnywhere() || OnMe(instance->_GetHits())) && ValidEvent()) CallFunction();
}

// A bound of zero or less is off, and a value equal to a bound passes. The path bounds are
// multiplied by PathTolerance, which is 1 for the mouse. The delay is asked last, so its frames
// count only from when all else is fulfilled.
template <class Self>
bool GestureDispatcher<Self>::ClickEventHandler::ValidEvent() {
    const float tolerance = instance->PathTolerance();
    if (minTime > 0 && DownTime() < minTime) return false;
    if (maxTime > 0 && DownTime() > maxTime) return false;
    if (minDelta > 0 && totalPath < tolerance * minDelta) return false;
    if (maxDelta > 0 && (totalPath > tolerance * maxDelta || !instance->MayClick(targetButton))) return false;
    if (timesDone > 0 && !repeat) return false;
    return !continous || delay < 1 || CheckDelay();
}

// True once the handler has been asked in consecutive frames for the length of delay. With a delay
// of 1, a first asking in frame 10 stores 10 and fails; in frame 11 the difference is 1 and it
// passes. A gap of two frames or more starts the count anew.
template <class Self>
bool GestureDispatcher<Self>::ClickEventHandler::CheckDelay() {
    const int now = FrameNumber();
    const bool goesOn = now - std::exchange(lastCycle, now) < 2;
    if (!goesOn) delayCycle = now;
    return goesOn && now - delayCycle >= delay;
}

template <class Self>
void GestureDispatcher<Self>::ClickEventHandler::CallFunction() {
    ++timesDone;
    relay ? relay->CheckExecution() : targetFunction();
}

template <class Self>
bool GestureDispatcher<Self>::ClickEventHandler::OnMe(int depth, const Collider* collider) const {
    // Depth is the index among the hits, so a maximum of 0 accepts only the first one, and a
    // negative maximum accepts all.
    if (maximunDepth >= 0 && depth > maximunDepth) return false;
    return IsAnywhere() || (collider && targetCollider == collider);
}

template <class Self>
bool GestureDispatcher<Self>::ClickEventHandler::OnMe(const std::vector<RayHit>& hits) const {
    // With no hits at all this is false even for a handler that works anywhere, which is why
    // callers ask IsAnywhere first.
    for (int depth = 0; depth < int(hits.size()); ++depth) {
        if (OnMe(depth, hits[depth].collider)) return true;
    }
    return false;
}

template <class Self>
std::string GestureDispatcher<Self>::ClickEventHandler::ToString() const {
    const std::string_view between = " || ";
    return Concat(targetFunction ? "callback" : "none", between, targetCollider ? targetCollider->object->Path() : "none", between,
                  minTime, between, maxTime, between, minDelta, between, maxDelta, between, maximunDepth, between, repeat, between,
                  targetButton, between, continous, between, startTime, between, clicked, between, totalPath, between, timesDone,
                  between, wheelMove);
}

// ---- registering ----

template <class Self>
auto GestureDispatcher<Self>::RegisterCustomEvent(Callback<> function, Collider* collider, const GestureBounds& bounds) -> Handler {
    // The caller and the dispatcher share the handler; the caller needs it for RemoveEvent.
    auto handler = std::make_shared<ClickEventHandler>(std::move(function), collider, Instance(), bounds);
    AddEvent(handler);
    return handler;
}

template <class Self>
auto GestureDispatcher<Self>::ShortClick(Callback<> function, Collider* collider, int button) -> Handler {
    const Self& self = *Instance();
    return RegisterCustomEvent(std::move(function), collider,
                               {.maxTime = self.shortClick, .maxDelta = self.minDrag, .targetButton = button});
}

template <class Self>
auto GestureDispatcher<Self>::LongClick(Callback<> function, Collider* collider, int button) -> Handler {
    const Self& self = *Instance();
    return RegisterCustomEvent(
        std::move(function), collider,
        {.minTime = self.shortClick, .maxTime = self.longClick, .maxDelta = self.minDrag, .targetButton = button});
}

template <class Self>
auto GestureDispatcher<Self>::DragStart(Callback<> function, Collider* collider, int button) -> Handler {
    // Without a minimum it is called at the press, before any motion, and without repeat just once
    // per press.
    return RegisterCustomEvent(std::move(function), collider, {.targetButton = button, .continous = true});
}

template <class Self>
auto GestureDispatcher<Self>::Drag(Callback<> function, Collider* collider, int button) -> Handler {
    // Called for as long as the drag lasts, beginning the frame after the path has reached
    // minDrag.
    return RegisterCustomEvent(
        std::move(function), collider,
        {.minDelta = Instance()->minDrag, .repeat = true, .targetButton = button, .continous = true, .delay = 1});
}

template <class Self>
auto GestureDispatcher<Self>::DragEnd(Callback<> function, Collider* collider, int button) -> Handler {
    // Not continuous, so it is checked only on release, and a press that hardly moved doesn't
    // count.
    return RegisterCustomEvent(std::move(function), collider, {.minDelta = Instance()->minDrag, .targetButton = button});
}

template <class Self>
auto GestureDispatcher<Self>::Hold(Callback<> function, Collider* collider, int button) -> Handler {
    return RegisterCustomEvent(std::move(function), collider,
                               {.maxDelta = Instance()->minDrag, .repeat = true, .targetButton = button, .continous = true});
}

template <class Self>
auto GestureDispatcher<Self>::HoldOnce(Callback<> function, Collider* collider, int button) -> Handler {
    const Self& self = *Instance();
    // Called while the button is still down, as soon as shortClick has passed; LongClick waits for
    // the release.
    return RegisterCustomEvent(
        std::move(function), collider,
        {.minTime = self.shortClick, .maxDelta = self.minDrag, .targetButton = button, .continous = true});
}

template <class Self>
auto GestureDispatcher<Self>::Wheel(Callback<> function, Collider* collider) -> Handler {
    // A wheel handler is never pressed, so ClickEnd never resets its count of calls. Without
    // repeat it would work a single time.
    return RegisterCustomEvent(std::move(function), collider, {.repeat = true, .wheelMove = true});
}

template <class Self>
void GestureDispatcher<Self>::AddEvent(const Handler& handler) {
    if (handler) Instance()->_AddEvent(handler);
}

// From the dispatcher that has it, whichever is the default by now. None is made for this: its scene may just be going.
template <class Self>
void GestureDispatcher<Self>::RemoveEvent(const Handler& handler) {
    if (handler && handler->instance) handler->instance->_RemoveEvent(handler);
}

template <class Self>
void GestureDispatcher<Self>::_AddEvent(const Handler& handler) {
    // Growing mouseEvents while Process walks through it would break the loop, so a handler added
    // by a callback waits in toAdd.
    auto& list = iterating ? toAdd : mouseEvents;
    handler->instance = static_cast<Self*>(this);
    if (std::ranges::find(list, handler) == list.end()) list.push_back(handler);
}

template <class Self>
void GestureDispatcher<Self>::_RemoveEvent(const Handler& handler) {
    // A handler added and removed within the same cycle must not arrive in the next one.
    std::erase(toAdd, handler);
    if (iterating) {
        toRemove.push_back(handler);
        return;
    }
    std::erase(mouseEvents, handler);
    std::erase(constantEvents, handler);
}

template <class Self>
void GestureDispatcher<Self>::Register(const Handler& handler, bool constantEvent) {
    if (!constantEvent) return _AddEvent(handler);
    if (std::ranges::find(constantEvents, handler) == constantEvents.end()) constantEvents.push_back(handler);
}

// ---- dispatchers ----

template <class Self>
Self* GestureDispatcher<Self>::Instance() {
    // There may be no camera yet. The dispatcher is then made without one and gets it in
    // SetDefaultCamera.
    if (!defaultCamera) SetDefaultCamera(Camera::Main());
    return Instance(defaultCamera);
}

template <class Self>
Self* GestureDispatcher<Self>::Instance(const Ref<Camera>& camera) {
    // Dispatchers that are gone or about to go are dropped first, so a handler is never registered
    // with one that is ending.
    std::erase_if(_instances, [](const Ref<Self>& instance) { return !instance || instance->IsDoomed(); });
    for (const Ref<Self>& instance : _instances) {
        if (instance->targetCamera == camera) return instance;
    }
    Self* made = SceneObject::Create(Self::kObjectName)->template Add<Self>();
    made->targetCamera = camera;
    _instances.push_back(made);
    return made;
}

template <class Self>
void GestureDispatcher<Self>::SetDefaultCamera(Camera* camera) {
    if (!camera) return;
    // Compares with the old default, so it has to come before the assignment below. Dispatchers
    // move to the new camera with their handlers.
    for (const Ref<Self>& instance : _instances) {
        if (instance && instance->targetCamera == defaultCamera) instance->targetCamera = camera;
    }
    defaultCamera = camera;
}

template <class Self>
std::vector<RayHit> GestureDispatcher<Self>::_GetHits() const {
    return targetCamera ? HitsUnder(*targetCamera, cursor, maxDistance) : std::vector<RayHit>();
}

template <class Self>
bool GestureDispatcher<Self>::OverGui() const {
    // Touches that began on the interface have already been sorted out by FreeTouches.
    return !isOnTouch && IsPointerOverInterface(PointerEvent::kMouse);
}

template <class Self>
bool GestureDispatcher<Self>::ValidPosition(Vec2 position) const {
    const Vec2 screen = ScreenSize();
    return position.x >= 0 && position.y >= 0 && position.x <= screen.x && position.y <= screen.y;
}

// Scales path bounds for fingers, which are less steady than a mouse. A bound of minDrag becomes
// the given share of the shorter screen side: with 1000 pixels, a share of 0.02 and a minDrag of
// 5, the factor is 4 and the bound 20 pixels.
template <class Self>
float GestureDispatcher<Self>::PathTolerance() const {
    const Int2 screen = ScreenSize();
    return isOnTouch ? float(std::min(screen.x, screen.y)) * touchToleranceInScreenPerc / minDrag : 1;
}

// Pinching is a way, too, though the cursor stays.
template <class Self>
float GestureDispatcher<Self>::Travel() const {
    // Dividing by spreadMod undoes the factor from ReadTouches, so a spread that changes by 12
    // pixels adds 12 to the path.
    return Length(deltaPosition) + (isOnTouch ? std::abs(wheelMove) / spreadMod : 0);
}

// ---- a frame ----

template <class Self>
void GestureDispatcher<Self>::OnUpdate() {
    if (!targetCamera) SetDefaultCamera(Camera::Main());  // it came after the first who registered
    TakeChanges();
    if (TickBlock()) {
        // Where the cursor went during the block must not count as motion afterwards.
        resetPos = true;
    } else {
        CheckCycle();
    }
}

template <class Self>
void GestureDispatcher<Self>::TakeChanges() {
    const auto isOver = [&](const Handler& handler) {
        // An empty reference means anywhere and stays. One that was set but no longer leads to a
        // collider has lost its target, and its handler goes.
        const bool lostTarget = !handler->targetCollider && !(handler->targetCollider == Ref<Collider>());
        return handler->CheckNullFunc() || lostTarget || std::ranges::find(toRemove, handler) != toRemove.end();
    };
    std::erase_if(mouseEvents, isOver);
    std::erase_if(constantEvents, isOver);
    toRemove.clear();
    // Added after the removals, so a handler that was removed and then added again in one cycle
    // stays.
    for (const Handler& handler : std::exchange(toAdd, {})) _AddEvent(handler);
}

template <class Self>
void GestureDispatcher<Self>::CheckCycle() {
    iterating = true;
    // The readers may return without setting the wheel, and an old value would turn it again.
    wheelMove = 0;
    const std::vector<Touch> touches = FreeTouches();
    const Buttons buttons = touches.empty() ? ReadMouse() : ReadTouches(touches);
    MoveCursor();
    for (int button = 0; button < mouseButtons; ++button) ProcessButton(button, buttons);
    ProcessWheel();
    for (const Handler& handler : constantEvents) handler->CursorMove(-1);
    // Stored last, because the steps above measure their motion from it.
    lastCursorPosition = cursor;
    iterating = false;
}

// Those that began on the interface are its own, wherever they go.
template <class Self>
std::vector<Touch> GestureDispatcher<Self>::FreeTouches() {
    std::vector<Touch> free;
    std::vector<std::pair<int64_t, bool>> known;
    for (const Touch& touch : Input().touches) {
        const auto before = std::ranges::find(knownTouches, touch.id, &std::pair<int64_t, bool>::first);
        // The interface is asked once, where the touch began; later frames keep that answer.
        // Touches that are gone drop out of the list, so a reused id is asked anew.
        const bool isNew = touch.pressed || before == knownTouches.end();
        known.emplace_back(touch.id, isNew ? !HitInterface(touch.start).empty() : before->second);
        // a quick tap comes and goes within a frame
        if (!known.back().second && (touch.pressed || !touch.released)) free.push_back(touch);
    }
    knownTouches = std::move(known);
    return free;
}

template <class Self>
auto GestureDispatcher<Self>::ReadMouse() -> Buttons {
    if (nTouches > 0) {  // the last finger has left: its gesture ends where it was
        nTouches = 0;
        // No button is down, so ProcessButton sends the ends in this frame. The cursor and
        // isOnTouch are left as they were, so the release is still judged by the tolerance for
        // fingers.
        return {};
    }
    if (isOnTouch) resetPos = true;  // the mouse may be elsewhere
    isOnTouch = false;
    mostTouches = 0;

    const MouseInput& mouse = Input().mouse;
    if (!mouse.present) return {};
    cursor = mouse.position;
    wheelMove = Clamp(mouse.wheel.y, -1, 1);
    Buttons buttons;
    int i = 0;
    for (const ButtonState& state : {mouse.left, mouse.right, mouse.middle}) {
        // A press and release within one frame still counts as down, and ends in the next.
        buttons.down[i] = state.held || state.pressed;
        buttons.again[i++] = state.pressed;
    }
    return buttons;
}

// Several fingers act as one cursor at their mean, and their mean distance from the first finger
// is the spread. Fingers at 0 and 100 give cursor 50 and spread 50; moved to -10 and 110 they give
// cursor 50 and spread 60, which is a pinch of 10. Whichever changed more, cursor or spread,
// decides between motion and pinch.
template <class Self>
auto GestureDispatcher<Self>::ReadTouches(const std::vector<Touch>& touches) -> Buttons {
    const int count = int(touches.size());
    Vec2 sum(0);
    float spread = 0;
    for (const Touch& touch : touches) {
        sum += touch.position;
        spread += Distance(touches[0].position, touch.position) / float(count);
    }
    cursor = sum / float(count);
    isOnTouch = true;

    if (std::exchange(nTouches, count) != count) {  // neither a motion nor a pinch
        resetPos = true;
    } else if (Distance(lastCursorPosition, cursor) < std::abs(spread - lastSpread)) {
        lastCursorPosition = cursor;
        wheelMove = (spread - lastSpread) * spreadMod;
    }
    lastSpread = spread;
    mostTouches = std::max(mostTouches, count);

    Buttons buttons;
    // The number of fingers picks the button: one acts as the left, two as the right, and more
    // than there are buttons as the last.
    buttons.down[std::min(count, mouseButtons) - 1] = true;
    return buttons;
}

template <class Self>
void GestureDispatcher<Self>::MoveCursor() {
    const bool isInside = ValidPosition(cursor);
    // After a reset, or on coming back into the screen, the jump isn't motion.
    if (std::exchange(resetPos, false) || (mouseOut && isInside)) lastCursorPosition = cursor;
    mouseOut = !isInside;
    deltaPosition = cursor - lastCursorPosition;
}

template <class Self>
void GestureDispatcher<Self>::ProcessButton(int button, const Buttons& buttons) {
    bool& isDown = mouseDown[button];
    // A new press while the button still counts as down first ends the old gesture, then begins
    // another below.
    if (isDown && (!buttons.down[button] || buttons.again[button])) {
        isDown = false;
        Process(&ClickEventHandler::ClickEnd, button);
    }
    if (!buttons.down[button]) return;
    if (!isDown && !mouseOut) {
        // Set over the interface as well, so a press that began there doesn't start a gesture once
        // the pointer slides off it.
        isDown = true;
        if (!OverGui()) {
            lastCursorPosition = cursor;
            deltaPosition = Vec2(0);  // how it came here is no part of the press
            Process(&ClickEventHandler::ClickStart, button);
        }
    }
    Process(&ClickEventHandler::CursorMove, button);
}

template <class Self>
void GestureDispatcher<Self>::ProcessWheel() {
    // A pinch arrives here too, as ReadTouches stores it in the same wheelMove.
    if (wheelMove == 0 || mouseOut || OverGui()) return;
    for (const Handler& handler : mouseEvents) handler->MouseWheel();
}

template <class Self>
void GestureDispatcher<Self>::Process(void (ClickEventHandler::*step)(int), int button) {
    for (const Handler& handler : mouseEvents) ((*handler).*step)(button);
}

// The templates are defined in this file, so a class built on the dispatcher must be listed here
// for its methods to be linked.
template class GestureDispatcher<ScreenInput>;
template class GestureDispatcher<QelInteractivityHandler>;
