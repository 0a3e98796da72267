/*
 * Checks the order in which step changes reach the actions, and what becomes of steps selected too
 * early, from within an action or across scenes. NotedAction writes a sign and its name into one
 * shared string: + for enter, - for exit, ! for interrupt. The fixture loads a lesson with a
 * chosen initial step, and the tests compare the string after each change.
 */
#include "scene_lessons/framework/step_setup.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "lesson_player/core/step.h"
#include "scene_lessons/framework/lesson_manager.h"

// Writes down what is asked of it.
class NotedAction : public StepSetupObj {
public:
    std::string name, selects;
    Ref<SceneObject> destroys;
    // Shared by all actions, so the notes show the order across objects as well.
    inline static std::string notes;

    void EnterStep() override {
        notes += "+" + name;
        if (destroys) destroys->DestroyNow();
        // Selecting comes last, so the action's own note and any destruction are done before
        // another step is asked for.
        if (!selects.empty()) StepSetupManager::SelectStep(selects);
    }
    void ExitStep() override { notes += "-" + name; }
    void InterruptStep() override { notes += "!" + name; }
};
REGISTER_COMPONENT(NotedAction, BASE(StepSetupObj), FIELD(name), FIELD(selects), FIELD(destroys));

static std::string TakeNotes() { return std::exchange(NotedAction::notes, {}); }

// Load replaces the "%" with the initial step. "two" is defined twice on purpose, and "loop" and
// "again" select each other.
static constexpr const char* kLesson = R"(<scene>
    <object name="A"><NotedAction name="a"/></object>
    <object name="Both"><NotedAction name="x"/><NotedAction name="y"/></object>
    <object name="B"><NotedAction name="b"/></object>
    <object name="Jump"><NotedAction name="j" selects="one"/></object>
    <object name="Loop"><NotedAction name="l" selects="again"/></object>
    <object name="Again"><NotedAction name="g" selects="loop"/></object>
    <object name="Killer"><NotedAction name="k" destroys="/B"/></object>
    <object name="StepSetupManager"><StepSetupManager initialStepID="%"><sceneSetup>
      <StepSetupObjs stepID="one" setupObjs="/A; /Both"/><StepSetupObjs stepID="two" setupObjs="/Both; /B"/>
      <StepSetupObjs stepID="two" setupObjs="/A"/><StepSetupObjs stepID="jump" setupObjs="/Jump"/>
      <StepSetupObjs stepID="loop" setupObjs="/Loop"/><StepSetupObjs stepID="again" setupObjs="/Again"/>
      <StepSetupObjs stepID="kill" setupObjs="/Killer; /B"/>
    </sceneSetup></StepSetupManager></object></scene>)";

class StepSetups : public testing::Test {
protected:
    void Load(const std::string& initialStep = "") {
        // The notes are static and outlive a test, so leftovers are thrown away first.
        TakeNotes();
        stage.Load(ReplaceAll(kLesson, "%", initialStep));
    }
    Stage stage;
};

TEST_F(StepSetups, LeaveEnterAndRefreshInOrder) {
    Load();
    // Before this call SelectStep would just keep the id. It also builds the index, which logs the
    // double definition.
    StepSetupManager::Instance();
    EXPECT_TRUE(stage.Logged("Step setup defined twice for ID: two"));
    const std::pair<const char*, const char*> changes[] = {
        {"one", "+a+x+y"}, {"one", "-a+a-x+x-y+y"}, {"two", "-a!a+b-x+x-y+y"}, {"nowhere", "-x-y-b!x!y!b"}, {"two", "+x+y+b"}};
    // Selecting "one" twice refreshes its actions by exit and enter. "nowhere" has no objects, so
    // all exits come first and the interrupts follow.
    for (const auto& [step, expected] : changes) {
        StepSetupManager::SelectStep(step);
        EXPECT_EQ(TakeNotes(), expected) << step;
        EXPECT_EQ(StepSetupManager::GetLastSetupDone(), step);
    }
    StepSetupManager::ExecuteSSEnterOutsideCycle("one");
    EXPECT_EQ(TakeNotes(), "+a+x+y");
    // Entering "one" outside the cycle must not change which step counts as the last.
    EXPECT_EQ(StepSetupManager::GetLastSetupDone(), "two");
}

