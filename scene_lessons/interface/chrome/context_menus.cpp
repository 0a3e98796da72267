/*
 * Keeps a menu of toggle buttons for each id, made once from templates, and fades them so that one
 * takes the place of another. ShowToogle and HideCurrent move menus through two slots:
 * currentlyShown holds the one in view and tweeningOffGO the one fading out, and MenuOutImmediate
 * empties the second. A click marks the button and then tells the menu's listener. Marking also
 * makes the toggle element ask its window handler to scroll the button into sight.
 */
#include "scene_lessons/interface/chrome/context_menus.h"

#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/screens/content_root.h"
#include "scene_lessons/interface/chrome/interface_parts.h"

REGISTER_COMPONENT(ContextMenuManager);
REGISTER_COMPONENT(ContextMenuWindowHandler, OPEN_TO_CONTENT);
REGISTER_COMPONENT(ContextMenuDefaultToggleElement, FIELD(fontActive), FIELD(fontInactive), FIELD(selectedFeedback), OPEN_TO_CONTENT);

Ref<ContextMenuManager> ContextMenuManager::instance;

ContextMenuManager* ContextMenuManager::Instance() { return PartOfInterface(instance, "ContextMenuManager"); }

// The menus stand on the screen's root, not below it.
void ContextMenuManager::OnDestroy() {
    // When the whole scene goes, the menus are left to that unloading.
    if (IsSceneUnloading()) return;
    for (const auto& [id, menu] : menus) {
        if (menu.object) menu.object->Destroy();
    }
}

// ---- making one ----

void ContextMenuManager::CreateToggleGroup(const std::string& id, const std::vector<ToggleMenuButtonSpec>& btns, ButtonClickListener listener) {
    Instance()->CreateToggle(id, btns, std::move(listener));
}

void ContextMenuManager::CreateToggle(const std::string& id, const std::vector<ToggleMenuButtonSpec>& btns, ButtonClickListener listener) {
    // Creates the entry even if the menu cannot be made below, which is why Find also tests the
    // object.
    Menu& menu = menus[id];
    if (!menu.listener) menu.listener = std::move(listener);  // its former owner may have gone
    // A second call for an id that has its menu keeps the existing buttons; the new list is
    // ignored.
    if (menu.object) return;
    const SceneObject* original = QelResourceManager::GetResource("ContextMenu");
    SceneObject* screen = CanvasManager::GetOverlayCanvasGO();
    // The content root is preferred and the overlay canvas serves when there is none.
    if (SceneObject* root = QelMCManager::ContentObject()) screen = root;
    if (!original || !screen) return LogError("ContextMenuManager: there is no ContextMenu to show");
    menu.object = original->Copy(screen);
    menu.object->SetName("ContextMenu_" + id);
    menu.object->SetActive(false);
    // The entry can outlive its object, so buttons of a destroyed menu are dropped before new ones
    // are added.
    menu.buttons.clear();
    const RectTransform* content = PartNamed(menu.object, "Content");
    for (const auto& description : btns) AddButton(id, menu, content ? content->object : menu.object.Get(), description);
}

void ContextMenuManager::AddButton(const std::string& menuId, Menu& menu, SceneObject* content, const ToggleMenuButtonSpec& description) {
    const SceneObject* original = QelResourceManager::GetResource("ContextMenuToggleBtn");
    if (!original) return;
    SceneObject* made = original->Copy(content);
    // Mark compares this name with the id, so the template must carry its toggle element on this
    // very object.
    made->SetName(description.id);
    menu.buttons.push_back(made->GetBelowWithInactive<ContextMenuToggleElement>());
    if (auto* words = made->GetBelowWithInactive<TextGraphic>()) words->SetText(description.text);
    if (auto* button = made->GetBelowWithInactive<Button>()) {
        // Both ids are captured as copies, because the click comes long after the caller's strings
        // have gone.
        button->onClick.Add(this, [this, menuId, id = description.id] { ButtonOnToggleMenuWasClicked(menuId, id); });
    }
}

