#pragma once
#include <string>
#include <vector>

#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"

// The card of one package, wherever it is offered: what it is, how far the learner got, and what can be done with it now.
// Its template decides what is shown; every reference may be left out.
class ExperienceCatalogueCardGUIHandler : public Component {
public:
    using Place = RectTransform;
    using LoadListener = Callback<RemoteObjectSetupConfig*>;

    Ref<RichLabel> idText, titleText, descriptionText;
    bool supportDescriptionHyphenation = true;
    Ref<RichLabel> detailsText;
    Ref<Image> prevImageSprite;
    Ref<SceneObject> prevImageLoadingFeedbackGO;
    bool triggerUpdateOnEnable = false;  // it has no title yet, and couldn't ask for one
    Ref<RemoteObjectSetupConfig> myConfig;

    Ref<SceneObject> upToDatePanel;
    Ref<Button> openBtn;
    Ref<SceneObject> downloadPanel;
    Ref<Button> downloadBtn;
    Ref<SceneObject> currentlyDownloadingPanel;
    Ref<Slider> downloadProgress;
    bool downloading = false;
    Ref<SceneObject> notUpToDatePanel;
    Ref<Button> updateBtn, openOlderBtn, uninstallBtn;

    std::vector<Ref<Button>> bookmarkBtns, removeBookmarkBtns;
    Ref<Button> openExperiencePopupBtn;
    Ref<SceneObject> experiencePopupPrefab;
    std::vector<Ref<Button>> destroyPopupBtns;
    std::vector<Ref<SceneObject>> tagRepresentationGOs, providerLogoGOs;  // named after tags and providers

    Ref<SceneObject> completionCircleGO;
    Ref<TextGraphic> completionLabel;
    Ref<Image> completionImageToFill;
    bool hideCircleAtZeroProgress = true;

    Ref<RichLabel> yealLabel, timeLabel;
    Ref<SceneObject> extraResourcesLabel, extraResourceCardPrefab;
    LoadListener loadListenerOverride;

    Event<> onShown;  // after each refresh and each step of a download

    // The creator menus say here how a card opens that nobody gave a way to.
    static void (*viewExperience)(RemoteObjectSetupConfig* config);

    void Initialize(RemoteObjectSetupConfig* config, LoadListener loadListener);
    void UpdateInfo(RemoteObjectSetupConfig* config = nullptr);
    RemoteObjectSetupConfig* GetConfig() const { return myConfig; }
    bool IsUpToDate() const;

    void LoadExperience();
    void DownloadNewestVersion();
    void UninstallExperience();
    void OpenExperiencePopup();
    void SetBookmarkStatus(bool isBookmarked);
    void UpdateBookmarkBtnsState();

    void DownloadProgressChanged(float progress);
    void DownloadFailed(const std::string& error);
    void DoneDownloading();

    Routine WaitABeatAndTryToDownloadTermsAgain();

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void ShowTexts();
    void ShowPreview();
    void ShowPanel();
    void ShowCompletion();
    void ShowExtraTrack();
    void AskForMissingTitle();
    void FollowDownload();
    void PackageChanged(RemoteObjectSetupConfig* config);
    void WireButtons();

    std::vector<std::string> extraTrack;
    std::vector<Ref<SceneObject>> extraCards;
    RoutineHandle askingForTerms;
};

// Called with the package that something was done to, or none for any: all its cards show the same.
Event<RemoteObjectSetupConfig*>& PackageCardsChanged();
