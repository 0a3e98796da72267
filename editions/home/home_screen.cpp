/*
 * Fills the home with cards copied from prefabs and keeps them in step with favourites, tags and
 * the catalogue. Build waits for the catalogue and an EditionManager, makes the sections from the
 * ids it is given, and then records which lessons stand on the shelf. RefreshCatalogue compares
 * later catalogues with that record. Tags, favourites and card updates all work on
 * catalogueCardsByID. The last tag and page position are static, so the next home can open where
 * this one was left. QuenarimMenuManager decides how strips and shelf are filled and how many
 * pages they have.
 */
#include "editions/home/home_screen.h"

#include <algorithm>

#include "accounts/analytics/analytics.h"
#include "accounts/progress/achievements.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/platform/device.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/language_selector.h"
#include "foundation/text/translator.h"
#include "foundation/widgets/nested_scroll.h"

REGISTER_COMPONENT(EditionMenuManager, FIELD(catalogueCardPrefab), FIELD(quizCardPrefab), FIELD(weeklyCardPrefab), FIELD(forYouCardPrefab),
                   FIELD(blogCardPrefab), FIELD(newsCardPrefab), FIELD(favoriteCardPrefab), FIELD(experiencePopupPrefab),
                   FIELD(tagCardPrefab), FIELD(tagHeaderPrefab), FIELD(weekLabel), FIELD(weekPanel), FIELD(forYouPanel), FIELD(catalogueHolder),
                   FIELD(catalogueDescription), FIELD(favoritesBtn), FIELD(favoritesCount), FIELD(favoritesPanel),
                   FIELD(showFavoritesAtStart), FIELD(bookshelfSelectToogle), FIELD(firstTag), FIELD(blogPanels), FIELD(newsPanels),
                   FIELD(loadingPanels), FIELD(previewAppFeedback), FIELD(configPanel), FIELD(indexPopupPrefab), METHOD(ShowFavoritesPanel),
                   METHOD(ShowConfigPanel), METHOD(ShowIndex), METHOD(ShowTop), METHOD(ShowArticles),
                   METHOD(RefreshLayout), METHOD(SelectTag));
REGISTER_COMPONENT(QuenarimMenuManager, BASE(EditionMenuManager), FIELD(badgesPrefab), METHOD(ShowBadges));

using Config = RemoteObjectSetupConfig;
using Card = ExperienceCatalogueCardGUIHandler;

// Empty means that no tag is remembered, and ReopenLastTag then turns to firstTag.
std::string EditionMenuManager::lastTagShown;
// 1 is the top of the page and 0 its end, so the first home opens at the top.
float EditionMenuManager::lastPagePosition = 1;

static void Show(const std::vector<Ref<SceneObject>>& objects, bool visible) {
    for (const auto& object : objects) {
        if (object) object->SetActive(visible);
    }
}

static void DestroyAll(std::vector<Ref<SceneObject>>& objects) {
    // The list is emptied before the loop starts, so whatever Destroy sets off no longer finds
    // these cards in it.
    for (const auto& object : std::exchange(objects, {})) {
        if (object) object->Destroy();
    }
}

static void SetPages(const SceneObject* card, size_t pages) {
    // The prefab serves to find the view, because its copies are put beside it in the same strip.
    if (auto* view = card ? card->GetNearest<NestedScrollRect>() : nullptr) view->screenCount = int(pages);
}

// The view in which a part of the home scrolls.
static ScrollView* PageOf(const SceneObject* object) {
    // Starts from the parent because catalogueHolder can have a ScrollView of its own, which
    // SelectTag resets; wanted here is the page around it.
    return object && object->Parent() ? object->Parent()->GetNearest<ScrollView>() : nullptr;
}

// Needs a current edition, so one must be chosen before article cards are made or a tag is
// selected.
const Edition& EditionMenuManager::GetEdition() const { return EditionHome::current->GetEdition(); }