ContextMenuManager::Menu* ContextMenuManager::Find(const std::string& id) {
    const auto found = menus.find(id);
    if (found != menus.end() && found->second.object) return &found->second;
    LogError("Tried to show a context menu that was not created: ", id);
    return nullptr;
}

// ---- showing it ----

void ContextMenuManager::Mark(const Menu& menu, const std::string& activeBtnId) {
    for (const auto& button : menu.buttons) {
        if (!button) continue;
        // An empty id matches no button, so it unmarks them all.
        !activeBtnId.empty() && button->object->Name() == activeBtnId ? button->Activate() : button->Deactivate();
    }
}

void ContextMenuManager::ShowToggleGroup(const std::string& id, const std::string& activeBtnId) { Instance()->ShowToogle(id, activeBtnId); }

void ContextMenuManager::ShowToogle(const std::string& id, const std::string& activeBtnId) {
    const Menu* menu = Find(id);
    if (!menu) return;
    // There is room for one leaving menu, so an earlier one is finished at once. If that is the
    // very menu asked for, this also empties currentlyShown, and the menu fades in anew below.
    if (currentlyShown && tweeningOffGO) MenuOutImmediate();
    if (currentlyShown != menu->object) {
        fadeIn.Stop();
        if (currentlyShown) {
            // Set before the routine starts, because TweenMenuOut takes its menu from this slot.
            tweeningOffGO = currentlyShown;
            fadeOut = StartRoutine(TweenMenuOut());
        }
        currentlyShown = menu->object;
        fadeIn = StartRoutine(TweenMenuIn(menu->object));
    }
    // Comes after the fade in has been started, which switches the menu on: a handler that is not
    // running ignores the request to scroll.
    Mark(*menu, activeBtnId);
}

void ContextMenuManager::ResetToggleGroup(const std::string& id, const std::string& activeBtnId) {
    const Menu* menu = Instance()->Find(id);
    // A menu that is not in view keeps its marks; ShowToogle sets them anew in any case.
    if (menu && instance->currentlyShown == menu->object) Mark(*menu, activeBtnId);
}

void ContextMenuManager::HideMenu(const std::string& id) {
    // Uses the field and not Instance(), so that hiding does not create a manager. An unknown id
    // is passed over without a log, unlike in Find.
    if (!instance || IsSceneUnloading()) return;
    const auto menu = instance->menus.find(id);
    if (menu != instance->menus.end() && menu->second.object && instance->currentlyShown == menu->second.object) instance->HideCurrent();
}

void ContextMenuManager::HideCurrent() {
    fadeIn.Stop();
    // Hiding the same menu twice ends its fade here: it is switched off, currentlyShown becomes
    // empty and the next test returns.
    if (tweeningOffGO) MenuOutImmediate();
    if (!currentlyShown) return;
    // The menu stays in currentlyShown too until its fade is over, which tells it from one that
    // was replaced.
    tweeningOffGO = currentlyShown;
    fadeOut = StartRoutine(TweenMenuOut());
}

void ContextMenuManager::MenuOutImmediate() {
    fadeOut.Stop();
    // The slot is emptied first, so it is free even if the menu has been destroyed meanwhile.
    const Ref<SceneObject> menu = std::exchange(tweeningOffGO, nullptr);
    if (!menu) return;
    if (auto* group = menu->Get<CanvasGroup>()) group->SetAlpha(0);
    menu->SetActive(false);
    // True after a plain hide. When another menu has taken the place, currentlyShown already names
    // that one and must stay.
    if (currentlyShown == menu) currentlyShown = nullptr;
}

