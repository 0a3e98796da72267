/*
 * Plays the SolarSystem lesson in a test stage by clicking where a learner would. Open puts the
 * published package where the app keeps its downloads, sets the language and loads the viewer;
 * Start then leaves the opening panel. The tests reach the lesson through its static instance, so
 * Open has to come before Lesson or Step is used. The checks cover all steps in three languages,
 * ticks, the quiz, text size, leaving and turning the screen.
 */
#include <gtest/gtest.h>

#include "accounts/progress/achievements.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/step.h"
#include "lesson_player/core/step_navigation.h"
#include "lesson_player/core/step_selector.h"
#include "lesson_player/core/viewer.h"
#include "lesson_player/elements/quiz.h"
#include "lesson_player/elements/quiz_feedback.h"
#include "lesson_player/elements/text.h"

// The lesson that is published with the app, as a learner goes through it.
class SampleLesson : public testing::Test {
protected:
    // A failed ASSERT in here leaves only this method, not the test that called it.
    void Open(const std::string& language) {
        const std::string published = DataFolder() + "/../data_server/packages/SolarSystem/1/";
        RemoteObjectSetupConfig config("", "SolarSystem", RemoteObjectSetupConfig::Experience, 1, "");
        // These versions agree with the published folder "1" and with the list entry
        // "SolarSystem:1" written below.
        config.localFileVersion = config.termsVersion = config.previewImgVersion = 1;
        config.SaveFileDescription();
        WriteText(PersistentFolder() + "/AllRemoteAssets.txt", "SolarSystem:1\n");
        CopyPath(published + "content", config.GetFilesFolder().substr(0, config.GetFilesFolder().size() - 1), true);
        CopyPath(published + "Terms.xml", config.GetTermsFilePath(), true);
        CopyPath(published + "ObjPrev.png", config.GetPreviewImagePath(), true);

        QelMCText::h1FontSize = 0;  // sizes are worked out once, for all lessons
        QelTranslator::Initialize();
        QelTranslator::language = language;
        // Static choice that has to be in place before the viewer's scene is loaded.
        ViewerSelection::experience = "SolarSystem";
        ViewerSelection::language = "";
        stage.Load(R"(<scene><object name="Catalogue"><RemoteObjectsManager/></object><object name="Scenes"><QelSceneManager/></object>
            <object name="Terms"><QelTranslator preloadTranslationFiles="Terms/core; Terms/NuveltaTerms; Terms/lesson"/></object></scene>)");
        const auto load = LoadScene("GenericContentViewer");
        // Loading takes several frames, so the stage runs until it is done; the extra frames let
        // the new objects start and be laid out.
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Frame(3);
        ASSERT_TRUE(QelMCLesson::instance) << stage.Log();
        stage.Logged("registered before the scheduler was there");
    }
    // Clicks the middle of an object on the screen, so one inside a scrolling list is first
    // brought into view. The frame between lets the list move before the position is read.
    void Click(SceneObject* object) {
        ASSERT_TRUE(object);
        const auto* rectangle = object->Get<RectTransform>();
        if (auto* list = object->Parent()->GetNearest<ScrollView>()) list->Reveal(*rectangle);
        stage.Frame();
        stage.Click(rectangle->WorldRect().Center());
        stage.Frame(2);
    }
    // Gives null if the part is missing, which Click then reports as a failure instead of
    // crashing.
    SceneObject* In(const char* part, const char* name) {
        SceneObject* object = FindObject(part);
        return object ? object->Find(name) : nullptr;
    }
    void Start() {
        Click(In("InitialLessonPanel", "Start"));
        EXPECT_FALSE(FindObject("InitialLessonPanel"));
    }
    QelMCLesson& Lesson() { return *QelMCLesson::instance; }
    // Looked up anew at each call, as currStep changes while the tests move on. Steps count from
    // 0.
    QelMCStep& Step() { return *Lesson().steps[size_t(Lesson().currStep)]; }

    Stage stage;
};

TEST_F(SampleLesson, IsWholeInEveryLanguage) {
    for (const char* language : {"en", "pt-BR", "es"}) {
        Open(language);
        Start();
        ASSERT_EQ(Lesson().GetStepCount(), 14) << language;
        for (int i = 0; i < 14; ++i) {
            EXPECT_EQ(Lesson().currStep, i);
            for (RichLabel* label : Step().object->GetAllBelow<RichLabel>()) {
                const Rect place = label->Box().WorldRect();
                // An empty label may have no width, but one with text must have room to show it.
                EXPECT_TRUE(label->Text().empty() || place.Size().x > 0) << language << " " << label->Text();
            }
            auto* layout = Step().object->GetBelow<QelMCStepNavigationManager>();
            // The last step is not left: 13 clicks lead through 14 steps.
            if (i < 13) Click(layout->nextBtn->object);
        }
        // Clears this language's lesson away before the next Open loads the scene again.
        ResetWorld();
    }
}

