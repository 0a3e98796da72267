/*
 * Plays small lessons written as text and checks what a learner would then see. The fixture lays
 * down plain resources for the lesson, the default layout and the 3D declaration before any lesson
 * is read, because the tags are turned into objects by looking up resources of these names. A test
 * then reads its steps, acts by clicks, keys, drags or direct calls, lets frames pass, and looks
 * at the buttons, labels, panel edge or tabs. The helpers search anew at each call, so they also
 * serve after a change of step.
 */
#include "lesson_player/core/step_navigation.h"

#include <gtest/gtest.h>

#include "accounts/progress/achievements.h"
#include "engine/testing/stage.h"
#include "engine/ui/toggle.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/core/loading_gate.h"
#include "lesson_player/core/reader.h"

// A declaration of a 3D object, as steps see it.
class PretendedSetup : public QelModularContent, public IQelMCObjectSetup {
public:
    // Comes from the key on the tag's own line, so it is "ball" for the 3D object in kWith3D.
    std::string GetID() override { return objProperties.Get("id"); }
    const std::vector<MCLabel>& GetMCLabels() override { return labels; }
    // There is no model behind the declaration, and the callbacks given below are dropped: these
    // tests need a step to know only that a 3D object was declared.
    SceneObject* GetMCObject() override { return nullptr; }
    void AddObjectInitialization(std::function<void()>) override {}
    bool HasOwnCamera() override { return objProperties.Has("camera"); }
};
REGISTER_COMPONENT(PretendedSetup);

// A lesson with a plain layout on a screen of 1000 x 500.
class LessonSteps : public testing::Test {
protected:
    LessonSteps() {
        QelAchievementsManager::RegisterExperienceLoaded("moon");
        stage.SetScreen({1000, 500});
        // The resource name must be the one that MCTagSpecs pairs with the tag "Lesson";
        // Qel3DObjectSetup further down is paired with "3DObject" in the same way.
        stage.AddResource("QelLesson.xml", R"(<object name="QelLesson" rect="fill">
            <QelMCLesson currStepHolder="Steps" inactiveStepHolder="Parked" progressSliderStepLabel="Number" stepTitleLabel="Title" progressSlider="Progress"/>
            <object name="Number"><RichLabel/></object><object name="Title"><RichLabel/></object>
            <object name="Progress" rect="top" size="10 10"><Slider interactable="false"/></object>
            <object name="Steps" rect="fill"/><object name="Parked" rect="fill" active="false"/></object>)");
        // Serves the steps that name no navigation. With maxAnchorsWhileHidden at "0 1" the panel
        // keeps its full height and shrinks towards the left edge, so its right edge tells the
        // share it covers.
        stage.AddResource("StepNavigation/DefaultNavigation.xml", R"(<object name="Layout" rect="fill">
            <QelMCStepNavigationManager prevBtn="Previous" nextBtn="Next" doneBtn="Done" overrideContentHolder="Panel/Texts"
                contentPanelHolder="Panel" draggerHandle="Panel/Handle" textOnlyCoverGO="Cover" maxAnchorsWhileHidden="0 1"/>
            <QelMCInitialLoadingHandler nextButton="Next"/>
            <object name="Previous" rect="bottom-left" size="10 10"><Image/><Button/></object>
            <object name="Next" rect="bottom-right" size="10 10"><Image/><Button/></object>
            <object name="Done" rect="bottom" size="10 10"><Image/><Button/></object>
            <object name="Cover" rect="fill"/>
            <object name="Panel" rect="fill"><object name="Texts" rect="fill"/>
              <object name="Handle" rect="right" size="20 20"><Image catchesPointer="true"/></object></object></object>)");
        stage.AddResource("Qel3DObjectSetup.xml", R"(<object name="Setup"><PretendedSetup/></object>)");
        stage.Load(R"(<object name="Root" rect="fill"><Canvas/></object>)");
    }
    // Wraps the steps in a lesson and puts it under the canvas. The frames let the lesson start
    // and lay out its first step before a test looks at it.
    QelMCLesson* Read(const std::string& steps) {
        SceneObject* lesson = MCSetupReader::ReadFile("[Lesson]\n" + steps + "[End]\n", MCTagSpecs::GetInstance());
        lesson->SetParent(FindObject("Root"));
        stage.Frame(3);
        return lesson->Get<QelMCLesson>();
    }
    // Each step has a layout of its own, and GetBelow passes over inactive ones. Call this again
    // after a change of step instead of keeping the pointer.
    QelMCStepNavigationManager* Layout() { return QelMCLesson::instance->object->GetBelow<QelMCStepNavigationManager>(); }
    // The share of the screen's width: a right edge at x = 350 gives 0.35.
    float Edge() { return Layout()->contentPanelHolder->WorldRect().max.x / 1000; }
    // Leaves the pointer pressed, so that a test can drag further; the caller has to release it.
    // The short move by 30 comes first to get the drag going, then the pointer jumps to the share,
    // 0.9 being x = 900.
    void DragHandleTo(float share) {
        const Vec2 at = Layout()->draggerHandle->Box().WorldRect().Center();
        stage.Press(at);
        stage.MovePointer({at.x + 30, at.y});
        stage.MovePointer({share * 1000, at.y});
    }
    // One letter for each button in sight and a dash for a hidden one, in the order previous,
    // next, done: "P-D" is the last step. It relies on FindObject passing over inactive objects.
    std::string Seen() {
        std::string names;
        for (const char* name : {"Previous", "Next", "Done"}) names += FindObject(name) ? name[0] : '-';
        return names;
    }

