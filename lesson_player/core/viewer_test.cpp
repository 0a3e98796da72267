/*
 * Runs the viewer in a staged scene, from the selection to the cover, the steps and the way home.
 * The fixture writes a small package to disk, selects it and loads the catalogue and the scene
 * manager; each test then calls Open, as often as it needs visits. The tests cover the start
 * panel, a change of language, continuing by progress, a lesson from a text resource and the ways
 * back. Expected error messages are asked for by name.
 */
#include "lesson_player/core/viewer.h"

#include <gtest/gtest.h>

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/testing/stage.h"
#include "foundation/screens/language_selector.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"
#include "lesson_player/core/initial_panel.h"
#include "lesson_player/core/lesson.h"

// A package "Moon" with a lesson in English, and a viewer's scene with a bare cover.
class LessonViewer : public testing::Test {
protected:
    LessonViewer() {
        // The badges are children named like the tags and providers they stand for. The package
        // below has one tag and one provider of these, so one badge of each pair is to stay
        // visible.
        stage.AddResource("InitialLessonPanel.xml", R"(<object name="Cover" rect="fill">
            <InitialLessonPanelGUIHandler titleTxt="Title" startBtn="Start" leaveExpBtn="Leave" tags="space; earth" providerLogoGOs="Vossara; Other"/>
            <object name="Title"><RichLabel/></object><object name="Start"><Button/></object><object name="Leave"><Button/></object>
            <object name="space"/><object name="earth"/><object name="Vossara"/><object name="Other"/></object>)");
        stage.AddResource("QelLesson.xml", R"(<object name="QelLesson" rect="fill">
            <QelMCLesson currStepHolder="Steps" inactiveStepHolder="Parked" openConfigMenuBtn="Menu" configMenuGO="Menu" languageSetterBtns="Menu/Spanish"/>
            <object name="Menu"><Button/><object name="Spanish">
                <QelTranslationLangSetter myBtnLanguage="es"/><Button onClick=":QelTranslationLangSetter.ChangeLanguageToMyBtnLanguage"/></object></object>
            <object name="Steps" rect="fill"/><object name="Parked" rect="fill" active="false"/></object>)");
        stage.AddResource("StepNavigation/DefaultNavigation.xml", "<object name='Layout' rect='fill'><QelMCStepNavigationManager/></object>");
        stage.AddResource("scenes/Viewer.xml", R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object>
            <object name="Viewer"><ExperienceViewerManager/></object></scene>)");
        stage.AddResource("scenes/Home.xml", "<scene><object name='Home'/></scene>");
        RemoteObjectSetupConfig config("", "Moon", RemoteObjectSetupConfig::Experience, 1, "");
        config.tags = {"space"};
        config.termsVersion = config.localFileVersion = 1;
        config.SaveFileDescription();
        WriteText(PersistentFolder() + "/AllRemoteAssets.txt", "Moon:1\n");
        // The cover takes its title from these terms, not from the package id "Moon".
        WriteText(config.GetTermsFilePath(), R"(<terms v="1"><term id="title"><language type="en">The Moon</language></term>
            <term id="provider"><language type="en">Vossara</language></term></terms>)");
        // Two steps, so the valid indexes are 0 and 1.
        WriteText(config.GetExperienceFilePath("en"), "[Lesson]\n[Step | id = a]\n[End]\n[Step | id = b]\n[End]\n[End]\n");
        QelTranslator::language = "en";
        ViewerSelection::experience = "Moon";
        // Left empty, so that the viewer has to fall back to the translator's "en".
        ViewerSelection::language = "";
        ViewerSelection::returnScene = "Home";
        stage.Load(R"(<scene><object name="Catalogue"><RemoteObjectsManager/></object>
            <object name="Scenes"><QelSceneManager loadingScreenWarmup="0"/></object></scene>)");
        stage.Logged("registered before the scheduler was there");
        stage.Logged("registered before the scheduler was there");
        // Open replaces the scene, yet ReturnToMain needs this manager's instance to get home.
        QelSceneManager::instance->object->KeepAcrossScenes();
    }
    // The selection is static and outlives the fixture, so "Home" must not be left behind for
    // other tests.
    ~LessonViewer() override { ViewerSelection::returnScene = "ExperienceCreatorMenu"; }
    // A failed ASSERT ends only this helper, not the test that called it.
    void Open() {
        const auto load = LoadScene("Viewer");
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    }
    // The way back takes frames to load, so this waits for the scene and gives false if it doesn't
    // come.
    bool IsHome() {
        return stage.RunUntil([] { return ActiveSceneName() == "Home"; });
    }

