/*
 * Ties one button card to a bundle and the bundles it depends on, and shows their common state
 * through animator states. Initialize looks the bundles up, wires the clicks and shows the first
 * state; it runs once, called by the group or else by OnStart. Clicks hand the work to the bundle
 * manager, whose callbacks bring the card to its next state. bundleID must be set before
 * Initialize, because everything is looked up by it.
 */
#include "catalogue/cards/bundle_button.h"

#include <algorithm>

#include "accounts/analytics/review_prompt.h"
#include "accounts/progress/achievements.h"
#include "catalogue/bundles/bundle_manager.h"
#include "catalogue/cards/bundle_group.h"
#include "catalogue/cards/bundle_progress.h"
#include "catalogue/cards/opening.h"
#include "foundation/core/resource_manager.h"
#include "foundation/text/localized.h"

using Handler = QelMCBundleUIHandler;

REGISTER_COMPONENT(QelMCBundleUIHandler, FIELD(bundleID), FIELD(textLabels), FIELD(btnWithLabels), FIELD(previewImages), FIELD(openBtn),
                   FIELD(downloadBtn), FIELD(updateBtn), FIELD(animLayer), FIELD(notDownloadedAnim), FIELD(downloadingAnim),
                   FIELD(downloadedAnim), FIELD(openingAnim), FIELD(hasUpdateAnim));

// Serves cards that no group has set up; for the others Initialize has already run.
void Handler::OnStart() {
    if (!initialized) Initialize(nullptr);
}

void Handler::Initialize(QelMCBundleGroupUIHandler* groupUIHandler) {
    // The group is taken over even on a repeated call. The rest runs once, so listeners aren't
    // added twice, and a card that failed its lookup isn't tried again.
    if (groupUIHandler) myGroupHandler = groupUIHandler;
    if (std::exchange(initialized, true)) return;
    if (!FindBundles()) return object->SetActive(false);
    myAnimator = Get<Animator>();
    if (!myAnimator) {
        LogError("Could not find animator for bundle UI of ", bundleID, ". Disabling self.");
        return object->SetActive(false);
    }
    UpdateBundleState();
    if (downloadBtn) downloadBtn->onClick.Add(this, &Handler::UserRequestedDownload);
    if (openBtn) openBtn->onClick.Add(this, &Handler::UserRequestedOpen);
    if (updateBtn) updateBtn->onClick.Add(this, &Handler::UserRequestedUpdate);
    ShowPreview();
    auto* progress = Get<QelMCLessonSelectorUI>();
    // The learner's progress is recorded under the bundle's own ID, so no separate key is needed.
    if (progress) progress->Init(QelAchievementsManager::GetAchievementByID(bundleID, true), this);
}

bool Handler::FindBundles() {
    myBundle = QelMCBundleManager::GetAssetBundleDescription(bundleID);
    if (!myBundle) {
        LogError("Could not find description for bundle ", bundleID, ". Disabling self.");
        return false;
    }
    // The bundle itself comes first, so the list is never empty after a successful lookup. Only
    // dependencies that it names directly are added; one without a description is left out and has
    // no say in the card's state.
    allMyDependencies = {myBundle};
    for (const std::string& id : myBundle->dependencies) {
        if (auto* dependency = QelMCBundleManager::GetAssetBundleDescription(id)) {
            allMyDependencies.push_back(dependency);
        } else {
            LogError("Could not find description for dependency ", id, " of bundle ", bundleID, ". Ignoring it completely, could cause problems.");
        }
    }
    return true;
}

void Handler::ShowPreview() {
    const auto picture = QelResourceManager::GetResource<Sprite>(myBundle->localPreviewURL);
    if (!picture) return LogError("Could not find preview image for bundle selector ", bundleID);
    for (const auto& image : previewImages) {
        if (image) image->SetSprite(picture);
    }
}

// ---- how it stands ----

void Handler::ShowState(const std::string& state, float time) {
    if (myAnimator) myAnimator->Play(state, animLayer, time);
}

