#pragma once
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "foundation/widgets/swipe_detector.h"

class RemoteObjectSetupConfig;

// The cover of a lesson that was just opened: what it is about, and the way in.
class InitialLessonPanelGUIHandler : public Component {
public:
    Ref<RichLabel> titleTxt, descriptionTxt;
    Ref<Image> previewImage;
    Ref<SceneObject> previewFrame;  // goes where there is no picture
    Ref<Button> startExpBtn, startBtn, leaveExpBtn;
    Ref<SwipperDetector> swipper;
    std::vector<Ref<SceneObject>> tags;             // each seen when the experience has the tag of its name
    std::vector<Ref<SceneObject>> providerLogoGOs;  // the same for its provider

    void Initialize(RemoteObjectSetupConfig* experience, Callback<> onStartListener, Callback<> onLeaveListener);
    void Cover(SceneObject* lesson);  // which can't be seen or used until the panel goes

    void OnUpdate() override;
    void OnDestroy() override;

private:
    Routine StayOnTop();

    Ref<CanvasGroup> covered;
};
