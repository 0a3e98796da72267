/*
 * Plays a small lesson on a test stage and checks the quiz by what a learner would meet: clicks go
 * to the panel's controls, and the selected step, the popups, the log and the recorded views show
 * the result. The fixture builds the track, the exam and the scene from text, loads the scene and
 * goes to the step Quiz. Its helpers look the panel up anew each time, because changing the step
 * can replace it.
 */
#include "scene_lessons/steps/quiz.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/testing/stage.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/framework/step_recorder.h"
#include "scene_lessons/framework/track_manager.h"

// A lesson "Ice, Quiz, End", whose second and third steps have a quiz of two questions.
class StepQuiz : public testing::Test {
protected:
    StepQuiz() {
        stage.SetScreen({1920, 1080});
        stage.AddResource("Tracks/Trial.txt", "#default_Trial\nOne\n\tPart\n\t\tIce\n\t\tQuiz\n\t\tEnd\n");
        stage.AddResource("Translation/TrackNamesTrial.xml", "<messages/>");
        for (const char* language : {"EN", "PT", "ES"}) stage.AddResource(Concat("htmls/steps/Trial_", language, ".txt"), "#Ice\nIce\n#Quiz\nQuiz\n#End\nEnd\n");
        // Two of the six alternatives are right, so two wrong ones have to go to leave four. The
        // recap names Ice, where a failed quiz should lead.
        const std::string question = R"(<Question><IdQuestion>Q</IdQuestion><Alternatives><Alternative>no</Alternative><Alternative right="1">yes</Alternative>
            <Alternative>no</Alternative><Alternative right="1">also</Alternative><Alternative>no</Alternative><Alternative>no</Alternative></Alternatives>
            <Answers/><Recap><StepId>Ice</StepId></Recap><Hints/></Question>)";
        stage.AddResource("Exams/Trial.xml", Concat("<Exam><Title/><Questions>", question, question, R"(</Questions>
            <message id="Q"><language>[IMG:EarthquakeWaves]Which?</language></message><message id="yes"><language>Yes</language></message></Exam>)"));
        // Holder serves both Quiz and End, so moving between them leaves and enters the same
        // action. It asks for five questions where the exam has two, and the tests count on
        // getting just these two. Bad belongs to no step, and its tag fits no question.
        stage.AddResource("scenes/Trial.xml", R"(<scene><object name="Holder"><SSQuizUser quizFileName="Trial" questionCount="5"/></object>
            <object name="Bad"><SSQuizUser quizFileName="Trial" requireTag="none"/></object>
            <object name="Lesson" use="SceneLesson"><object name="StepSetupManager"><StepSetupManager><sceneSetup><StepSetupObjs stepID="Quiz" setupObjs="/Holder"/>
            <StepSetupObjs stepID="End" setupObjs="/Holder"/><StepSetupObjs stepID="Ice"/></sceneSetup></StepSetupManager></object></object></scene>)");
        TrackManager::AddTracks("Tracks/Trial");
        // TrackManager is used through static calls, so what an earlier test loaded or chose has
        // to go before the scene loads.
        TrackManager::ClearLoadedTracks();
        TrackManager::trackToUse.clear();
        const auto load = LoadScene("Trial");
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Frame(20);
        Go("Quiz");
    }
    void Go(const char* step) {
        TrackManager::SelectStepById(step);
        stage.Frame(3);
    }
    static UserQuizGOHandler* Panel() {
        const auto panels = CanvasManager::GetOverlayCanvasGO()->GetAllBelow<UserQuizGOHandler>();
        // Each lookup also checks that no former panel was left behind.
        EXPECT_LE(panels.size(), 1u);
        return panels.empty() ? nullptr : panels[0];
    }
    void ClickOn(const Component* control) {
        stage.Click(control->object->Get<RectTransform>()->WorldRect().Center());
        stage.Run(0.3f);
    }
    // Chooses one that is right, or wrong.
    void Answer(bool right) {
        for (const auto& toggle : Panel()->alternativesToggles) {
            if (Panel()->alternativesByToggleName[toggle->object->Name()].correct != right) continue;
            ClickOn(toggle);
            // Two alternatives are right, but only one is to be chosen.
            break;
        }
        EXPECT_TRUE(Panel()->answerButton->IsUsable());
        ClickOn(Panel()->answerButton);
    }
    // The name is the step's id with "Answer" after it, just as ShowResult records it.
    static int Solved() { return StepRecorder::GetRecorder().GetView("QuizAnswer", "Trial"); }
    static std::string Step() { return TrackManager::GetSelectedStep()->id; }
    Stage stage;
};