    Stage stage;
};

TEST_F(LessonViewer, ShowsTheCoverOverTheFirstStep) {
    Open();
    EXPECT_EQ(ViewerSelection::language, "en");
    SceneObject* cover = FindObject("InitialLessonPanel");
    ASSERT_TRUE(cover && QelMCLesson::instance);
    EXPECT_EQ(QelMCLesson::instance->currStep, 0);
    EXPECT_EQ(cover->Child("Title")->Get<RichLabel>()->Text(), "The Moon");
    // Each badge is compared both ways: shown where the package has it, hidden where it hasn't.
    const std::pair<const char*, bool> badges[] = {{"space", true}, {"earth", false}, {"Vossara", true}, {"Other", false}};
    for (const auto& [badge, seen] : badges) EXPECT_EQ(cover->Child(badge)->IsActive(), seen) << badge;

    auto* lesson = QelMCLesson::instance->Get<CanvasGroup>();
    // The first step is already chosen under the cover, but the lesson is kept invisible by its
    // alpha.
    EXPECT_EQ(lesson->alpha, 0);
    // The same key does two things in turn: the first press only removes the cover and leaves step
    // 0, the second moves to step 1.
    stage.PressKey(Key::Right);  // opens the lesson, which then hears the arrow keys
    EXPECT_FALSE(FindObject("InitialLessonPanel"));
    EXPECT_EQ(lesson->alpha, 1);
    EXPECT_EQ(QelMCLesson::instance->currStep, 0);
    stage.PressKey(Key::Right);
    EXPECT_EQ(QelMCLesson::instance->currStep, 1);
}

TEST_F(LessonViewer, GoesOnAtItsStepInAnotherLanguage) {
    // The same two steps as in English, so that index 1 exists in both languages.
    WriteText(PersistentFolder() + "/ExperienceCatalogue/Moon/Moon_Main_es.txt", "[Lesson]\n[Step | id = a]\n[End]\n[Step | id = b]\n[End]\n[End]\n");
    Open();
    QelMCLesson::instance->SelectStepToView(1);
    // This Ref turns empty when its lesson is destroyed. Waiting for QelMCLesson::instance alone
    // would end at once, with the English lesson still there.
    const Ref<QelMCLesson> english = QelMCLesson::instance;
    english->languageSetterBtns[0]->Get<Button>()->Click();
    ASSERT_TRUE(stage.RunUntil([&] { return !english && QelMCLesson::instance; }));
    EXPECT_EQ(ViewerSelection::language, "es");
    EXPECT_EQ(QelMCLesson::instance->currStep, 1);
    // A viewer that goes on from a given step returns before it makes the cover.
    EXPECT_FALSE(FindObject("InitialLessonPanel"));
    Open();
    // The step to go on from was used up by the visit before.
    EXPECT_TRUE(FindObject("InitialLessonPanel")) << "the next visit begins as always";
}