// ---- building ----

Routine EditionMenuManager::Build() {
    OnBuild();
    // Quizzes get the ordinary card if they have none of their own. This has to happen before
    // PopulateBookshelf picks prefabs.
    if (!quizCardPrefab) quizCardPrefab = catalogueCardPrefab;
    while (RemoteObjectsManager::GetAllRemoteObjects().empty() || !EditionManager::instance) co_await Seconds(0.5f);
    // From here on nothing waits, so the sections appear together and no frame shows a half-built
    // home.
    Show(loadingPanels, false);
    CreateWeeklyHighlightsMainPageCards();
    CreateForYouMainPageCards();
    CreateBlogCards();
    CreateNewsCards();
    PopulateBookshelf();
    for (const std::string& tag : EditionManager::GetAllTags()) CreateTagSelector(tag);
    // The shelf stays hidden until SelectTag gets a tag, which ReopenLastTag may do further down.
    if (catalogueHolder) catalogueHolder->SetActive(false);
    CreateIndex();
    if (favoritesBtn) favoritesBtn->onClick.Add(this, &EditionMenuManager::ShowFavoritesPanel);
    SetupFavoritesBtn();
    // Until this is set the home counts as not built, which OnDestroy checks. It must be filled
    // before the listener below is added, because RefreshCatalogue dereferences it.
    allObjectsBeforeUpdate.emplace();
    for (const auto& [id, card] : catalogueCardsByID) allObjectsBeforeUpdate->push_back(id);
    RemoteObjectsManager::AddUpdateListener({this, &EditionMenuManager::RefreshCatalogue});
    // Needs the shelf and the tag selectors, since SelectTag filters the cards and sets the
    // toggles.
    ReopenLastTag();
    if (previewAppFeedback) previewAppFeedback->SetActive(ConfigurationHandler::IsPreviewApp());
    if (showFavoritesAtStart && GetFavoritesCount() > 0) ShowFavoritesPanel();
    // Comes after the sections were shown or hidden, because the position is a share of the page's
    // whole height.
    if (auto* page = PageOf(catalogueHolder)) page->SetVerticalPosition(lastPagePosition);
}

void EditionMenuManager::ReopenLastTag() {
    // Without the toggle the remembered tag is dropped, which is why the branch below can use the
    // toggle unchecked.
    if (!bookshelfSelectToogle) lastTagShown.clear();
    if (!lastTagShown.empty()) {
        LogInfo("Showing last tag, ", lastTagShown);
        bookshelfSelectToogle->SetOn(true);
    }
    const std::string tag = lastTagShown.empty() ? firstTag : lastTagShown;
    if (!tag.empty()) SelectTag(tag);
}

void EditionMenuManager::OnDestroy() {
    // A home that goes while Build is still waiting must not overwrite the position that an
    // earlier one left.
    if (const auto* page = allObjectsBeforeUpdate ? PageOf(catalogueHolder) : nullptr) lastPagePosition = page->VerticalPosition();
    // The packages belong to RemoteObjectsManager and not to the home, so the listeners from
    // AddToBookshelf have to be taken off here.
    for (Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        package->RemoveBookmarkListener({this, &EditionMenuManager::SetupFavoritesBtn});
    }
}

// Gives null without a prefab or if the copy has no Card, so callers must allow for that.
Card* EditionMenuManager::CreateCard(Config* experience, SceneObject* prefab) {
    SceneObject* copy = CreateSimpleCard(prefab);
    auto* card = copy ? copy->Get<Card>() : nullptr;
    if (card) card->Initialize(experience, {this, &EditionMenuManager::LoadExperience});
    return card;
}

SceneObject* EditionMenuManager::CreateSimpleCard(SceneObject* prefab) {
    if (!prefab) return nullptr;
    // The copy becomes a sibling of its prefab and so falls under the same layout. It is switched
    // on because the prefab itself may be inactive.
    SceneObject* copy = prefab->Copy(prefab->Parent());
    copy->SetActive(true);
    return copy;
}

