#pragma once
#include "engine/core/callback.h"

// Called in place of the end when the window is closed: whoever has something unsaved sets it, asks the author, and then
// quits the app.
Callback<>& InsteadOfClosing();
