#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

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
