/*
 * Opens a panel with an object's name and menu entries while the camera has that object selected.
 * Selection hands the waiting entries to a handler, built on first need, and shows its panel; the
 * scene-wide list then closes the other menus. An entry that opens its buttons reports through the
 * manager to the handler, which shuts the neighbours. Routines count a remaining time down, and
 * the show flags, set before a routine starts, decide its direction and end state.
 */
#include "scene_lessons/interface/object_menus/object_menu.h"

#include <algorithm>
#include <cmath>

#include "engine/core/text.h"
#include "engine/core/world.h"
#include "scene_lessons/camera_input/object_views/display_name.h"
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/object_menus/info_window.h"

REGISTER_COMPONENT(MOMenuManager, BASE(MCTargetBehaviour), FIELD(type), FIELD(menus), METHOD(InitializeMenus), METHOD(AddMenu),
                   OVERLOAD(ToggleMenusShowing), OVERLOAD(ToggleMenusShowing, bool));
REGISTER_COMPONENT(MOVerticalMenuHandler);
REGISTER_COMPONENT(MOMenuHorizontal, METHOD(SetManager), METHOD(ToggleButtonsShowing));
REGISTER_COMPONENT(MOMenuSingleButton);
REGISTER_COMPONENT(MOMenuButton, FIELD(icon), FIELD(backgroud));
REGISTER_COMPONENT(MOSceneMenus);

// ---- the object's menu ----

void MOMenuManager::InitializeMenus() {
    // The flag is set for a type other than Vertical too. Such a manager gets no handler, and the
    // calls it would pass on do nothing.
    if (std::exchange(initialized, true) || type != Vertical) return;
    myHandler = Add<MOVerticalMenuHandler>();
    myHandler->Initialize();
}

void MOMenuManager::AddMenu(MOMenu* menu) {
    InitializeMenus();
    if (myHandler && menu) myHandler->AddMenu(menu);
}

// The side panel, which the menu hangs on, is there by then.
void MOMenuManager::Selected(MCam*) {
    // Taking the list out leaves menus empty, so a second selection adds nothing twice. SetManager
    // comes first, so an entry has collected and shrunk its buttons before it joins the panel.
    for (const auto& menu : std::exchange(menus, {})) {
        if (!menu) continue;
        menu->SetManager(this);
        AddMenu(menu);
    }
    ToggleMenusShowing(true);
}
void MOMenuManager::Unselected(MCam*) { ToggleMenusShowing(false); }

void MOMenuManager::MenuBeingOpened(MOMenu* menu) {
    if (myHandler) myHandler->MenuBeingOpened(menu);
}
void MOMenuManager::ToggleMenusShowing() {
    if (myHandler) myHandler->ToggleMenusShowing();
}
void MOMenuManager::ToggleMenusShowing(bool show) {
    if (myHandler) myHandler->ToggleMenusShowing(show);
}

// ---- its panel ----

void MOVerticalMenuHandler::Initialize() {
    RectTransform* edge = LessonInterface::Get().SidePanelEdge();
    // The panel is no child of the menu's object, so switching that object off doesn't hide it;
    // OnDisable has to do that.
    menuHolder = CopyOfStyleTemplate("VerticalMOMenuHolder", edge ? edge->object : nullptr);
    if (!menuHolder) return;
    menuHolder->SetName(object->Name() + " Menus");
    for (SceneObject* part : menuHolder->BelowWithInactive()) {
        if (part->Name() == "MenusHolder") menusParent = part->Get<RectTransform>();
        if (part->Name() == "ObjectName") objNameText = part->Get<TextGraphic>();
        if (part->Name() == "MenuIcon") menuIcon = part;
    }
    panelToggle = menuHolder->GetBelowWithInactive<Toggle>();
    // ShowSubmenus in turn sets this toggle. Its check for an unchanged state ends the circle.
    if (panelToggle) panelToggle->onChange.Add(this, &MOVerticalMenuHandler::ShowSubmenus);
    auto* name = Get<MODisplayName>();
    if (name && objNameText) objNameText->SetText(name->GetDisplayName());
    myCanvasGroup = menuHolder->GetOrAdd<CanvasGroup>();
    if (menusParent) menusParent->object->SetActive(false);
    menuHolder->SetActive(false);
}

