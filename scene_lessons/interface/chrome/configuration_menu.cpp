/*
 * Builds the configuration menu from its style template, shows and hides it, and turns its toggles
 * into changes of the window or the scene's controls. Initialize binds the sections and hides
 * those that offer no choice on the running platform. Changes of the window go through Ask: the
 * toggle asks, confirming makes the change and opens the scene anew, cancelling puts the toggle
 * back. The controls take effect without asking. If the template cannot be copied, configMenu
 * stays null, and showing, hiding and querying all allow for that.
 */
#include "scene_lessons/interface/chrome/configuration_menu.h"

#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/platform/window.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"
#include "foundation/core/app_identity.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/screens/message_boxes.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/interface/chrome/interface_palette.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/markup/brackets.h"

REGISTER_COMPONENT(ConfigMenu, METHOD(ToggleConfigMenu), METHOD(ShowConfigMenu), METHOD(HideConfigMenu));

Ref<ConfigMenu> ConfigMenu::instance;

ConfigMenu* ConfigMenu::Instance() { return PartOfInterface(instance, "ConfigMenu"); }

// True in the three desktop players; elsewhere the sizes are hidden and never set up.
static bool HasWindowSizes() {
    const Platform platform = RunningPlatform();
    return platform == Platform::WindowsPlayer || platform == Platform::OSXPlayer || platform == Platform::LinuxPlayer;
}

static void SetActive(const std::vector<SceneObject*>& parts, bool active) {
    for (SceneObject* part : parts) part->SetActive(active);
}

void ConfigMenu::Initialize() {
    // The copy is made on the overlay canvas and switched off before anything is bound, so it does
    // not appear until ShowConfigMenu.
    configMenu = CopyOfStyleTemplate("ConfigMenu", CanvasManager::GetOverlayCanvasGO());
    if (!configMenu) return;
    configMenu->SetName("ConfigMenu");
    configMenu->SetActive(false);

    const auto noFiles = [] { LogError("No filebrowser setup yet"); };
    ListenToClicks(configMenu, "SectionBackBtn", {this, &ConfigMenu::BackClicked});
    ListenToClicks(configMenu, "SectionMainIndex", {this, &ZorSceneManager::LoadMainScene});
    ListenToClicks(configMenu, "SectionSave", {this, noFiles});
    ListenToClicks(configMenu, "SectionLoad", {this, noFiles});
    ListenToClicks(configMenu, "SectionAbout", {this, &ConfigMenu::ShowAboutPanel});
    ListenToClicks(configMenu, "SectionQuitApp", {this, &ConfigMenu::UserRequestedToQuit});
    if (RunningPlatform() == Platform::IPhonePlayer) SetActive(PartsNamed(configMenu, "SectionQuitApp"), false);

    // One language leaves nothing to choose, so the section needs at least two.
    const bool hasLanguages = GlobalSettings::supportedLanguages.size() > 1;
    if (!hasLanguages) SetActive(PartsNamed(configMenu, "SectionLanguageSelection"), false);
    if (!HasWindowSizes()) SetActive(PartsNamed(configMenu, "SectionResolutionSelection"), false);
    // The template may hold several parts of one name, so each is set up. The platform is asked
    // again because hiding the section does not keep its panel from being found.
    for (SceneObject* panel : PartsNamed(configMenu, "ResolutionSelection")) {
        if (HasWindowSizes()) ResolultionSelectionSetup(panel);
    }
    for (SceneObject* panel : PartsNamed(configMenu, "LanguageSelection")) {
        if (hasLanguages) LanguageSelectionSetup(panel);
    }
    for (SceneObject* panel : PartsNamed(configMenu, "ControlsConfigure")) ControlsSelectionSetup(panel);
}

// ---- showing it ----

void ConfigMenu::ShowConfigMenu() {
    const auto& menu = Instance()->configMenu;
    if (!menu) return;
    // A call while the menu is open changes nothing. In particular shownAt keeps its time, so
    // repeated calls cannot prolong the span in which BackClicked ignores clicks.
    if (menu->IsActive()) return;
    menu->SetActive(true);
    // Last among its siblings, also behind those added to the canvas since the menu was made.
    menu->MoveToLast();
    instance->shownAt = RealTime();
    instance->StartRoutine(instance->Appear());
}

// Unseen until its first layout has run.
Routine ConfigMenu::Appear() {
    // Held as a Ref and tested again after the wait, since the menu may be destroyed within that
    // frame. Without a group the menu is simply visible at once.
    const Ref<CanvasGroup> group = configMenu->Get<CanvasGroup>();
    if (!group) co_return;
    group->SetAlpha(0);
    co_await NextFrame();
    if (group) group->SetAlpha(1);
}

