#pragma once
#include <vector>

#include "engine/ui/button.h"

class RemoteObjectSetupConfig;

// The cover of a lesson that was just opened: what it is about, and the way in.
class InitialLessonPanelGUIHandler : public Component {
public:
    Ref<RichLabel> titleTxt, descriptionTxt;
    Ref<Image> previewImage;
    Ref<Button> startExpBtn, startBtn, leaveExpBtn;
    std::vector<Ref<SceneObject>> tags;             // each seen when the experience has the tag of its name
    std::vector<Ref<SceneObject>> providerLogoGOs;  // the same for its provider

    void Initialize(RemoteObjectSetupConfig* experience, Callback<> onStartListener, Callback<> onLeaveListener);

    void OnUpdate() override;

private:
    Routine StayOnTop();
};