bool Handler::IsAllHere() const { return std::ranges::all_of(allMyDependencies, &QelMCBundle::isAvailableLocally); }

// A running download outranks the other states, then a missing bundle, then an outdated one. With
// both bundles here, versions 2 of 2 and 1 of 2 give HasUpdate.
void Handler::UpdateBundleState() {
    if (std::ranges::any_of(allMyDependencies, &QelMCBundle::isDownloading)) {
        float progress = 0;
        for (const QelMCBundle* each : allMyDependencies) progress += each->downloadProgress;
        // The mean over all bundles becomes the animation's time: 1 and 0.5 give 0.75. The bundle
        // itself is in the list, so the divisor is at least 1.
        return ShowState(downloadingAnim, progress / float(allMyDependencies.size()));
    }
    const auto isNewest = [](const QelMCBundle* each) { return each->installedVersion >= each->remoteVersion; };
    ShowState(!IsAllHere() ? notDownloadedAnim : std::ranges::all_of(allMyDependencies, isNewest) ? downloadedAnim : hasUpdateAnim);
}

// Fills all labels and button captions whose object has this name; an ID that matches none is
// passed over silently.
void Handler::AddTextLabel(const std::string& labelID, const std::string& content) {
    for (const auto& label : textLabels) {
        if (label && label->object->Name() == labelID) ShowInsteadOfTerm(label, content);
    }
    for (const auto& button : btnWithLabels) {
        if (button && button->object->Name() == labelID) ShowInsteadOfTerm(button->caption, content);
    }
}

// ---- the learner ----

void Handler::Load() {
    QelMCBundleManager::LoadBundle(bundleID, {this, &Handler::LoadEventFail}, {this, &Handler::DoneEvent}, {this, &Handler::DownloadProgress});
}

void Handler::UserRequestedDownload() {
    if (IsAllHere()) return ShowState(downloadedAnim);
    Load();
}

void Handler::UserRequestedUpdate() {
    if (myBundle->isAvailableLocally && myBundle->installedVersion >= myBundle->remoteVersion) return ShowState(downloadedAnim);
    Load();
}

void Handler::UserRequestedOpen() {
    ShowState(openingAnim);
    if (!std::ranges::all_of(allMyDependencies, &QelMCBundle::isLoadedInMemory)) {
        // Passes itself as the callback for success, so opening goes on without a second click
        // once the bundles are in memory. No progress callback is given, which keeps the Opening
        // state on show.
        return QelMCBundleManager::LoadBundle(bundleID, {this, &Handler::LoadEventFail}, {this, &Handler::UserRequestedOpen});
    }
    if (myBundle->bundleType == QelMCBundle::SCENE) {
        QelMCBundleManager::LoadSceneFromBundle(bundleID, myBundle->assetName);
    } else if (myBundle->bundleType == QelMCBundle::ASSET) {
        QelMCBundleManager::GetAssetFromBundle(bundleID, myBundle->assetName, {this, &Handler::ResourceGOLoaded});
    }
}

// Also ends a failed opening: a bundle that is on the device goes back to Downloaded, so it can be
// tried again.
void Handler::LoadEventFail(const std::string& error) {
    LogWarning("Could not load bundle ", bundleID, ": ", error);
    TellThatDownloadFailed();
    ShowState(myBundle->isAvailableLocally ? downloadedAnim : notDownloadedAnim);
}

void Handler::ResourceGOLoaded(SceneObject* resource) {
    if (!resource) return LoadEventFail("there is no " + myBundle->assetName + " in it");
    // The loaded object serves as a template; the scene gets a copy under the plain asset name, by
    // which it can be found.
    resource->Copy()->SetName(myBundle->assetName);
    myAnimator->CrossFadeByLength(downloadedAnim, 0.5f, animLayer);
    QelAchievementsManager::RegisterExperienceLoaded(bundleID);
}

void Handler::GroupUIRequiresRefresh() {
    // A card that started through OnStart has no group.
    if (myGroupHandler) myGroupHandler->RefreshGroupUI();
    QelRequestReviewHandler::ConsiderRequestingReview();
}
