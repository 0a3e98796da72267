/*
 * Plays the quiz show on a test stage as a learner would, by clicks, touches, keys and passing
 * time, and checks how it ends, what its helps do and which steps offer it. Begin adds an exam and
 * a trigger, selects the step, clicks through the pop-up and keeps the running game. Answer,
 * ClickOn and TouchOn then act on objects found by name, while End and Usable sum up the screen in
 * short strings. Where clicks are too slow or cannot get there, tests set the clock or call the
 * game directly.
 */
#include "scene_lessons/interface/exams/quiz_show.h"

#include <gtest/gtest.h>

#include <numeric>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/interface/exams/exam_triggers.h"
#include "scene_lessons/interface/exams/quiz_show_looks.h"

// With the templates that learners see. In each question C is right.
class QuizShow : public testing::Test {
protected:
    QuizShow() {
        stage.SetScreen({1920, 1080});
        LanguageManager::ForgetForTests();
    }

    // The questions share the id Q and so one message. Alternatives are letters from A on: 5 gives
    // A to E, 1 gives A alone. A `right` outside these letters leaves the questions without a
    // right answer.
    static std::string Bank(int questions, int alternatives = 5, const char* right = "C") {
        std::string xml = "<Exam><Title>T</Title><Questions>";
        for (int i = 0; i < questions; ++i) {
            xml += "<Question><IdQuestion>Q</IdQuestion><Alternatives>";
            for (char key = 'A'; key < 'A' + alternatives; ++key) {
                xml += Concat("<Alternative right=\"", right[0] == key ? "true" : "", "\">", std::string(1, key), "</Alternative>");
            }
            xml += "</Alternatives><Answers/><Recap/><Hints/></Question>";
        }
        return xml + "</Questions><message id=\"Q\"><language>Which one?</language></message></Exam>";
    }
    void OfferExams(const std::string& triggers) { stage.AddResource(Concat("Translation/ExamTriggers", ActiveSceneName(), ".xml"), triggers); }
    // As a step with an exam offers it.
    void Begin(const std::string& bank) {
        stage.AddResource("Exams/Trial.xml", bank);
        OfferExams("<t><trigger id=\"Trial\"><step>one</step></trigger></t>");
        ExamTriggerManager::StepWasSelected("one");
        stage.Frame(2);
        ClickOn("PopUpExamBtn");
        ClickOn("OkBtn");
        game = OnScreen("GameShowExamCanvas") ? OnScreen("GameShowExamCanvas")->Get<ExamGameShowHandler>() : nullptr;
        stage.Run(1.5f);
    }
    // In the game, once it is there.
    static SceneObject* OnScreen(const std::string& name) {
        // While a show is up, names are looked for inside it alone, so that a namesake elsewhere
        // on the canvas is not taken instead; the show itself is found from the canvas. An active
        // object wins over an inactive one of the same name.
        const SceneObject *all = CanvasManager::GetOverlayCanvasGO(), *show = all->Child("GameShowExamCanvas");
        const SceneObject* place = show && name != show->Name() ? show : all;
        SceneObject* seen = place->Find(name);
        return seen ? seen : place->FindWithInactive(name);
    }
    static bool IsSeen(const std::string& name) { return OnScreen(name) && OnScreen(name)->IsActive(); }
    void ClickOn(const std::string& name) {
        // ASSERT_TRUE leaves this function only: the test is marked as failed, but the caller goes
        // on.
        ASSERT_TRUE(IsSeen(name)) << name;
        stage.Click(OnScreen(name)->Get<RectTransform>()->WorldRect().Center());
        stage.Frame(2);
    }
    void TouchOn(const std::string& name) {
        stage.EndTouch(stage.StartTouch(OnScreen(name)->Get<RectTransform>()->WorldRect().Center()));
        stage.Frame(2);
    }
    void Answer(const std::string& key) {
        ClickOn(key);
        ClickOn("Decide");
        stage.Run(1.5f);
    }
    // Gives "" while the game runs. Two end screens at once would show as one longer string, such
    // as VictoryFailure.
    std::string End() const {
        std::string seen;
        for (const char* name : {"Victory", "Failure", "TimeOver"}) seen += IsSeen(name) ? name : "";
        return seen;
    }
    std::string Usable() const {
        std::string keys;
        for (const auto& toggle : game->choicePicker->choicesToggles) keys += toggle->object->IsActive() && toggle->IsUsable() ? toggle->object->Name() : "";
        return keys;
    }
    Stage stage;
    Ref<ExamGameShowHandler> game;
};