// ---- highlights and the choice for the learner ----

static std::vector<Config*> Packages(const std::vector<std::string>& ids) {
    // Keeps the order of the ids and leaves out those the catalogue doesn't hold: if x is unknown,
    // a, x, b becomes a, b.
    std::vector<Config*> packages;
    for (const std::string& id : ids) {
        if (Config* package = RemoteObjectsManager::GetRemoteObjectConfig(id)) packages.push_back(package);
    }
    return packages;
}

void EditionMenuManager::CreateWeeklyHighlightsMainPageCards() {
    if (weekLabel) weekLabel->SetText(EditionManager::GetCurrentWeekLabel());
    // Just forgets the cards; UpdateWeeklyHighlights destroys the old ones before it comes here.
    weeklyCards.clear();
    hasWeekly = true;
    FillWeeklyStrip(Packages(EditionManager::GetWeeklyHighlights()));
    if (weekPanel) weekPanel->SetActive(!weeklyCards.empty());
}

void EditionMenuManager::AddToWeeklyStrip(Config* experience, SceneObject* prefab) {
    // Editions should add their weekly cards through this, as weeklyCards decides whether the
    // panel shows and which cards an update destroys.
    if (Card* card = CreateCard(experience, prefab)) weeklyCards.push_back(card->object);
}

void QuenarimMenuManager::FillWeeklyStrip(const std::vector<Config*>& highlights) {
    for (Config* experience : highlights) AddToWeeklyStrip(experience, weeklyCardPrefab);
    // One page for each card that was made, which can be fewer than the highlights.
    SetPages(weeklyCardPrefab, weeklyCards.size());
}

void EditionMenuManager::UpdateWeeklyHighlights() {
    // An update that comes before the first build is dropped, since Build will read the list
    // itself.
    if (!hasWeekly) return;
    DestroyAll(weeklyCards);
    CreateWeeklyHighlightsMainPageCards();
}

void EditionMenuManager::CreateForYouMainPageCards() {
    const auto experiences = Packages(EditionManager::GetForYouSectionTitles());
    for (Config* experience : experiences) CreateCard(experience, forYouCardPrefab);
    if (forYouPanel) forYouPanel->SetActive(!experiences.empty());
    SetForYouPages(experiences.size());
}

// Three cards share a page, so 6 cards make 2 pages.
void QuenarimMenuManager::SetForYouPages(size_t cards) { SetPages(forYouCardPrefab, cards / 3); }

// ---- articles ----

SceneObject* EditionMenuManager::CreateBlogCard(const std::string& id, SceneObject* prefab) {
    SceneObject* copy = CreateSimpleCard(prefab);
    auto* card = copy ? copy->Get<BlogPostCardGUIHandler>() : nullptr;
    // Looked up now and captured by value, so a click opens the link that held when the card was
    // made.
    const std::string link = QelTranslator::GetTerm(GetEdition().articleTexts, "link" + id);
    if (card) card->Initialize(id, {this, [this, link] { OpenBlogPost(link); }});
    return copy;
}

void EditionMenuManager::CreateArticles(Articles& articles, const std::vector<std::string>& ids, SceneObject* prefab,
                                        const std::vector<Ref<SceneObject>>& panels) {
    DestroyAll(articles.cards);
    // Set even for an empty list, so that UpdateBlogCards or UpdateNewsCards can later fill a
    // section that began without articles.
    articles.isBuilt = true;
    for (const std::string& id : ids) articles.cards.push_back(CreateBlogCard(id, prefab));
    Show(panels, !articles.cards.empty());
}

void EditionMenuManager::CreateBlogCards() { CreateArticles(blogs, EditionManager::GetAllBlogArticles(), blogCardPrefab, blogPanels); }