TEST_F(SampleLesson, TicksTheStepsOfEarlierVisits) {
    // The manager has to exist, and the step has to be registered as seen, before the lesson opens
    // and shows its ticks.
    stage.Load("<object><QelAchievementsManager/></object>");
    QelAchievementsManager::RegisterStepSeen("rocks", "SolarSystem");
    Open("en");
    const auto isTicked = [&](size_t step) { return Lesson().stepSelectors[step]->seenFeedback->IsActiveSelf(); };
    // The step registered as "rocks" is expected at index 2. Its neighbour must stay without a
    // tick, which shows that the mark belongs to one step and not to the whole lesson.
    EXPECT_TRUE(isTicked(2));
    EXPECT_FALSE(isTicked(1));
}

TEST_F(SampleLesson, ExplainsWrongAnswersAndKeepsTheScore) {
    Open("en");
    Start();
    // Index 5 is the sixth step and has to hold a quiz whose first alternative is wrong and whose
    // second is right; reordering the lesson breaks this test.
    Lesson().SelectStepToView(5);
    stage.Frame(3);
    auto* quiz = Step().object->GetBelow<QelMCQuizHandler>();
    ASSERT_TRUE(quiz);
    Click(quiz->myAlternatives[0]->object);
    Click(quiz->mySubmitButton->object);
    // The counters are static, so the exact value 1 needs them to be 0 when the test begins.
    EXPECT_EQ(QelMCQuizHandler::wrongAnswersOnQuiz, 1);
    auto* hint = FindComponent<QelMCQuizFeedbackGUIHandler>();
    ASSERT_TRUE(hint);
    // The button of the hint has to close it before the second answer is given.
    Click(hint->object->GetBelow<Button>()->object);
    EXPECT_FALSE(FindComponent<QelMCQuizFeedbackGUIHandler>());
    Click(quiz->myAlternatives[1]->object);
    Click(quiz->mySubmitButton->object);
    EXPECT_EQ(QelMCQuizHandler::rightAnswersOnQuiz, 1);
}

TEST_F(SampleLesson, TakesANewTextSizeAndAsksBeforeItLeaves) {
    Open("en");
    Start();
    Lesson().SelectStepToView(1);
    stage.Frame(3);
    auto* text = Step().object->GetBelow<QelMCText>();
    // Kept as a number, because the same label is read again after the change.
    const float before = text->text->FontSize();
    Click(Lesson().openConfigMenuBtn->object);
    const Rect slider = Lesson().textSizeSlider->Get<RectTransform>()->WorldRect();
    // Two units inside the right end, so the click still hits the slider but asks for nearly the
    // largest size.
    stage.Click({slider.max.x - 2, slider.Center().y});
    stage.Frame(2);
    EXPECT_GT(text->text->FontSize(), before * 1.5f);
    Click(Lesson().configMenuGO->Find("Close"));
    EXPECT_FALSE(Lesson().configMenuGO->IsActive());

    Click(Lesson().mainMenuBtn->object);
    // Answering "No" has to leave the learner on the same step, and the key press after it shows
    // that the lesson takes input again.
    Click(In("ShortYesNoDialogue", "No"));
    EXPECT_EQ(Lesson().currStep, 1);
    stage.PressKey(Key::Right);
    EXPECT_EQ(Lesson().currStep, 2);
}

TEST_F(SampleLesson, IsAsBeforeWhenTheScreenIsTurnedAndTurnedBack) {
    Open("es");
    Start();
    for (int step : {1, 4, 7, 8, 10}) {  // one for each kind of layout
        Lesson().SelectStepToView(step);
        stage.Frame(5);
        // Writes down where each label of the lesson is, so two layouts can be compared as text.
        // Rounding hides tiny differences in the floats, and the first 20 bytes of the text tell
        // the labels apart in a failure message.
        const auto places = [&] {
            std::string all;
            for (RichLabel* label : Lesson().object->GetAllBelow<RichLabel>()) {
                const Rect place = label->Box().WorldRect();
                all += Concat(std::lround(place.min.x), " ", std::lround(place.min.y), " ", std::lround(place.max.x), " ",
                              label->Text().substr(0, 20), "\n");
            }
            return all;
        };
        const std::string before = places();
        stage.SetScreen({1080, 2160});
        stage.Frame(6);
        // Without a visible change here, the comparison at the end would prove nothing.
        EXPECT_NE(places(), before);
        for (RichLabel* label : Step().object->GetAllBelow<RichLabel>()) {
            const Rect place = label->Box().WorldRect();
            // In the upright layout, no label of the step may lie wholly beyond the left edge.
            EXPECT_GT(place.max.x, 0) << label->Text();
        }
        // The comparison needs this to be the size at which the first places were taken.
        stage.SetScreen({1920, 1080});
        stage.Run(0.8f);  // lists that were moved swing back
        EXPECT_EQ(places(), before) << "step " << step;
    }
}
