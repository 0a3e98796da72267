/*
 * Drives TrackManager through a staged app with two scenes and records who is told what. The
 * interface and the lesson's manager write into one shared string, so their order among each other
 * can be compared, while enter and exit events gather in a second one. Reading either string
 * empties it, so an expectation covers what happened since the last reading. The manager is a
 * single object that outlasts a test, which is why the fixture resets it before opening the first
 * scene.
 */
#include "scene_lessons/framework/track_manager.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/framework/lesson_manager.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/sd_loader.h"
#include "scene_lessons/framework/step_setup.h"

// Two scenes and a track through both; "gone" is a scene that doesn't exist.
static constexpr const char* kTracks = "//v=1\n#default_One\nL\n\tP\n\t\ta\n\t\tb\n\tQ\n\t\tc\n\t\tfar@Two\n\t\tlost@Gone\n#other\nM\n\tP\n\t\tx@Two";

class HubLessonManager : public UniqueLessonManager {
public:
    // Static, because the scene file creates the component and the tests hold no pointer to it.
    // The texts thus also outlast a change of scene.
    inline static std::string heard, redirects;  // "from>to"

    void StepWasSelected(const std::string& stepID) override {
        heard += "manager:" + stepID + " ";
        // With "a>b", hearing of a selects b from within the call, as substr(2) leaves "b".
        // Hearing of b then finds no "b>", and the chain ends.
        if (redirects.starts_with(stepID + ">")) TrackManager::SelectStepById(redirects.substr(stepID.size() + 1));
    }
};
REGISTER_COMPONENT(HubLessonManager, BASE(UniqueLessonManager));

class HeardInterface : public LessonInterface {
public:
    void ShowAnnotations(const std::string& id) override { Note("notes:" + id); }
    void RemoveKnowMoreContent() override { Note("more"); }
    void ShowStepText(const std::string& id) override { Note("text:" + id); }
    void SetUpPopUps(const std::string& id) override { Note("popups:" + id); }
    void SetUpExam(const std::string& id) override { Note("exam:" + id); }

private:
    // The blank after each note also closes the last one, so the expected texts end in a blank.
    static void Note(const std::string& text) { HubLessonManager::heard += text + " "; }
};

class StepHub : public testing::Test {
protected:
    StepHub() {
        // Has to be set before a step is selected, since SelectStepById() calls the interface
        // without a check.
        LessonInterface::Set(&around);
        stage.AddResource("Tracks/Trial.txt", kTracks);
        for (const char* scene : {"One", "Two"}) {
            stage.AddResource(Concat("scenes/", scene, ".xml"),
                              R"(<scene><object name="UniqueLessonManager"><HubLessonManager/></object></scene>)");
        }
        TrackManager::ResetLoadScene();
        TrackManager::AddTracks("Tracks/Trial");
        // When an earlier test has run in this process, its tracks are still held, as version 1
        // doesn't replace version 1. Their cursors would stand where that test left them.
        TrackManager::ClearLoadedTracks();
        SDLoader::Instance();  // the app has one from its first scene on
        stage.Frame();
        Open("One");
        // Needs the scene One to be loaded: with trackToUse empty it chooses "default_One" by the
        // scene's name.
        TrackManager::SetupTrack();
        TrackManager::Instance().onEnterStep.Add(stage.Owner(), [this](TrackStep* step) { events += "+" + step->id; });
        TrackManager::Instance().onExitStep.Add(stage.Owner(), [this](TrackStep* step) { events += "-" + step->id; });
        // Drops what was noted while the scene opened.
        Heard();
    }
    ~StepHub() override {
        // `around` ends with the fixture, so the pointer to it is withdrawn first.
        LessonInterface::Set(nullptr);
        // Static as well, and would redirect the steps of the next test.
        HubLessonManager::redirects.clear();
    }

    void Open(const std::string& scene) {
        const auto load = LoadScene(scene);
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    }
    static std::string Heard() { return std::exchange(HubLessonManager::heard, {}); }
    std::string Events() {
        // The enter event comes enterTime frames after the selection, which is 1, so three frames
        // are enough for it to arrive.
        stage.Frame(3);
        return std::exchange(events, {});
    }
    static void ClickDialog(const char* button) { FindObject(button)->Get<Button>()->Click(); }

    Stage stage;
    HeardInterface around;
    std::string events;
};

TEST_F(StepHub, TellsEverybodyInOrder) {
    TrackManager::SelectStepById("a");
    EXPECT_EQ(Heard(), "notes:a more text:a manager:a popups:a exam:a ");
    EXPECT_EQ(Events(), "+a");
    // Selecting the same step again leaves out "more", since the id hasn't changed, but still
    // raises an exit and an enter.
    TrackManager::SelectStepById("a");
    EXPECT_EQ(Heard(), "notes:a text:a manager:a popups:a exam:a ");
    EXPECT_EQ(Events(), "-a+a");
    // No frame passes between these two, so b is neither entered nor left.
    TrackManager::SelectStepById("b");
    TrackManager::SelectStepById("c");
    EXPECT_EQ(Events(), "-a+c");
    TrackManager::SelectStepById("nowhere");
    EXPECT_TRUE(stage.Logged("No step found on track: nowhere"));
    EXPECT_EQ(TrackManager::GetStepId(0, 1, 0), "c");
    // There is no sixth lesson, and the answer is empty instead of an access past the end.
    EXPECT_EQ(TrackManager::GetStepId(5, 0, 0), "");
}

TEST_F(StepHub, WhoHearsOfAStepMaySelectAnother) {
    HubLessonManager::redirects = "a>b";
    TrackManager::SelectStepById("a");
    // All of b's notes stand inside a's selection. The pop-ups and the exam of a are missing,
    // because a was over when the manager returned.
    EXPECT_EQ(Heard(), "notes:a more text:a manager:a notes:b more text:b manager:b popups:b exam:b ");
    EXPECT_EQ(StepSetupManager::GetLastSetupDone(), "");
    EXPECT_EQ(Events(), "+b");
}

