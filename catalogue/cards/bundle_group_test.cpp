/*
 * Checks the bundle cards from lesson text to opened content, against a test server and real
 * templates. The fixture publishes the bundles and waits for their descriptions, Read turns blocks
 * into a card on a shown page, and the tests click through card and buttons. They cover how the
 * list and labels are read, how a button downloads and opens, and how the learner's progress
 * shows.
 */
#include "catalogue/cards/bundle_group.h"

#include <gtest/gtest.h>

#include "accounts/progress/achievements.h"
#include "catalogue/bundles/bundle_manager.h"
#include "catalogue/cards/bundle_button.h"
#include "catalogue/cards/bundle_progress.h"
#include "catalogue/packages/catalogue_stage.h"
#include "engine/core/world.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/reader.h"
#include "lesson_player/core/tag_specs.h"

// Two bundles of a server, one of them with a second one that it needs, and one that the app has itself.
class BundleGroups : public testing::Test, protected CatalogueStage {
protected:
    BundleGroups() {
        // With -1 as local version the server's bundles start as not installed; the second test
        // goes back to this value.
        const std::string onServer = "<localVersion>-1</localVersion><localPreviewURL>MainIcons/InsideTheEarth</localPreviewURL>";
        const std::string bundles = stage.Folder() + "/server/bundles/";
        // Earth names Models as a dependency, so its card has to take two bundles into account.
        WriteText(bundles + "Earth/1/bundle.xml", "<bundleType>SCENE</bundleType><assetName>Earth</assetName><dependency>Models</dependency>" + onServer);
        WriteText(bundles + "Earth/1/content/scenes/Earth.xml", "<scene><object name='Ground'/></scene>");
        WriteText(bundles + "Models/1/bundle.xml", "<bundleType>ASSET</bundleType><assetName>Ball</assetName>" + onServer);
        WriteText(bundles + "Models/1/content/Ball.xml", "<object/>");
        stage.AddResource("QelMCBundles.xml", R"(<bundles v="0"><remoteFileURL>list.xml</remoteFileURL>
            <bundle id="Here"><bundleType>ASSET</bundleType><assetName>Thing</assetName>
                <localPreviewURL>MainIcons/InsideTheEarth</localPreviewURL></bundle></bundles>)");
        stage.AddResource("Thing.xml", "<object/>");
        Open();
        ConfigurationHandler::instance->configs["bundlesURL"] = server->Address() + "/bundles/";
        // A manager that is already there has to go at once, so that the one in the scene below
        // starts with the address and list set here.
        if (QelMCBundleManager::instance) QelMCBundleManager::instance->object->DestroyNow();
        stage.Load(R"(<scene><object><QelSceneManager loadingScreenWarmup="0"/></object><object><QelMCBundleManager/></object>
            <object><QelAchievementsManager/></object><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
        // Only the server describes Earth, so once it is known the remote list has arrived.
        EXPECT_TRUE(stage.RunUntil([] { return QelMCBundleManager::HasAssetBundleDescription("Earth"); }));
    }
    QelMCBundleGroupUIHandler* Read(const std::string& blocks) {
        SceneObject* page = MCSetupReader::ReadFile("[Panel]\n[BundleGroup]\n" + blocks + "[End]\n", MCTagSpecs::GetInstance());
        QelMCManager::instance->ShowContent(page);
        stage.Frame(2);
        return page->GetBelow<QelMCBundleGroupUIHandler>();
    }
    static std::string State(const QelMCBundleUIHandler* button) { return button->myAnimator->StateName(button->animLayer); }
};

// Five lines leave three rows: the empty style of Models falls back to the default template, the
// second Earth is dropped, and Stranger has no description.
TEST_F(BundleGroups, ReadTheirWordsAndListFromTheLesson) {
    auto* group = Read("[Config | text = title]\nJourneys\n[Config | text = selector-title]\nWhere to?\n"
                       "[Config | type = bundle-list]\nEarth\nHere | style = QelMCBundleUIHandlerVertical\nModels | style = \nEarth\nStranger\n"
                       "[Config | target = child-card-label | text = Title]\nA journey\n"
                       "[Config | target = child-card-label | text = Title | child = Here]\nA thing\n"
                       "[Config | target = child-card-label | text = Title | child = Nobody]\nLost\n[Config | target = child-card-label]\nLost\n");
    EXPECT_TRUE(stage.Logged("Trying to add bundle Stranger to a bundle group"));
    EXPECT_TRUE(stage.Logged("Found a child-card-label without a text property"));
    EXPECT_EQ(group->title->Text(), "Journeys");
    using Row = std::pair<std::string, std::string>;
    const std::vector<Row> rows{{"Earth", "QelMCBundleUIHandler"}, {"Here", "QelMCBundleUIHandlerVertical"}, {"Models", "QelMCBundleUIHandler"}};
    EXPECT_EQ(group->prefabNameByBundleID, rows);

    group->myClickArea->Click();
    EXPECT_TRUE(stage.Logged("Could not find child card for label Nobody"));
    const auto buttons = group->mySelector->GetAllBelow<QelMCBundleUIHandler>();
    std::string titles;
    for (const auto* button : buttons) titles += button->textLabels[0]->Text() + ", ";
    // The label without a child goes to all three buttons, then the one for Here replaces the
    // middle title. In the opposite order the general label would win everywhere.
    EXPECT_EQ(titles, "A journey, A thing, A journey, ");
    group->mySelector->SetActive(false);
    // The second click must show the hidden screen again; a rebuilt or refilled one would no
    // longer hold exactly three buttons, or would be another copy.
    group->myClickArea->Click();
    EXPECT_TRUE(group->mySelector->IsActive());
    EXPECT_EQ(group->mySelector->GetAllBelow<QelMCBundleUIHandler>().size(), 3u);
}

TEST_F(BundleGroups, AButtonFetchesAllThatItsSceneNeedsAndOpensIt) {
    auto* group = Read("[Config | type = bundle-list]\nEarth\n");
    group->UserClickedGroup();
    auto* button = group->mySelector->GetBelow<QelMCBundleUIHandler>();
    EXPECT_EQ(State(button), "NotDownloaded");
    QelMCBundle& earth = *QelMCBundleManager::GetAssetBundleDescription("Earth");
    // Marks Earth alone as installed. Models is still missing, so the card must not count as
    // downloaded. Afterwards Earth is reset, so that the download below starts with nothing
    // installed.
    earth.SetInstalled(1);
    button->UpdateBundleState();
    EXPECT_EQ(State(button), "NotDownloaded") << "what it needs isn't here";
    earth.SetInstalled(-1);

    // The server answers with status 500, which has to end in LoadEventFail: a warning in the log
    // and the card back at NotDownloaded.
    server->SetFault("/bundles/", {HttpFault::Kind::Wrong, 500, 1});
    button->downloadBtn->Click();
    EXPECT_TRUE(stage.RunUntil([&] { return stage.Logged("Could not load bundle Earth"); }));
    EXPECT_EQ(State(button), "NotDownloaded");
    server->ClearFaults();
    stage.Logged("Failed loading");

    // Nothing has been downloaded at this point. The single call shows Opening, loads both
    // bundles, and is then called again by the manager to enter the scene.
    button->UserRequestedOpen();
    EXPECT_EQ(State(button), "Opening");
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Earth"; })) << "without a second click";
}

TEST_F(BundleGroups, AButtonShowsHowFarTheLearnerGot) {
    auto* group = Read("[Config | type = bundle-list]\nHere\n");
    group->UserClickedGroup();
    auto* view = group->mySelector->GetBelow<QelMCLessonSelectorUI>();
    QelAchievement& record = *QelAchievementsManager::GetAchievementByID("Here", false);
    // With four steps in all, two seen make 50% and three make 75%. Both ends, 0% and 100%, show
    // LessonAvailableState, and only what lies between shows LessonContinueState.
    record.SetAchievementStepCount(4);
    const struct { int seen; const char *state, *percent; } cases[] = {
        {0, "LessonAvailableState", "0%"}, {2, "LessonContinueState", "50%"}, {3, "LessonContinueState", "75%"}, {4, "LessonAvailableState", "100%"}};
    // Steps add up in the same record, so the cases have to stay in rising order: the loop adds
    // two steps for the second case and one for each that follows.
    for (const auto& each : cases) {
        while (record.GetStepsCompletedCount() < each.seen) record.AddStepSeen(Concat("step", record.GetStepsCompletedCount()));
        stage.Frame(2);
        EXPECT_EQ(view->myAnimator->StateName(view->stateAnimLayer), each.state) << each.seen;
        EXPECT_EQ(view->completionPercentageLabel->Text(), each.percent);
        EXPECT_FLOAT_EQ(view->myAnimator->NormalizedTime(view->progressAnimLayer), float(each.seen) / 4);
    }
    // This text comes from RefreshGroupUI, which the button reaches through
    // GroupUIRequiresRefresh, so it also proves that the button knows its group.
    EXPECT_NE(stage.Log().find("Ought to refresh group UI"), std::string::npos);

    auto* button = view->Get<QelMCBundleUIHandler>();
    button->openBtn->Click();
    // Here is an asset bundle, so opening puts a copy named after its asset, Thing, into the
    // scene. The bundle's ID, not the asset's name, is then registered as the current experience.
    EXPECT_TRUE(stage.RunUntil([] { return FindObject("Thing"); }));
    EXPECT_EQ(QelAchievementsManager::currentExperience, "Here");
}
