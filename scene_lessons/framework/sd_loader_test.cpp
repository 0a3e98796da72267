/*
 * Follows lesson plans from their sources to the opened scene. The fixture sets up an app named
 * "Heart" in a temporary folder with one plan and its scene. The tests leave files in the shared
 * folder, pass links through a preference, click through the picker, or read a list that ships
 * with the app. They check what was stored, which scene opened, and whether clicks are blocked.
 */
#include "scene_lessons/framework/sd_loader.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "foundation/core/app_identity.h"
#include "scene_lessons/framework/launch_link.h"
#include "scene_lessons/framework/sd_reader.h"
#include "scene_lessons/framework/track_manager.h"

class LessonPlans : public testing::Test {
protected:
    LessonPlans() {
        GlobalSettings::myRawName = "Heart";
        SetPersistentFolder(stage.Folder() + "/app");  // the folder above it is the shared one
        // The line with "#" gives the track's id and the one with "@" its starting scene; the
        // indented lines are its content.
        stage.AddResource("Tracks/Plans.txt", "#plan\n@PlanScene\nL\n\tP\n\t\ta");
        stage.AddResource("scenes/PlanScene.xml", "<scene/>");
        TrackManager::AddTracks("Tracks/Plans");
    }
    ~LessonPlans() override {
        // Platform and app name are global and would otherwise leak into the next test.
        SetRunningPlatform({});
        GlobalSettings::Reset();
    }
    // A missing file reads as "-", so it can be told from an empty one.
    std::string External(const std::string& path) { return ReadText(stage.Folder() + "/app/ext/" + path).value_or("-"); }
    void Drop(const std::string& name, std::string_view text) { WriteText(stage.Folder() + "/" + name, text); }

    Stage stage;
};

TEST_F(LessonPlans, TakeDroppedListsAndAskForTheirPlan) {
    Drop("SDs_Heart_ext.txt@SDs", "tracks");
    Drop("SDNames_Heart_ext.xml@Translation", "names");
    // 2 << 20 bytes is twice the limit of 1 << 20.
    Drop("SDList_Heart_ext.txt@SDs", std::string(2 << 20, 'x'));
    // The line break must be trimmed, or no track would have this id.
    Drop("SDHookHeart.txt", "plan\r\n");
    SDLoader::Instance();
    stage.Frame(3);
    EXPECT_TRUE(stage.Logged("too large"));
    // The two accepted lists were written; the dash stands for the one that was too large.
    EXPECT_EQ(External("SDs/SDs_Heart.txt") + External("Translation/SDNames_Heart.xml") + External("SDs/SDList_Heart.txt"), "tracksnames-");
    // The hook and the refused list are gone as well.
    EXPECT_TRUE(ListFiles(stage.Folder()).empty());

    EXPECT_TRUE(SDLoader::ShouldIgnoreClicksOnHtml());
    FindObject("Ok")->Get<Button>()->Click();
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "PlanScene"; }));
    TrackManager::SetupTrack();
    EXPECT_EQ(TrackManager::GetCurrentTrack()->id, "plan");
    stage.Frame(2);
    // The block set by the question ends with the loaded scene.
    EXPECT_FALSE(SDLoader::ShouldIgnoreClicksOnHtml());

    Drop("SDHookHeart.txt", "unknown");
    // Lets the half second pass in which a further check would be skipped.
    stage.Run(1);
    TellFocus(true);
    EXPECT_TRUE(stage.Logged("Could not find track unknown"));
    EXPECT_TRUE(ListFiles(stage.Folder()).empty());
}

