/*
 * Fills the badge page once the catalogue has arrived, and draws the single badges on it. The page
 * manager goes through the tags of the current home and copies templates for a header, the lessons
 * and a closing card. Each badge then shows at once what its package already has and fetches a
 * missing picture or title, redrawing only that part when it comes.
 */
#include "editions/home/badges.h"

#include <cmath>

#include "accounts/progress/achievements.h"
#include "catalogue/cards/feed_cards.h"
#include "catalogue/cards/package_picture.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/home_screen.h"

REGISTER_COMPONENT(QuenarimBadgesManager, FIELD(badgeTagHeaderPrefab), FIELD(badgePrefab), FIELD(badgeTagEndPrefab));
REGISTER_COMPONENT(QuenarimBadgeCardHandler, FIELD(titleText), FIELD(prevImageSprite), FIELD(prevImageLoadingFeedbackGO),
                   FIELD(progressSlider), FIELD(completionImageToFill), FIELD(completionLabel), FIELD(myButton));

using Config = RemoteObjectSetupConfig;

// ---- the page ----

Routine QuenarimBadgesManager::Build() {
    while (RemoteObjectsManager::GetAllRemoteObjects().empty()) co_await Seconds(0.5f);
    for (const std::string& tag : EditionHome::current->GetTags()) {
        if (tag == EditionMenuManager::kAllTags) continue;
        // A fresh list for each tag, because the next step strikes out what doesn't fit. A lesson
        // with two tags therefore gets a badge under both.
        std::vector<Config*> experiences = RemoteObjectsManager::GetAllRemoteObjects();
        std::erase_if(experiences, [&](const Config* package) { return package->type != Config::Experience || !package->IsTagged(tag); });
        // A tag without lessons gets no header and no closing card either.
        if (experiences.empty()) continue;
        CreateTagHeaderCardCard(tag, EditionMenuManager::CompletionOf(tag));
        for (Config* experience : experiences) CreateBadgeCard(experience);
        CreateTagFooterCardCard(tag);
    }
}

SceneObject* QuenarimBadgesManager::CreateCard(const Ref<SceneObject>& prefab) const {
    // The badge template is needed for headers and closing cards too, since its parent is the list
    // that all of them go into.
    if (!prefab || !badgePrefab) return nullptr;
    SceneObject* card = prefab->Copy(badgePrefab->Parent());
    // The templates lie hidden, so their copy has to be switched on.
    card->SetActive(true);
    return card;
}

void QuenarimBadgesManager::CreateTagHeaderCardCard(const std::string& tagID, float completion) {
    SceneObject* header = CreateCard(badgeTagHeaderPrefab);
    auto* card = header ? header->Get<ExperienceTagCatalogueGroupGUIHandler>() : nullptr;
    if (card) card->Initialize(tagID, {}, completion);
}

void QuenarimBadgesManager::CreateBadgeCard(Config* config) {
    SceneObject* badge = CreateCard(badgePrefab);
    auto* card = badge ? badge->Get<QuenarimBadgeCardHandler>() : nullptr;
    if (card) card->InitializeWithConfig(config);
}

void QuenarimBadgesManager::CreateTagFooterCardCard(const std::string& /*tagID*/) { CreateCard(badgeTagEndPrefab); }

// ---- a badge ----

void QuenarimBadgeCardHandler::InitializeWithConfig(Config* config) {
    // Set before anything is shown, because the three Show methods read it, also when a download
    // calls them later.
    myConfig = config;
    if (!config) return;
    ShowPreview();
    ShowTitle();
    ShowCompletion();
    if (!config->HasPreviewImage()) config->DownloadLatestPreviewImage({this, &QuenarimBadgeCardHandler::ShowPreview});
    if (!config->HasTerms()) config->DownloadLatestTerms({this, &QuenarimBadgeCardHandler::ShowTitle});
    // The name is copied into the handler, so a click doesn't depend on the package object.
    if (myButton) myButton->onClick.Add(this, [id = config->packageName] { EditionHome::current->ShowExperience(id); });
}

void QuenarimBadgeCardHandler::ShowPreview() { ShowPreviewOf(myConfig, prevImageSprite, prevImageLoadingFeedbackGO); }

void QuenarimBadgeCardHandler::ShowTitle() {
    // Empty while the terms are still on their way; the download calls this again.
    if (titleText && myConfig) titleText->SetText(myConfig->GetTerm("title", "", titleText).value_or(""));
}

void QuenarimBadgeCardHandler::ShowCompletion() {
    const auto* progress = QelAchievementsManager::GetAchievementByID(myConfig->packageName, false);
    // A lesson without a progress record counts as not begun, at 0.
    const float completion = progress ? progress->GetCompletion() : 0;
    if (progressSlider) progressSlider->SetValue(completion);
    if (completionImageToFill) completionImageToFill->SetFillAmount(completion);
    // Rounded to whole percents for the label only: 0.346 shows as 35%, while slider and picture
    // keep the exact value.
    if (completionLabel) completionLabel->SetText(Concat(std::lround(completion * 100), "%"));
}
