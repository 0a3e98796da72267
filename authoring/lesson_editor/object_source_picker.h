#pragma once
#include <set>

#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// The catalogue's 3D objects, for an author to choose one.
class ExperiencePickerGUIHandler : public Component, public ICancel {
public:
    using Choice = Callback<RemoteObjectSetupConfig*>;  // none: closed without a choice

    Ref<TextGraphic> titleText;
    Ref<SceneObject> experienceCardPrefab;  // hidden
    Ref<SceneObject> emptyFeedback;
    Ref<Button> closeButton;

    static void ChooseObject(Choice choice);
    void OnCancel() override { Choose(nullptr); }

private:
    void ShowObjects();  // also those that the catalogue learns of meanwhile
    void Choose(RemoteObjectSetupConfig* package);

    Choice choice_;
    std::set<std::string> shown_;
};
