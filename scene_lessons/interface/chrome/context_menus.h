#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"
#include "scene_lessons/framework/lesson_interface.h"

// A button of a context menu; its template says how it shows that it is the active one.
class ContextMenuToggleElement : public Component {
public:
    using Place = RectTransform;
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
};

// Small choices that a step or a simulation offers in a strip over the scene, such as how a model is seen. One is shown
// at a time. Its owner makes the menu once, shows it while it is needed, and is told what the learner has chosen:
//
//   ContextMenuManager::CreateToggleGroup("cut", {{"whole", "Whole"}, {"open", "Cut open"}}, {this, &CutSwitch::Choose});
//   ContextMenuManager::ShowToggleGroup("cut", "whole");
class ContextMenuManager : public Component {
public:
    using ButtonClickListener = Callback<const std::string&>;  // gets the button's id
    static constexpr float totalTweenTime = 0.3f;

    static ContextMenuManager* Instance();

    static void CreateToggleGroup(const std::string& id, const std::vector<ToggleMenuButtonSpec>& btns, ButtonClickListener listener = {});
    static void ShowToggleGroup(const std::string& id, const std::string& activeBtnId = "");  // "": none is active
    static void ResetToggleGroup(const std::string& id, const std::string& activeBtnId);      // only while it is shown
    static void HideMenu(const std::string& id);                                              // the same

    void Initialize() {}
    void OnDestroy() override;

private:
    struct Menu {
        Ref<SceneObject> object;
        std::vector<Ref<ContextMenuToggleElement>> buttons;
        ButtonClickListener listener;
    };
    void CreateToggle(const std::string& id, const std::vector<ToggleMenuButtonSpec>& btns, ButtonClickListener listener);
    void AddButton(const std::string& menuId, Menu& menu, SceneObject* content, const ToggleMenuButtonSpec& description);
    Menu* Find(const std::string& id);  // an error in the log where it was never made
    void ShowToogle(const std::string& id, const std::string& activeBtnId);
    static void Mark(const Menu& menu, const std::string& activeBtnId);
    void HideCurrent();
    void MenuOutImmediate();
    void ButtonOnToggleMenuWasClicked(const std::string& menuId, const std::string& btnID);
    Routine TweenMenuIn(Ref<SceneObject> menu);
    Routine TweenMenuOut();

    std::map<std::string, Menu> menus;
    Ref<SceneObject> currentlyShown, tweeningOffGO;
    RoutineHandle fadeIn, fadeOut;
    static Ref<ContextMenuManager> instance;
};

// On the menu's root: brings the chosen button of a long strip into sight.
class ContextMenuWindowHandler : public Component {
public:
    using Place = RectTransform;
    void ElementWasSelected(RectTransform* element);

private:
    Routine Show(Ref<RectTransform> element);
    RoutineHandle scrolling;
};

class ContextMenuDefaultToggleElement : public ContextMenuToggleElement {
public:
    Color fontActive, fontInactive;
    Ref<SceneObject> selectedFeedback;  // seen while it is the active one

    void Activate() override { Show(true); }
    void Deactivate() override { Show(false); }
    void OnStart() override { Init(); }
    void OnUpdate() override;

private:
    void Init();
    void Show(bool active);

    Ref<TextGraphic> myText;
    Ref<LayoutElement> myLayout;
    Ref<ContextMenuWindowHandler> myHandler;
};
