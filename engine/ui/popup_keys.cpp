#include "engine/ui/popup_keys.h"

#include "engine/core/world.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(PopupKeys, FIELD(escape), FIELD(first), OPEN_TO_CONTENT);

static int lastChange = -1;
int LastPopupChange() { return lastChange; }

void PopupKeys::OnEnable() {
    lastChange = FrameNumber();
    before = FocusedObject();
    SetFocus(object);
    if (first && !Input().hasTouchscreen) StartRoutine(BeginAtFirst());
}

// It comes to life after its popup.
Routine PopupKeys::BeginAtFirst() {
    co_await NextFrame();
    if (first && FocusedObject() == object) SetFocus(first);
}

void PopupKeys::OnDisable() {
    lastChange = FrameNumber();
    if (IsSceneUnloading()) return;
    const SceneObject* focused = FocusedObject();
    if (!focused || focused->IsBelow(object)) SetFocus(before);
}

void PopupKeys::OnCancel() {
    if (escape && escape->IsUsable()) escape->Click();
}