// An entry without a RectTransform is left out. One added while the entries are open is visible at
// once. The number is taken after the push, so the first Entry becomes Entry(1).
void MOVerticalMenuHandler::AddMenu(MOMenu* menu) {
    auto* box = menu->Get<RectTransform>();
    if (!box || !menusParent) return;
    myMenus.push_back(menu);
    myMenusTransforms.push_back(box);
    box->SetLocalScale(Vec3(showingSubMenus ? 1 : 0));
    menu->object->SetParent(menusParent->object);
    menu->object->SetName(Concat(menu->object->Name(), '(', myMenus.size(), ')'));
}

// Without an argument no entry is spared. The loop runs over a copy, so a change to myMenus during
// the calls can't upset it.
void MOVerticalMenuHandler::CloseEntries(const MOMenu* but) {
    for (const auto& menu : std::vector(myMenus)) {
        if (menu && menu.Get() != but && menu->IsShowing()) menu->ToggleButtonsShowing(false);
    }
}

void MOVerticalMenuHandler::MenuBeingOpened(MOMenu* menu) { CloseEntries(menu); }

void MOVerticalMenuHandler::SetUsable(bool usable) {
    if (!myCanvasGroup) return;
    myCanvasGroup->SetInteractable(usable);
    myCanvasGroup->SetBlocksPointer(usable);
}

void MOVerticalMenuHandler::ToggleMenusShowing(bool show) {
    if (show == showingMenus || !menuHolder) return;
    if (show) {
        if (menuIcon) menuIcon->SetActive(!myMenus.empty());
        if (panelToggle) panelToggle->SetInteractable(!myMenus.empty());
        // The others close before this panel is activated, and their info window is hidden by
        // then.
        MOSceneMenus::OpeningObjectMenu(this);
        menuHolder->SetActive(true);
        myCanvasGroup->SetAlpha(0);
    }
    showingMenus = show;
    if (!show) ShowSubmenus(false);
    SetUsable(false);
    tween = tweenTime;
    // Two routines at once would both take time off tween and end the fade too soon.
    fade.Stop();
    if (object->IsActive()) fade = StartRoutine(FadePanel());
}

void MOVerticalMenuHandler::CloseMenus() {
    if (!showingMenus) return;
    ToggleMenusShowing();
    MOInfoWindowManager::HideWindow();
}

Routine MOVerticalMenuHandler::FadePanel() {
    while (tween > 0 && myCanvasGroup) {
        tween -= FrameTime();
        // A sine bends the even way into a soft start and end. With 0.075 of 0.3 seconds gone, way
        // is 0.25, the angle -45 degrees and eased about 0.15: an opening panel has alpha 0.15, a
        // closing one 0.85. The clamp catches a last frame that takes tween below zero.
        const float way = Clamp01(1 - tween / tweenTime), eased = (std::sin(glm::radians(180 * way - 90)) + 1) / 2;
        myCanvasGroup->SetAlpha(showingMenus ? eased : 1 - eased);
        co_await NextFrame();
    }
    tween = -1;
    if (showingMenus) SetUsable(true);
    if (!showingMenus && menuHolder) menuHolder->SetActive(false);
}

void MOVerticalMenuHandler::ShowSubmenus(bool show) {
    if (show == showingSubMenus || !menusParent) return;
    showingSubMenus = show;
    if (show) {
        // The parent must be active for the entries to be seen growing; on the way back EndEntries
        // switches it off once they have shrunk.
        menusParent->object->SetActive(true);
    } else {
        CloseEntries();
    }
    submenuTween = tweenTime;
    scaling.Stop();
    if (object->IsActive()) scaling = StartRoutine(ScaleEntries());
    if (panelToggle) panelToggle->SetOn(show);
}

Routine MOVerticalMenuHandler::ScaleEntries() {
    while (submenuTween > 0) {
        submenuTween -= FrameTime();
        const float way = Clamp01(1 - submenuTween / tweenTime);
        for (const auto& entry : myMenusTransforms) {
            if (entry) entry->SetLocalScale(Vec3(showingSubMenus ? way : 1 - way));
        }
        co_await NextFrame();
    }
    EndEntries();
}

void MOVerticalMenuHandler::EndEntries() {
    submenuTween = -1;
    for (const auto& entry : myMenusTransforms) {
        if (entry) entry->SetLocalScale(Vec3(showingSubMenus ? 1 : 0));
    }
    if (!showingSubMenus && menusParent) menusParent->object->SetActive(false);
}

