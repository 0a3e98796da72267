/*
 * Drives the context menus by hand: while left Shift is held, single keys make, show or hide two
 * groups of five buttons, and a click on one of the buttons goes to the log. C has to come before
 * Q and W, because showing looks up a group by the id under which it was made. The tip at the end
 * enters itself with the manager of tips as soon as it is created.
 */
#include "scene_lessons/interface/chrome/development.h"

#include "engine/platform/input.h"
#include "scene_lessons/interface/chrome/context_menus.h"
#include "scene_lessons/interface/chrome/interactive_tips.h"

REGISTER_COMPONENT(ContextMenuManagerUser);
REGISTER_COMPONENT(DebuggerInteractiveTip);

static void MakeMenus(ContextMenuManagerUser* owner) {
    const ContextMenuManager::ButtonClickListener tell(owner, [](const std::string& id) { LogInfo("My button ", id, " was clicked"); });
    std::vector<ToggleMenuButtonSpec> first, second;
    for (int i = 1; i <= 5; ++i) {
        // For i = 3 the first group gets the id "3" with the caption "Btn 3". The second gets
        // "s3", so the ids differ between the groups and the log tells which menu was clicked.
        first.push_back({Concat(i), Concat("Btn ", i)});
        second.push_back({Concat("s", i), Concat("Other one ", i)});
    }
    ContextMenuManager::CreateToggleGroup("MenuID1", first, tell);
    ContextMenuManager::CreateToggleGroup("MenuID2", second, tell);
}

void ContextMenuManagerUser::OnUpdate() {
    const KeyboardInput& keys = Input().keyboard;
    const auto isPressed = [&](Key key) { return keys.pressed[size_t(key)]; };
    if (!keys.held[size_t(Key::LeftShift)]) return;
    if (isPressed(Key::C)) MakeMenus(this);
    if (isPressed(Key::Q)) ContextMenuManager::ShowToggleGroup("MenuID1", "3");
    if (isPressed(Key::W)) ContextMenuManager::ShowToggleGroup("MenuID2", "s1");
    if (!isPressed(Key::H)) return;
    ContextMenuManager::HideMenu("MenuID1");
    ContextMenuManager::HideMenu("MenuID2");
}

void DebuggerInteractiveTip::OnCreate() { InteractivityManager::Register(this); }
