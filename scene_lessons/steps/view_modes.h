#pragma once
#include <string>
#include <vector>

#include "scene_lessons/camera_input/object_views/view_mode.h"
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/framework/step_setup.h"

// Offers several ways to look at a model in a menu below the scene, each with actions of its own.
class SSViewMode : public StepSetupObj, public IViewModeMenu {
public:
    int startingMode = 0;
    std::vector<ViewMode> views;
    std::string commonDictionary;  // for views that name none
    std::string menuID = "Default";  // the menu takes its object's name
    bool hideBottonMenu = false;

    std::string MenuName() const;
    void MenuItemClicked(const std::string& btnId);
    void ShowMode(int index);
    void ShowMode(std::string label);  // every view of that label
    void ResetLast();
    void SetItem(SceneObject* selected) override;  // marks its view, which the camera has selected
    void SetDictios();  // for authors: all views take the common dictionary

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override {}
    void InterruptStep() override { ExitStep(); }
    void OnCreate() override { Prepare(); }

private:
    void Prepare();
    bool HasView(int index) const { return index >= 0 && index < int(views.size()); }

    bool isPrepared = false;
    int lastView = -1;
};
