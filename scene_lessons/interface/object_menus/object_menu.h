#pragma once
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/camera_input/rig/target_behaviour.h"

class MOMenuManager;

// An entry of an object's menu.
class MOMenu : public Component {
public:
    virtual bool IsShowing() const = 0;
    virtual void SetManager(MOMenuManager* manager) = 0;
    virtual void ToggleButtonsShowing(bool showing) = 0;
};

// The panel with an object's menu entries.
class MOMenuHandler : public Component {
public:
    virtual void Initialize() = 0;
    virtual void AddMenu(MOMenu* menu) = 0;
    virtual void MenuBeingOpened(MOMenu* menu) = 0;  // the others close
    virtual void ToggleMenusShowing() = 0;
    virtual void ToggleMenusShowing(bool show) = 0;
    virtual void CloseMenus() = 0;
};

// Opens the object's menu while the camera has the object selected.
class MOMenuManager : public MCTargetBehaviour {
public:
    enum MenuType { Vertical, Radial };
    MenuType type = Vertical;
    std::vector<Ref<MOMenu>> menus;  // the entries that it has from its first opening on

    int Priority() const override { return 0; }
    void Selected(MCam* cam) override;
    void Unselected(MCam* cam) override;

    void InitializeMenus();
    void AddMenu(MOMenu* menu);
    void MenuBeingOpened(MOMenu* menu);
    void ToggleMenusShowing();
    void ToggleMenusShowing(bool show);

private:
    Ref<MOMenuHandler> myHandler;
    bool initialized = false;
};
ENUM_NAMES(MOMenuManager::MenuType, Vertical, Radial)

// A panel beside the side panel, with the object's name and its entries below each other.
class MOVerticalMenuHandler : public MOMenuHandler {
public:
    float tweenTime = 0.3f;

    void Initialize() override;
    void AddMenu(MOMenu* menu) override;
    void MenuBeingOpened(MOMenu* menu) override;
    void ToggleMenusShowing() override { ToggleMenusShowing(!showingMenus); }
    void ToggleMenusShowing(bool show) override;
    void CloseMenus() override;
    void ShowSubmenus(bool show);

    void OnDisable() override;

private:
    void CloseEntries(const MOMenu* but = nullptr);
    void SetUsable(bool usable);
    Routine FadePanel();
    Routine ScaleEntries();
    void EndEntries();

    std::vector<Ref<MOMenu>> myMenus;
    std::vector<Ref<RectTransform>> myMenusTransforms;
    Ref<SceneObject> menuHolder, menuIcon;
    Ref<RectTransform> menusParent;
    Ref<TextGraphic> objNameText;
    Ref<CanvasGroup> myCanvasGroup;
    Ref<Toggle> panelToggle;
    float tween = -1, submenuTween = -1;  // seconds left
    bool showingMenus = false, showingSubMenus = false;
    RoutineHandle fade, scaling;
};

// An entry with a row of buttons that opens beside it.
class MOMenuHorizontal : public MOMenu {
public:
    using Place = RectTransform;

    float tweenTime = 0.25f;

    bool IsShowing() const override { return showingBtns; }
    void SetManager(MOMenuManager* manager) override;
    void ToggleButtonsShowing(bool showing) override;

    void OnDisable() override;

private:
    Routine ScaleButtons();
    void EndScaling();

    Ref<MOMenuManager> myManager;
    Ref<RectTransform> buttonsHolder;
    std::vector<Ref<SceneObject>> myBtns;
    Ref<Toggle> myToggle;
    bool showingBtns = false;
    float tween = -1;
    RoutineHandle scaling;
};

// An entry that is a button of its own.
class MOMenuSingleButton : public MOMenu {
public:
    using Place = RectTransform;

    bool IsShowing() const override { return false; }
    void SetManager(MOMenuManager*) override {}
    void ToggleButtonsShowing(bool) override {}
};

// The icon and the ground of a menu's button.
class MOMenuButton : public Component {
public:
    using Place = RectTransform;

    Ref<Image> icon, backgroud;

    void SetIconSprite(std::shared_ptr<Sprite> sprite);
    void SetBackgroundSprite(std::shared_ptr<Sprite> sprite);
    void SetIconColor(Color color);
    void SetBackgroundColor(Color color);
};

// Knows the menus of a scene that were opened: one is open at a time.
class MOSceneMenus : public Component {
public:
    static MOSceneMenus* Instance();  // made on first use
    static void OpeningObjectMenu(MOMenuHandler* menu);

private:
    std::vector<Ref<MOMenuHandler>> menus;
    static Ref<MOSceneMenus> _instance;
};
