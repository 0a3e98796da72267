/*
 * Opens a 64 x 32 window in memory for each fixture test, pushes made-up SDL events into the queue
 * and checks what the input snapshot says frame by frame. FrameWith stands for one frame: events
 * go in, ReadInput runs, and Input() is looked at. Several tests put more into one frame than it
 * can show and expect the rest in the frames after it, in order. The drawing tests instead clear
 * the window with OpenGL and read its pixels or its size back.
 */
#include "engine/platform/window.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include "engine/core/value_type.h"
#include "engine/platform/input.h"

// Takes y as SDL does, from the top; the snapshot counts from the bottom.
static SDL_Event MouseButton(uint32_t type, int x, int y) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    return event;
}

static SDL_Event MouseMotion(int x, int y) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = x;
    event.motion.y = y;
    return event;
}

// Here x and y are shares of the window from 0 to 1, y from the top: 0.75 of 64 columns is 48.
static SDL_Event Finger(uint32_t type, int64_t id, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
}

static SDL_Event KeyEvent(uint32_t type, SDL_Keycode code, bool repeat = false) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = code;
    event.key.repeat = repeat;
    return event;
}

static SDL_Event TypedText(const char* text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    // The event holds its text in a small array of fixed size, so a longer text would be cut off.
    SDL_strlcpy(event.text.text, text, sizeof event.text.text);
    return event;
}

// Tests keep a part of the returned snapshot by reference and read it again after later frames, so
// they rely on Input() giving the same object.
static const InputSnapshot& FrameWith(std::vector<SDL_Event> events) {
    for (SDL_Event& event : events) SDL_PushEvent(&event);
    ReadInput();
    return Input();
}

class WindowTest : public testing::Test {
protected:
    void SetUp() override {
        // Must come before OpenWindow, which looks at the variable only when it first starts the
        // video system.
        setenv("SDL_VIDEODRIVER", "offscreen", 1);  // a desktop would choose sizes of its own
        ASSERT_TRUE(OpenWindow("test", {64, 32}));
        SetInput({});
        ReadInput();
    }
    void TearDown() override { CloseWindow(); }
};