void EditionMenuManager::CreateNewsCards() {
    CreateArticles(news, EditionManager::GetAllNewsArticles(), newsCardPrefab, newsPanels);
    SetNewsPages(news.cards.size());
}

void QuenarimMenuManager::SetNewsPages(size_t cards) { SetPages(newsCardPrefab, cards); }

void EditionMenuManager::UpdateBlogCards() {
    if (blogs.isBuilt) CreateBlogCards();
}

void EditionMenuManager::UpdateNewsCards() {
    if (news.isBuilt) CreateNewsCards();
}

void EditionMenuManager::OpenBlogPost(const std::string& link) {
    // "app:lesson7" opens the popup for lesson7 inside the app and returns early, so only links
    // that leave the app are registered as events.
    constexpr std::string_view kInApp = "app:";
    if (link.starts_with(kInApp)) return EditionManager::ShowExperienceCardPopup(link.substr(kInApp.size()));
    LogInfo("Opening external link: ", link);
    OpenAddress(link);
    QelAnalyticsHandler::RegisterEvent("OpeningExternalLink", {{"Link", link}});
}

// ---- the bookshelf ----

void EditionMenuManager::AddToBookshelf(Config* experience) {
    // The name decides: a package called "spacequiz" gets the quiz card.
    Card* card = CreateCard(experience, experience->packageName.ends_with("quiz") ? quizCardPrefab : catalogueCardPrefab);
    if (!card) return;
    catalogueCardsByID.emplace_back(experience->packageName, card);
    // Any change of a bookmark then brings the button, its count and the favourite cards up to
    // date.
    experience->RegisterBookmarkListener({this, &EditionMenuManager::SetupFavoritesBtn});
}

void QuenarimMenuManager::PopulateBookshelf() {
    for (Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        // RefreshCatalogue filters by the same type before it compares. A different filter here
        // would make each update look like a change.
        if (package->type == Config::Experience) AddToBookshelf(package);
    }
}

void EditionMenuManager::UpdateCardGUI(Config* experience) {
    for (const auto& [id, card] : catalogueCardsByID) {
        if (card && experience && id == experience->packageName) card->UpdateInfo();
    }
}

// What has no record yet counts as not begun.
float EditionMenuManager::CompletionOf(const std::string& tag) {
    // Averages over the lessons with this tag: one half done and one without a record give (0.5 +
    // 0) / 2 = 0.25. A tag without lessons gives 0, which avoids dividing by zero.
    float sum = 0;
    int count = 0;
    for (const Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type != Config::Experience || (tag != kAllTags && !package->IsTagged(tag))) continue;
        ++count;
        if (const auto* progress = QelAchievementsManager::GetAchievementByID(package->packageName, false)) sum += progress->completion;
    }
    return count ? sum / float(count) : 0;
}

void EditionMenuManager::CreateTagSelector(const std::string& tag) {
    using TagCard = ExperienceTagCatalogueGroupGUIHandler;
    const float completion = CompletionOf(tag);
    // Holds its own copy of the tag, as the card and the toggle call it long after this method has
    // returned.
    const auto choose = [this, tag] { OnTagCardClicked(tag); };
    SceneObject* selector = CreateSimpleCard(tagCardPrefab);
    if (auto* card = selector ? selector->Get<TagCard>() : nullptr) card->Initialize(tag, {this, choose}, completion);
    if (auto* toggle = selector ? selector->Get<Toggle>() : nullptr) {
        tagToggles[tag] = toggle;
        // Only switching on chooses the tag; a toggle that goes off must not select it again.
        toggle->onChange.Add(this, [choose](bool isOn) { if (isOn) choose(); });
    }
    if (!tagHeaderPrefab) return;
    SceneObject* header = tagHeaderPrefab->Copy(tagHeaderPrefab->Parent());
    // Each header lands right behind the prefab, so the last one made stands first. SelectTag
    // shows just the one for the chosen tag, so their order isn't seen.
    header->SetSiblingIndex(tagHeaderPrefab->SiblingIndex() + 1);
    header->SetActive(false);
    // A click on the header of the open tag selects the empty tag, which closes the shelf.
    if (auto* card = header->Get<TagCard>()) card->Initialize(tag, {this, [this] { SelectTag(""); }}, completion);
    tagHeaders[tag] = header;
}

