#pragma once
#include "engine/ui/toggle.h"

// The menu of scene lessons: the way home, what stands over the scene, size of the window, about, quit. It is made from
// the style's template "ConfigMenu" when it is first asked for.
class ConfigMenu : public Component {
public:
    static constexpr int screenWidths[] = {800, 1024, 1280, 1360, 1440, 1680, 1920};
    static constexpr int screenHeights[] = {600, 768, 800, 768, 900, 1050, 1080};

    static ConfigMenu* Instance();

    static void ShowConfigMenu();
    static void HideConfigMenu();
    static bool IsShowingMenu();
    static void ToggleConfigMenu() { IsShowingMenu() ? HideConfigMenu() : ShowConfigMenu(); }
    static void UserRequestedToQuit();
    static void ShowAboutPanel();

    void ResolultionSelectionSetup(SceneObject* panel);
    void LanguageSelectionSetup(SceneObject* panel);
    void ControlsSelectionSetup(SceneObject* controlsSelection);

    void UserToggledFullscreen(bool fullscreen);
    void ConfirmFullscreenChange(bool fullscreen);
    void UserSelectedResolution(bool selected, Toggle* toggle, int width, int height);
    void ConfirmResolutionChange(int width, int height);

    // How the language was chosen once. QelTranslator does it now.
    void LanguageSetTo(int chosen, Toggle* checkbox);
    void CancelLanguageChange(Toggle* checkbox);
    void ConfirmLanguageChange(int chosen);

    void Initialize();

private:
    void SetUpResolution(Toggle* toggle, int width, int height);
    Routine Appear();
    void BackClicked();

    Ref<SceneObject> configMenu;
    Ref<Toggle> currentLanguageToggle, fullscreenToggle;
    float shownAt = 0;  // real time
    static Ref<ConfigMenu> instance;
};
