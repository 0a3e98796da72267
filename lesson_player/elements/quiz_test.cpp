/*
 * Builds quizzes, links and tooltips from lesson markup, works them with simulated clicks, keys
 * and frames, and checks texts, answers and logged errors. The quiz tests share a page, the
 * current quiz and a string of the answers heard. Read has to come before Answer, because it sets
 * the quiz, and frames run between an answer and a look at its feedback.
 */
#include <gtest/gtest.h>

#include "accounts/progress/achievements.h"
#include "engine/platform/device.h"
#include "lesson_player/core/step.h"
#include "lesson_player/elements/lesson_page.h"
#include "lesson_player/elements/link.h"
#include "lesson_player/elements/quiz.h"
#include "lesson_player/elements/quiz_feedback.h"
#include "lesson_player/elements/tooltip.h"

// The second alternative is the right one; the third is wrong, because "yes" is not taken as true.
// The explanation follows the first alternative and is shown when that one is answered.
static const std::string kQuiz =
    "[Quiz]\n[Config | type = question-text]\nWhich?\n[Alternative]\nthis\n[Config | type = explanation]\nNo, because.\n"
    "[Alternative | correct = True]\nthat\n[Alternative | correct = yes]\nthird\n[End]";

class LessonQuiz : public testing::Test {
protected:
    // The listener adds the id and a sign, so a wrong answer followed by a right one reads "q-q+".
    void Read(const std::string& text = kQuiz) {
        quiz = page.Read<QelMCQuizHandler>(text);
        quiz->RegisterAnswerListener(
            Callback<const std::string&, bool>(quiz, [this](const std::string& id, bool right) { heard += id + (right ? "+" : "-"); }));
        quiz->SetID("q");
    }
    // The toggle comes first, because the submit button takes no click until something is chosen.
    void Answer(int index) {
        page.Click(quiz->myAlternatives[index]->toggle);
        page.Click(quiz->mySubmitButton);
    }
    // Looked up anew at each call, so that a closed panel gives null and a later answer finds its
    // own.
    QelMCQuizFeedbackGUIHandler* Feedback() const { return page.root->GetBelow<QelMCQuizFeedbackGUIHandler>(); }

    LessonPage page;
    QelMCQuizHandler* quiz = nullptr;
    std::string heard;
};

TEST_F(LessonQuiz, AWrongAnswerIsExplainedAndTheRightOneClosesIt) {
    Read();
    EXPECT_EQ(quiz->textLabels[0]->Text(), "Which?");
    EXPECT_EQ(quiz->myAlternatives[2]->id, "alt-3");
    EXPECT_FALSE(quiz->mySubmitButton->Interactable());
    Answer(0);
    EXPECT_EQ(heard, "q-");
    // A wrong answer clears the choice and locks the submit button, so the next Answer has to
    // choose again.
    EXPECT_FALSE(quiz->myToggleGroup->FirstOn() || quiz->mySubmitButton->Interactable());
    page.stage.Frame(2);
    ASSERT_TRUE(Feedback());
    EXPECT_EQ(Feedback()->explanationTxt->Text(), "No, because.");
    // Enter reaches the button because the feedback's OnStart gave it the focus; the click then
    // destroys the panel.
    page.stage.PressKey(Key::Enter);  // on its button
    page.stage.Frame(2);
    EXPECT_FALSE(Feedback());

    Answer(2);
    EXPECT_EQ(heard, "q-q-") << "\"yes\" is no truth value";
    Feedback()->UserClickedNext();
    page.stage.Frame(2);
    Answer(1);
    EXPECT_EQ(heard, "q-q-q+");
    EXPECT_EQ(QelMCQuizHandler::rightAnswersOnQuiz, 1);
    EXPECT_EQ(QelMCQuizHandler::wrongAnswersOnQuiz, 2);
    EXPECT_FALSE(quiz->mySubmitButton->Interactable() || quiz->mySkipButton->Interactable());
    // After the right answer nothing can be chosen any more.
    for (const auto& alternative : quiz->myAlternatives) EXPECT_FALSE(alternative->toggle->Interactable());
    EXPECT_TRUE(quiz->successFeedback[0]->IsActive());

    quiz->object->SetActive(false);
    page.stage.Frame(2);
    EXPECT_FALSE(Feedback()) << "it goes with its step";
}

TEST_F(LessonQuiz, WithoutTemplatesForFeedbackPlainDialogsServe) {
    Read();
    quiz->successFeedbackPopupPrefab = quiz->failureFeedbackPopupPrefab = "";
    Answer(0);
    page.stage.Frame(2);
    // The dialog may stand below the page's root or elsewhere in the scene, so both places are
    // searched.
    EXPECT_TRUE(page.root->FindWithInactive("ShortSimpleAlertMessage") || FindObject("ShortSimpleAlertMessage"));
}

