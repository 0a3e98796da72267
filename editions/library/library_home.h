#pragma once
#include <map>
#include <string>
#include <vector>

#include "catalogue/cards/experience_card.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

// The library's home: what is announced, the newest book, a few on the front table, and all books by tags. Each template
// of a card lies hidden in the place that receives its cards.
class NuveltaMenuManager : public Component {
public:
    using Place = RectTransform;
    using Card = ExperienceCatalogueCardGUIHandler;
    using Config = RemoteObjectSetupConfig;

    Ref<SceneObject> catalogueCardPrefab;
    std::map<std::string, Ref<Card>> catalogueCardsByID;

    // Toggles are named after their tags, one is called "All". Either everything is shown or exactly one tag.
    std::vector<Ref<Toggle>> tagToggles;
    Ref<Toggle> allToggle;
    bool ignoreTagToggleCallbacks = false;  // while the filter itself switches them
    std::vector<std::string> currTagsShowing;

    Ref<ScrollView> incomingBooksScroller;
    Ref<SceneObject> noIncomingBooksCard, singleIncomingBookCardPrefab, multipleIncomingBooksCardPrefab;
    std::map<std::string, Ref<Card>> incomingExperienceCardsByID;

    Ref<SceneObject> newestAvailablePanel, newestBookCardPrefab, currAvailableBookCardPrefab;
    Ref<Card> newestBookExpericenceCard;

    Ref<TextGraphic> profileWelcomeLabel, profileNameLabel, profileEmailLabel, currLanguageLabel;
    std::vector<Ref<Image>> profileProgressFlavourImgs;
    Ref<Button> logoutBtn;

    Ref<SceneObject> loadingPanel, bookPopupPrefab;

    Card* CreateCard(Config* experience, SceneObject* cardPrefab, const std::string& messageAvailableBy = "",
                     Callback<> exchangeCallback = {});
    void ShowBook(const std::string& id);
    std::vector<std::string> GetTags() const;

    void TagToggleValueChanged(bool isOn, const std::string& tagName);
    void RefreshLayout() { StartRoutine(Refresh()); }
    void RefreshCatalogue();
    void UpdateCardGUI(Config* expConfig);

    void LoadExperience(Config* experience);
    void ViewExperienceWithSpecificLanguage(Config* experience, const std::string& language);
    void UserRequestedLogout();

    void OnStart() override { StartRoutine(Build()); }

private:
    Routine Build();
    void CreateCards();
    void CreateIncomingExperienceCards();
    void CreateFrontPageCards();
    void CreateCatalogueCards();
    void SetupTagToggles();
    void ShowEverything();
    void ShowOnly(const std::string& tag);
    void RefreshTags();
    Routine Refresh();
    Routine SettleScroller(size_t books);
    Routine ShowNewestBook();
    Routine InitializeProfile();

    std::vector<Ref<Card>> frontPageCards;
    RoutineHandle newest;
};
