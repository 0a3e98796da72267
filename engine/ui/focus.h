#pragma once

class SceneObject;

// The keyboard's side of the events: see events.h.
void FocusByPress(SceneObject* over);
void UpdateKeyboard();
