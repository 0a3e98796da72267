/*
 * Holds one SDL window and its OpenGL context in static variables that the functions here share.
 * OpenWindow starts the video system, then makes the window and the context; CloseWindow drops
 * both but leaves the video system running. Without a display SDL's "offscreen" driver takes over,
 * and resizing and full screen are then imitated by swapping the window for another of the wanted
 * size. SDL measures windows in points from the top, while callers use pixels, so PixelDensity
 * converts between them.
 */
#include "engine/platform/window.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "engine/core/log.h"

static constexpr Int2 kUnseenScreen{1920, 1080};  // what a display would be where there is none

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;
// Not reset by CloseWindow, so a number isn't given twice and holders of OpenGL objects can tell
// that their context is gone.
static int contextsMade = 0;
static bool hasDisplay = false;
// A window in memory has no full screen state of its own to ask for, so it is remembered here.
static bool unseenFullscreen = false;
static Int2 sizeBeforeFullscreen{0};

// Runs once and stays: a driver that is unloaded and loaded again costs time and leaks.
static bool StartVideo() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
    // These two keep SDL from making mouse events out of touches and touches out of mouse events,
    // which would report one action twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    const bool mayHaveDisplay =
        std::getenv("SDL_VIDEODRIVER") || std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    if (!mayHaveDisplay || SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        LogWarning("Window: there is no display, so nobody will see it");
        // The override priority beats an SDL_VIDEODRIVER set in the environment, which would
        // otherwise win over the hint.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    }
    // Asks the driver in use, so "offscreen" chosen through the environment counts as no display
    // too. The string_view makes it compare the letters and not the pointers.
    hasDisplay = SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
    // Holds the OpenGL library loaded beyond the life of a single window.
    return SDL_GL_LoadLibrary(nullptr) == 0;
}

static SDL_Window* MakeWindow(const std::string& title, Int2 size) {
    // SDL reads these attributes while it makes the window and the context, so they must be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

bool OpenWindow(const std::string& title, Int2 size) {
    if (window) return true;
    if (StartVideo()) window = MakeWindow(title, size);
    if (window) context = SDL_GL_CreateContext(window);
    if (context) {
        ++contextsMade;
        SDL_StopTextInput();
        return true;
    }
    // The error is read before CloseWindow, whose SDL calls could replace it. CloseWindow also
    // copes with a window that got no context.
    LogError("Window: can't open one with OpenGL 3.3: ", SDL_GetError());
    CloseWindow();
    return false;
}

void CloseWindow() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
    unseenFullscreen = false;
}

bool HasWindow() {
    return window;
}
int ContextNumber() {
    return context ? contextsMade : 0;
}
bool HasDisplay() {
    return window && hasDisplay;
}

Int2 WindowSize() {
    Int2 size{0};
    if (window) SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return size;
}

// A picture in memory keeps the size it was made with, so it needs a new one; the context goes on.
static void ReplaceUnseenWindow(Int2 size) {
    SDL_Window* next = MakeWindow(SDL_GetWindowTitle(window), size);
    if (!next || SDL_GL_MakeCurrent(next, context) != 0) {
        LogError("Window: can't take the size ", size.x, "x", size.y, ": ", SDL_GetError());
        if (next) SDL_DestroyWindow(next);
        return;
    }
    // The old window goes only after the context is current on the new one. After a failure above,
    // `window` still names the old one.
    SDL_DestroyWindow(std::exchange(window, next));
}

void SetWindowSize(Int2 size) {
    size = glm::clamp(size, Int2(1), Int2(kMaxPictureSide));
    // In full screen an equal size is no reason to stop, since full screen must still be left.
    if (!window || (size == WindowSize() && !IsFullscreen())) return;
    unseenFullscreen = false;
    if (!hasDisplay) return ReplaceUnseenWindow(size);
    SDL_SetWindowFullscreen(window, 0);
    // Measured after leaving full screen. SDL wants points: 1600 pixels at a density of 2 are 800
    // points.
    const float density = PixelDensity();
    SDL_SetWindowSize(window, int(std::lround(float(size.x) / density)), int(std::lround(float(size.y) / density)));
}

bool IsFullscreen() {
    return window && (unseenFullscreen || (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP) != 0);
}