TEST_F(StepSetups, AnActionMaySelectAStep) {
    Load();
    StepSetupManager::Instance()->DoSelectStep("jump");
    EXPECT_EQ(TakeNotes(), "+j-j!j+a+x+y");
    EXPECT_EQ(StepSetupManager::GetLastSetupDone(), "one");

    // The chain is cut after twenty changes, ten each of "loop" and "again", so "again" is the
    // step left standing and its "-g!g" makes the four characters below.
    StepSetupManager::SelectStep("loop");
    EXPECT_TRUE(stage.Logged("without end"));
    TakeNotes();
    StepSetupManager::SelectStep("nowhere");
    EXPECT_EQ(TakeNotes().size(), 4u);  // the one that is left
}

TEST_F(StepSetups, DestroyedObjectsAreSkipped) {
    Load();
    StepSetupManager::Instance()->DoSelectStep("kill");
    // k destroys B before B's turn, so b is never entered.
    EXPECT_EQ(TakeNotes(), "+k");
    StepSetupManager::SelectStep("two");
    EXPECT_TRUE(stage.Logged("a set-up object of step kill is missing"));
    EXPECT_TRUE(stage.Logged("a set-up object of step two is missing"));
    EXPECT_EQ(TakeNotes(), "-k!k+x+y");
}

TEST_F(StepSetups, AStepThatCameTooEarlyReplacesTheFirstOneInItsSceneOnly) {
    Load("one");
    StepSetupManager::SelectStep("two");
    // Nothing has happened yet: the waiting id is taken up by the delayed first selection, where
    // it replaces "one".
    EXPECT_EQ(TakeNotes(), "");
    stage.Frame(3);
    EXPECT_EQ(TakeNotes(), "+x+y+b");

    stage.AddResource("scenes/Next.xml", ReplaceAll(kLesson, "%", "one"));
    // Without a manager the next selection has to wait. Clearing the scene must then forget
    // "jump", so that the new scene begins with its own "one".
    StepSetupManager::Instance()->object->DestroyNow();
    StepSetupManager::SelectStep("jump");
    LoadScene("Next");
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Next"; }));
    stage.Frame(3);
    EXPECT_EQ(TakeNotes(), "+a+x+y");
}

TEST_F(StepSetups, StepsOfModularLessonsReachTheSceneTheyAreShownInOnly) {
    // Shown before the scene is loaded, "two" must not replace the initial step. The same event
    // afterwards does change the step.
    OnLessonStepShown()("two");
    Load("one");
    stage.Frame(3);
    EXPECT_EQ(TakeNotes(), "+a+x+y");
    OnLessonStepShown()("two");
    EXPECT_EQ(TakeNotes(), "-a!a+b-x+x-y+y");
}

TEST_F(StepSetups, ScenesMayDoWithoutTheirManagers) {
    StepSetupManager::Instance()->AddFreeStepSetup({"free", SceneObject::Create("Free")});
    EXPECT_TRUE(stage.Logged("No StepSetupManager object in scene, created empty"));
    // The id is compared, not the object, so a null object under a known id is refused as a
    // duplicate.
    StepSetupManager::Instance()->AddFreeStepSetup({"free", nullptr});
    EXPECT_TRUE(stage.Logged("Free Step already contained on list free"));
    // Finding nothing must not be final: the same call succeeds once a scene with the object is
    // loaded.
    EXPECT_EQ(UniqueLessonManager::Instance(), nullptr);
    stage.Load(R"(<object name="UniqueLessonManager"><DefaultUniqueImplementation/></object>)");
    EXPECT_NE(UniqueLessonManager::Instance(), nullptr);
}