    Stage stage;
};

// The title belongs to this step alone, so a test can see it vanish on the next one.
static const std::string kWith3D = "[Step | id = a]\n[Config | type = step-title]\nOne\n[Text]\nHello\n[3DObject | id = ball]\n[End]\n";
static const std::string kTextOnly = "[Step | id = b]\n[Text]\nHello\n[End]\n";

TEST_F(LessonSteps, FollowTheButtonsAndTheKeys) {
    QelMCLesson* lesson = Read(kWith3D + kTextOnly + kTextOnly);
    const auto text = [&](const char* name) { return lesson->object->Child(name)->Get<RichLabel>()->Text(); };
    EXPECT_EQ(Seen(), "-N-");
    EXPECT_EQ(text("Number"), "1/3");
    EXPECT_EQ(text("Title"), "One");
    Layout()->nextBtn->Click();
    stage.Frame(3);
    EXPECT_EQ(Seen(), "PN-");
    EXPECT_EQ(text("Number"), "2/3");
    EXPECT_EQ(text("Title"), "");
    EXPECT_FLOAT_EQ(lesson->progressSlider->Value(), 2 / 3.0f);

    // The lesson still ignores the arrow keys here, so the step with index 1 has to stay.
    stage.PressKey(Key::Right);  // rests until the lesson has begun
    EXPECT_EQ(lesson->currStep, 1);
    lesson->ignoreArrowKeys = false;
    stage.PressKey(Key::Right);
    stage.Frame(3);
    EXPECT_EQ(lesson->currStep, 2);
    EXPECT_EQ(Seen(), "P-D");
    // One press more than the way back needs: index 2 goes to 1, then to 0, and the third press
    // must stay at 0 rather than leave the range.
    stage.PressKey(Key::Left);
    stage.PressKey(Key::Left);
    stage.PressKey(Key::Left);
    EXPECT_EQ(lesson->currStep, 0);
}

TEST_F(LessonSteps, KeepTheFocusOnTheButtonThatLeadsOn) {
    QelMCLesson* lesson = Read(kWith3D + kTextOnly + kTextOnly);
    SetFocus(Layout()->nextBtn->object, true);
    // The first Enter leads to the middle step, which has a next button again; the second leads to
    // the last step, where the focus has to change over to "Done".
    for (const char* expected : {"Next", "Done"}) {
        stage.PressKey(Key::Enter);
        stage.Frame(2);
        ASSERT_TRUE(FocusedObject());
        EXPECT_EQ(FocusedObject()->Name(), expected);
        // The name alone would prove little, as the layouts of the other steps have buttons of the
        // same names.
        EXPECT_TRUE(FocusedObject()->IsBelow(lesson->steps[size_t(lesson->currStep)]->object));
    }
}

TEST_F(LessonSteps, ShareTheScreenWithThe3DView) {
    Read(kWith3D + kTextOnly);
    EXPECT_FLOAT_EQ(Edge(), 0.5f);
    EXPECT_FALSE(FindObject("Cover"));

    // The panel stops at maxBasePercentageWidth, 0.75, although the pointer goes on to 0.9.
    DragHandleTo(0.9f);
    EXPECT_FLOAT_EQ(Edge(), 0.75f);
    // Still the same drag. At x = 200 the edge follows the pointer below the least share of 0.35,
    // but the width stays at 0.35 x 1000 = 350, so part of the panel lies beyond the left edge.
    stage.MovePointer({200, 250});
    EXPECT_FLOAT_EQ(Edge(), 0.2f);
    EXPECT_FLOAT_EQ(Layout()->contentPanelHolder->Width(), 350);  // it slides away in its least width
    stage.Release();
    // Once released, the panel doesn't stay at 0.2 but settles at its least full width.
    stage.Run(0.3f);
    EXPECT_FLOAT_EQ(Edge(), 0.35f);

    const auto tap = [&] {
        const Vec2 handle = Layout()->draggerHandle->Box().WorldRect().Center();
        stage.Click(handle);
        stage.Run(0.3f);
    };
    // A click without a drag switches between the two resting places: 0.05, the strip that stays
    // in sight, and 0.35.
    tap();
    EXPECT_FLOAT_EQ(Edge(), 0.05f);
    tap();
    EXPECT_FLOAT_EQ(Edge(), 0.35f);

    // Left in the middle of its way, the panel has arrived when the learner comes back.
    DragHandleTo(0.1f);
    // The step changes right after the release, before the panel has had time to settle. The
    // text-only step in between fills the screen and has no handle.
    stage.Release();
    QelMCLesson::instance->NextStep();
    stage.Frame(3);
    EXPECT_FLOAT_EQ(Edge(), 1);
    EXPECT_TRUE(FindObject("Cover"));
    EXPECT_FALSE(FindObject("Handle"));
    QelMCLesson::instance->PreviousStep();
    stage.Frame(3);
    EXPECT_FLOAT_EQ(Edge(), 0.05f);
}