void EditionMenuManager::SelectTag(const std::string& tag) {
    // Remembers the empty tag too, so a home whose shelf was closed is followed by one that opens
    // with firstTag.
    lastTagShown = tag;
    for (const auto& [id, header] : tagHeaders) {
        if (header) header->SetActive(id == tag);
    }
    for (const auto& [id, toggle] : tagToggles) {
        // Silently, because onChange would call OnTagCardClicked in the middle of this selection.
        if (toggle && id == tag) toggle->SetOnSilently(true);
    }
    currTagShowing = tag;
    RefreshBasedOnTags();
    if (catalogueHolder) catalogueHolder->SetActive(!tag.empty());
    if (catalogueDescription) {
        const std::string term = "tagDescription" + tag;
        const std::string text = QelTranslator::GetTerm(GetEdition().tagDescriptions, term);
        // The edition's tagDescriptions go first, and tagTexts is asked only when they have
        // nothing for the term.
        catalogueDescription->SetText(text.empty() ? QelTranslator::GetTerm(GetEdition().tagTexts, term, catalogueDescription) : text);
    }
    // Resets the shelf's own view and leaves the page around it where it is.
    if (auto* view = catalogueHolder ? catalogueHolder->Get<ScrollView>() : nullptr) ScrollToStart(*view);
}

void EditionMenuManager::RefreshBasedOnTags() {
    for (const auto& [id, card] : catalogueCardsByID) {
        if (!card) continue;
        const Config* package = card->GetConfig();
        // A card without a config can't be matched to a tag, so it shows only under kAllTags.
        card->object->SetActive(currTagShowing == kAllTags || (package && package->IsTagged(currTagShowing)));
    }
    StartRoutine(Refresh());
}

Routine EditionMenuManager::Refresh() {
    // Marks the layout at once and again two frames later, so that sizes which change in between
    // are taken in as well.
    for (int i = 0; i < 2; ++i) {
        SceneObject* shelf = catalogueCardPrefab ? catalogueCardPrefab->Parent() : nullptr;
        if (auto* rect = shelf ? shelf->transform->As<RectTransform>() : nullptr) rect->MarkLayout();
        co_await Frames(2);
    }
}

// ---- favourites ----

int EditionMenuManager::GetFavoritesCount() const {
    // Counts cards on the shelf, so a bookmarked package without a card there doesn't count.
    return int(std::ranges::count_if(catalogueCardsByID, [](const auto& entry) {
        return entry.second && entry.second->GetConfig() && entry.second->GetConfig()->IsBookmarked();
    }));
}

void EditionMenuManager::SetupFavoritesBtn() {
    const int count = GetFavoritesCount();
    if (favoritesBtn) favoritesBtn->object->SetActive(count > 0);
    // Closes the panel once the last favourite is gone, as nothing would be left in it.
    if (favoritesPanel && count == 0) favoritesPanel->SetActive(false);
    if (favoritesCount && count > 0) favoritesCount->SetText(Concat("(", count, ")"));
    // Runs backwards because erase moves the later cards down. The test comes before the
    // decrement, so three cards give 2, 1, 0 and the unsigned index never wraps inside the loop.
    // Cards are only removed here; new favourites get theirs in ShowFavoritesPanel.
    for (size_t i = currFavoriteCards.size(); i-- > 0;) {
        const auto& card = currFavoriteCards[i];
        if (card && card->GetConfig() && card->GetConfig()->IsBookmarked()) continue;
        if (card) card->object->Destroy();
        currFavoriteCards.erase(currFavoriteCards.begin() + long(i));
    }
}

