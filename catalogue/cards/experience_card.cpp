/*
 * Binds a catalogue card to one package: Initialize stores the package, subscribes to changes and
 * fills the card, and UpdateInfo redraws texts, picture, panel and extra cards from the package's
 * current data. Buttons lead to opening, downloading, removing or bookmarking. Cards of the same
 * package keep in step through PackageCardsChanged: one starts a download or removes the package
 * and raises the event, and the others refresh or join the running download. onShown goes out
 * after a refresh, so that texts beside the card can follow.
 */
#include "catalogue/cards/experience_card.h"

#include <algorithm>
#include <cmath>

#include "catalogue/cards/opening.h"
#include "catalogue/cards/package_picture.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/screens/template_parts.h"
#include "foundation/text/hyphenation.h"

using Card = ExperienceCatalogueCardGUIHandler;
using Config = RemoteObjectSetupConfig;

REGISTER_COMPONENT(ExperienceCatalogueCardGUIHandler, FIELD(idText), FIELD(titleText), FIELD(descriptionText),
                   FIELD(supportDescriptionHyphenation), FIELD(detailsText), FIELD(prevImageSprite), FIELD(prevImageLoadingFeedbackGO),
                   FIELD(triggerUpdateOnEnable), FIELD(upToDatePanel), FIELD(openBtn), FIELD(downloadPanel), FIELD(downloadBtn),
                   FIELD(currentlyDownloadingPanel), FIELD(downloadProgress), FIELD(notUpToDatePanel), FIELD(updateBtn),
                   FIELD(openOlderBtn), FIELD(uninstallBtn), FIELD(bookmarkBtns), FIELD(removeBookmarkBtns),
                   FIELD(openExperiencePopupBtn), FIELD(experiencePopupPrefab), FIELD(destroyPopupBtns), FIELD(tagRepresentationGOs),
                   FIELD(providerLogoGOs), FIELD(completionCircleGO), FIELD(completionLabel), FIELD(completionImageToFill),
                   FIELD(hideCircleAtZeroProgress), FIELD(yealLabel), FIELD(timeLabel), FIELD(extraResourcesLabel),
                   FIELD(extraResourceCardPrefab), METHOD(LoadExperience), METHOD(DownloadNewestVersion), METHOD(UninstallExperience),
                   METHOD(OpenExperiencePopup), METHOD(SetBookmarkStatus));

void (*Card::viewExperience)(Config* config);

Event<Config*>& PackageCardsChanged() {
    static Event<Config*> changed;
    return changed;
}

void Card::Initialize(Config* config, LoadListener loadListener) {
    myConfig = config;
    loadListenerOverride = std::move(loadListener);
    if (!config) return LogError("A card of the catalogue was given no package");
    PackageCardsChanged().Add(this, &Card::PackageChanged);
    // Comes before UpdateInfo, so that a download already running shows its panel at the first
    // drawing.
    FollowDownload();
    UpdateInfo();
    if (!config->HasPreviewImage()) config->DownloadLatestPreviewImage({this, &Card::ShowPreview});
    if (!config->HasTerms()) config->DownloadLatestTerms({this, [this] { UpdateInfo(); }});
    WireButtons();
    for (const auto& mark : tagRepresentationGOs) Show(mark, mark && config->IsTagged(mark->Name()));
    UpdateBookmarkBtnsState();
    config->RegisterBookmarkListener({this, &Card::UpdateBookmarkBtnsState});
    // UpdateInfo leaves the ring alone, so it is drawn here, and onShown is raised once more
    // afterwards.
    ShowCompletion();
    onShown();
}

void Card::WireButtons() {
    const auto wire = [&](const Ref<Button>& button, auto action) {
        if (button) button->onClick.Add(this, action);
    };
    wire(openBtn, &Card::LoadExperience);
    wire(openOlderBtn, &Card::LoadExperience);
    wire(downloadBtn, &Card::DownloadNewestVersion);
    wire(updateBtn, &Card::DownloadNewestVersion);
    wire(openExperiencePopupBtn, &Card::OpenExperiencePopup);
    wire(uninstallBtn, &Card::UninstallExperience);
    for (const auto& button : destroyPopupBtns) wire(button, [this] { object->Destroy(); });
    for (const auto& button : bookmarkBtns) wire(button, [this] { SetBookmarkStatus(true); });
    for (const auto& button : removeBookmarkBtns) wire(button, [this] { SetBookmarkStatus(false); });
}

// ---- what it shows ----

void Card::UpdateInfo(Config*) {
    if (!myConfig) return;
    ShowTexts();
    ShowExtraTrack();
    ShowPreview();
    ShowPanel();
    AskForMissingTitle();
    onShown();
}

