#pragma once
#include <set>

#include "catalogue/cards/experience_picker.h"
#include "catalogue/packages/remote_object_config.h"

// The picker of packages, for an author to choose a 3D object.
class ObjectSourcePicker : public Component, public ICancel {
public:
    using Choice = Callback<RemoteObjectSetupConfig*>;  // none: closed without a choice

    Ref<SceneObject> emptyFeedback;

    static void ChooseObject(Choice choice);
    void OnCancel() override { Choose(nullptr); }

private:
    void ShowObjects();  // also those that the catalogue learns of meanwhile
    void Choose(RemoteObjectSetupConfig* package);

    Choice choice_;
    std::set<std::string> shown_;
};