TEST_F(StepQuiz, IsSolvedWhenEveryAnswerIsRight) {
    const int solved = Solved();
    // The image mark in front of the question must not appear in its text.
    EXPECT_EQ(Panel()->questionText->Text(), "Which?");
    int right = 0;
    for (const auto& [name, alternative] : Panel()->alternativesByToggleName) right += alternative.correct;
    EXPECT_EQ(Panel()->alternativesByToggleName.size(), 4u);
    EXPECT_EQ(right, 2) << "only wrong ones are left out";
    EXPECT_FALSE(Panel()->nextButton->object->IsActive());
    Answer(true);
    EXPECT_FALSE(Panel()->answerButton->IsUsable()) << "a new question";
    EXPECT_NE(stage.Log().find("Registering event Trial@Q:"), std::string::npos);
    Answer(true);
    EXPECT_TRUE(Panel()->successPopup->IsActive());
    EXPECT_EQ(Solved(), solved + 1);
    // Both questions are answered by now, so this click must neither count nor record a second
    // success.
    Panel()->UserClickedOnAnswer();  // the second click of a double one
    EXPECT_EQ(Solved(), solved + 1);
    ClickOn(Panel()->successGoNextBtn);
    EXPECT_EQ(Step(), "End");

    Go("Quiz");
    // The quiz has been solved once, so the new panel offers the way on before anything is
    // answered.
    EXPECT_TRUE(Panel()->nextButton->object->IsActive());
    EXPECT_TRUE(Panel()->nextIcon->IsActive());
    ClickOn(Panel()->nextButton);
    EXPECT_EQ(Step(), "End");
    // A success is recorded under the id of its step, so the one for Quiz doesn't count at End.
    EXPECT_FALSE(Panel()->nextIcon->IsActive());
}

TEST_F(StepQuiz, LeadsBackToWhatExplainsTheAnswer) {
    const int solved = Solved();
    Answer(true);
    // One right answer out of two is not a success: the count of views stays and the fail popup
    // comes up.
    Answer(false);
    EXPECT_TRUE(Panel()->failPopup->IsActive());
    EXPECT_EQ(Solved(), solved);
    ClickOn(Panel()->failGoBackBtn);
    EXPECT_EQ(Step(), "Ice");
    // No setup objects are named for Ice, so no panel may remain there.
    EXPECT_FALSE(Panel());
    Go("Quiz");
    ClickOn(Panel()->backButton);
    EXPECT_EQ(Step(), "Ice");
    Go("Quiz");
    ClickOn(Panel()->introMoveOn);
    EXPECT_EQ(Step(), "End");
}

TEST_F(StepQuiz, EndsTheLessonAtItsLastStep) {
    Go("End");
    stage.AddResource("scenes/Main.xml", "<scene><object name=\"Home\"/></scene>");
    SetBuildScenes({"Start", "Main"});
    // End is the last step of the track, so moving on loads the main scene instead of selecting a
    // step.
    Panel()->introMoveOn->Click();
    EXPECT_TRUE(stage.RunUntil([] { return FindObject("Home") != nullptr; }));
    // Takes the list of scenes back, so that later tests don't find it.
    SetBuildScenes({});
}

TEST_F(StepQuiz, WithoutQuestionsStillLeadsOn) {
    Go("Ice");
    auto* empty = FindObject("Bad")->Get<SSQuizUser>();
    // This is entered by hand, as no step names it. The selected step is still Ice, which is why
    // moving on leads to Quiz.
    empty->EnterStep();
    stage.Frame(3);
    EXPECT_TRUE(stage.Logged("there is no question for Trial none"));
    Panel()->UserClickedOnAnswer();
    EXPECT_TRUE(stage.Logged("Answering with null alternative, should not happen."));
    ClickOn(Panel()->introMoveOn);
    EXPECT_EQ(Step(), "Quiz");
    // Changing the step didn't run this action's exit. The panel was already destroyed by
    // TerminateQuiz, so neither of these calls may stumble over its absence.
    empty->ExitStep();
    empty->ExitStep();
}

TEST_F(StepQuiz, IgnoresAlternativesThatHaveNoPlace) {
    auto bank = std::make_shared<ExamBank>();
    bank->Load("Exams/Trial");
    const Exam exam(bank, 1, false, false, "");
    auto* panel = Panel();
    panel->alternativesToggles[3]->SetOn(true);
    // A copy is shortened, so that the question in the bank keeps its alternatives.
    Question question = *bank->questions[0];
    question.alternatives.resize(3);
    panel->SetupQuestion(question, exam, {}, {}, {});
    EXPECT_FALSE(panel->alternativesToggles[3]->object->IsActive());
    // Taken straight from the bank, this question still has all six alternatives, more than the
    // panel has places for.
    panel->SetupQuestion(*bank->questions[1], exam, {}, {}, {});
    EXPECT_TRUE(stage.Logged("Too many alternatives for this question, ignoring some"));
    EXPECT_FALSE(panel->alternativesToggles[3]->IsOn()) << "also when it was hidden meanwhile";
}