void EditionMenuManager::ShowFavoritesPanel() {
    if (!favoritesPanel) return;
    favoritesPanel->SetActive(true);
    // Starts afresh each time, so lessons bookmarked since the last opening appear and none shows
    // twice.
    for (const auto& card : std::exchange(currFavoriteCards, {})) {
        if (card) card->object->Destroy();
    }
    for (const auto& [id, card] : catalogueCardsByID) {
        Config* package = card ? card->GetConfig() : nullptr;
        if (package && package->IsBookmarked()) currFavoriteCards.push_back(CreateCard(package, favoriteCardPrefab));
    }
}

// ---- panels ----

void EditionMenuManager::ShowConfigPanel() {
    if (!configPanel) return;
    // Inactive setters are included because the panel may still be hidden at this point.
    for (const auto* setter : configPanel->GetAllBelowWithInactive<QelTranslationLangSetter>()) {
        if (auto* button = setter->Get<Button>()) button->SetIcon(setter->myBtnLanguage == QelTranslator::language ? "check" : "");
    }
    configPanel->SetActive(true);
}

void EditionMenuManager::CreateIndex() {
    // Removes an earlier popup first, so calling this again doesn't leave two.
    if (indexPopup) indexPopup->Destroy();
    if (!indexPopupPrefab) return;
    indexPopup = indexPopupPrefab->Copy(object);
    if (auto* index = indexPopup->Get<ExperienceIndexGUIHandler>()) index->Initialize(this);
    indexPopup->SetActive(false);
}

void EditionMenuManager::ShowIndex() {
    if (indexPopup) indexPopup->SetActive(true);
}

void QuenarimMenuManager::ShowBadges() {
    // Makes a new copy at each call, unlike the index, which is made once and then shown and
    // hidden.
    if (badgesPrefab) badgesPrefab->Copy(object)->SetActive(true);
}

void EditionMenuManager::ShowTop() {
    if (indexPopup) indexPopup->SetActive(false);
    if (favoritesPanel) favoritesPanel->SetActive(false);
    if (auto* page = PageOf(catalogueHolder)) page->SetVerticalPosition(1);
}

void EditionMenuManager::ShowArticles() {
    // Prefers the news and falls back to the blog panels. The panel only serves to find the page,
    // which then goes to its very end.
    const auto& panels = news.cards.empty() ? blogPanels : newsPanels;
    auto* page = panels.empty() ? nullptr : PageOf(panels.front());
    if (page) page->SetVerticalPosition(0);
}

// ---- when the catalogue has changed ----

void EditionMenuManager::RefreshCatalogue() {
    PackageCardsChanged()(nullptr);  // there may be updates, and some packages may have gone
    std::vector<std::string> current;
    for (const Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type == Config::Experience) current.push_back(package->packageName);
    }
    const auto& before = *allObjectsBeforeUpdate;
    const auto holds = [](const std::vector<std::string>& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); };
    // Order doesn't matter: {a, b} and {b, a} count as the same catalogue.
    const bool hasAll = std::ranges::all_of(before, [&](const std::string& id) { return holds(current, id); });
    if (current.size() == before.size() && hasAll) return LogInfo("New assets list in, no refresh needed");
    // Stays empty when lessons only went, as from {a, b} to {a}, or were exchanged, as from {a, b}
    // to {a, c}. The home is still told of the change below.
    std::string newContent;
    if (current.size() != before.size()) {
        for (const std::string& id : current) {
            // With several new lessons the last one in the catalogue's order is passed on. The
            // lookup can be dereferenced because the id was just read from the catalogue.
            if (!holds(before, id) && CountsAsNew(*RemoteObjectsManager::GetRemoteObjectConfig(id))) newContent = id;
        }
    }
    OnCatalogueChanged();
    EditionManager::NewContentAvailable(newContent);
}
