#pragma once
#include "engine/platform/picture.h"

// Many pictures are black or white where they are clear. Smoothing would carry that into visible edges as a rim, so
// such pixels take the colour of what is near them.
bool HasClearPixels(const Picture& picture);
void FillClearPixels(Picture& picture);
