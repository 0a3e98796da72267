/*
 * Declares a base screen that a routine assembles, and two editions that fill in what differs.
 * OnStart starts Build. The pure virtual FillWeeklyStrip and PopulateBookshelf, with hooks that
 * default to nothing or to a simple answer, leave the weekly strip, the shelf, paging and
 * scrolling to the edition. The chosen tag and the page position are static, so they outlive a
 * screen that is destroyed and built again, as on the return from a lesson. Until
 * allObjectsBeforeUpdate holds a value, the screen is not finished and its cards should not be
 * relied on.
 */
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "catalogue/cards/experience_card.h"
#include "catalogue/cards/experience_index.h"
#include "catalogue/cards/feed_cards.h"
#include "editions/home/edition_manager.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

// The home screen of an edition: this week's highlights, a choice for the learner, news, and the whole catalogue by tags.
// Each card template lies hidden in the place that receives its cards.
class EditionMenuManager : public Component, public CardMaker {
public:
    using Place = RectTransform;
    using Card = ExperienceCatalogueCardGUIHandler;
    using Config = RemoteObjectSetupConfig;

    // Stands for the whole catalogue, so a lesson need not list it among its tags: heart is tagged
    // body and GuidedLearning in the tests, yet appears under All.
    static constexpr const char* kAllTags = "All";
    // Shared by the screens of both editions and still set after a screen is gone, so whoever
    // needs a fresh start, such as a test, has to clear it.
    static std::string lastTagShown;   // the next home screen opens it again,
    static float lastPagePosition;     // where the learner left the page

    Ref<SceneObject> catalogueCardPrefab, quizCardPrefab, weeklyCardPrefab, forYouCardPrefab, blogCardPrefab, newsCardPrefab,
        favoriteCardPrefab, experiencePopupPrefab, tagCardPrefab, tagHeaderPrefab;
    Ref<TextGraphic> weekLabel;
    Ref<SceneObject> weekPanel, forYouPanel;  // seen when they have something to show
    Ref<SceneObject> catalogueHolder;
    Ref<RichLabel> catalogueDescription;
    Ref<Button> favoritesBtn;
    Ref<TextGraphic> favoritesCount;
    Ref<SceneObject> favoritesPanel;
    bool showFavoritesAtStart = false;  // where the panel has a place of its own
    Ref<Toggle> bookshelfSelectToogle;
    std::string firstTag;  // shown until the learner has chosen one
    std::vector<Ref<SceneObject>> blogPanels, newsPanels, loadingPanels;
    Ref<SceneObject> previewAppFeedback, configPanel, indexPopupPrefab;

    // Pairs in a vector keep the shelf's order, such as mars, heart, fakeLab, where a map would
    // sort by the string. Finding one card by its string therefore means a walk through the list.
    std::vector<std::pair<std::string, Ref<Card>>> catalogueCardsByID;  // the bookshelf, in the catalogue's order
    std::vector<Ref<Card>> currFavoriteCards;
    std::string currTagShowing;
    // No list and an empty list differ: ask whether there is a value, not whether there are
    // entries, to learn if the screen is built.
    std::optional<std::vector<std::string>> allObjectsBeforeUpdate;  // none before the screen is built

    Card* CreateCard(Config* experience, SceneObject* prefab) override;
    void UpdateWeeklyHighlights();
    void UpdateBlogCards();
    void UpdateNewsCards();
    void OpenBlogPost(const std::string& link);

    // An empty tag closes the shelf; another tag fills it with the lessons that carry it.
    void SelectTag(const std::string& tag);
    void RefreshBasedOnTags();
    // Lessons not begun count as zero instead of being left out: with one of three at 0.9, All
    // gives 0.9 / 3 = 0.3, shown as 30%.
    static float CompletionOf(const std::string& tag);  // of its lessons on average
    int GetFavoritesCount() const;
    void SetupFavoritesBtn();
    void ShowFavoritesPanel();

    // The popup is a card made from its own template, so a change to CreateCard reaches it too.
    void ShowExperienceCardPopup(Config* experience) { CreateCard(experience, experiencePopupPrefab); }
    void UpdateCardGUI(Config* experience);
    void ShowConfigPanel();
    void ShowIndex();
    void ShowTop();       // of the page, without anything over it
    void ShowArticles();
    void RefreshLayout() { StartRoutine(Refresh()); }
    void RefreshCatalogue();

