/*
 * Adapts the common home screen of the editions to one that mixes lessons, guided lessons, news
 * and articles, and that belongs to an institution. The base class drives the building and calls
 * the overrides here for the weekly strip, the grid and the bookshelf. Cards of the bookshelf are
 * kept in maps by package id. When the institution changes, those maps are emptied and filled
 * again with the packages it may see. Opening a lesson goes back to the base class unless the
 * lesson is web-based.
 */
#include <algorithm>

#include "accounts/analytics/analytics.h"
#include "catalogue/cards/opening.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "editions/branding/institution.h"
#include "editions/home/home_screen.h"
#include "engine/core/world.h"
#include "engine/ui/layout_group.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(TalveroVossaraMenuManager, BASE(EditionMenuManager), FIELD(seeCollectionCardPrefab), FIELD(weeklyNewsCardPrefab),
                   FIELD(seeNewsCardPrefab), FIELD(weeklyArticleCardPrefab), FIELD(seeArticlesCardPrefab), FIELD(weeklyGuidedCardPrefab),
                   FIELD(seeGuidedCardPrefab), FIELD(guidedPopupCardPrefab), FIELD(guidedSelectorBtn), METHOD(CloseAppBtnClick));

using Config = RemoteObjectSetupConfig;

static bool IsGuided(const Config& package) { return package.IsTagged(RemoteObjectsManager::guidedLearningTag); }

void TalveroVossaraMenuManager::OnBuild() {
    // OnDestroy removes the listener with the same object and method. Both places have to be
    // changed together, or the manager would go on calling a destroyed menu.
    WhitelabelSupportManager::AddListenerToInstitutionChange({this, &TalveroVossaraMenuManager::NewInstitutionSet});
}

void TalveroVossaraMenuManager::OnDestroy() {
    EditionMenuManager::OnDestroy();
    WhitelabelSupportManager::RemoveListener({this, &TalveroVossaraMenuManager::NewInstitutionSet});
}

// Each kind of content is followed by a card that leads to all of it.
void TalveroVossaraMenuManager::FillWeeklyStrip(const std::vector<Config*>& highlights) {
    // Creating a card can yield null, and such a card must not get into weeklyCards.
    const auto add = [&](SceneObject* card) {
        if (card) weeklyCards.push_back(card);
    };
    // The highlights are gone through twice: plain lessons open the strip and guided ones close
    // it, each group in the order of the list.
    for (Config* experience : highlights) {
        if (!IsGuided(*experience)) AddToWeeklyStrip(experience, weeklyCardPrefab);
    }
    add(CreateSimpleCard(seeCollectionCardPrefab));
    const auto &news = EditionManager::GetAllNewsArticles(), &articles = EditionManager::GetAllBlogArticles();
    // The front of an empty list must not be read. Without news the strip still gets the card that
    // leads to the news, and the same holds for articles.
    if (!news.empty()) add(CreateBlogCard(news.front(), weeklyNewsCardPrefab));
    add(CreateSimpleCard(seeNewsCardPrefab));
    if (!articles.empty()) add(CreateBlogCard(articles.front(), weeklyArticleCardPrefab));
    add(CreateSimpleCard(seeArticlesCardPrefab));
    for (Config* experience : highlights) {
        if (IsGuided(*experience)) AddToWeeklyStrip(experience, weeklyGuidedCardPrefab);
    }
    add(CreateSimpleCard(seeGuidedCardPrefab));
}

// ---- for you: two rows of cards four times as wide as high ----

void TalveroVossaraMenuManager::CreateForYouMainPageCards() {
    // The cells are sized before the base class makes the cards, then again over the next two
    // frames, when the layout may have given the grid another height.
    CalculateGridSizeForYouPanel();
    StartRoutine(WaitABeatAndRecalculateGridHeight());
    EditionMenuManager::CreateForYouMainPageCards();
}

// Two rows, the gap between them and the padding have to fill the height. With a height of 460,
// padding of 20 above and below and spacing of 20, room is 400 and a cell becomes 800 by 200.
void TalveroVossaraMenuManager::CalculateGridSizeForYouPanel() {
    auto* grid = forYouCardPrefab ? forYouCardPrefab->GetNearest<GridGroup>() : nullptr;
    if (!grid) return;
    const float room = grid->transform->As<RectTransform>()->Height() - grid->padding.y - grid->padding.w - grid->spacing.y;
    const Vec2 cell(2 * room, 0.5f * room);
    // This runs several times in a row, and an unchanged size must not cause another layout.
    if (cell == grid->cellSize) return;
    grid->cellSize = cell;
    grid->MarkLayout();
}

Routine TalveroVossaraMenuManager::WaitABeatAndRecalculateGridHeight() {
    for (int i = 0; i < 2; ++i) {
        co_await NextFrame();
        CalculateGridSizeForYouPanel();
    }
}

// ---- the bookshelf of an institution ----

void TalveroVossaraMenuManager::PopulateBookshelf() {
    const std::string& institution = WhitelabelSupportManager::GetInstitution();
    for (Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        // A package without an owner is for everybody; one with an owner appears only while that
        // institution is set.
        if (!package->ownerInstitution.empty() && package->ownerInstitution != institution) continue;
        // The two conditions are independent: a guided package of type Experience gets a card on
        // the shelf and another in the guided popup.
        if (package->type == Config::Experience) AddToBookshelf(package);
        if (guidedPopupCardPrefab && IsGuided(*package)) guidedCardsByID[package->packageName] = CreateCard(package, guidedPopupCardPrefab);
    }
    if (guidedSelectorBtn) guidedSelectorBtn->SetActive(!guidedCardsByID.empty());
}

void TalveroVossaraMenuManager::NewInstitutionSet() {
    if (!allObjectsBeforeUpdate) return;
    LogInfo("We need to clear every card, new institution is: ", WhitelabelSupportManager::GetInstitution());
    CreateIndex();
    // Both maps are emptied before the shelf is filled again. A guided card left over from the
    // last institution would keep the selector button visible even if the new one has no guided
    // lessons.
    for (const auto& [id, card] : std::exchange(catalogueCardsByID, {})) {
        if (card) card->object->Destroy();
    }
    for (const auto& [id, card] : std::exchange(guidedCardsByID, {})) {
        if (card) card->object->Destroy();
    }
    PopulateBookshelf();
    SelectTag("");
}

// "All" is no tag of a package but the card that leads back to the index.
void TalveroVossaraMenuManager::OnTagCardClicked(const std::string& tag) { tag == "All" ? ShowIndex() : SelectTag(tag); }
void TalveroVossaraMenuManager::CloseAppBtnClick() { QuitApp(); }

// ---- into a lesson, or to its place on the web ----

void TalveroVossaraMenuManager::LoadExperience(Config* experience) {
    if (!experience) return;
    // Logged and counted before the check for placeholders, so a click on a package that can't be
    // opened yet counts too.
    LogInfo("[TalveroVossaraMenuManager] - REQUESTED TO LOAD AN EXPERIENCE: ", experience->packageName, " in ", QelTranslator::language);
    QelAnalyticsHandler::RegisterEvent("ExperienceLoaded", {{"package", experience->packageName}});
    // The base class would open a web-based lesson in the app if it had text. Here it goes to the
    // web in any case, and as that path passes the base class by, the check for placeholders is
    // repeated.
    if (!experience->IsWebBasedExperience()) return EditionMenuManager::LoadExperience(experience);
    if (!IsPlaceholder(*experience, GetEdition().texts)) OpenOnTheWeb(experience);
}
