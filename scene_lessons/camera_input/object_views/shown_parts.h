#pragma once
#include "scene_lessons/camera_input/object_views/model_view.h"

// Shows a model whole, or cut open: children named "...cutted..." take the place of "...whole..." and "...mesh...".
class MOShowCutted : public MOMenuBehaviour {
public:
    std::vector<Ref<SceneObject>> cutted, whole;
    bool addCuttedAutomatically = true;  // children by their names
    bool addMeshAsWhole = true;
    bool isCutted = false, showingCutted = false;
    Event<> onCut, onWhole;  // for menus that say how it is shown

    void ShowCutted() { Show(true); }
    void ShowWhole() { Show(false); }
    void ToggleShowingCutted() { Show(!showingCutted); }
    void Show(bool cutOpen);
    void FindEm();  // once

    void OnCreate() override;

private:
    bool FindParts();
};

// Shows and hides some parts of a model together.
class MOToggleActive : public Component {
public:
    std::vector<Ref<SceneObject>> togglingObjects;
    bool startsOn = true;
    bool ignoreGroups = false;  // parts at any depth, else direct children only
    bool getMeshes = true, getCuts = true, getHighlights = true;  // those named "mesh", "cutted", "highlight"

    void Show() { SetParts(true); }
    void Hide() { SetParts(false); }

    void OnCreate() override;

private:
    void SetParts(bool active);
};