// ---- its ends ----

TEST_F(QuizShow, IsWonByThreeRightAnswersAndLeadsBackToTheLesson) {
    const auto* camera = stage.Load<Camera>(R"(<object tag="MainCamera"><Camera layers="5"/></object>)");
    Begin(Bank(9));
    ASSERT_TRUE(game);
    EXPECT_EQ(camera->layers, 0) << "nobody sees the scene";
    EXPECT_EQ(game->myExam->questions.size(), 5u);
    EXPECT_EQ(game->questionText->Text(), "Which one?");
    EXPECT_FALSE(OnScreen("Decide")->Get<Button>()->IsUsable());
    for (int score = 0; score < 3; ++score) {
        EXPECT_EQ(End(), "");
        EXPECT_TRUE(IsSeen(Concat("Score", score)));
        TouchOn("A");
        TouchOn("C");
        TouchOn("Decide");
        stage.Run(1.5f);
    }
    EXPECT_EQ(End(), "Victory");
    TouchOn("Leave");
    EXPECT_FALSE(game);
    EXPECT_EQ(camera->layers, 5);
}

TEST_F(QuizShow, IsLostByAWrongAnswerAndTheClockStandsStill) {
    Begin(Bank(9));
    Answer("C");
    Answer("D");
    EXPECT_EQ(game->score, 1);
    // Longer than the clock's full 120 seconds, so a clock that still ran would bring up TimeOver.
    stage.Run(200);
    EXPECT_EQ(End(), "Failure");
}

TEST_F(QuizShow, CanBePlayedByKeyboard) {
    Begin(Bank(9));
    for (int i = 0; i < 3; ++i) {
        // Tab moves the focus until it stands on C. The bound of ten keeps the test from looping
        // for ever, and the null check is for a start without any focus.
        for (int steps = 0; steps < 10 && (!FocusedObject() || FocusedObject()->Name() != "C"); ++steps) stage.PressKey(Key::Tab);
        stage.PressKey(Key::Space);
        for (int steps = 0; steps < 10 && FocusedObject()->Name() != "Decide"; ++steps) stage.PressKey(Key::Tab);
        stage.PressKey(Key::Enter);
        stage.Run(1.5f);
    }
    EXPECT_EQ(End(), "Victory");
    stage.PressKey(Key::Escape);
    stage.Frame(2);
    EXPECT_FALSE(game);
}

TEST_F(QuizShow, EndsWhenTheTimeIsOverWhateverIsOpen) {
    Begin(Bank(9));
    ClickOn("VoteHelp");
    game->choicePicker->time = 0.1f;
    stage.Run(0.5f);
    EXPECT_EQ(End(), "TimeOver");
    EXPECT_FALSE(game->voteResultPopup->IsActive());
    // An answer or a change of question that arrives after the end must not alter it.
    game->ShowNextQuestion();
    game->UserPickedAnAlternative("D");
    stage.Run(1.5f);
    EXPECT_EQ(End(), "TimeOver");
}

TEST_F(QuizShow, QuickClicksCountOnce) {
    Begin(Bank(9));
    ClickOn("C");
    // Taken once, so that the four clicks follow each other directly. If more than one counted,
    // the score or showingQuestion, which starts at 0, would go past 1.
    const Vec2 decide = OnScreen("Decide")->Get<RectTransform>()->WorldRect().Center();
    for (int i = 0; i < 4; ++i) stage.Click(decide);
    stage.Run(1.5f);
    EXPECT_EQ(game->score, 1);
    EXPECT_EQ(game->showingQuestion, 1);
    EXPECT_EQ(End(), "");
}

