#pragma once
#include <string>
#include <vector>

#include "scene_lessons/camera_input/object_views/model_view.h"

// One of several ways to look at a model: what is switched on for it, and what the camera turns to.
struct ViewMode {
    std::string menuName, dictionaryFileName;  // its label: the message, and the file of messages
    Ref<SceneObject> ToSelect;
    std::vector<Ref<SceneObject>> otherActives;
    std::string id;  // given by the menu that offers it

    std::string usingName() const;  // the label in the learner's language
};

// A menu of view modes: what the camera turns to tells it which one is shown.
class IViewModeMenu {
public:
    virtual ~IViewModeMenu() = default;
    virtual void SetItem(SceneObject* selected) = 0;
};

// The view modes of a model, without a menu.
class MOViewMode : public MOMenuBehaviour {
public:
    Ref<SceneObject> fatherObject;  // switched on at the beginning
    std::vector<ViewMode> views;    // the first one is shown at the beginning

    void ShowMode(int groupId);

    void OnCreate() override;
};