TEST_F(LessonViewer, ContinuesALessonThatIsNotDoneYet) {
    stage.Load("<object name=\"Progress\"><QelAchievementsManager/></object>");
    WriteText(PersistentFolder() + "/ExperienceCatalogue/Moon/Moon_Main_en.txt",
              "[Lesson]\n[Step | id = a]\n[End]\n[Step | id = b]\n[End]\n[Step | id = c]\n[End]\n[End]\n");
    // Each value is the step on which a visit ends. The first visit starts at 0 and ends on 1, the
    // second starts at 1 and ends on 2. By then all three steps are seen, so the third starts at 0
    // again.
    for (const int left : {1, 2, 0}) {  // after the last step it begins anew
        Open();
        EXPECT_TRUE(FindObject("InitialLessonPanel"));
        EXPECT_EQ(QelMCLesson::instance->currStep, left == 0 ? 0 : left - 1);
        QelMCLesson::instance->SelectStepToView(left);
        stage.Frame(2);
    }
}

TEST_F(LessonViewer, StandsBackForALessonThatShipsAsAText) {
    // Three steps against the package's two: the count below tells which of the two lessons was
    // opened.
    stage.AddResource("Sun.txt", "[Lesson]\n[Step | id = s]\n[End]\n[Step | id = t]\n[End]\n[Step | id = u]\n[End]\n[End]\n");
    stage.Load(R"(<object name="Loader"><QelMCExperienceLoader contentViewerSceneName="Viewer" experienceDescription="Sun"/></object>)");
    ASSERT_TRUE(stage.RunUntil([] { return QelMCLesson::instance != nullptr; }));
    stage.Frame(2);
    EXPECT_EQ(QelMCLesson::instance->GetStepCount(), 3);
    EXPECT_FALSE(FindObject("InitialLessonPanel"));
    // The loader keeps itself across scenes, so it is gone only if it destroyed itself.
    EXPECT_FALSE(FindObject("Loader"));
    // Takes as many of these messages as there are, since their number doesn't matter here.
    while (stage.Logged("invalid empty experience")) {}
}

TEST_F(LessonViewer, GoesBackWhereTheLearnerOrAMistakeEndsIt) {
    Open();
    // There is no draft, so leaving leads to the selection's return scene.
    FindObject("InitialLessonPanel")->Child("Leave")->Get<Button>()->Click();
    EXPECT_TRUE(IsHome());

    // No Spanish file has been written yet, so reading the text fails.
    ViewerSelection::language = "es";
    Open();
    EXPECT_TRUE(stage.Logged("Experience file is corrupted, consider clearing and downloading again. Moon"));
    EXPECT_TRUE(IsHome());

    // A [Text] is no container, so the reader gives back no root; both the reader and the viewer
    // report it.
    WriteText(PersistentFolder() + "/ExperienceCatalogue/Moon/Moon_Main_es.txt", "[Text]\nno lesson\n");
    Open();
    EXPECT_TRUE(stage.Logged("The initial tag must be a display/content holder"));
    EXPECT_TRUE(stage.Logged("The experience can't be shown: Moon"));
    EXPECT_TRUE(IsHome());

    // A [Step] can be built as a root, so this gets past the reader and fails only at the search
    // for a lesson.
    WriteText(PersistentFolder() + "/ExperienceCatalogue/Moon/Moon_Main_es.txt", "[Step | id = a]\n[End]\n");
    Open();
    EXPECT_TRUE(stage.Logged("its first tag has to be a [Lesson]: Moon"));
    while (stage.Logged("Step holder")) {}
    EXPECT_TRUE(IsHome());

    // Here the lesson itself reports the mistake and goes back; the viewer just destroys the
    // objects.
    WriteText(PersistentFolder() + "/ExperienceCatalogue/Moon/Moon_Main_es.txt", "[Lesson]\n[End]\n");
    Open();
    EXPECT_TRUE(stage.Logged("The lesson has no steps."));
    EXPECT_TRUE(IsHome());

    // The config is looked up before any file is read, so the Spanish text left from above plays
    // no part.
    ViewerSelection::experience = "Mars";
    Open();
    EXPECT_TRUE(stage.Logged("Requesting configuration of unexisting RemoteObject! (Mars)"));
    EXPECT_TRUE(stage.Logged("Could not find config for the desired experience: Mars"));
    EXPECT_TRUE(IsHome());
}