// ---- helps ----

TEST_F(QuizShow, SkippedQuestionsCountNothingAndTheirHelpRunsOut) {
    Begin(Bank(9));
    // With a tenth of a second left, the game still has to outlast the 1.5 seconds of the change,
    // or it would end as TimeOver.
    game->choicePicker->time = 0.1f;
    ClickOn("SkipHelp");
    EXPECT_FALSE(game->specialButtons[0]->allowUse) << "while the question changes";
    ClickOn("SkipHelp");
    stage.Run(1.5f);
    EXPECT_EQ(game->showingQuestion, 1);
    ClickOn("SkipHelp");
    stage.Run(1.5f);
    EXPECT_EQ(game->specialButtons[0]->myCountText->Text(), "0");
    EXPECT_EQ(game->specialButtons[0]->myCountText->GetColor(), Color(1, 0, 0, 1));
    EXPECT_FALSE(game->specialButtons[0]->myButton->IsUsable());
    // Two skipped and two answered leave one of the five questions, and two points are one short
    // of the three that win.
    for (int i = 0; i < 2; ++i) Answer("C");
    EXPECT_EQ(End(), "");
    // Called directly because the button is used up. Skipping the fifth question leaves none, and
    // the game ends as a victory with two points.
    game->UseSkipTool();
    EXPECT_TRUE(stage.Logged("Should have ended the exam by now, out of questions"));
    EXPECT_EQ(End(), "Victory");
}

TEST_F(QuizShow, HelpsGiveTimeButNeverMoreThanAll) {
    Begin(Bank(9));
    auto& picker = *game->choicePicker;
    // Vote and wheel add 24: 10 becomes 34, while 110 would become 134 and stops at 120. The time
    // help takes 10 straight to 120.
    const struct { void (ExamGameShowHandler::*help)(); float before, after; } cases[] = {
        {&ExamGameShowHandler::UseVoteTool, 10, 34}, {&ExamGameShowHandler::UseWheelTool, 10, 34}, {&ExamGameShowHandler::UseTimeTool, 10, 120},
        {&ExamGameShowHandler::UseVoteTool, 110, 120}, {&ExamGameShowHandler::UseWheelTool, 110, 120}};
    for (const auto& c : cases) {
        picker.time = c.before;
        ((*game).*c.help)();
        EXPECT_FLOAT_EQ(picker.time, c.after);
    }
}

TEST_F(QuizShow, TheClassVotesAndTheLearnerStillAnswers) {
    Begin(Bank(9));
    ClickOn("VoteHelp");
    stage.Run(2);
    const auto& votes = game->alternativeVoteValues;
    EXPECT_NEAR(std::accumulate(votes.begin(), votes.end(), 0.0f), 1, 1e-5f);
    // The bound is 30 / 420, about 0.07 and well below an even fifth: C is sure of some votes but
    // need not lead.
    EXPECT_GE(votes[2], 30.0f / (100 + 4 * 80));
    EXPECT_FLOAT_EQ(game->alternativeVoteSliders[2]->Value(), votes[2]);
    Answer("C");
    EXPECT_EQ(game->score, 1);
    EXPECT_FALSE(game->voteResultPopup->IsActive());
}

