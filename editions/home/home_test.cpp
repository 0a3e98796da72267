/*
 * Runs whole home screens against a local server folder and checks what a learner would meet:
 * cards, labels, dialogs and opened addresses. The Home fixture publishes lessons and feeds in its
 * constructor, so a test can change them before Start, which opens the catalogue, enters the
 * settings and loads the first home. The feeds arrive later, so a test that needs tags or articles
 * calls FetchFeeds and then Visit, which loads the home scene anew. SecondHome takes the same
 * steps with the other edition. The destructor resets static state that would otherwise reach the
 * next test.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "accounts/progress/achievements.h"
#include "catalogue/packages/catalogue_stage.h"
#include "editions/branding/institution.h"
#include "editions/home/badges.h"
#include "editions/home/home_screen.h"
#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/platform/picture.h"
#include "engine/platform/preferences.h"
#include "foundation/core/update_scheduler.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"

// The word CLASS is replaced by the class name of the edition, so one layout serves both;
// ReplaceAll swaps each occurrence, so the word must not turn up elsewhere in the markup. The
// attributes are paths to child objects, and the inactive Card objects are the templates. A
// template remains the first child of its place, so in Blogs, News and Tags the cards that are
// made start at index 1.
static constexpr const char* kHome = R"(<object name="TrialHome" rect="fill">
  <CLASS catalogueCardPrefab="Shelf/Card" weeklyCardPrefab="Week/Card" forYouCardPrefab="ForYou/Card" blogCardPrefab="Blogs/Card"
    newsCardPrefab="News/Card" favoriteCardPrefab="Favorites/Card" experiencePopupPrefab="Popup" tagCardPrefab="Tags/Card"
    tagHeaderPrefab="Headers/Card" weekLabel="Week/Label" catalogueHolder="Shelf" catalogueDescription="About" favoritesBtn="Button"
    favoritesCount="Count" favoritesPanel="Favorites" bookshelfSelectToogle="Toggle" blogPanels="Blogs" newsPanels="News" loadingPanels="Loading"/>
  <object name="Week"><object name="Label"><Label/></object><object name="Card" active="false"><ExperienceCatalogueCardGUIHandler/></object></object>
  <object name="ForYou"><object name="Card" active="false"><ExperienceCatalogueCardGUIHandler/></object></object>
  <object name="Blogs"><object name="Card" active="false"><BlogPostCardGUIHandler myButton="."/><Button/></object></object>
  <object name="News"><object name="Card" active="false"><BlogPostCardGUIHandler myButton="."/><Button/></object></object>
  <object name="Tags"><object name="Card" active="false"><ExperienceTagCatalogueGroupGUIHandler myButton="." completionLabel="Part"/><Button/>
    <object name="Part"><Label/></object></object></object>
  <object name="Headers"><object name="Card" active="false"><ExperienceTagCatalogueGroupGUIHandler myButton="."/><Button/></object></object>
  <object name="Shelf"><ScrollView/><object name="Card" active="false"><ExperienceCatalogueCardGUIHandler/></object></object>
  <object name="Favorites" active="false"><object name="Card" active="false"><ExperienceCatalogueCardGUIHandler/></object></object>
  <object name="About"><RichLabel/></object><object name="Button" active="false"><Button/></object><object name="Count"><Label/></object>
  <object name="Toggle"><Toggle/></object><object name="Loading"/>
  <object name="Popup" active="false"><ExperienceCatalogueCardGUIHandler/></object>
</object>)";

class Home : public testing::Test, protected CatalogueStage {
protected:
    explicit Home(const std::string& edition = "Quenarim") : edition(edition) {
        // The larger order comes first: 9, 8 and 7 put mars, heart and fakeLab on the shelf in
        // this sequence, on which many expected texts below depend.
        PublishLesson("mars", "order:9\ntags:space\n");
        PublishLesson("heart", "order:8\ntags:body;GuidedLearning\n");
        PublishLesson("fakeLab", "order:7\ntags:space\n");
        Publish("kit", 1, "type:Asset\n");
        // A line starts with the number of its week and ends with the package names, separated by
        // commas. Week 1 is the current one, by the date set below.
        Feed("weekly.txt", "0:x:mars\n1:x:mars\n");
        Feed("articles.txt", "blogArticle:rust\nnewsArticle:new\n");
        Feed("tags.txt", "All\nspace\nbody\n");
        Feed("texts.xml", Term("newContentMessageText", "New: ") + Term("newContentMessageTitle", "New") + Term("newContentMessageOk", "Show") +
                              Term("newContentMessageNo", "Later") + Term("bookCurrentlyUnavailable", "Soon"));
        Feed("tagTexts.xml", Term("tagDescriptionspace", "Far away"));
        // A term's id is "link" followed by the article's name in articles.txt, so rust and new
        // must be spelled alike in both feeds. The prefix app: leads to a lesson inside the app,
        // while another address goes outside.
        Feed("articleTexts.xml", Term("linkrust", "app:mars") + Term("linknew", "https://example.org/"));
        Feed("articles/rust.png", "");
        // A fixed day keeps the weekly feed valid whenever the tests run. 8 January 2026 is a
        // Thursday, in the week from Monday the 5th to Sunday the 11th.
        WeekOfYear::SetLocalTime(std::chrono::sys_days(std::chrono::January / 8 / 2026));  // week 1
        stage.AddResource("TrialHome.xml", ReplaceAll(kHome, "CLASS", edition + "MenuManager"));
        stage.AddResource("scenes/GenericContentViewer.xml", "<scene><object/></scene>");
        stage.AddResource(Concat("scenes/", edition, "MainSelectorMenu.xml"),
                          R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
    }
    ~Home() override {
        // These values outlive the fixture. Left alone, the next test would open at this one's tag
        // or put this one's new lesson first, and the address opener would still write to a string
        // that ended with its test.
        EditionMenuManager::lastTagShown.clear();
        QuenarimManager::newContentIDToAddToWeekly.clear();
        WeekOfYear::SetLocalTime({});
        SetAddressOpener(nullptr);
        WhitelabelSupportManager::ForgetForTests();
    }

    static std::string Term(const std::string& id, const std::string& text) {
        return Concat("<term id=\"", id, "\"><language type=\"en\">", text, "</language></term>");
    }
    void PublishLesson(const std::string& id, const std::string& description) {
        Publish(id, 1, "type:Experience\n" + description);
        // Tests that wait for a title rely on this form, such as "About mars".
        PublishTerms(id, 1, {{"title", "About " + id}});
        WriteText(PackageFolder(id) + "content/" + id + "_Main_en.txt", "text");
    }
    void Feed(const std::string& file, const std::string& text) {
        // Term texts need one root element, which is added here for .xml files; other feeds are
        // written as given. Using a name again replaces the text from the constructor, which works
        // for the first download only before Start.
        WriteText(stage.Folder() + "/server/feeds/" + file, file.ends_with(".xml") ? "<terms>" + text + "</terms>" : text);
    }

    // All as at the start of the app, until the home is built.
    void Start() {
        // Has to come first, because the server's address goes into the settings below. The
        // settings in turn have to be there before the edition's manager is loaded.
        Open();
        const std::string feeds = server->Address() + "/feeds/";
        // Insertion does not overwrite, so a setting that Open has already entered keeps its
        // value.
        ConfigurationHandler::instance->configs.insert(
            {{"weeklyFeaturesURL", feeds + "weekly.txt"}, {"articlesListURL", feeds + "articles.txt"}, {"tagListURL", feeds + "tags.txt"},
             {"translationFileRemoteURL", feeds + "texts.xml"}, {"tagTermsURL", feeds + "tagTexts.xml"},
             {"articlesTermsURL", feeds + "articleTexts.xml"}, {"articleIconFolderURL", feeds + "articles/"},
             {"tagIconFolderURL", feeds + "tags/"}, {"MaxTitlesInForYouSection", "12"}, {"MinTitlesInForYouSection", "0"},
             {"whiteLabelBaseURL", ""}});
        ConfigurationHandler::instance->Add<QelSceneManager>()->loadingScreenWarmup = 0;
        stage.Load(Concat("<scene><object><QelAchievementsManager/></object><object><", edition,
                          "Manager mainMenuPrefab=\"template:TrialHome\"/></object></scene>"));
        Visit();
    }
    void Visit() {
        // This reference turns null once the old screen is destroyed. Without waiting for that,
        // the condition below could be met by the old screen, which is already built.
        const Ref<EditionMenuManager> former = HomeScreen();
        LoadScene(edition + "MainSelectorMenu");
        // In a helper, a failed ASSERT_TRUE returns from the helper alone, so after a timeout the
        // calling test still goes on.
        ASSERT_TRUE(stage.RunUntil([&] { return !former && HomeScreen() && HomeScreen()->allObjectsBeforeUpdate; }));
    }
    // The feeds come by themselves a little later.
    void FetchFeeds() {
        // The tag list, the articles list and the articles' terms are separate downloads and may
        // finish in a different order, so each is awaited.
        EXPECT_TRUE(stage.RunUntil([&] { return FileExists(stage.Folder() + "/LocalTagListFile.txt") && !EditionManager::GetAllNewsArticles().empty(); }));
        EXPECT_TRUE(stage.RunUntil([&] { return QelTranslator::GetTermsForFile(edition + "ArticlesTerms"); }));
        stage.Run(0.5f);
        // Called to take the message off the log; whether there was one does not matter here.
        stage.Logged("Got an error downloading new file (BlogImages/rust.png)");
    }
    static EditionMenuManager* HomeScreen() { return EditionManager::instance ? EditionManager::instance->myMenuManager.Get() : nullptr; }

    // Names of the packages whose cards are seen in a part of the home.
    static std::string Cards(const char* part) {
        std::string ids;
        for (const SceneObject* child : HomeScreen()->object->Child(part)->Children()) {
            // Skips the inactive template, children without this component, and cards marked for
            // destruction that are still in the list. A space follows each name, so a single card
            // reads "mars ".
            const auto* card = child->Get<ExperienceCatalogueCardGUIHandler>();
            if (child->IsActiveSelf() && card && !child->IsDoomed()) ids += card->GetConfig()->packageName + " ";
        }
        return ids;
    }
    static SceneObject* Part(const char* name) { return HomeScreen()->object->Child(name); }
    static std::string DialogText() {
        const auto* dialog = FindComponent<QelUIMessageHandler>();
        // No dialog and a dialog without text give the same empty result; a test that must tell
        // them apart looks for the handler itself.
        return dialog && dialog->message ? dialog->message->Text() : "";
    }

    const std::string edition;
};

TEST_F(Home, ShowsWhatThereIs) {
    // There is no package called gone, so it has to be logged and left out while mars still
    // appears.
    Feed("weekly.txt", "1:x:gone,mars\n");
    Start();
    EXPECT_FALSE(Part("Loading")->IsActiveSelf());
    FetchFeeds();
    Visit();
    // The home is built twice here and may ask for gone each time; a call takes one message off
    // the log, so the loop ends when none is left.
    while (stage.Logged("Requesting configuration of unexisting RemoteObject! (gone)")) {}
    EXPECT_EQ(Cards("Week"), "mars ");
    EXPECT_EQ(Part("Week")->Child("Label")->Get<Label>()->Text(), "05/01/2026 - 11/01/2026");
    // The hidden template and the tags All, space and body: 1 + 3 = 4.
    EXPECT_EQ(Part("Tags")->ChildCount(), 4);
    // The layout sets no firstTag and no tag has been chosen, so the shelf stays closed.
    EXPECT_FALSE(Part("Shelf")->IsActiveSelf());
}

// Each card in one word: "space:50%", "mars:100%", "end".
static std::string BadgeCards(const SceneObject* list) {
    std::string words;
    for (const SceneObject* card : list->Children()) {
        if (!card->IsActiveSelf()) continue;
        const auto* header = card->Get<ExperienceTagCatalogueGroupGUIHandler>();
        const auto* badge = card->Get<QuenarimBadgeCardHandler>();
        if (header) words += Concat(header->myID, ":", header->completionLabel->Text(), " ");
        if (badge) words += Concat(badge->myConfig->packageName, ":", badge->completionLabel->Text(), " ");
        // A card with neither component is read as the mark that closes a tag's group, so a stray
        // object in the list would show up as an extra "end".
        if (!header && !badge) words += "end ";
    }
    return words;
}

TEST_F(Home, BadgesShowWhatWasSeenAndOpenTheirLessons) {
    // The tag empty has no lessons and must get no header, while moon carries two tags and must
    // appear in both groups.
    Feed("tags.txt", "All\nspace\nempty\nbody\n");
    PublishLesson("moon", "order:6\ntags:body;space\n");
    Start();
    FetchFeeds();
    QelAchievementsManager::GetAchievementByID("mars", true)->completion = 2.0f / 3;
    QelAchievementsManager::GetAchievementByID("moon", true)->completion = 1;
    auto* home = HomeScreen()->object->Get<QuenarimMenuManager>();
    home->badgesPrefab = QelResourceManager::GetResource("BadgesPage");
    home->ShowBadges();
    stage.Frame(2);
    const auto* badge = home->object->GetBelow<QuenarimBadgeCardHandler>();
    ASSERT_TRUE(badge);
    // For space, (2/3 + 0 + 1) / 3 = 0.556 is shown as 56%; for body, (0 + 1) / 2 gives 50%.
    // Within a group the lessons follow their order: mars 9, fakeLab 7, moon 6.
    EXPECT_EQ(BadgeCards(badge->object->Parent()), "space:56% mars:67% fakeLab:0% moon:100% end body:50% heart:0% moon:100% end ");
    // The title may arrive after the card is made, so it is awaited, unlike the percentages above.
    EXPECT_TRUE(stage.RunUntil([&] { return badge->titleText->Text() == "About mars"; }));
    EXPECT_FLOAT_EQ(badge->completionImageToFill->fillAmount, 2.0f / 3);

    // A popup is added as the last child, so the count before the click is its index afterwards.
    const int before = home->object->ChildCount();
    badge->myButton->Click();
    ASSERT_EQ(home->object->ChildCount(), before + 1) << "over the page";
    const auto* popup = home->object->Child(before)->Get<ExperienceCatalogueCardGUIHandler>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->GetConfig(), badge->myConfig.Get());
}

TEST_F(Home, ShowsTheBookshelfByTag) {
    Start();
    FetchFeeds();
    QelAchievementsManager::GetAchievementByID("heart", true)->completion = 0.9f;
    Visit();
    // Index 0 is the template, so tag(0) is All, tag(1) is space and tag(2) is body, as in
    // tags.txt.
    const auto tag = [](int number) { return Part("Tags")->Child(1 + number); };
    EXPECT_EQ(tag(0)->Child("Part")->Get<Label>()->Text(), "30%") << "three lessons, two of them not begun";
    EXPECT_EQ(tag(2)->Child("Part")->Get<Label>()->Text(), "90%");
    tag(1)->Get<Button>()->Click();
    EXPECT_EQ(Cards("Shelf"), "mars fakeLab ");
    EXPECT_EQ(Part("About")->Get<RichLabel>()->Text(), "Far away");
    HomeScreen()->SelectTag("All");
    EXPECT_EQ(Cards("Shelf"), "mars heart fakeLab ");
    HomeScreen()->SelectTag("body");
    Visit();  // as after a lesson
    EXPECT_EQ(Cards("Shelf"), "heart ");
    HomeScreen()->SelectTag("");
    EXPECT_FALSE(Part("Shelf")->IsActiveSelf());
}

TEST_F(Home, KeepsFavourites) {
    Start();
    EXPECT_FALSE(Part("Button")->IsActiveSelf());
    Package("heart").SetBookmarked(true);
    Package("mars").SetBookmarked(true);
    EXPECT_TRUE(Part("Button")->IsActiveSelf());
    EXPECT_EQ(Part("Count")->Get<Label>()->Text(), "(2)");
    Part("Button")->Get<Button>()->Click();
    // Cards follow the catalogue, where mars stands before heart, and not the order in which the
    // two were bookmarked.
    EXPECT_EQ(Cards("Favorites"), "mars heart ");
    Package("mars").SetBookmarked(false);
    EXPECT_EQ(Cards("Favorites"), "heart ");
    Package("heart").SetBookmarked(false);
    // Taking away the last bookmark closes the open panel as well as hiding its button, with no
    // further click.
    EXPECT_FALSE(Part("Favorites")->IsActiveSelf());
    EXPECT_FALSE(Part("Button")->IsActiveSelf());
}

TEST_F(Home, OpensArticlesInTheAppOrOutside) {
    std::string address;
    SetAddressOpener([&](const std::string& opened) { address = opened; return true; });
    Start();
    FetchFeeds();
    Visit();
    Part("Blogs")->Child(1)->Get<Button>()->Click();
    // The link app:mars puts a popup on top as the last child and leaves the address opener
    // uncalled, so the address below is still empty.
    EXPECT_EQ(HomeScreen()->object->Child(HomeScreen()->object->ChildCount() - 1)->Get<ExperienceCatalogueCardGUIHandler>()->GetConfig(), &Package("mars"));
    EXPECT_EQ(address, "");
    Part("News")->Child(1)->Get<Button>()->Click();
    EXPECT_EQ(address, "https://example.org/");
    // The package kit exists but is an Asset, so finding a package is not enough for a popup: its
    // type is checked too.
    HomeScreen()->OpenBlogPost("app:kit");
    EXPECT_TRUE(stage.Logged("Trying to show an experience popup for something that is null or not an experience"));
}

TEST_F(Home, KeepsItsFeedsWhenTheServerSendsSomethingElse) {
    Start();
    FetchFeeds();
    const std::string file = stage.Folder() + "/LocalWeeklyFeaturesFile.txt";
    // The first download has to be complete, or there would be no stored copy whose survival could
    // be tested.
    ASSERT_TRUE(stage.RunUntil([&] { return FileExists(file); }));
    const auto weekly = ReadText(file);
    // Two kinds of bad answer are tried: an HTML page in place of a feed, and a plain status 500.
    // Either must be logged as an error and leave what was stored before.
    const HttpAnswer signInPage{.body = "<html><body>Sign in to the school's network</body></html>"};
    for (const char* feed : {"weekly.txt", "texts.xml"}) server->SetAnswer(std::string("/feeds/") + feed, signInPage);
    server->SetAnswer("/feeds/articles.txt", {.status = 500});
    EditionManager::instance->ClearUpdateProcesses();
    EditionManager::instance->DownloadRemoteWeeklyFeaturedList();
    EditionManager::instance->DownloadRemoteTranslationFiles();
    EditionManager::instance->DownloadRemoteArticlesList();
    for (const char* name : {"LocalWeeklyFeaturesFile.txt", "QuenarimTerms.xml", "LocalArticlesListFile.txt"}) {
        EXPECT_TRUE(stage.RunUntil([&] { return stage.Logged(Concat("Got an error downloading new file (", name, ")")); })) << name;
    }
    EXPECT_EQ(ReadText(file), weekly);
    EXPECT_EQ(EditionManager::GetAllNewsArticles().size(), 1u);
    EXPECT_FALSE(HasPreference(QelUpdatesHandler::PreferenceOf("TagListFileCheck")));
    stage.Logged("Got an error downloading");
}

TEST_F(Home, OffersNewContentAndPutsItFirst) {
    Start();
    FetchFeeds();
    // This first run settles what is already known; volcano is published after it, so the second
    // run finds just that lesson new.
    ASSERT_TRUE(Sync());
    PublishLesson("volcano", "order:1\n");
    ASSERT_TRUE(Sync());
    EXPECT_EQ(DialogText(), "New: ");
    // The new lesson is already in this list, so it moves to the front instead of appearing twice:
    // a, volcano, b becomes volcano, a, b.
    EXPECT_EQ(EditionManager::GetWeeklyFeaturedFromFile("5:x:a,volcano,b", 5), (std::vector<std::string>{"volcano", "a", "b"}));
    FindComponent<QelUIMessageHandler>()->mainButton->Click();
    const Ref<EditionMenuManager> old = HomeScreen();
    ASSERT_TRUE(stage.RunUntil([&] { return !old && HomeScreen() && HomeScreen()->allObjectsBeforeUpdate; }));
    // The feed names only mars for this week; volcano is added in front of it.
    EXPECT_EQ(Cards("Week"), "volcano mars ");
}

TEST_F(Home, ChoosesForTheLearner) {
    PublishLesson("moonquiz", "order:99\n");
    Start();
    const auto choose = [](const char* fewest, const char* most) {
        ConfigurationHandler::instance->configs["MinTitlesInForYouSection"] = fewest;
        ConfigurationHandler::instance->configs["MaxTitlesInForYouSection"] = most;
        return EditionManager::GetForYouSectionTitles();
    };
    // Makes mars the highlight of week 1, which keeps it out of the lessons that fill up the
    // section.
    WriteText(stage.Folder() + "/LocalWeeklyFeaturesFile.txt", "1:x:mars");
    auto ids = choose("9", "12");
    // Two lessons remain although nine are asked for, so the minimum is a wish and not a promise.
    // Sorting frees the check from the sequence in which they were picked.
    std::ranges::sort(ids);
    EXPECT_EQ(ids, (std::vector<std::string>{"fakeLab", "heart"})) << "no quiz, no highlight of the week";
    Package("fakeLab").SetBookmarked(true);
    Package("mars").SetBookmarked(true);
    // Two bookmarks already meet the minimum of 1, so heart is not added. A bookmark counts even
    // for a highlight, which is why mars is here now.
    EXPECT_EQ(choose("1", "12"), (std::vector<std::string>{"mars", "fakeLab"}));
    // The maximum wins over the minimum: the list is cut to 1 although 9 are wanted, and the first
    // bookmark stays.
    EXPECT_EQ(choose("9", "1"), (std::vector<std::string>{"mars"}));
}

TEST_F(Home, OpensALessonInALanguageThatItHas) {
    Start();
    auto& mars = Package("mars");
    HomeScreen()->LoadExperience(&Package("fakeLab"));
    EXPECT_EQ(DialogText(), QelTranslator::GetTerm("QuenarimTerms", "bookCurrentlyUnavailable"));
    // The first dialog has to go at once; otherwise the search after the next LoadExperience could
    // find it and pass without a new one.
    FindComponent<QelUIMessageHandler>()->object->DestroyNow();

    // Placed directly at the package's own paths, these two files are the languages it has, so the
    // selector offers es and pt-BR but not en.
    for (const char* code : {"es", "pt-BR"}) WriteText(mars.GetExperienceFilePath(code), "text");
    HomeScreen()->LoadExperience(&mars);
    EXPECT_TRUE(FindComponent<QelUIMessageHandler>());
    EXPECT_FALSE(FindObject("Selector_en"));
    ASSERT_TRUE(FindObject("Selector_pt-BR"));
    FindObject("Selector_es")->Get<Button>()->Click();
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "GenericContentViewer"; }));
    // Three values run together: the lesson mars, the language es and the scene to return to,
    // QuenarimMainSelectorMenu.
    EXPECT_EQ(ViewerSelection::experience + ViewerSelection::language + ViewerSelection::returnScene, "marsesQuenarimMainSelectorMenu");
}

// ---- the second edition ----

struct SecondHome : Home {
    SecondHome() : Home("TalveroVossara") {}
    // The cast holds because the constructor above puts TalveroVossaraMenuManager into the layout.
    // It dereferences the home, so it may be used only after Start.
    static TalveroVossaraMenuManager& Screen() { return static_cast<TalveroVossaraMenuManager&>(*HomeScreen()); }
};

TEST_F(SecondHome, ShowsTheBookshelfOfAnInstitution) {
    Start();
    // With no institution set, a lesson owned by north is held back, leaving mars and fakeLab.
    // Once north is set, choosing the tag again brings heart back to its place between them.
    Package("heart").ownerInstitution = "north";
    Screen().NewInstitutionSet();
    Screen().SelectTag("All");
    stage.Frame();
    EXPECT_EQ(Cards("Shelf"), "mars fakeLab ");
    WhitelabelSupportManager::SetNewInstitution("north");
    Screen().SelectTag("All");
    stage.Frame();
    EXPECT_EQ(Cards("Shelf"), "mars heart fakeLab ");
    stage.Logged("");
}

TEST_F(SecondHome, OpensLessonsOnTheWeb) {
    PublishTerms("mars", 1, {{"title", "Mars"}, {"contentURL", "https://example.org/mars"}});
    std::string address;
    SetAddressOpener([&](const std::string& opened) { address = opened; return true; });
    Start();
    // The web address is one of the lesson's terms, so these must have arrived before the lesson
    // is opened.
    ASSERT_TRUE(stage.RunUntil([&] { return Package("mars").HasTerms(); }));
    Screen().LoadExperience(&Package("mars"));
    EXPECT_EQ(address, "https://example.org/mars");
    const auto* progress = QelAchievementsManager::GetAchievementByID("mars", false);
    ASSERT_TRUE(progress);
    EXPECT_EQ(progress->completion, 1);
}

TEST_F(Home, OpensForTheInstitutionOfTheSettingsWhateverEditionTheyName) {
    // Open replaces Start because this test needs its own settings and loads the managers of both
    // editions together. An unknown edition falls back to Quenarim with a message, while the
    // institution is still taken from the settings.
    Open();
    ConfigurationHandler::instance->configs.insert({{"edition", "Strange"}, {"institution", "north"}, {"whiteLabelBaseURL", ""}});
    stage.Load("<scene><object><QuenarimManager/></object><object><TalveroVossaraManager/></object></scene>");
    EXPECT_TRUE(stage.Logged("There is no edition \"Strange\"; the app opens as Quenarim"));
    EXPECT_EQ(ViewerSelection::returnScene, "QuenarimMainSelectorMenu");
    EXPECT_EQ(RemoteObjectsManager::CurrentInstitution(), "north");
}
