/*
 * Tests the catalogue's cards, the words beside them, the index that sorts them and the cards of
 * the feed. The fixture publishes four packages to a test server, syncs them and loads a page with
 * an inactive card template; CreateCard copies a template and binds the copy to a package. The
 * tests then change package data or server answers, press buttons and read back which objects are
 * active and what the labels say.
 */
#include <gtest/gtest.h>

#include <thread>

#include "accounts/progress/achievements.h"
#include "catalogue/cards/card_words.h"
#include "catalogue/cards/experience_index.h"
#include "catalogue/cards/feed_cards.h"
#include "catalogue/packages/catalogue_stage.h"
#include "engine/platform/picture.h"
#include "foundation/screens/dialogs.h"

using Card = ExperienceCatalogueCardGUIHandler;

class Cards : public testing::Test, public Tracked, public CardMaker, protected CatalogueStage {
protected:
    Cards() {
        // heart needs blood, so the tests can make a package outdated through its dependency
        // alone. web has a contentURL and serves as the package with nothing to download.
        Publish("heart", 1, "type:Experience\norder:5\ntags:body\ndependencies:blood\n");
        PublishTerms("heart", 1, {{"title", "apples and hearts"}});
        WriteText(PackageFolder("heart") + "content/heart_Main_en.txt", "heart");
        Publish("blood", 1, "type:Asset\nprefabName:Blood\n");
        WriteText(PackageFolder("blood") + "content/Blood.xml", "<object/>");
        Publish("moon", 1, "type:Experience\norder:5\n");
        PublishTerms("moon", 1, {{"title", "Banks of the Moon"}});
        Publish("web", 1, "type:Experience\norder:1\n");
        PublishTerms("web", 1, {{"title", "Élan"}, {"contentURL", "https://example.org/"}});
        Open();
        EXPECT_TRUE(Sync());
        // The names of panels and buttons here are the ones that Panel, State and Press look up.
        // The template is inactive, and so are its copies until CreateCard switches them on.
        page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/>
            <object name="Card" active="false">
              <ExperienceCatalogueCardGUIHandler titleText="Title" upToDatePanel="Open" downloadPanel="Download" downloadBtn="Download"
                currentlyDownloadingPanel="Downloading" downloadProgress="Downloading" notUpToDatePanel="Outdated" uninstallBtn="Remove"
                bookmarkBtns="Mark" removeBookmarkBtns="Unmark" completionCircleGO="Ring" completionLabel="Ring/Percent"
                completionImageToFill="Ring/Fill" extraResourcesLabel="ExtraTitle" extraResourceCardPrefab="Extra"/>
              <CardWords state="State"/>
              <object name="Title"><RichLabel/></object><object name="State"><Label/></object><object name="Open"/>
              <object name="Download"><Button/></object><object name="Downloading"><Slider/></object><object name="Outdated"/>
              <object name="Remove"><Button/></object><object name="Mark"><Button/></object><object name="Unmark"><Button/></object>
              <object name="Ring"><object name="Percent"><Label/></object><object name="Fill"><Image/></object></object>
              <object name="ExtraTitle" active="false"/>
              <object name="Extra" active="false"><ExperienceCatalogueCardGUIHandler titleText="Title"/><object name="Title"><RichLabel/></object></object>
            </object></object>)");
    }

    Card* CreateCard(RemoteObjectSetupConfig* experience, SceneObject* prefab) override {
        SceneObject* copy = prefab->Copy(prefab->Parent());
        copy->SetActive(true);
        copy->Get<Card>()->Initialize(experience, {stage.Owner(), [&](RemoteObjectSetupConfig* config) { opened = config->packageName; }});
        return copy->Get<Card>();
    }
    Card* Show(const std::string& id) { return CreateCard(&Package(id), page->Child("Card")); }

    // The one panel that is seen, and whether the package can be removed.
    static std::string Panel(const Card* card) {
        // Every active panel adds its name, so two at once would give a text such as
        // "OpenDownload" and fail the comparison.
        std::string seen;
        for (const char* name : {"Open", "Download", "Downloading", "Outdated"}) {
            if (card->object->Child(name)->IsActiveSelf()) seen += name;
        }
        return seen + (card->object->Child("Remove")->IsActiveSelf() ? "+Remove" : "");
    }
    static std::string State(const Card* card) { return card->object->Child("State")->Get<Label>()->Text(); }
    static void Press(const Card* card, const char* button) { card->object->Child(button)->Get<Button>()->Click(); }

    SceneObject* page;
    std::string opened;
};

