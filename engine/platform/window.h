#pragma once
#include <string>
#include <vector>

#include "engine/platform/picture.h"

// The app's one window, with an OpenGL 3.3 core context that is current on the calling thread. Where there is no
// display it is drawn all the same, in memory. Sizes are pixels.
bool OpenWindow(const std::string& title, Int2 size);  // false with an error in the log; true at once when open
void CloseWindow();
bool HasWindow();
bool HasDisplay();    // false: nobody sees the window
int ContextNumber();  // of the current OpenGL context, 0 without; what lived in an earlier one is gone

Int2 WindowSize();
void SetWindowSize(Int2 size);  // also leaves full screen
bool IsFullscreen();
void SetFullscreen(bool fullscreen);    // at the size of the desktop
float PixelDensity();                   // pixels for one point of the desktop's own measure
std::vector<Int2> ScreenResolutions();  // that the display supports, the largest last

void SetVerticalSync(int refreshes);  // screen refreshes for one frame; 0 shows frames at once
void ShowFrame();                     // what was drawn becomes visible
Picture ReadWindow();                 // what was drawn since the last ShowFrame, without opacity

std::string ClipboardText();
void SetClipboardText(const std::string& text);
void SetTextInput(bool on, Vec2 caret = Vec2(0));  // while a text field has the focus; opens screen keyboards

enum class Cursor { Arrow, Hand, Text, ResizeHorizontal, ResizeVertical, ResizeBoth, Forbidden, Wait };
void SetCursor(Cursor cursor);
