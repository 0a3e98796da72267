#include "engine/ui/popup_keys.h"

#include "engine/core/world.h"

REGISTER_COMPONENT(PopupKeys, FIELD(escape), OPEN_TO_CONTENT);

void PopupKeys::OnEnable() {
    before = FocusedObject();
    SetFocus(object);
}

void PopupKeys::OnDisable() {
    if (IsSceneUnloading()) return;
    const SceneObject* focused = FocusedObject();
    if (!focused || focused->IsBelow(object)) SetFocus(before);
}

void PopupKeys::OnCancel() {
    if (escape && escape->IsUsable()) escape->Click();
}