TEST_F(StepHub, TheIndexStandsBeforeTheFirstStep) {
    TrackManager::SelectNextStep();
    Events();
    // The cursor is at place 0, so the index is shown and a remains selected.
    TrackManager::SelectPreviousStep();
    EXPECT_TRUE(Heard().ends_with("text:index "));
    // Leads back to a, the step before which the index was opened, and the Next after it goes on
    // to b.
    TrackManager::SelectNextStep();
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "a");
    TrackManager::SelectNextStep();
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "b");
    Events();
    TrackManager::SelectPreviousStep();
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "a");

    TrackManager::SelectPreviousStep();
    // Choosing a step directly clears the mark left by the index, so Next moves on to c instead of
    // repeating b.
    TrackManager::SelectStepById("b");  // chosen from the index
    TrackManager::SelectNextStep();
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "c");
}

TEST_F(StepHub, AsksBeforeAStepOfAnotherScene) {
    TrackManager::SelectStepById("c");
    TrackManager::SelectStepById("far");
    stage.Frame(2);
    ClickDialog("Cancel");
    stage.Run(2);
    // Checks two things at once: the scene is still One, and toLoadStep is empty, or its id would
    // follow the name.
    EXPECT_EQ(ActiveSceneName() + TrackManager::toLoadStep, "One");
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "c") << "from where Next goes on";
    // The notes of far came before the question, and those of c returned with the refusal.
    EXPECT_TRUE(Heard().ends_with("notes:far notes:c "));

    TrackManager::SelectStepById("far");
    stage.Frame(2);
    ClickDialog("Ok");
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Two"; }));
    TrackManager::SetupTrack();
    // "default_One" has the step far in Two, so it stays chosen there and no "default_Two" is
    // needed.
    EXPECT_EQ(TrackManager::GetCurrentTrack()->id, "default_One");
    EXPECT_TRUE(StartSceneAtParticularStep::IsForThisScene());
    stage.Run(0.5f);
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "far");
    EXPECT_FALSE(FindObject("StepSetter"));
    EXPECT_FALSE(SDLoader::ShouldIgnoreClicksOnHtml());
}

TEST_F(StepHub, AMissingSceneLeavesTheLessonWhereItIs) {
    TrackManager::SelectStepById("c");
    // Forced, so the scene is tried without a question, and c stays selected because the cursor
    // moves only for steps of the loaded scene.
    TrackManager::SelectStepById("lost", true);
    EXPECT_TRUE(FindObject("LoadingSD"));
    stage.Run(1.5f);
    EXPECT_TRUE(stage.Logged("there is no scene Gone"));
    EXPECT_TRUE(stage.Logged("the scene Gone can't be opened"));
    EXPECT_FALSE(FindObject("LoadingSD"));
    EXPECT_FALSE(FindObject("StepSetter"));
    ClickDialog("Ok");
    // Shows that the failed change of scene doesn't block later selections.
    TrackManager::SelectStepById("b");
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "b");
}

TEST_F(StepHub, TheLastChoiceOfASceneCounts) {
    TrackManager::SelectStepById("lost", true);
    stage.Run(0.5f);
    // toLoadScene and toLoadStep hold a single target, so far writes over lost while the first
    // attempt has begun.
    TrackManager::SelectStepById("far", true);
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Two"; }));
    TrackManager::SetupTrack();
    stage.Run(0.5f);
    EXPECT_EQ(TrackManager::GetSelectedStep()->id, "far");
}

TEST_F(StepHub, EachSceneStartsWithATrackThatLeadsThroughIt) {
    // Both tracks have a step in Two, so the one chosen beforehand decides.
    TrackManager::SetToLoad("other");
    Open("Two");
    TrackManager::SetupTrack();
    EXPECT_EQ(TrackManager::GetCurrentTrack()->id, "other");
    Open("One");
    TrackManager::SetupTrack();
    // The only step of "other" lies in Two, so in One the choice falls back to the scene's own
    // track.
    EXPECT_EQ(TrackManager::GetCurrentTrack()->id, "default_One");
    TrackManager::SetToLoad("unknown");
    EXPECT_TRUE(stage.Logged("Track not found! unknown"));
}

TEST_F(StepHub, NewerTracksTakeThePlaceOfOlderOnes) {
    const auto firstStep = [this](const char* text) {
        // Counts across the calls, so each text gets a file name of its own.
        static int file = 0;
        stage.AddResource(Concat("Tracks/File", ++file, ".txt"), text);
        TrackManager::AddTracks(Concat("Tracks/File", file));
        // Nothing is selected in this track, so Current() gives its first step, which tells the
        // held version apart.
        return TrackManager::Instance().GetTrackById("changing")->Current()->id;
    };
    EXPECT_EQ(firstStep("//v=3\n#changing\nL\n\tP\n\t\tthree"), "three");
    EXPECT_EQ(firstStep("//v=3\n#changing\nL\n\tP\n\t\tagain"), "three");
    EXPECT_EQ(firstStep("//v=4\n#changing\nL\n\tP\n\t\tfour"), "four");
    EXPECT_EQ(firstStep("//v=-1\n#changing\nL\n\tP\n\t\tnever"), "four");
    EXPECT_EQ(TrackManager::FindScene(kTracks, "other", ""), "Two");
    EXPECT_EQ(TrackManager::FindScene(kTracks, "default_One", "far"), "Two");
    // x exists, but in the other track, and the search stays within the named one.
    EXPECT_EQ(TrackManager::FindScene(kTracks, "default_One", "x"), "");
}