void Card::ShowTexts() {
    if (idText) idText->SetText(myConfig->packageName);
    const auto fill = [&](const Ref<RichLabel>& label, const char* term) {
        // A term that is missing clears its label, while the hyphenated description below keeps
        // its old text in that case.
        if (label) label->SetText(myConfig->GetTerm(term, "", label).value_or(""));
    };
    fill(titleText, "title");
    fill(detailsText, "details");
    fill(yealLabel, "year");
    fill(timeLabel, "time");
    if (!supportDescriptionHyphenation) {
        fill(descriptionText, "description");
    } else if (descriptionText) {
        const auto text = myConfig->GetTerm("description", "", descriptionText, true);
        if (text) descriptionText->SetText(TextJustificationHyphenSupporter::GetHyphenization(*text));
    }
    if (providerLogoGOs.empty()) return;
    const std::string provider = myConfig->GetTerm("provider").value_or("");
    for (const auto& logo : providerLogoGOs) Show(logo, logo && logo->Name() == provider);
}

void Card::ShowPreview() { ShowPreviewOf(myConfig, prevImageSprite, prevImageLoadingFeedbackGO); }

void Card::ShowPanel() {
    const Ref<SceneObject>* panel = &downloadPanel;
    // The order of the tests below decides: a web package may have no local bundle, yet IsUpToDate
    // is true and it gets the open panel. With version 1 held and 2 offered, only isInstalled is
    // true and the panel for outdated packages shows.
    const bool isInstalled = myConfig->HasLocalBundle(), isUpToDate = IsUpToDate();
    if (downloading) {
        panel = &currentlyDownloadingPanel;
    } else if (isUpToDate) {
        panel = &upToDatePanel;
    } else if (isInstalled) {
        panel = &notUpToDatePanel;
    }
    for (const auto* each : {&upToDatePanel, &downloadPanel, &notUpToDatePanel, &currentlyDownloadingPanel}) Show(*each, each == panel);
    Show(uninstallBtn, !downloading && isInstalled && !myConfig->IsWebBasedExperience());
}

// An experience is as current as all that it needs.
bool Card::IsUpToDate() const {
    if (myConfig->IsWebBasedExperience() || myConfig->IsAnnouncement()) return true;  // there is nothing to download
    if (!myConfig->HasLocalBundle()) return false;
    for (const std::string& id : myConfig->dependencies) {
        if (!RemoteObjectsManager::HasRemoteObjectConfig(id)) {
            // A dependency that the catalogue doesn't know is logged but doesn't make the package
            // outdated.
            LogError("Could not find dependency ", id, " of ", myConfig->packageName);
        } else if (const Config* needed = RemoteObjectsManager::GetRemoteObjectConfig(id); needed->localFileVersion < needed->version) {
            // One dependency held at 0 and offered at 1 is enough, even if this package's own
            // bundle is the latest.
            return false;
        }
    }
    return myConfig->HasLatestLocalBundle();
}

void Card::ShowCompletion() {
    if (!completionImageToFill && !completionLabel) return;
    const float completion = myConfig->GetCompletionPercentageIfApplicable();
    if (hideCircleAtZeroProgress) Show(completionCircleGO, completion > 0);
    if (completionLabel) completionLabel->SetText(Concat(std::lround(completion * 100), "%"));
    if (completionImageToFill) completionImageToFill->SetFillAmount(completion);
}

// ---- further packages of a guided track ----

void Card::ShowExtraTrack() {
    if (!extraResourcesLabel || !extraResourceCardPrefab) return;
    auto track = myConfig->GetExtraTrackRecomendations();
    if (track == extraTrack) return;  // its cards may be in the middle of a download
    extraTrack = std::move(track);
    // The exchange empties the list before the old cards go, so that it ends up with only the
    // cards of the new track.
    for (const auto& card : std::exchange(extraCards, {})) {
        if (card) card->Destroy();
    }
    extraResourcesLabel->SetActive(!extraTrack.empty());
    for (const std::string& id : extraTrack) {
        SceneObject* copy = extraResourceCardPrefab->Copy(extraResourceCardPrefab->Parent());
        // The copy takes the template's index and moves the template back by one. For a track of a
        // and b this gives a, b, template.
        copy->SetSiblingIndex(extraResourceCardPrefab->SiblingIndex());
        // Switched on before Initialize, so a card without a title can start asking at once.
        copy->SetActive(true);
        extraCards.push_back(copy);
        if (auto* card = copy->Get<Card>()) card->Initialize(RemoteObjectsManager::GetRemoteObjectConfig(id), loadListenerOverride);
    }
}

// ---- a title that is still missing ----

void Card::AskForMissingTitle() {
    if (!titleText || !myConfig->GetTerm("title").value_or("").empty()) return;
    if (!object->IsActive()) {
        triggerUpdateOnEnable = true;
    } else if (!askingForTerms.IsRunning()) {
        // Each answer leads through UpdateInfo back to here; without the test for a running
        // routine, it would start a further one every time.
        askingForTerms = StartRoutine(WaitABeatAndTryToDownloadTermsAgain());
    }
}

// The pauses grow: without a connection, or with a file that has no title, this goes on for as long as the card is seen.
Routine Card::WaitABeatAndTryToDownloadTermsAgain() {
    co_await Frames(3);
    // Pauses run 0.25, 0.5, 1 and so on up to 32 seconds, then stay at 60. The package is tested
    // anew after every pause, as it may be withdrawn meanwhile.
    for (float pause = 0.25f; myConfig && myConfig->GetTerm("title").value_or("").empty(); pause = std::min(pause * 2, 60.0f)) {
        myConfig->DownloadLatestTerms({this, [this] { UpdateInfo(); }});
        co_await Seconds(pause);
    }
    // What kept the title away may have cost the picture, too.
    if (myConfig && !myConfig->HasPreviewImage()) myConfig->DownloadLatestPreviewImage({this, &Card::ShowPreview});
}