    // ---- into a lesson ----
    virtual void LoadExperience(Config* experience);
    void ViewExperienceWithSpecificLanguage(Config* experience, const std::string& language);
    void OpenExperienceRemoteURL(Config* experience, const std::string& language);

    void OnStart() override { StartRoutine(Build()); }
    void OnDestroy() override;

protected:
    std::vector<Ref<SceneObject>> weeklyCards;

    const Edition& GetEdition() const;
    SceneObject* CreateSimpleCard(SceneObject* prefab);
    SceneObject* CreateBlogCard(const std::string& id, SceneObject* prefab);
    void AddToWeeklyStrip(Config* experience, SceneObject* prefab);
    void AddToBookshelf(Config* experience);
    void CreateIndex();
    void OpenOnTheWeb(Config* experience);

    virtual void OnBuild() {}
    virtual void FillWeeklyStrip(const std::vector<Config*>& highlights) = 0;
    virtual void CreateForYouMainPageCards();
    // Both page hooks receive the number of cards and do nothing unless an edition overrides them,
    // as QuenarimMenuManager does.
    virtual void SetForYouPages(size_t /*cards*/) {}
    virtual void SetNewsPages(size_t /*cards*/) {}
    virtual void PopulateBookshelf() = 0;
    virtual void OnTagCardClicked(const std::string& tag) { SelectTag(tag); }
    // Position 1 is the start of a shelf that scrolls vertically; the second edition scrolls
    // sideways, where the start is 0.
    virtual void ScrollToStart(ScrollView& bookshelf) { bookshelf.SetVerticalPosition(1); }
    virtual bool CountsAsNew(const Config& /*package*/) const { return true; }
    virtual void OnCatalogueChanged() {}

private:
    // The flag stands apart from the cards because an empty vector could not tell a list built
    // without articles from one still to be built.
    struct Articles {
        std::vector<Ref<SceneObject>> cards;
        bool isBuilt = false;
    };

    Routine Build();
    Routine Refresh();
    void CreateWeeklyHighlightsMainPageCards();
    void CreateArticles(Articles& articles, const std::vector<std::string>& ids, SceneObject* prefab,
                        const std::vector<Ref<SceneObject>>& panels);
    void CreateBlogCards();
    void CreateNewsCards();
    void CreateTagSelector(const std::string& tag);
    void ReopenLastTag();

    Articles blogs, news;
    std::map<std::string, Ref<SceneObject>> tagHeaders;
    std::map<std::string, Ref<Toggle>> tagToggles;
    Ref<SceneObject> indexPopup;
    bool hasWeekly = false;
};

class QuenarimMenuManager : public EditionMenuManager {
public:
    Ref<SceneObject> badgesPrefab;

    // Builds its page from badgesPrefab, which must be set before the call.
    void ShowBadges();

protected:
    void FillWeeklyStrip(const std::vector<Config*>& highlights) override;
    void SetForYouPages(size_t cards) override;
    void SetNewsPages(size_t cards) override;
    void PopulateBookshelf() override;
};

// The second edition knows institutions, guided learning and lessons on the web.
class TalveroVossaraMenuManager : public EditionMenuManager {
public:
    Ref<SceneObject> seeCollectionCardPrefab, weeklyNewsCardPrefab, seeNewsCardPrefab, weeklyArticleCardPrefab, seeArticlesCardPrefab,
        weeklyGuidedCardPrefab, seeGuidedCardPrefab, guidedPopupCardPrefab;
    Ref<SceneObject> guidedSelectorBtn;
    std::map<std::string, Ref<Card>> guidedCardsByID;

    void NewInstitutionSet();
    // A lesson whose terms hold a contentURL is opened at that address, and its completion becomes
    // 1 at once.
    void LoadExperience(Config* experience) override;
    void CalculateGridSizeForYouPanel();
    void CloseAppBtnClick();
    void OnDestroy() override;

protected:
    void OnBuild() override;
    void FillWeeklyStrip(const std::vector<Config*>& highlights) override;
    void CreateForYouMainPageCards() override;
    void PopulateBookshelf() override;
    void OnTagCardClicked(const std::string& tag) override;
    void ScrollToStart(ScrollView& bookshelf) override { bookshelf.SetHorizontalPosition(0); }
    bool CountsAsNew(const Config& package) const override { return package.ownerInstitution.empty(); }
    // Runs on a changed catalogue too, so NewInstitutionSet must cope with an institution that is
    // the same as before.
    void OnCatalogueChanged() override { NewInstitutionSet(); }

private:
    Routine WaitABeatAndRecalculateGridHeight();
};
