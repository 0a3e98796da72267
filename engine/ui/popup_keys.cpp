/*
 * Moves the focus to the popup's object when it is enabled and remembers who had it. OnDisable
 * gives it back only if nothing, or something below the popup, has it by then.
 */
#include "engine/ui/popup_keys.h"

#include "engine/core/world.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(PopupKeys, FIELD(escape), FIELD(first), OPEN_TO_CONTENT);

static int changes = 0;
int PopupChanges() { return changes; }

void PopupKeys::OnEnable() {
    ++changes;
    before = FocusedObject();
    SetFocus(object);
    if (first && !Input().hasTouchscreen) StartRoutine(BeginAtFirst());
}

// It comes to life after its popup.
Routine PopupKeys::BeginAtFirst() {
    co_await NextFrame();
    // The focus may have moved during that frame; then it stays there.
    if (first && FocusedObject() == object) SetFocus(first);
}

void PopupKeys::OnDisable() {
    ++changes;
    if (IsSceneUnloading()) return;
    const SceneObject* focused = FocusedObject();
    if (!focused || focused->IsBelow(object)) SetFocus(before);
}

void PopupKeys::OnCancel() {
    if (escape && escape->IsUsable()) escape->Click();
}
