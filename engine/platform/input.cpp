/*
 * Turns the events of the SDL queue into one snapshot of the user's input per frame. ReadInput
 * clears what belonged to the last frame, then looks at the oldest event, asks IsForNextFrame
 * whether it would blur what the frame already holds, and if not removes it and hands it to Take.
 * The first event that has to wait ends the frame, and it stays queued with all behind it, so the
 * order is kept. Input gives out the one static snapshot that these functions share, and SetInput
 * replaces it.
 */
#include "engine/platform/input.h"

#include <SDL.h>

#include <algorithm>

#include "engine/platform/window.h"

static InputSnapshot snapshot;

const InputSnapshot& Input() {
    return snapshot;
}
void SetInput(InputSnapshot made) {
    snapshot = std::move(made);
}

// The position of a row is the value of its Key: KeyOf counts rows to get the key, and EnumNames
// lists the names in this order.
struct KeyRow {
    std::string_view name;
    SDL_Keycode code;
};

// In the order of Key.
static constexpr KeyRow kKeys[] = {
    // clang-format off
    {"None", SDLK_UNKNOWN},
    {"A", SDLK_a}, {"B", SDLK_b}, {"C", SDLK_c}, {"D", SDLK_d}, {"E", SDLK_e}, {"F", SDLK_f}, {"G", SDLK_g},
    {"H", SDLK_h}, {"I", SDLK_i}, {"J", SDLK_j}, {"K", SDLK_k}, {"L", SDLK_l}, {"M", SDLK_m}, {"N", SDLK_n},
    {"O", SDLK_o}, {"P", SDLK_p}, {"Q", SDLK_q}, {"R", SDLK_r}, {"S", SDLK_s}, {"T", SDLK_t}, {"U", SDLK_u},
    {"V", SDLK_v}, {"W", SDLK_w}, {"X", SDLK_x}, {"Y", SDLK_y}, {"Z", SDLK_z},
    {"Digit0", SDLK_0}, {"Digit1", SDLK_1}, {"Digit2", SDLK_2}, {"Digit3", SDLK_3}, {"Digit4", SDLK_4},
    {"Digit5", SDLK_5}, {"Digit6", SDLK_6}, {"Digit7", SDLK_7}, {"Digit8", SDLK_8}, {"Digit9", SDLK_9},
    {"F1", SDLK_F1}, {"F2", SDLK_F2}, {"F3", SDLK_F3}, {"F4", SDLK_F4}, {"F5", SDLK_F5}, {"F6", SDLK_F6},
    {"F7", SDLK_F7}, {"F8", SDLK_F8}, {"F9", SDLK_F9}, {"F10", SDLK_F10}, {"F11", SDLK_F11}, {"F12", SDLK_F12},
    {"Left", SDLK_LEFT}, {"Right", SDLK_RIGHT}, {"Up", SDLK_UP}, {"Down", SDLK_DOWN},
    {"Home", SDLK_HOME}, {"End", SDLK_END}, {"PageUp", SDLK_PAGEUP}, {"PageDown", SDLK_PAGEDOWN},
    {"Enter", SDLK_RETURN}, {"Escape", SDLK_ESCAPE}, {"Tab", SDLK_TAB}, {"Space", SDLK_SPACE},
    {"Backspace", SDLK_BACKSPACE}, {"Delete", SDLK_DELETE}, {"Insert", SDLK_INSERT},
    {"LeftShift", SDLK_LSHIFT}, {"RightShift", SDLK_RSHIFT}, {"LeftControl", SDLK_LCTRL},
    {"RightControl", SDLK_RCTRL}, {"LeftAlt", SDLK_LALT}, {"RightAlt", SDLK_RALT},
    {"LeftCommand", SDLK_LGUI}, {"RightCommand", SDLK_RGUI},
    {"Plus", SDLK_PLUS}, {"Minus", SDLK_MINUS}, {"Equals", SDLK_EQUALS}, {"Comma", SDLK_COMMA},
    {"Period", SDLK_PERIOD}, {"Slash", SDLK_SLASH},
    // clang-format on
};
// Compares only the number of rows. Two rows in the wrong order would pass and swap their keys.
static_assert(std::size(kKeys) == size_t(Key::Count));

// The pointer is never read; its type alone picks the overload. The list, "None, A, B" and so on,
// is built at the first call and lives until the program ends, so the view stays valid.
std::string_view EnumNames(const Key*) {
    static const std::string names = [] {
        std::string list;
        for (const KeyRow& row : kKeys) list += std::string(list.empty() ? "" : ", ") + std::string(row.name);
        return list;
    }();
    return names;
}