TEST_F(QuizShow, TheWheelTakesAsManyWrongAnswersAsItSays) {
    Begin(Bank(9));
    // The numbers repeat every half turn: 0 and 180 give 3, 46 and 226 give 0, 90 and 270 give 1,
    // 135 and 315 give 2. Edges differ: 45 still belongs to the 3 before it, while 135 already
    // begins the 2.
    const struct { float angle; int number; } angles[] = {
        {0, 3}, {45, 3}, {46, 0}, {90, 1}, {134, 1}, {135, 2}, {179, 2}, {180, 3}, {225, 3}, {226, 0}, {270, 1}, {315, 2}, {359, 2}};
    for (const auto& [angle, number] : angles) {
        game->wheel->SetLocalEuler({0, 0, angle});
        EXPECT_EQ(game->GetWheelNumber(), number) << angle;
    }
    ClickOn("WheelHelp");
    // Read after the click, so the time that the help adds is already in it. Nine seconds pass
    // before the comparison, which allows a difference of 2.
    const float time = game->choicePicker->time;
    stage.Run(6);
    const int number = game->GetWheelNumber();
    EXPECT_NE(game->wheelFeedback->Text().find(Concat(number)), std::string::npos);
    stage.Run(3);
    EXPECT_NEAR(game->choicePicker->time, time, 2) << "the clock waits for the wheel";
    EXPECT_FALSE(game->wheelResultPopup->IsActive());
    EXPECT_EQ(Usable().size(), size_t(5 - number));
    EXPECT_NE(Usable().find('C'), std::string::npos);
}

// ---- odd exams ----

TEST_F(QuizShow, GoesOnWithWhateverAnExamHas) {
    // No letter equals "-", so every answer is wrong, and the vote has to cope with that.
    Begin(Bank(500, 5, "-"));
    game->UseVoteTool();
    stage.Run(2);
    Answer("C");
    EXPECT_EQ(End(), "Failure") << "no answer is right";
    ClickOn("Leave");

    stage.AddResource("Exams/One.xml", Bank(1, 1, "A"));
    // Starts the exam without its button and pop-up. Leaving ended the former game, so `game` is
    // looked up again.
    ExamTriggerManager::Instance()->currentExamID = "One";
    ExamTriggerManager::Instance()->StartExam();
    game = OnScreen("GameShowExamCanvas")->Get<ExamGameShowHandler>();
    stage.Run(1.5f);
    EXPECT_EQ(Usable(), "A");
    game->UseVoteTool();
    EXPECT_EQ(game->alternativeVoteValues, (std::vector<float>{1, 0, 0, 0, 0}));
    game->UseWheelTool();
    stage.Run(9);
    EXPECT_EQ(Usable(), "A");
    Answer("A");
    EXPECT_TRUE(stage.Logged("out of questions"));
    EXPECT_EQ(End(), "Victory");
    ClickOn("Leave");

    ExamTriggerManager::Instance()->currentExamID = "None";
    ExamTriggerManager::Instance()->StartExam();
    stage.Frame(3);
    EXPECT_TRUE(stage.Logged("Path None is returning null") && stage.Logged("File not found") && stage.Logged("there is no question in None"));
    EXPECT_FALSE(OnScreen("GameShowExamCanvas"));
}

TEST_F(QuizShow, ShowsPicturesOfQuestionsAndAlternatives) {
    // The text of an alternative is also looked up as the id of a message, so messages A to E turn
    // the letters into pictures.
    std::string messages = "<message id=\"Q\"><language>[IMG:EarthquakeWaves]Look</language></message>";
    for (char key = 'A'; key <= 'E'; ++key) messages += Concat("<message id=\"", std::string(1, key), "\"><language>[IMG:EarthquakeWaves]</language></message>");
    std::string bank = Bank(9);
    // Cutting at the bank's only message also drops the closing tag, which is therefore added
    // again.
    bank.replace(bank.find("<message"), std::string::npos, messages + "</Exam>");
    Begin(bank);
    EXPECT_EQ(game->questionText->Text(), "Look");
    EXPECT_TRUE(game->questionImage->object->IsActive());
    EXPECT_FALSE(IsSeen("C"));
    Answer("PictureC");
    EXPECT_EQ(game->score, 1);
}

// ---- what leads to it ----