void SetFullscreen(bool fullscreen) {
    if (!window || fullscreen == IsFullscreen()) return;
    if (hasDisplay) {
        SDL_SetWindowFullscreen(window, fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    } else if (fullscreen) {
        sizeBeforeFullscreen = WindowSize();
        SetWindowSize(kUnseenScreen);
        // Set last, because SetWindowSize clears it. For the same reason leaving needs no line of
        // its own for it.
        unseenFullscreen = true;
    } else {
        SetWindowSize(sizeBeforeFullscreen);
    }
}

float PixelDensity() {
    if (!window) return 1;
    Int2 points{0};
    SDL_GetWindowSize(window, &points.x, &points.y);
    return points.x > 0 ? float(WindowSize().x) / float(points.x) : 1;
}

std::vector<Int2> ScreenResolutions() {
    if (!HasDisplay()) return {kUnseenScreen};
    std::vector<Int2> sizes;
    const int display = SDL_GetWindowDisplayIndex(window);
    SDL_DisplayMode mode;
    for (int i = SDL_GetNumDisplayModes(display) - 1; i >= 0; --i) {  // the largest comes first here
        if (SDL_GetDisplayMode(display, i, &mode) != 0) continue;
        const Int2 size(mode.w, mode.h);
        // Modes that differ only in their refresh rate share a size, which is listed once.
        if (std::ranges::find(sizes, size) == sizes.end()) sizes.push_back(size);
    }
    return sizes;
}

void SetVerticalSync(int refreshes) {
    // A negative interval would ask SDL for adaptive sync, so it is raised to 0.
    if (window) SDL_GL_SetSwapInterval(std::max(refreshes, 0));
}

void ShowFrame() {
    if (!window) return;
    SDL_GL_SwapWindow(window);
    if (!HasDisplay()) glFinish();  // nothing is swapped then, and what is to be drawn would pile up
}

Picture ReadWindow() {
    if (!window) return {};
    const Int2 size = WindowSize();
    Picture picture(size.x, size.y);
    GLint before = 0;
    // The caller may be drawing into a framebuffer of its own, so its binding is put back after
    // the reading.
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    // Four bytes a pixel make each row a multiple of 4, so no padding gets between the rows.
    // OpenGL gives the lowest row first, as Picture wants it.
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
    for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
    return picture;
}

static std::string ownClipboard;  // where there is no window to share with others

std::string ClipboardText() {
    if (!window) return ownClipboard;
    // SDL hands over the memory, so it is copied and then freed with SDL_free.
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void SetClipboardText(const std::string& text) {
    if (!window) ownClipboard = text;
    SDL_SetClipboardText(text.c_str());
}

void SetTextInput(bool on, Vec2 caret) {
    if (!window) return;
    if (!on) {
        // Stopping drops letters that wait for their frame; the next field may have been typed in already.
        if (!SDL_HasEvent(SDL_TEXTINPUT)) SDL_StopTextInput();
        return;
    }
    const float density = PixelDensity();
    // The caret comes in pixels from the bottom and SDL wants points from the top: with 600 pixels
    // of height, a density of 2 and y = 100, it is (600 - 100) / 2 = 250.
    const SDL_Rect place{int(caret.x / density), int((float(WindowSize().y) - caret.y) / density), 1, 1};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void SetCursor(Cursor cursor) {
    // Indexed by the value of Cursor, so the order must be that of the enum.
    static constexpr SDL_SystemCursor kShapes[] = {
        SDL_SYSTEM_CURSOR_ARROW,  SDL_SYSTEM_CURSOR_HAND,    SDL_SYSTEM_CURSOR_IBEAM, SDL_SYSTEM_CURSOR_SIZEWE,
        SDL_SYSTEM_CURSOR_SIZENS, SDL_SYSTEM_CURSOR_SIZEALL, SDL_SYSTEM_CURSOR_NO,    SDL_SYSTEM_CURSOR_WAIT,
    };
    static SDL_Cursor* cursors[std::size(kShapes)];
    if (!HasDisplay()) return;
    // A reference into the array, so a shape is made at its first use and kept for later calls.
    SDL_Cursor*& made = cursors[size_t(cursor)];
    if (!made) made = SDL_CreateSystemCursor(kShapes[size_t(cursor)]);
    if (made) SDL_SetCursor(made);
}