TEST_F(LessonQuiz, AFeedbackThatLeadsOnEndsWithTheScore) {
    Read();
    quiz->overrideStepNavigation = true;
    QelMCQuizHandler::rightAnswersOnQuiz = 1;
    Answer(0);
    page.stage.Frame(2);
    // Raised between answer and click to show that the score is worked out at the click: 2 right
    // and 1 wrong give 67%, where the former count of 1 would give 50%.
    QelMCQuizHandler::rightAnswersOnQuiz = 2;
    Feedback()->UserClickedNext();
    page.stage.Frame(2);
    ASSERT_TRUE(Feedback());
    EXPECT_EQ(Feedback()->explanationTxt->Text(), "67%");
}

TEST_F(LessonQuiz, LettersFollowTheLearnerAndPicturesComeFromLabels) {
    Read(
        "[Quiz]\n[Config | type = question-image]\n[Alternative]\na\n[Alternative]\nb\n[Config | type = alternative-image | src = "
        "none]\n[End]");
    EXPECT_TRUE(page.stage.Logged("We require a src property in the image definition of a question for a quiz"));
    // Set after the quiz was read, so its letters have to follow in a later frame: 22 times 1.5 is
    // 33.
    QelMCText::SetPreferredSizeMultiplyer(1.5f);
    page.stage.Frame(2);
    EXPECT_EQ(quiz->myAlternatives[0]->text->FontSize(), 33);
    page.Read("[Quiz]\nstray\n[Alternative]\nalone\n[End]");
    EXPECT_TRUE(page.stage.Logged("Quiz witout at least two alternatives"));
}

// One quiz stands in a panel and one directly in the step, yet both take their ids from the step
// and share its numbering.
TEST_F(LessonQuiz, InsideAPanelItStillBelongsToItsStep) {
    QelAchievementsManager::RegisterExperienceLoaded("Trial");
    page.stage.AddResource("QelLesson.xml",
                           R"(<object name="QelLesson" rect="fill"><QelMCLesson currStepHolder="." inactiveStepHolder="Others"/>
                                               <object name="Others" rect="fill" active="false"/></object>)");
    // kQuiz brings its own [End]. The one after the first quiz closes the panel, and the last two
    // close step and lesson.
    SceneObject* lesson = MCSetupReader::ReadFile(
        "[Lesson | id = l]\n[Step | id = s | navigation = none]\n[Panel]\n" + kQuiz + "\n[End]\n" + kQuiz + "\n[End]\n[End]",
        MCTagSpecs::GetInstance());
    ASSERT_TRUE(lesson);
    EXPECT_TRUE(page.stage.Logged("asks for the navigation \"none\""));
    const auto quizzes = lesson->GetAllBelowWithInactive<QelMCQuizHandler>();
    ASSERT_EQ(quizzes.size(), 2u);
    EXPECT_TRUE(quizzes[0]->myStepHolder);
    // Smallest and largest are compared so that the order in which the quizzes are found does not
    // matter.
    EXPECT_EQ(std::min(quizzes[0]->id, quizzes[1]->id), "s_Quiz_1");
    EXPECT_EQ(std::max(quizzes[0]->id, quizzes[1]->id), "s_Quiz_2");
}

// ---- links and tooltips ----

TEST(LessonLink, OpensWebAddressesOnly) {
    LessonPage page;
    std::vector<std::string> opened;
    // Records the addresses instead of opening them.
    SetAddressOpener([&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    const auto* link = page.Read<QelMCExternalLink>("[Link | url = https://example.org/a b]\nRead on");
    EXPECT_EQ(link->text->Text(), "Read on");
    for (const char* url : {"https://example.org/sun", "mailto:a@example.org", "file:///etc/passwd", "javascript:alert(1)"}) {
        page.Click(page.Read<QelMCExternalLink>(std::string("[Link | url = ") + url + "]\nRead on")->myOpenButton);
        page.root->Child("QelMCSingleScreenPanel")->Destroy();
        page.stage.Frame();
    }
    EXPECT_EQ(opened, (std::vector<std::string>{"https://example.org/sun", "mailto:a@example.org"}));
    // The file and javascript addresses are refused, hence two looks into the log.
    for (int refused = 0; refused < 2; ++refused) EXPECT_TRUE(page.stage.Logged("only web and mail addresses can be opened"));
    // The opener refers to the local list, so it is taken away before the list ends.
    SetAddressOpener({});

    const auto* without = page.Read<QelMCExternalLink>("[Link]\nRead on");
    EXPECT_TRUE(page.stage.Logged("No Text, url or button component in QELMCExternalLink."));
    // No expectation follows: a click on a link without an address just has to return.
    without->myOpenButton->Click();
}

TEST(LessonTooltip, TheWordOpensItsExplanation) {
    LessonPage page;
    // Of two labels with the type title the later one wins, so "Axis" replaces "old".
    auto* tooltip =
        page.Read<QelMCTooltip>("[Tooltip]\n[Label | type = title]\nold\n[Label | type = title]\nAxis\n[Label | type = text]\nA line.");
    EXPECT_EQ(tooltip->title->Text(), "Axis");
    EXPECT_EQ(tooltip->text->Text(), "A line.");
    EXPECT_FALSE(tooltip->text->object->IsActive());
    page.Click(tooltip->title);
    EXPECT_TRUE(tooltip->text->object->IsActive());
    page.Click(tooltip->title);
    EXPECT_FALSE(tooltip->text->object->IsActive());
}