TEST_F(LessonSteps, HoldTheLearnerBackWhileModelsLoad) {
    // Takes the place of the scene that reports progress, and has to exist before the lesson is
    // read. Its destructor takes it out again, so that later tests don't meet a pointer to a dead
    // object.
    struct Loading : LessonScene {
        Loading() { Set(this); }
        ~Loading() override { Set(nullptr); }
        float GetLoadingProgress() override { return progress; }
        float progress = 0.4f;
    } scene;
    Read(kWith3D + kTextOnly);
    // At a progress of 0.4 even the next button is missing, which the first step would otherwise
    // show.
    EXPECT_EQ(Seen(), "---");
    // Going on with the keys ends the wait; coming back begins it anew.
    QelMCLesson::instance->NextStep();
    stage.Frame(3);
    QelMCLesson::instance->PreviousStep();
    stage.Frame(3);
    EXPECT_EQ(Seen(), "---");
    scene.progress = 1;
    stage.Frame(3);
    EXPECT_EQ(Seen(), "-N-");
}

TEST_F(LessonSteps, KeepTheirButtonsHiddenWhereAQuizLeadsOn) {
    Read(kWith3D + kTextOnly);
    // The argument decides whether a later ShowNavigationButtons has an effect: after true the
    // buttons return, after false they stay hidden.
    Layout()->HideNavigationButtons(true);
    EXPECT_EQ(Seen(), "---");
    Layout()->ShowNavigationButtons();
    EXPECT_EQ(Seen(), "-N-");
    Layout()->HideNavigationButtons(false);
    Layout()->ShowNavigationButtons();
    EXPECT_EQ(Seen(), "---");
}

TEST_F(LessonSteps, MakeTabsAsTheStepAsks) {
    // Holds one model tab and one model page, from which the creator makes three of each. The
    // toggles share the group on "Bar", so turning one on turns the others off.
    stage.AddResource("StepNavigation/TextTabsLeft3DRight.xml", R"(<object name="Layout" rect="fill"><QelMCStepNavigationManager overrideContentHolder="Pages"/>
        <QelMCStepNavigationTabsCreator tabContentPrefab="Pages/Page" tabPrefab="Bar/Tab"/>
        <object name="Bar" rect="fill"><ToggleGroup/><object name="Tab"><Toggle group=".."/><object name="TabText"><RichLabel/></object></object></object>
        <object name="Pages" rect="fill"><object name="Page" rect="fill"><object name="ContentHolder" rect="fill"/></object></object></object>)");
    // The text without a parent belongs on the first page, the one with "tab-3" on the third.
    Read("[Step | id = t | navigation = tabs-left-and-3d]\n[Config | type = tab-count]\n3\n[Label | type = tab-2-text]\nSecond\n"
         "[Text]\nfirst\n[Text | parent = tab-3]\nthird\n[End]\n");
    // Has to find inactive pages too, since only the first one starts in sight.
    const auto page = [&](int number) { return FindObjectWithInactive(Concat("TabContentHolder", number)); };
    EXPECT_TRUE(page(1)->IsActive());
    EXPECT_FALSE(page(3)->IsActive());
    EXPECT_EQ(page(3)->GetBelowWithInactive<RichLabel>()->Text(), "third");
    EXPECT_EQ(FindObject("tab-2-text")->Get<RichLabel>()->Text(), "Second");
    // Page 1 is hidden by its own toggle, which the group turns off as this one goes on.
    FindObject("Tab3")->Get<Toggle>()->SetOn(true);
    EXPECT_FALSE(page(1)->IsActive());
    EXPECT_TRUE(page(3)->IsActive());
}