static Key KeyOf(SDL_Keycode code) {
    // These keypad keys have codes of their own but count as their twins on the main keyboard.
    // Other codes without a row become None.
    if (code == SDLK_KP_ENTER) return Key::Enter;
    if (code == SDLK_KP_PLUS) return Key::Plus;
    if (code == SDLK_KP_MINUS) return Key::Minus;
    const auto row = std::ranges::find(kKeys, code, &KeyRow::code);
    return row == std::end(kKeys) ? Key::None : Key(row - kKeys);
}

static Vec2 FromWindow(float x, float y) {  // the desktop counts points from the upper left
    const float density = PixelDensity();
    // Rows are numbered from 0 at the bottom. With density 2 and a screen 1200 pixels high, y 0
    // gives 1199 and y 599 gives 1.
    return {x * density, float(snapshot.screenSize.y) - 1 - y * density};
}

// Leaves the other flag as it is, so that a click within one frame shows both its press and its
// release.
static void Change(ButtonState& button, bool down) {
    button.held = down;
    (down ? button.pressed : button.released) = true;
}

static void TakeButton(const SDL_MouseButtonEvent& event) {
    // A button event brings its own place, which counts even if no motion event led there.
    snapshot.mouse.position = FromWindow(float(event.x), float(event.y));
    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
    if (event.button == SDL_BUTTON_LEFT) Change(snapshot.mouse.left, down);
    if (event.button == SDL_BUTTON_RIGHT) Change(snapshot.mouse.right, down);
    if (event.button == SDL_BUTTON_MIDDLE) Change(snapshot.mouse.middle, down);
}

static void TakeKey(const SDL_KeyboardEvent& event) {
    const Key key = KeyOf(event.keysym.sym);
    if (key == Key::None) return;
    KeyboardInput& keyboard = snapshot.keyboard;
    const bool down = event.type == SDL_KEYDOWN;
    keyboard.held[size_t(key)] = down;
    // A repeat is no new press, but it still adds a stroke below, so a held Backspace goes on
    // deleting in a text field.
    if (!event.repeat) (down ? keyboard.pressed : keyboard.released)[size_t(key)] = true;
    if (!down) return;
    // The modifiers come from the event, as they were at the stroke; `held` may have moved on by
    // the end of the frame.
    const int modifiers = event.keysym.mod;
    keyboard.strokes.push_back(
        {key, "", (modifiers & KMOD_SHIFT) != 0, (modifiers & KMOD_CTRL) != 0, (modifiers & KMOD_ALT) != 0});
}

static Vec2 PlaceOf(const SDL_TouchFingerEvent& event) {
    const Vec2 size(snapshot.screenSize);
    // SDL gives fingers as shares of the window from its upper left. With 800 rows, a y of 0.25
    // becomes 600.
    return {event.x * size.x, (1 - event.y) * size.y};
}

static void TakeFinger(const SDL_TouchFingerEvent& event) {
    const SDL_TouchDeviceType type = SDL_GetTouchDeviceType(event.touchId);
    if (type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE) return;  // a touchpad
    const Vec2 position = PlaceOf(event);
    // A finger proves a touchscreen, even if the device list that ReadInput asked showed none.
    snapshot.hasTouchscreen = true;
    if (event.type == SDL_FINGERDOWN) {
        snapshot.touches.push_back({event.fingerId, position, position, Vec2(0), true, false});
        return;
    }
    for (Touch& touch : snapshot.touches) {
        // A lifted touch stays listed until the frame ends, and its id may be given out again, so
        // it takes no more events.
        if (touch.id != event.fingerId || touch.released) continue;
        // Several moves in one frame add up, so this has to come before the position is
        // overwritten.
        touch.movement += position - touch.position;
        touch.position = position;
        touch.released = event.type == SDL_FINGERUP;
    }
}

static void TakeWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            snapshot.focused = true;
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            snapshot.focused = false;
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            snapshot.paused = true;
            break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
            snapshot.paused = false;
            break;
        default:
            break;
    }
}

static bool IsPressed() { return snapshot.mouse.left.pressed || snapshot.mouse.right.pressed || snapshot.mouse.middle.pressed; }

static bool IsForNextFrame(Vec2 position, bool isPress) {
    const MouseInput& mouse = snapshot.mouse;
    const bool isReleased = mouse.left.released || mouse.right.released || mouse.middle.released;
    // A press after a release would look like one click in the wrong order, so the second press of
    // a double click waits. After typed keys it waits because it may move the focus away from
    // their field.
    if (isPress && (isReleased || !snapshot.keyboard.strokes.empty())) return true;
    // The snapshot holds one position, and it must stay where the button changed. After a press at
    // (10, 10) a move to (12, 10) waits, while a release at (10, 10) still joins the frame.
    return position != mouse.position && (IsPressed() || isReleased);
}