TEST_F(WindowTest, WhatIsDrawnReadsBackLowestRowFirst) {
    // The first size is the one already open and changes nothing. The others replace the window in
    // memory, and drawing has to work on with the same context.
    for (Int2 size : {Int2(64, 32), Int2(201, 99), Int2(10, 400)}) {
        SetWindowSize(size);
        ASSERT_EQ(WindowSize(), size);
        glViewport(0, 0, size.x, size.y);
        // glClear heeds the scissor, which the round before left on, so without this the blue
        // would reach only a part.
        glDisable(GL_SCISSOR_TEST);
        // Cleared with an opacity of 0, yet expected as 255 below, since ReadWindow gives no
        // opacity.
        glClearColor(0, 0, 1, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        glEnable(GL_SCISSOR_TEST);
        // Colours rows 0 to 4, so row 4 is the last red one and row 5 the first blue one. A
        // flipped or shifted picture fails at this edge.
        glScissor(0, 0, size.x, 5);
        glClearColor(1, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);

        const Picture picture = ReadWindow();
        ASSERT_EQ(Int2(picture.width, picture.height), size);
        const std::vector<uint8_t> red{255, 0, 0, 255}, blue{0, 0, 255, 255};
        EXPECT_EQ(std::vector(picture.At(size.x - 1, 4), picture.At(size.x - 1, 4) + 4), red);
        EXPECT_EQ(std::vector(picture.At(0, 5), picture.At(0, 5) + 4), blue);
        EXPECT_EQ(std::vector(picture.At(size.x - 1, size.y - 1), picture.At(size.x - 1, size.y - 1) + 4), blue);
    }
}

TEST_F(WindowTest, LeavingFullscreenRestoresTheSize) {
    SetFullscreen(true);
    EXPECT_TRUE(IsFullscreen());
    // Without a display the list holds one size, 1920 x 1080, and full screen takes exactly that.
    EXPECT_EQ(WindowSize(), ScreenResolutions().back());
    SetFullscreen(false);
    EXPECT_FALSE(IsFullscreen());
    EXPECT_EQ(WindowSize(), Int2(64, 32));
}

TEST_F(WindowTest, MouseButtonsReportEachChangeForOneFrame) {
    const auto& press = FrameWith({MouseButton(SDL_MOUSEBUTTONDOWN, 3, 0)}).mouse;
    EXPECT_TRUE(press.left.pressed && press.left.held && !press.left.released);
    // Row 0 from the top is row 31 of 32 from the bottom.
    EXPECT_EQ(press.position, Vec2(3, 31)) << "the upper row";

    const auto& hold = FrameWith({}).mouse;
    EXPECT_TRUE(!hold.left.pressed && hold.left.held);

    const auto& release = FrameWith({MouseButton(SDL_MOUSEBUTTONUP, 3, 31)}).mouse;
    EXPECT_TRUE(release.left.released && !release.left.held);
    EXPECT_EQ(release.position, Vec2(3, 0));

    // A click that starts and ends within one frame must not get lost: both changes show, though
    // the button is no longer held.
    const auto& quick = FrameWith({MouseButton(SDL_MOUSEBUTTONDOWN, 1, 1), MouseButton(SDL_MOUSEBUTTONUP, 1, 1)}).mouse;
    EXPECT_TRUE(quick.left.pressed && quick.left.released && !quick.left.held);
}

TEST_F(WindowTest, PressesAndReleasesOfASlowFrameCountWhereTheyHappened) {
    // Seven events for one frame: the press shows first at x = 2, the release a frame later at 40
    // and the second press after that at 50. With one position a frame, a drag would otherwise
    // seem to begin where it ended.
    const auto& mouse = FrameWith({MouseMotion(2, 0), MouseButton(SDL_MOUSEBUTTONDOWN, 2, 0), MouseMotion(30, 0), MouseMotion(40, 0),
                                   MouseButton(SDL_MOUSEBUTTONUP, 40, 0), MouseMotion(50, 0), MouseButton(SDL_MOUSEBUTTONDOWN, 50, 0)})
                            .mouse;
    EXPECT_TRUE(mouse.left.pressed && mouse.left.held);
    EXPECT_EQ(mouse.position.x, 2);
    FrameWith({});
    EXPECT_TRUE(mouse.left.released && !mouse.left.pressed);
    EXPECT_EQ(mouse.position.x, 40);
    FrameWith({});
    EXPECT_TRUE(mouse.left.pressed && !mouse.left.released);
    EXPECT_EQ(mouse.position.x, 50);

    // Lifting the finger and putting it down again under the same id takes three frames, so the
    // first touch's release, at 0.75 * 64 = 48, isn't swallowed by the second touch.
    FrameWith({Finger(SDL_FINGERDOWN, 7, 0, 0.5f), Finger(SDL_FINGERMOTION, 7, 0.5f, 0.5f), Finger(SDL_FINGERUP, 7, 0.75f, 0.5f),
               Finger(SDL_FINGERDOWN, 7, 0, 0.5f)});
    EXPECT_EQ(Input().touches.at(0).position.x, 0);
    FrameWith({});
    ASSERT_EQ(Input().touches.size(), 1u) << "an id is used again";
    EXPECT_TRUE(Input().touches[0].released);
    EXPECT_EQ(Input().touches[0].position.x, 48);
    FrameWith({});
    EXPECT_TRUE(Input().touches.at(0).pressed);
}

TEST_F(WindowTest, TouchesKeepTheirStartAndStayOneFrameAfterTheRelease) {
    FrameWith({Finger(SDL_FINGERDOWN, 7, 0.5f, 0.5f), Finger(SDL_FINGERDOWN, 8, 0, 1)});
    ASSERT_EQ(Input().touches.size(), 2u);
    EXPECT_TRUE(Input().touches[0].pressed);

    FrameWith({Finger(SDL_FINGERMOTION, 7, 0.75f, 0.5f), Finger(SDL_FINGERUP, 7, 0.75f, 0.25f)});
    const Touch moved = Input().touches[0];
    EXPECT_EQ(moved.start, Vec2(32, 16));
    // The release counts as a move too: 0.25 from the top of 32 rows is 24 from the bottom. From
    // the start at (32, 16) this makes a movement of (16, 8).
    EXPECT_EQ(moved.position, Vec2(48, 24));
    EXPECT_EQ(moved.movement, Vec2(16, 8));
    EXPECT_TRUE(moved.released && !moved.pressed);
    EXPECT_FALSE(Input().mouse.left.pressed) << "touches make no mouse input";

    FrameWith({});
    // Finger 7 had its one frame after the release and is gone; finger 8 was not lifted and stays.
    ASSERT_EQ(Input().touches.size(), 1u);
    EXPECT_EQ(Input().touches[0].id, 8);
}

TEST_F(WindowTest, KeysAndTypedTextKeepTheirOrder) {
    const auto& keyboard =
        FrameWith({KeyEvent(SDL_KEYDOWN, SDLK_z), TypedText("ã"), KeyEvent(SDL_KEYDOWN, SDLK_BACKSPACE),
                   KeyEvent(SDL_KEYDOWN, SDLK_BACKSPACE, true), TypedText("b")})
            .keyboard;
    std::string order;
    // A stroke holds either a key or typed text, whose key is None, so "ãNone" is a letter that
    // was typed and "Backspace" a key alone.
    for (const KeyStroke& stroke : keyboard.strokes) order += stroke.text + TypeOf<Key>().ToText(&stroke.key) + " ";
    EXPECT_EQ(order, "Z ãNone Backspace Backspace bNone ");
    EXPECT_TRUE(keyboard.Pressed(Key::Z) && keyboard.Held(Key::Z));

    FrameWith({KeyEvent(SDL_KEYUP, SDLK_z), KeyEvent(SDL_KEYDOWN, SDLK_BACKSPACE, true)});
    EXPECT_TRUE(keyboard.Released(Key::Z) && !keyboard.Held(Key::Z));
    EXPECT_FALSE(keyboard.Pressed(Key::Backspace)) << "a repeat is no new press";
    // The repeated Backspace counts as a stroke, so that holding it goes on deleting; letting go
    // of Z adds none.
    EXPECT_EQ(keyboard.strokes.size(), 1u);
}

TEST_F(WindowTest, LettersOfASlowFrameGoWhereTheyWereTyped) {
    // Sums up one frame in a word: its letters, "Tab" for that key, and "press" at the end if the
    // left button went down.
    const auto typed = [](std::vector<SDL_Event> events) {
        std::string text;
        for (const KeyStroke& stroke : FrameWith(std::move(events)).keyboard.strokes) text += stroke.key == Key::Tab ? "Tab" : stroke.text;
        return text + (Input().mouse.left.pressed ? "press" : "");
    };
    // Only the click shows in the first frame. The letters wait for the next, when the click may
    // have moved the focus to the field they were meant for.
    EXPECT_EQ(typed({MouseButton(SDL_MOUSEBUTTONDOWN, 1, 1), MouseButton(SDL_MOUSEBUTTONUP, 1, 1), TypedText("a"), TypedText("b"),
                     KeyEvent(SDL_KEYDOWN, SDLK_TAB), KeyEvent(SDL_KEYUP, SDLK_TAB), TypedText("c"), MouseButton(SDL_MOUSEBUTTONDOWN, 1, 1)}),
              "press");
    SetTextInput(true);
    // Tab parts the letters too: "ab" belongs to the field before it and "c" to the one after.
    for (const char* next : {"ab", "Tab", "c", "press", ""}) {
        EXPECT_EQ(typed({}), next);
        // Letters are still waiting in some of these rounds, and switching text input off and on
        // must not drop them.
        SetTextInput(false);  // the focus goes from one field to another
        SetTextInput(true);
    }
}

TEST(Key, FilesNameKeysByTheirPrint) {
    const struct {
        const char* text;
        Key key;
    } cases[] = {{"A", Key::A}, {"digit9", Key::Digit9}, {" LeftShift", Key::LeftShift}, {"Slash", Key::Slash}};
    for (const auto& c : cases) {
        // Starts as None, which no case expects, so a key that is left unset shows. The cases
        // include a small first letter and a leading space.
        Key key = Key::None;
        EXPECT_TRUE(TypeOf<Key>().FromText(&key, c.text, nullptr));
        EXPECT_EQ(key, c.key) << c.text;
    }
}