// The object has gone out of sight: nothing may fade any more.
void MOVerticalMenuHandler::OnDisable() {
    if (!IsAppRunning() || IsSceneUnloading() || !menuHolder) return;
    if (showingMenus) MOInfoWindowManager::HideWindow();
    // Cleared before EndEntries, which reads showingSubMenus to choose scale 0 and to switch the
    // parent off.
    showingMenus = showingSubMenus = false;
    CloseEntries();
    tween = -1;
    EndEntries();
    if (panelToggle) panelToggle->SetOnSilently(false);
    if (myCanvasGroup) myCanvasGroup->SetAlpha(0);
    SetUsable(false);
    menuHolder->SetActive(false);
}

// ---- an entry with buttons ----

void MOMenuHorizontal::SetManager(MOMenuManager* manager) {
    myManager = manager;
    myToggle = Get<Toggle>();
    SceneObject* holder = object->FindWithInactive("ButtonsHolder");
    if (!holder) return LogInfo("Could not find some of the menu's required contents! (", object->Name(), ")");
    buttonsHolder = holder->Get<RectTransform>();
    // A second call would list the same children again, so an entry gets its manager once.
    for (SceneObject* button : holder->Children()) {
        myBtns.push_back(button);
        button->transform->SetLocalScale(Vec3(0));
    }
}

void MOMenuHorizontal::ToggleButtonsShowing(bool showing) {
    // There is no check for an unchanged state: the same value again restarts the scaling from its
    // beginning.
    showingBtns = showing;
    if (myToggle) myToggle->SetOn(showing);
    if (showing && buttonsHolder) buttonsHolder->object->SetActive(true);
    if (showing && myManager) myManager->MenuBeingOpened(this);
    tween = tweenTime;
    scaling.Stop();
    if (object->IsActive()) scaling = StartRoutine(ScaleButtons());
}

Routine MOMenuHorizontal::ScaleButtons() {
    while (tween > 0) {
        tween -= FrameTime();
        const float way = Clamp01(1 - tween / tweenTime);
        for (const auto& button : myBtns) {
            if (button) button->transform->SetLocalScale(Vec3(showingBtns ? way : 1 - way));
        }
        co_await NextFrame();
    }
    EndScaling();
}

void MOMenuHorizontal::EndScaling() {
    tween = -1;
    for (const auto& button : myBtns) {
        if (button) button->transform->SetLocalScale(Vec3(showingBtns ? 1 : 0));
    }
    if (!showingBtns && buttonsHolder) buttonsHolder->object->SetActive(false);
}

void MOMenuHorizontal::OnDisable() {
    // A scaling with time left jumps to its end, so no button stays half grown.
    if (tween >= 0) EndScaling();
}

// ---- a button's looks ----

void MOMenuButton::SetIconSprite(std::shared_ptr<Sprite> sprite) {
    if (icon) icon->SetSprite(std::move(sprite));
}
void MOMenuButton::SetBackgroundSprite(std::shared_ptr<Sprite> sprite) {
    if (backgroud) backgroud->SetSprite(std::move(sprite));
}
void MOMenuButton::SetIconColor(Color color) {
    if (icon) icon->SetColor(color);
}
void MOMenuButton::SetBackgroundColor(Color color) {
    if (backgroud) backgroud->SetColor(color);
}

// ---- one menu at a time ----

Ref<MOSceneMenus> MOSceneMenus::_instance;

MOSceneMenus* MOSceneMenus::Instance() {
    if (!_instance) _instance = SceneObject::Create("MOSceneMenus")->Add<MOSceneMenus>();
    return _instance;
}

void MOSceneMenus::OpeningObjectMenu(MOMenuHandler* menu) {
    auto& menus = Instance()->menus;
    std::erase_if(menus, [](const auto& known) { return !known; });
    if (std::ranges::none_of(menus, [menu](const auto& known) { return known.Get() == menu; })) menus.push_back(menu);
    // CloseMenus leads to ToggleMenusShowing(false), which doesn't come back here, so two menus
    // can't go on closing each other.
    for (const auto& other : std::vector(menus)) {
        if (other && other.Get() != menu) other->CloseMenus();
    }
}