void ConfigMenu::BackClicked() {
    // The second half of a double click that opened the menu may land on the back button and would
    // close it again. HideConfigMenu itself has no such test, so other callers close it at any
    // time.
    if (!IsSecondClick(shownAt)) HideConfigMenu();
}

void ConfigMenu::HideConfigMenu() {
    if (const auto& menu = Instance()->configMenu) menu->SetActive(false);
}

bool ConfigMenu::IsShowingMenu() {
    const auto& menu = Instance()->configMenu;
    // A menu that could not be made counts as not showing.
    return menu && menu->IsActive();
}

void ConfigMenu::UserRequestedToQuit() { QuitApp(); }

void ConfigMenu::ShowAboutPanel() {
    // The three numbers get different separators: 2, 5 and 1 read "2.5:1" after the translated
    // word.
    const std::string version = Concat(LanguageManager::GetMessage("VERSION"), ": ", GlobalSettings::macroVersion, ".",
                                       GlobalSettings::microVersion, ":", GlobalSettings::miniVersion);
    UIMessager::ShowCustomMessage({LanguageManager::GetMessage("AppNames", "FIELD_" + GlobalSettings::rawAppName(), "Translation"),
                                   SecurityHelper::GetAppDisplayName(), version},
                                  {}, "UIMessageAboutPanel");
}

// ---- changes that open the scene anew ----

static void Ask(const std::string& what, Callback<> confirm, Callback<> cancel) {
    // The ids are put together from the kind of change: "RESOLUTION" gives
    // CHANGE_RESOLUTION_CONFIRM_TITLE and its _TEXT, so a new kind needs both messages. The two
    // buttons share their texts among all kinds.
    const auto text = [](const std::string& id) { return LanguageManager::GetMessage("ConfigMenu", id, "Translation"); };
    UIMessager::ShowOkCancel(text("CHANGE_" + what + "_CONFIRM_TITLE"), text("CHANGE_" + what + "_CONFIRM_TEXT"),
                             text("CHANGE_CONFIRM_BUTTON"), text("CHANGE_CANCEL_BUTTON"), std::move(confirm), std::move(cancel), true);
}

// Loads the scene that is open now once more, so it starts again under the new settings.
static void OpenSceneAnew() { ZorSceneManager::LoadScene(ZorSceneManager::loadedLevelName()); }

void ConfigMenu::ResolultionSelectionSetup(SceneObject* panel) {
    const RectTransform *holder = PartNamed(panel, "ToggleHolder"), *fullscreen = PartNamed(panel, "ResFullscreen");
    fullscreenToggle = fullscreen ? fullscreen->Get<Toggle>() : nullptr;
    if (fullscreenToggle) {
        // Set silently, and before the listener is added, so that showing the present state does
        // not open a question.
        fullscreenToggle->SetOnSilently(IsFullscreen());
        fullscreenToggle->onChange.Add(this, &ConfigMenu::UserToggledFullscreen);
    }
    const std::vector<Int2> sizes = ScreenResolutions();
    // Comes after the full screen toggle, which therefore works even when no list of sizes can be
    // had.
    if (!holder || sizes.empty()) return;
    // Starts at 1, so the grid is measured for one cell more than there are fitting sizes.
    int count = 1;
    for (size_t i = 0; i < std::size(screenWidths); ++i) {
        const int width = screenWidths[i], height = screenHeights[i];
        // The last resolution is taken as the largest, and both sides must fit. On a screen of
        // 1366 by 768, 1360 by 768 is offered but 1280 by 800 is not.
        const bool fits = width <= sizes.back().x && height <= sizes.back().y;
        count += fits;
        for (SceneObject* part : PartsNamed(holder->object, Concat(width, "by", height))) {
            auto* toggle = part->Get<Toggle>();
            // Parts are found by names such as "1280by800". Sizes that are too large, and parts
            // without a toggle, are hidden.
            fits && toggle ? SetUpResolution(toggle, width, height) : part->SetActive(false);
        }
    }
    if (auto* grid = holder->Get<GridGroup>()) {
        // Up to two cells share a row, three to six take three columns, more take four. The screen
        // of 1366 by 768 fits three sizes, so count is 4 and gives three columns; at 1920 by 1080
        // all seven fit, and 8 gives four.
        grid->columns = count <= 2 ? count : count <= 6 ? 3 : 4;
        grid->MarkLayout();
    }
}