TEST_F(QuizShow, IsOfferedAtItsStepsOnly) {
    OfferExams("<a><b><trigger id=\"First\"><step>one</step><step>two</step></trigger></b><trigger><step>x</step></trigger>"
               "<trigger id=\"Second\"><step>one</step><step> three</step></trigger></a>");
    // Step one stands in two triggers and the first wins. Spaces count: "three" finds nothing, "
    // three" finds Second. The trigger for x has no id and so offers nothing.
    const struct { const char *step, *exam; } cases[] = {{"one", "First"}, {"two", "First"}, {"three", ""}, {" three", "Second"}, {"x", ""}, {"", ""}};
    for (const auto& [step, exam] : cases) {
        ExamTriggerManager::StepWasSelected(step);
        EXPECT_EQ(ExamTriggerManager::Instance()->currentExamID, exam);
        EXPECT_EQ(IsSeen("PopUpExamBtn"), *exam != 0) << step;
    }
    EXPECT_TRUE(stage.Logged("More than one exam trigger for step one ignored all but first."));
    EXPECT_TRUE(stage.Logged("a trigger without id is left out"));

    ExamTriggerManager::StepWasSelected("one");
    stage.Frame(2);
    for (const char* way : {"CancelBtn", "beside"}) {
        const Vec2 button = OnScreen("PopUpExamBtn")->Get<RectTransform>()->WorldRect().Center();
        // Two quick clicks must open one pop-up; a second one would raise the count of children
        // checked at the end.
        for (int i = 0; i < 2; ++i) stage.Click(button);
        stage.Run(0.5f);
        stage.Click(OnScreen("ExamPopUp")->FindWithInactive("Title")->Get<RectTransform>()->WorldRect().Center());
        ASSERT_TRUE(IsSeen("ExamPopUp")) << "a click on the card closes nothing";
        way == std::string("beside") ? stage.Click({20, 20}) : ClickOn(way);
        EXPECT_FALSE(IsSeen("ExamPopUp"));
    }
    EXPECT_EQ(CanvasManager::GetOverlayCanvasGO()->Children().size(), 2u) << "the side panel and one question before the start";
}

TEST_F(QuizShow, SmallPartsFollowWhatTheyStandFor) {
    // With the width switched off, Colour takes only the height of the 80 by 20 toggle and becomes
    // 7 by 20. Half asks for 0.5 of a screen 1920 wide, so 960, and 0.456 is rounded to 46%.
    SceneObject* root = stage.Load(R"(<object rect="fill"><Canvas/>
        <object name="Toggle" size="80 20"><Image/><Toggle/><InvertToggleValue/></object>
        <object name="Colour" size="7 7"><Image/><ChangeColorBasedOnToggle myToggle="../Toggle"/>
            <CopyReferenceSize reference="../Toggle" setReferenceWidth="false"/></object>
        <object name="Half" size="7 7"><LayoutElement/><CopyReferenceSizeToLayout preferredWidthInScreenPercentage="0.5"/></object>
        <object name="Share"><Label/><SetTextToSliderValue mySlider="../Slider"/></object><object name="Slider"><Slider value="0.456"/></object></object>)");
    const auto* colour = root->Find("Colour");
    auto* toggle = root->GetBelow<Toggle>();
    stage.Frame(2);
    EXPECT_EQ(colour->Get<Image>()->GetColor(), Color(0, 0, 0, 1));
    EXPECT_EQ(colour->Get<RectTransform>()->Size(), Vec2(7, 20));
    EXPECT_EQ(root->Find("Half")->Get<LayoutElement>()->preferredWidth, 960);
    EXPECT_EQ(root->Find("Share")->Get<Label>()->Text(), "46%");
    toggle->Get<InvertToggleValue>()->InvertToggle();
    stage.Frame();
    EXPECT_EQ(colour->Get<Image>()->GetColor(), Color(0, 0, 1, 1));
    // A toggle that cannot be used ignores InvertToggle: it stays on, and the disabled colour wins
    // over the active one.
    toggle->SetInteractable(false);
    toggle->Get<InvertToggleValue>()->InvertToggle();
    stage.Frame();
    EXPECT_TRUE(toggle->IsOn());
    EXPECT_EQ(colour->Get<Image>()->GetColor(), Color(0.5f, 0.5f, 0.5f, 1));
}