static bool IsForNextFrame(const SDL_TouchFingerEvent& event) {
    const auto touch = std::ranges::find(snapshot.touches, event.fingerId, &Touch::id);
    // A new finger disturbs nothing. A known one waits if it was lifted in this frame, or if it
    // would leave the place where it has just come down.
    if (touch == snapshot.touches.end()) return false;
    return touch->released || (touch->pressed && PlaceOf(event) != touch->position);
}

// What is typed afterwards may be meant for another field.
static bool MovesFocus(Key key) { return key == Key::Tab || key == Key::Enter || key == Key::Escape; }

static bool IsForNextFrame(Key key) {
    const auto& strokes = snapshot.keyboard.strokes;
    // A click may have moved the focus, so keys after it wait. "a", Tab and "b" in one go take
    // three frames: Tab waits for the "a" before it, and "b" waits for Tab.
    return IsPressed() || (!strokes.empty() && (MovesFocus(key) || MovesFocus(strokes.back().key)));
}

// Slow frames get many events at once. A press or a release counts where it happened, and letters go where they were
// typed: what would change that waits.
static bool IsForNextFrame(const SDL_Event& event) {
    switch (event.type) {
        case SDL_MOUSEMOTION:
            return IsForNextFrame(FromWindow(float(event.motion.x), float(event.motion.y)), false);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return IsForNextFrame(FromWindow(float(event.button.x), float(event.button.y)), event.type == SDL_MOUSEBUTTONDOWN);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return IsForNextFrame(event.tfinger);
        case SDL_KEYDOWN:
            return !event.key.repeat && IsForNextFrame(KeyOf(event.key.keysym.sym));  // a held key must not pile up
        case SDL_TEXTINPUT:
            // Text moves no focus itself, so only what came before it can make it wait.
            return IsForNextFrame(Key::None);
        default:
            return false;
    }
}

static void Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            snapshot.quit = true;
            break;
        case SDL_WINDOWEVENT:
            TakeWindowEvent(event.window);
            break;
        case SDL_MOUSEMOTION:
            snapshot.mouse.position = FromWindow(float(event.motion.x), float(event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            TakeButton(event.button);
            break;
        case SDL_MOUSEWHEEL:
            // Wheels can report parts of a notch and send several events per frame, so the exact
            // values are summed.
            snapshot.mouse.wheel += Vec2(event.wheel.preciseX, event.wheel.preciseY);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            TakeKey(event.key);
            break;
        case SDL_TEXTINPUT:
            // Letters arrive apart from their key and are copied, since the event's buffer is
            // reused for the next one.
            snapshot.keyboard.strokes.push_back({Key::None, event.text.text});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            TakeFinger(event.tfinger);
            break;
        default:
            break;
    }
}

// Clears only what happened in the last frame. What lasts is kept: held keys and buttons,
// positions, focus, pause and fingers still down.
static void ForgetLastFrame() {
    snapshot.quit = false;
    for (ButtonState* button : {&snapshot.mouse.left, &snapshot.mouse.right, &snapshot.mouse.middle}) {
        button->pressed = button->released = false;
    }
    snapshot.mouse.wheel = Vec2(0);
    snapshot.keyboard.pressed.reset();
    snapshot.keyboard.released.reset();
    snapshot.keyboard.strokes.clear();
    std::erase_if(snapshot.touches, [](const Touch& touch) { return touch.released; });
    for (Touch& touch : snapshot.touches) {
        touch.pressed = false;
        touch.movement = Vec2(0);
    }
}

static bool HasTouchscreen() {
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT) return true;
    }
    return false;
}

// SDL_PEEKEVENT leaves the event in the queue, SDL_GETEVENT takes it out. An empty queue and an
// error both give false. This call fetches nothing from the system, which is why ReadInput pumps
// first.
static bool NextEvent(SDL_eventaction action, SDL_Event& event) {
    return SDL_PeepEvents(&event, 1, action, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1;
}

void ReadInput() {
    // Comes before the look for a window, or the last presses would stay set for as long as there
    // is none.
    ForgetLastFrame();
    if (!HasWindow()) return;
    const Vec2 before = snapshot.mouse.position;
    const bool hadMouse = snapshot.mouse.present;
    SDL_PumpEvents();
    // Must be set before any event is taken, since window and finger places are converted with it.
    snapshot.screenSize = WindowSize();
    snapshot.mouse.present = snapshot.keyboard.present = HasDisplay();
    snapshot.hasTouchscreen = HasTouchscreen();
    SDL_Event event;
    // After ForgetLastFrame no press, release or stroke is left that could make the first event
    // wait. So each call takes at least one if there is one, and the queue can't get stuck.
    while (NextEvent(SDL_PEEKEVENT, event) && !IsForNextFrame(event)) {
        NextEvent(SDL_GETEVENT, event);
        Take(event);
    }
    // In the first frame with a mouse the old position means nothing, and the jump from it would
    // look like a movement.
    snapshot.mouse.movement = hadMouse ? snapshot.mouse.position - before : Vec2(0);
}