void ConfigMenu::SetUpResolution(Toggle* toggle, int width, int height) {
    const bool isCurrent = WindowSize() == Int2(width, height);
    toggle->SetOnSilently(isCurrent);
    // The size in use gets no listener; it is marked, coloured and cannot be clicked. If the
    // window has a size outside the table, every fitting size stays open to choice.
    if (!isCurrent) {
        toggle->onChange.Add(this, [this, toggle, width, height](bool selected) { UserSelectedResolution(selected, toggle, width, height); });
        return;
    }
    toggle->SetInteractable(false);
    if (auto* words = toggle->object->GetBelowWithInactive<TextGraphic>()) words->SetColor(ZorColors::Orange);
}

void ConfigMenu::UserSelectedResolution(bool selected, Toggle* toggle, int width, int height) {
    // Cancelling switches the toggle off, which reports a change again. That one ends here, or it
    // would ask a second time.
    if (!selected) return;
    Ask("RESOLUTION", {this, [this, width, height] { ConfirmResolutionChange(width, height); }}, {toggle, [toggle] { toggle->SetOn(false); }});
}

void ConfigMenu::ConfirmResolutionChange(int width, int height) {
    SetWindowSize({width, height});
    OpenSceneAnew();
}

void ConfigMenu::UserToggledFullscreen(bool fullscreen) {
    // Ends the echo of a cancel. In a window, switching on asks; cancelling sets the toggle off,
    // and this is called with false, which is what the window already is.
    if (fullscreen == IsFullscreen()) return;
    // The toggle is looked up when the answer comes and tested, since it may have gone while the
    // question was open.
    Ask("RESOLUTION", {this, [this, fullscreen] { ConfirmFullscreenChange(fullscreen); }},
        {this, [this, fullscreen] { if (fullscreenToggle) fullscreenToggle->SetOn(!fullscreen); }});
}

void ConfigMenu::ConfirmFullscreenChange(bool fullscreen) {
    const std::vector<Int2> sizes = ScreenResolutions();
    if (fullscreen) {
        SetFullscreen(true);
    } else if (!sizes.empty()) {
        // Leaving full screen gives a window of three quarters of the largest resolution: 1920 by
        // 1080 becomes 1440 by 810.
        SetWindowSize(Int2(Vec2(sizes.back()) * 0.75f));
    }
    OpenSceneAnew();
}

// ---- what stands over the scene ----

void ConfigMenu::ControlsSelectionSetup(SceneObject* controlsSelection) {
    InterfaceInitializer* controls = InterfaceInitializer::Instance();
    // Each wish has a getter and a setter of the same name; the type of this parameter picks the
    // setter that takes a bool.
    const auto bind = [&](const char* name, bool isWanted, void (InterfaceInitializer::*change)(bool)) {
        for (SceneObject* part : PartsNamed(controlsSelection, name)) {
            auto* toggle = part->Get<Toggle>();
            if (!toggle) continue;
            // Silent, so that filling in the present wish does not send it back as a change of the
            // user's.
            toggle->SetOnSilently(isWanted);
            toggle->onChange.Add(controls, change);
        }
    };
    bind("Zoom", controls->UserWantsZoom(), &InterfaceInitializer::UserWantsZoom);
    bind("Navigation", controls->UserWantsController(), &InterfaceInitializer::UserWantsController);
    bind("Laser", controls->UserWantsLaser(), &InterfaceInitializer::UserWantsLaser);
}

// ---- the former choice of a language ----

void ConfigMenu::LanguageSelectionSetup(SceneObject*) {
    LogError("Setting up language through ConfigMenu, this is deprecated. It should all be handled by QelTranslator now.");
}

void ConfigMenu::LanguageSetTo(int chosen, Toggle* checkbox) {
    // Being switched off is no choice, so just a checkbox that is on leads to the question.
    if (!checkbox || !checkbox->IsOn()) return;
    // The former language is unmarked while the question is open; CancelLanguageChange marks it
    // again.
    if (currentLanguageToggle) currentLanguageToggle->SetOn(false);
    Ask("LANGUAGE", {this, [this, chosen] { ConfirmLanguageChange(chosen); }}, {checkbox, [this, checkbox] { CancelLanguageChange(checkbox); }});
}

void ConfigMenu::CancelLanguageChange(Toggle* checkbox) {
    checkbox->SetOn(false);
    if (currentLanguageToggle) currentLanguageToggle->SetOn(true);
}

void ConfigMenu::ConfirmLanguageChange(int) {
    LogError("Trying to change language through old method, should use QelTranslator going forward");
}