TEST_F(Cards, ShowWhatCanBeDoneNow) {
    const struct {
        const char* id;
        // version is what the catalogue offers, held the local version of the package and
        // neededHeld that of blood. A held of -1 leaves heart without a local bundle.
        int version, held, neededHeld;
        const char* panel;
    } states[] = {
        {"heart", 1, -1, 1, "Download"},
        {"heart", 1, 1, 1, "Open+Remove"},
        {"heart", 2, 1, 1, "Outdated+Remove"},
        {"heart", 1, 1, 0, "Outdated+Remove"},
        {"web", 1, -1, -1, "Open"},
        {"web", 2, 1, -1, "Open"},
    };
    // In the fourth case heart itself is current, but blood is held at 0 and offered at 1, so
    // heart counts as outdated. Both web cases stay open, as IsUpToDate returns before it compares
    // versions.
    for (const auto& state : states) {
        Package(state.id).version = state.version;
        Package(state.id).localFileVersion = state.held;
        Package("blood").localFileVersion = state.neededHeld;
        EXPECT_EQ(Panel(Show(state.id)), state.panel) << state.id << " " << state.held << " of " << state.version;
    }
}

TEST_F(Cards, TellHowFarTheLearnerGot) {
    stage.Load("<object><QelAchievementsManager/></object>");
    const auto percent = [](const Card* card) {
        const SceneObject* ring = card->object->Child("Ring");
        return ring->IsActiveSelf() ? ring->Child("Percent")->Get<Label>()->Text() : "";
    };
    EXPECT_EQ(percent(Show("heart")), "");
    // Completion is read when a card is initialized, so a new card is made after the change. 0.456
    // is rounded to 46% for the label, but the ring's fill gets it unrounded.
    QelAchievementsManager::GetAchievementByID("heart", true)->completion = 0.456f;
    const Card* card = Show("heart");
    EXPECT_EQ(percent(card), "46%");
    EXPECT_EQ(card->completionImageToFill->fillAmount, 0.456f);
}

TEST_F(Cards, DownloadTogetherAndSayOnceWhatWentWrong) {
    QelTranslator::AddTranslationFile("home", FindAsset<TextAsset>("Terms/home")->text);
    stage.Load(R"(<object name="Root" rect="fill"><Canvas/><QelMCManager/></object>)");
    Card *first = Show("heart"), *second = Show("heart");
    // The first download meets this fault; the second press further down gets through.
    server->SetFault("/packages/heart/1/heart.zip", {HttpFault::Kind::Wrong, 503, 1});
    Press(first, "Download");
    // Only first was pressed. It raises PackageCardsChanged once its download is under way, and
    // second joins in through FollowDownload.
    EXPECT_EQ(Panel(first) + Panel(second), "DownloadingDownloading");
    EXPECT_EQ(State(second), "Downloading 0%");
    ASSERT_TRUE(stage.RunUntil([&] { return !second->downloading; }));
    EXPECT_TRUE(stage.Logged("Got an error on"));
    EXPECT_TRUE(stage.Logged("Download failed, backing off. Reason: The server answered with status 503"));
    EXPECT_TRUE(stage.Logged("Download failed"));
    // Both cards get the failure, yet the learner is to see a single message.
    EXPECT_EQ(FindComponents<QelUIMessageHandler>().size(), 1u);
    EXPECT_EQ(Panel(first) + Panel(second), "DownloadDownload");

    Press(second, "Download");
    const Card* third = Show("heart");  // one that comes in the middle, as after a lesson
    EXPECT_EQ(Panel(third), "Downloading");
    ASSERT_TRUE(stage.RunUntil([&] { return !first->downloading && !third->downloading; }));
    EXPECT_EQ(Panel(first) + Panel(second) + Panel(third), "Open+RemoveOpen+RemoveOpen+Remove");
    EXPECT_TRUE(Package("blood").HasLatestLocalBundle());
    first->LoadExperience();
    EXPECT_EQ(opened, "heart");

    Press(second, "Remove");
    // UninstallExperience raises PackageCardsChanged without a package, so first follows although
    // second was pressed.
    EXPECT_EQ(Panel(first), "Download");
}