Routine ContextMenuManager::TweenMenuIn(Ref<SceneObject> menu) {
    menu->SetActive(true);
    const Ref<CanvasGroup> group = menu->Get<CanvasGroup>();
    if (!group) co_return;
    group->SetAlpha(0);
    // Rises evenly with the time passed: with a quarter of the time left, alpha is 0.75. The group
    // is tested after each wait, as the menu may be destroyed during the fade.
    for (float left = totalTweenTime; left > 0;) {
        co_await NextFrame();
        left -= FrameTime();
        if (!group) co_return;
        group->SetAlpha(Clamp01(1 - left / totalTweenTime));
    }
}

Routine ContextMenuManager::TweenMenuOut() {
    const Ref<CanvasGroup> group = tweeningOffGO->Get<CanvasGroup>();
    while (group && group->alpha > 0) {  // from where a fade in has got to
        co_await NextFrame();
        // Falls at the speed of a full fade, so a menu caught at 0.4 is gone after 0.4 of
        // totalTweenTime. The lower bound makes the loop end at exactly 0.
        if (group) group->SetAlpha(std::max(group->alpha - FrameTime() / totalTweenTime, 0.0f));
    }
    MenuOutImmediate();
}

void ContextMenuManager::ButtonOnToggleMenuWasClicked(const std::string& menuId, const std::string& btnID) {
    const Menu* menu = Find(menuId);
    if (!menu) return;
    // Marked before the listener is told, so a listener that marks another button has the last
    // word.
    Mark(*menu, btnID);
    menu->listener(btnID);
}

// ---- its parts ----

void ContextMenuWindowHandler::ElementWasSelected(RectTransform* element) {
    if (!element || !IsRunning()) return;
    // A later choice replaces a scroll still under way, so two routines never pull at the strip.
    scrolling.Stop();
    scrolling = StartRoutine(Show(element));
}

Routine ContextMenuWindowHandler::Show(Ref<RectTransform> element) {
    co_await Frames(3);  // a menu that was just opened has no places yet
    // The button's parent is the strip, and the strip's parent is the window with the ScrollView.
    // Each step is tested, as the button may have gone during the wait.
    const RectTransform* strip = element ? element->ParentRect() : nullptr;
    const RectTransform* window = strip ? strip->ParentRect() : nullptr;
    auto* view = window ? window->Get<ScrollView>() : nullptr;
    // The part of the strip that does not fit; at 0 or less everything is in sight and nothing
    // moves.
    const float hidden = view ? strip->Width() - window->Width() : 0;
    if (hidden <= 0) co_return;
    const float middle = LeftEdgeIn(*strip, *element) + element->Width() / 2;
    // Puts the button in the middle of the window. With a strip of 3000 and a window of 1000, a
    // button centred at 1500 gives (1500 - 500) / 2000 = 0.5. Near the ends the result leaves the
    // range 0 to 1: a centre at 2950 gives 1.225.
    co_await ScrollSideways(view, (middle - window->Width() / 2) / hidden, 0.3f);
}

void ContextMenuDefaultToggleElement::Init() {
    // Show calls this each time, since a button can be marked before anything else has prepared
    // it; the text found the first time ends it early.
    if (myText) return;
    myText = object->GetBelowWithInactive<TextGraphic>();
    myLayout = object->GetOrAdd<LayoutElement>();
    myHandler = object->GetNearest<ContextMenuWindowHandler>();
}

void ContextMenuDefaultToggleElement::OnUpdate() {
    // Leaves room that grows with the letters: a text 100 wide at font size 20 asks for 136.
    if (myText) myLayout->SetPreferredWidth(myText->PreferredWidth() + myText->FontSize() + 16);
}

void ContextMenuDefaultToggleElement::Show(bool active) {
    Init();
    if (selectedFeedback) selectedFeedback->SetActive(active);
    if (myText) myText->SetColor(active ? fontActive : fontInactive);
    // Just the chosen button asks to be scrolled to, so unmarking the others does not move the
    // strip.
    if (active && myHandler) myHandler->ElementWasSelected(static_cast<RectTransform*>(transform));
}