void Card::OnEnable() {
    // The flag is cleared as it is read, so the routine doesn't start again at a later enabling
    // unless something sets it anew.
    if (std::exchange(triggerUpdateOnEnable, false)) askingForTerms = StartRoutine(WaitABeatAndTryToDownloadTermsAgain());
}

void Card::OnDisable() {
    // Lets OnEnable take up the asking again after the card was hidden.
    if (askingForTerms.IsRunning()) triggerUpdateOnEnable = true;
}

void Card::OnDestroy() {
    // The package can outlive its cards, so the listener must not stay behind.
    if (myConfig) myConfig->RemoveBookmarkListener({this, &Card::UpdateBookmarkBtnsState});
}

// ---- what can be done ----

void Card::LoadExperience() {
    // The card's own listener goes before the general way to open; with neither, nothing happens.
    if (loadListenerOverride) {
        loadListenerOverride(myConfig);
    } else if (viewExperience) {
        viewExperience(myConfig);
    }
}

void Card::DownloadNewestVersion() {
    if (!myConfig || downloading) return;
    // Set before LoadObject, because DoneDownloading and DownloadFailed clear it. Should one of
    // them run before LoadObject returns, the last line finds the flag false and doesn't tell the
    // other cards of a download that is over.
    downloading = true;
    DownloadProgressChanged(0);
    myConfig->LoadObject({this, &Card::DoneDownloading}, {this, &Card::DownloadFailed}, {this, &Card::DownloadProgressChanged});
    UpdateInfo();
    if (downloading) PackageCardsChanged()(myConfig);
}

// One that another card has started, maybe before the learner came back from a lesson.
void Card::FollowDownload() {
    const bool isOnItsWay = myConfig->requesters > 0 && !myConfig->loadedInMemory;
    // A card that already takes part must not ask twice. No event is raised below, because this
    // method may itself run in answer to PackageCardsChanged.
    if (!isOnItsWay || downloading) return;
    downloading = true;
    DownloadProgressChanged(0);
    myConfig->LoadObject({this, &Card::DoneDownloading}, {this, &Card::DownloadFailed}, {this, &Card::DownloadProgressChanged});
}

void Card::PackageChanged(Config* config) {
    if (!myConfig) return object->Destroy();  // it was withdrawn
    if (config && config != myConfig) return;
    // FollowDownload goes first because UpdateInfo picks the panel by the downloading flag.
    FollowDownload();
    ShowCompletion();
    UpdateInfo();
}

void Card::DownloadProgressChanged(float progress) {
    if (downloadProgress) downloadProgress->SetValue(progress);
    // Lets the texts beside the card follow each step without a full UpdateInfo.
    onShown();
}

void Card::DoneDownloading() {
    downloading = false;
    UpdateInfo();
}

void Card::DownloadFailed(const std::string& error) {
    LogWarning("Download failed, backing off. Reason: ", error);
    TellThatDownloadFailed();
    // Cleared before UpdateInfo, or the card would keep its downloading panel instead of offering
    // the download again.
    downloading = false;
    UpdateInfo();
}

void Card::UninstallExperience() {
    if (!myConfig) return;
    myConfig->UninstallExperience();
    PackageCardsChanged()(nullptr);  // also those of packages that needed the same
}

void Card::OpenExperiencePopup() {
    if (!experiencePopupPrefab || !myConfig) return;
    SceneObject* popup = experiencePopupPrefab->Copy(experiencePopupPrefab->Parent());
    popup->SetName(myConfig->packageName + "PopupViewer");
    popup->MoveToLast();
    // Here Initialize comes before SetActive: a popup that is still inactive and lacks a title
    // notes that in triggerUpdateOnEnable, and switching it on then starts the asking.
    if (auto* card = popup->Get<Card>()) card->Initialize(myConfig, loadListenerOverride);
    popup->SetActive(true);
}

void Card::SetBookmarkStatus(bool isBookmarked) {
    if (!myConfig) return;
    if (myConfig->IsBookmarked() != isBookmarked) myConfig->SetBookmarked(isBookmarked);
    UpdateBookmarkBtnsState();
}

void Card::UpdateBookmarkBtnsState() {
    const bool isBookmarked = myConfig && myConfig->IsBookmarked();
    for (auto* buttons : {&bookmarkBtns, &removeBookmarkBtns}) {
        // Buttons that are gone or were never set are dropped first, so the loop meets none that
        // are empty.
        std::erase_if(*buttons, [](const Ref<Button>& button) { return !button; });
        // Without a bookmark both sides are false for bookmarkBtns, so those show; with one, both
        // are true for removeBookmarkBtns.
        for (const auto& button : *buttons) Show(button, isBookmarked == (buttons == &removeBookmarkBtns));
    }
}