TEST_F(LessonPlans, LinksReplaceTheThreeListsOnly) {
    SetRunningPlatform(Platform::IPhonePlayer);
    // Paths that climb out, files that are no plan list, a wrong folder, and the list of another
    // app.
    const char* refused[] = {"../../token.txt", "stepRecord.txt@..", "AppConfig.txt@Config", "SDs_Heart.txt@../SDs", "SDs_Other.txt@SDs"};
    for (const char* name : refused) {
        // The valid pair comes after the refused one, so its arrival shows that a refusal doesn't
        // stop the rest. "%40" is read as "@" and "+" as a space.
        SetPreference("urlSchemeArgs", Concat("heart://x@y@&ZORJOIN&", name, "&ZORJOIN&evil&ZORJOIN&SDs_Heart.txt%40SDs&ZORJOIN&good+", name));
        iOS_URLSchemeLoader::ParseURLSchemeArgs(false);
        EXPECT_TRUE(stage.Logged(Concat("\"", name, "\" is refused")));
        EXPECT_EQ(External("SDs/SDs_Heart.txt"), Concat("good ", name));
    }
    // One file in SDs plus one folder in ext: the refused names left nothing there.
    EXPECT_EQ(ListFiles(stage.Folder() + "/app/ext/SDs").size() + ListFolders(stage.Folder() + "/app/ext").size(), 2u);

    SetPreference("urlSchemeArgs", "heart://x@y@plan");
    iOS_URLSchemeLoader::ParseURLSchemeArgs(true);
    // The link is used up once read, so it can't ask a second time.
    EXPECT_EQ(GetTextPreference("urlSchemeArgs"), "");
    stage.Frame(2);
    FindObject("Cancel")->Get<Button>()->Click();
    stage.Frame(2);
    EXPECT_FALSE(SDLoader::ShouldIgnoreClicksOnHtml());
}

TEST_F(LessonPlans, AreOfferedWhereASceneHasSeveral) {
    // default_PlanScene names no scene, yet counts for PlanScene. Together with "plan" that makes
    // two tracks, enough for the button to appear.
    stage.AddResource("Tracks/More.txt", "#default_PlanScene\nL\n\tP\n\t\ta\n#tour\n@Tutorial\nL\n\tP\n\t\ta");
    TrackManager::AddTracks("Tracks/More");
    // There is no name for the scene, so its title falls back to the id.
    stage.AddResource("Translation/SceneNames.xml", "<messages v='1'/>");
    stage.AddResource("Translation/SDNames_Heart.xml", "<messages v='1'><message id='plan'><language>A short way</language></message></messages>");
    // The scene needs an SDLoader, because BlockClicks has no effect without one.
    stage.Load(R"(<scene><object name="SDLoader"><SDLoader/></object><object name="Plans"><SDPopupCreator/></object></scene>)");
    stage.Frame(2);
    FindObject("LoadSDButton")->Get<Button>()->Click();
    EXPECT_TRUE(SDLoader::ShouldIgnoreClicksOnHtml());
    EXPECT_TRUE(FindObject("PlanScene"));
    EXPECT_FALSE(FindObject("Tutorial"));
    FindObject("SDPickerPopUp")->Get<Button>()->Click();
    EXPECT_FALSE(SDLoader::ShouldIgnoreClicksOnHtml() || FindObject("plan"));
    FindObject("LoadSDButton")->Get<Button>()->Click();
    EXPECT_EQ(FindObject("plan")->GetBelow<TextGraphic>()->Text(), "A short way");
    FindObject("plan")->Get<Button>()->Click();
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "PlanScene"; }));
    EXPECT_EQ(TrackManager::trackToUse, "plan");
}

TEST_F(LessonPlans, AreListedWithTheApp) {
    // A comment, an empty line, a valid line with spaces around the code, and one with seven
    // pieces instead of five.
    stage.AddResource("Sds/SDListTrial.txt", "// plans\r\n\r\nId1, ab12 ,Heart,7,bio\r\none,two,3,4,5,6\r\n");
    SDReader::ReadSDFile();
    EXPECT_TRUE(stage.Logged("found strange line: one,two,3,4,5,6"));
    ASSERT_TRUE(SDReader::GetSDByCode("Ab12"));
    EXPECT_EQ(SDReader::GetSDByCode("Ab12")->ID, "Id1");
    // Ids are compared as given or in capitals: neither "id1" nor "ID1" equals "Id1".
    EXPECT_EQ(SDReader::GetSDByID("id1"), nullptr);
}
