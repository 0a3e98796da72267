#pragma once
#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"

// Keys by what is printed on them, not by their place.
enum class Key : uint8_t {
    None,
    // clang-format off
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Enter, Escape, Tab, Space, Backspace, Delete, Insert,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftCommand, RightCommand,
    Plus, Minus, Equals, Comma, Period, Slash,
    // clang-format on
    Count
};
std::string_view EnumNames(const Key*);

// A press and its release can fall into one frame: then both are set and `held` is not.
struct ButtonState {
    bool held = false, pressed = false, released = false;
};

struct MouseInput {
    bool present = false;
    Vec2 position{0};  // pixels from the lower left
    Vec2 movement{0};  // since the last frame
    ButtonState left, right, middle;
    Vec2 wheel{0};  // notches; up and right are positive
};

struct Touch {
    int64_t id = 0;
    Vec2 start{0}, position{0}, movement{0};
    bool pressed = false, released = false;  // in this frame, the only one that shows a released touch
};

// What text fields read: a piece of typed text, or a key pressed or repeated.
struct KeyStroke {
    Key key = Key::None;
    std::string text;  // UTF-8; empty for a key
    bool shift = false, control = false, alt = false;
};

struct KeyboardInput {
    using Keys = std::bitset<size_t(Key::Count)>;

    bool present = false;
    Keys held, pressed, released;
    std::vector<KeyStroke> strokes;  // in the order they came

    bool Held(Key key) const { return held[size_t(key)]; }
    bool Pressed(Key key) const { return pressed[size_t(key)]; }
    bool Released(Key key) const { return released[size_t(key)]; }
};

// All that a frame knows of the user. Plain values, so that a test can make them up.
struct InputSnapshot {
    Int2 screenSize{0};  // pixels
    MouseInput mouse;
    bool hasTouchscreen = false;
    std::vector<Touch> touches;  // they make no mouse input
    KeyboardInput keyboard;
    bool focused = true;
    bool paused = false;  // out of sight, such as minimised
    bool quit = false;    // the user closed the window
};

const InputSnapshot& Input();
void SetInput(InputSnapshot snapshot);
void ReadInput();  // takes what the window got since the last call; once a frame
