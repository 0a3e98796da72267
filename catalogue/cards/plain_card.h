#pragma once
#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"

// A package to try or to choose: it is fetched first, then opened. Its template shows either button.
class ExperienceCardGUIHandler : public Component {
public:
    using Place = RectTransform;

    Ref<RichLabel> titleText, descriptionText;
    Ref<Image> prevImageSprite;
    Ref<SceneObject> downloadBtn, openBtn;
    Ref<Slider> progressSlider;  // seen while it loads
    Ref<RemoteObjectSetupConfig> myConfig;
    Callback<> openActionOverride;  // what Open does, where the card is there for something else

    void Initialize(RemoteObjectSetupConfig* config);
    void RegisterOpenActionOverride(Callback<> action) { openActionOverride = std::move(action); }

    void DownloadRequestedByUser();
    void OpenRequestedByUser();

    void DoneLoading() { ShowButton(); }
    void FailedLoading(const std::string&) { ShowButton(); }
    void LoadingProgress(float progress);
    void DoneLoadingObjToOpen();
    void DoneGettingObj(SceneObject* prefab);

private:
    void ShowTexts();
    void ShowPreview();
    void ShowButton();
    void ShowProgress();
};