TEST_F(Cards, ShareTheBookmark) {
    const Card *first = Show("moon"), *second = Show("moon");
    Press(first, "Mark");
    EXPECT_TRUE(Package("moon").IsBookmarked());
    EXPECT_FALSE(second->object->Child("Mark")->IsActiveSelf());
    EXPECT_TRUE(second->object->Child("Unmark")->IsActiveSelf());
    // OnDestroy takes the card's listener off the package, so the next change must not reach the
    // destroyed card.
    first->object->DestroyNow();
    Press(second, "Unmark");
    EXPECT_FALSE(Package("moon").IsBookmarked());
}

TEST_F(Cards, GoWhenTheirPackageIsWithdrawn) {
    const Ref<Card> card = Show("moon");
    DeleteFolder(stage.Folder() + "/server/packages/moon");
    EXPECT_TRUE(Sync());
    // Sync has dropped the package by now, so the card's own reference is empty and PackageChanged
    // destroys it. The frame that follows lets the destruction take effect.
    PackageCardsChanged()(nullptr);
    stage.Frame();
    EXPECT_FALSE(card);
}

TEST_F(Cards, AskForAMissingTitleWithGrowingPauses) {
    PublishTerms("moon", 2, {{"details", "no title"}});
    Publish("moon", 2, "type:Experience\n");
    EXPECT_TRUE(Sync());
    server->SetAnswer("/packages/moon/2/Terms.xml", {.status = 404});
    Package("moon").termsVersion = -1;
    // Empties the record of requests, so that only those made from here on are counted.
    server->TakeQuestions();
    // On an inactive page the card can't start its routine. It sets triggerUpdateOnEnable instead,
    // and OnEnable starts the asking when the page is switched on.
    page->SetActive(false);
    Card* card = Show("moon");
    stage.Run(1);
    page->SetActive(true);
    for (int i = 0; i < 20; ++i) {  // real time for the answers, ten seconds for the card
        stage.Run(0.5f);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    size_t asked = 0;
    for (const auto& question : server->TakeQuestions()) asked += question.path.ends_with("Terms.xml");
    // Pauses doubling from 0.25 seconds put the routine's requests at about 0, 0.25, 0.75, 1.75,
    // 3.75 and 7.75 seconds, so six in the ten seconds. A fixed quarter of a second would make
    // about forty.
    EXPECT_GT(asked, 2u);
    EXPECT_LT(asked, 10u);
    server->SetAnswer("/packages/moon/2/ObjPrev.png", {.body = "\x89PNG"});  // it was out of reach, too
    server->SetAnswer("/packages/moon/2/Terms.xml", {.body = R"(<terms><term id="title"><language type="en">At last</language></term></terms>)"});
    EXPECT_TRUE(stage.RunUntil([&] { return card->titleText->Text() == "At last"; }));
    EXPECT_TRUE(stage.RunUntil([&] { return Package("moon").HasPreviewImage(); }));
}

TEST_F(Cards, OfferTheRestOfAGuidedTrackOnce) {
    Publish("heart", 2, "type:Experience\ntags:GuidedLearning\n");
    PublishTerms("heart", 2, {{"title", "Heart"}, {"guidedExtraTrack", "moon;web"}});
    EXPECT_TRUE(Sync());
    Card* card = Show("heart");
    // UpdateInfo runs again with an unchanged track, which must not add the extra cards a second
    // time.
    for (int i = 0; i < 3; ++i) card->UpdateInfo();
    stage.Frame();
    std::string titles;
    for (const SceneObject* child : card->object->Children()) {
        if (child->Name() == "Extra") titles += child->IsActiveSelf() ? child->Get<Card>()->titleText->Text() + "; " : "template";
    }
    // The template comes last, as every copy is put in before it.
    EXPECT_EQ(titles, "Banks of the Moon; Élan; template");
    EXPECT_TRUE(card->object->Child("ExtraTitle")->IsActiveSelf());
}

TEST_F(Cards, StandInTheIndexByTitleOrWeight) {
    Publish("north", 1, "type:Experience\n");
    EXPECT_TRUE(Sync());
    auto* index = stage.Load<ExperienceIndexGUIHandler>(R"(<object rect="fill"><ExperienceIndexGUIHandler experienceCardPrefab="Card"/>
        <object name="Card" active="false"><ExperienceCatalogueCardGUIHandler/></object></object>)");
    const auto order = [&] {
        std::string ids;
        for (const SceneObject* child : index->object->Children()) {
            if (child->IsActiveSelf()) ids += child->Get<Card>()->GetConfig()->packageName + " ";
        }
        return ids;
    };
    // The index is expected to leave this package out: north is missing from each order below.
    Package("north").ownerInstitution = "north";
    index->Initialize(this);
    // By bytes alone "Banks" would come before "apples", as capitals have the lower codes.
    EXPECT_EQ(order(), "heart moon web ") << "without regard to capitals and accents";
    index->ToggleledSortWeight(true);
    // Weights 5, 5 and 1 happen to give the same order as the titles; only the 9 for web below
    // tells the two sortings apart.
    EXPECT_EQ(order(), "heart moon web ");
    Package("web").order = 9;
    index->ToggleledSortWeight(false);
    EXPECT_EQ(order(), "heart moon web ");
    index->ToggleledSortWeight(true);
    EXPECT_EQ(order(), "web heart moon ");
}

TEST(FeedCards, WaitForTheirPicture) {
    constexpr const char* kTagCard = R"(<object rect="fill">
        <ExperienceTagCatalogueGroupGUIHandler prevImageSprite="Picture" prevImageLoadingFeedbackGO="Wait" completionCircleGO="Ring" completionLabel="Percent"/>
        <object name="Picture"><Image/></object><object name="Wait"/><object name="Ring"/><object name="Percent"><Label/></object></object>)";
    Stage stage;
    auto* card = stage.Load<ExperienceTagCatalogueGroupGUIHandler>(kTagCard);
    card->Initialize("stars", {}, 0);
    EXPECT_FALSE(card->completionCircleGO->IsActiveSelf());
    EXPECT_EQ(card->completionLabel->Text(), "0%");
    EXPECT_FALSE(card->prevImageSprite->object->IsActive()) << "no gap meanwhile";
    stage.Run(3);
    WriteBytes(stage.Folder() + "/TagIcons/stars.png", EncodePng(Picture(4, 4)));
    // The card isn't expected to see the file at once, but between 0.9 and 1.1 seconds after it
    // was written.
    stage.Run(0.9f);
    EXPECT_FALSE(card->setPrevImage);
    stage.Run(0.2f);
    EXPECT_TRUE(card->setPrevImage);
    EXPECT_TRUE(card->prevImageSprite->GetSprite() && card->prevImageSprite->IsRunning());
    EXPECT_FALSE(card->prevImageLoadingFeedbackGO->IsActiveSelf());

    auto* offline = stage.Load<ExperienceTagCatalogueGroupGUIHandler>(kTagCard);
    offline->Initialize("earth", {}, 0);
    stage.Frame();
    EXPECT_TRUE(offline->prevImageSprite->GetSprite()) << "the app ships with pictures for the first subjects";
    // setPrevImage stays false although a picture is shown, so it can't be used to tell whether
    // the card has one.
    EXPECT_FALSE(offline->setPrevImage);
}
