#pragma once
#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/image.h"

// The preview picture of a package. It is read beside the frames once it comes into sight, kept only as large as its
// place, and let go when many others were seen since: hundreds of them cost little.
class PackagePicture : public Image {
public:
    void Show(RemoteObjectSetupConfig* package, Ref<SceneObject> waitingFeedback);
    void Paint(Painter& painter) override;
    void OnDisable() override;

    static constexpr size_t kMostHeld = 64;

private:
    Routine Read();
    void Hold(std::shared_ptr<Sprite> picture);
    void LetGo();

    Ref<RemoteObjectSetupConfig> package_;
    Ref<SceneObject> waiting_;  // hidden once there is a picture
    int shownVersion_ = -1;
    RoutineHandle reading_;
};

// Nothing when the package has no preview yet. The place may be a PackagePicture or any other image.
void ShowPreviewOf(RemoteObjectSetupConfig* package, const Ref<Image>& place, const Ref<SceneObject>& waitingFeedback);
