#pragma once
#include <string>
#include <vector>

#include "catalogue/bundles/bundle.h"
#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class QelMCBundleGroupUIHandler;

// Fetches, updates and opens one bundle of the older list. Its animator shows how the bundle stands.
class QelMCBundleUIHandler : public Component {
public:
    std::string bundleID;
    QelMCBundle* myBundle = nullptr;  // the manager keeps them for good
    std::vector<QelMCBundle*> allMyDependencies;  // it comes first
    Ref<QelMCBundleGroupUIHandler> myGroupHandler;
    std::vector<Ref<TextGraphic>> textLabels;  // filled by their objects' names, as these buttons' captions are
    std::vector<Ref<Button>> btnWithLabels;
    std::vector<Ref<Image>> previewImages;
    Ref<Button> openBtn, downloadBtn, updateBtn;
    Ref<Animator> myAnimator;
    int animLayer = 0;
    std::string notDownloadedAnim = "NotDownloaded", downloadedAnim = "Downloaded", openingAnim = "Opening", hasUpdateAnim = "HasUpdate";
    std::string downloadingAnim = "Downloading";  // its time is the progress
    bool initialized = false;

    void Initialize(QelMCBundleGroupUIHandler* groupUIHandler);
    void UpdateBundleState();
    void AddTextLabel(const std::string& labelID, const std::string& content);

    void UserRequestedDownload();
    void UserRequestedUpdate();
    void UserRequestedOpen();

    void LoadEventFail(const std::string& error);
    void DownloadProgress(float progress) { ShowState(downloadingAnim, progress); }
    void DoneEvent() { ShowState(downloadedAnim); }
    void ResourceGOLoaded(SceneObject* resource);
    void GroupUIRequiresRefresh();

    void OnStart() override;

private:
    bool FindBundles();
    void ShowPreview();
    void ShowState(const std::string& state, float time = 0);
    void Load();
    bool IsAllHere() const;
};
