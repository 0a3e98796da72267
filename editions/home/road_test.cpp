/*
 * Plays whole journeys of a learner through the running app, by mouse, touch and keyboard, and
 * checks what the screens show on the way. Buttons and labels are found by their path in the
 * scene, so renaming an object breaks the steps that use it. Within a test each step builds on the
 * state the last one left, such as a downloaded package or a tour already seen, so the steps can't
 * be reordered. ResetWorld followed by StartApp stands for closing the app and starting it again.
 */
#include "editions/road.h"

#include "accounts/progress/achievements.h"
#include "foundation/screens/dialogs.h"
#include "lesson_scene/notebook/drawing_panel.h"
#include "lesson_scene/notebook/step_notes.h"

TEST_F(Road, LeadsFromTheFirstStartIntoALessonAndBackAlsoOffline) {
    StartApp();
    Click("Tour/Skip");
    Click("Shelf/Card/Download");
    auto& kettle = *RemoteObjectsManager::GetRemoteObjectConfig("Kettle");
    // The download runs on while the stage does, so the test has to let it run until the package
    // is in memory. Only one download was clicked, yet the bundle of Steam has to be on the device
    // as well.
    EXPECT_TRUE(stage.RunUntil([&] { return kettle.loadedInMemory; }));
    EXPECT_TRUE(RemoteObjectsManager::GetRemoteObjectConfig("Steam")->HasLatestLocalBundle());

    Click("Shelf/Card/Open");
    Click("InitialLessonPanel/Buttons/Start");
    Click("QelLesson/Head/Home");
    Click("ShortYesNoDialogue/Buttons/Yes");
    // Leaving in the middle keeps the progress: the card shows 50% and its button offers to
    // continue.
    ASSERT_TRUE(Sees("Shelf/Card/Progress"));
    EXPECT_EQ(Find("Shelf/Card/Progress/Percent")->Get<Label>()->Text(), "50%");
    EXPECT_EQ(Find("Shelf/Card/Open/Caption")->Get<Label>()->Text(), "Continue");

    ForgetAttribution();
    EXPECT_FALSE(stage.Logged("")) << stage.Log();

    // Progress, title and lesson must now come from what the first start left on the device, as no
    // server answers.
    ResetWorld();  // the next start, without a server
    server = nullptr;
    StartApp();
    ASSERT_TRUE(Sees("Shelf/Card/Progress")) << "the tour comes once only";
    EXPECT_EQ(Find("Shelf/Card/Texts/Title")->Get<RichLabel>()->Text(), "The kettle");
    Click("Shelf/Card/Open");
    EXPECT_TRUE(Sees("InitialLessonPanel/Buttons/Start"));
    while (stage.Logged("")) {}  // that nobody answers
}

// Through the tour, a download, a drawing, a note and the last step.
struct KeyboardRoad : Road {
    void Walk(Int2 screen);
};
void KeyboardRoad::Walk(Int2 screen) {
    // The size is set before the start, so the home screen is built for it. The same steps then
    // have to work on a wide screen and on a tall one.
    stage.SetScreen(screen);
    StartApp();
    for (const char* button : {"Next", "Next", "Next", "Start"}) Enter(Concat("Tour/", button));
    Enter("Shelf/Card/Download");
    Enter("Shelf/Card/Open");
    Enter("InitialLessonPanel/Card/Buttons/Start");

    Enter("Tools/Draw");
    TabTo("QelMCAnnotationPanel/Pen");
    // The four keys on the pen together have to leave exactly one drawn object.
    for (const Key key : {Key::Enter, Key::Right, Key::Up, Key::Enter}) stage.PressKey(key);
    EXPECT_EQ(FindComponent<QelAnnotationHandler>()->drawnObjects.size(), 1u);
    Enter("Keep/Close");

    Enter("StepNavigation/Notes");
    TabTo("Foot/New");
    stage.Type("It whistles");
    Enter("Add/AddText");
    EXPECT_EQ(FindComponent<QelStepNotesTextHandler>()->text->Text(), "It whistles");
    Enter("Head/Close");

    // Going through Next and Done fills the bar to 1, where leaving soon after the start gave 50%
    // in the first test.
    Enter("Buttons/Next");
    Enter("Buttons/Done");
    Enter("ShortYesNoDialogue/Panel/Buttons/Yes");
    ASSERT_TRUE(Sees("Shelf/Card/Progress"));
    EXPECT_EQ(Find("Shelf/Card/Progress/Track/Fill")->Get<Image>()->fillAmount, 1);
    ForgetAttribution();
}
TEST_F(KeyboardRoad, LeadsThroughALesson) { Walk({1280, 720}); }
TEST_F(KeyboardRoad, LeadsThroughALessonOnAPhone) { Walk({1080, 2160}); }

TEST_F(Road, LeadsIntoASceneLessonAndBackToTheEditionsHome) {
    // The mouse visit has to come first, as it is the one that skips the tour. The later visits
    // expect to land on the home screen at once.
    const std::pair<std::string, Way> visits[] = {{"Quenarim", Way::Mouse}, {"TalveroVossara", Way::Touch}, {"Quenarim", Way::Keyboard}};
    for (const auto& [edition, by] : visits) {
        SCOPED_TRACE(int(by));
        ResetWorld();
        way = by;
        // The edition has to be in the environment before StartApp, and every round sets its own.
        setenv("VOSSARA_edition", edition.c_str(), 1);
        StartApp();
        if (by == Way::Mouse) Click("Tour/Skip");  // the tour comes once only
        ASSERT_TRUE(Sees("Actions/Scenes")) << edition;
        // Kept to compare with after the lesson: the way back must end in this edition's home
        // scene, not just in one with the same buttons.
        const std::string home = ActiveSceneName();
        Click("Actions/Scenes");
        // The keyboard opens the lesson through the card itself, the pointer through its Play
        // button.
        Click(by == Way::Keyboard ? "InsideTheEarthPanel/Card" : "InsideTheEarthPanel/Play");
        Click("NavigationBar/NextButton");
        EXPECT_TRUE(Sees("NavigationBar/PrevButton"));
        Click("TopLogo");
        Click("SectionMainIndex");
        EXPECT_TRUE(Sees("Actions/Scenes"));
        EXPECT_EQ(ActiveSceneName(), home);
        Click("Actions/Ask");
        EXPECT_TRUE(Sees("SignIn/Card/Button"));
        by == Way::Keyboard ? stage.PressKey(Key::Escape) : Click("Head/Back");
        EXPECT_TRUE(Sees("Actions/Scenes"));
    }
    // The environment belongs to the process and would carry the edition into the tests that
    // follow.
    unsetenv("VOSSARA_edition");
    while (stage.Logged("")) {}
}

// Whatever the server does: what was there stays, the learner is told, and the next try works.
TEST_F(Road, GoesOnAfterEveryFaultOfTheServer) {
    StartApp();
    Click("Tour/Skip");
    ASSERT_TRUE(Sees("Shelf/Card/Download"));
    // The first three faults spoil the download and must lead to a message. The last one only
    // delays the answer, so the first click has to succeed without any message.
    const struct {
        HttpFault fault;
        bool fails;
    } faults[] = {
        {{HttpFault::Kind::Wrong, 500, 1}, true},
        {{HttpFault::Kind::Half, 0.5f, 1}, true},
        {{HttpFault::Kind::Half, 0, 1}, true},
        {{HttpFault::Kind::Late, 0.3f, 1}, false},
    };
    auto& kettle = *RemoteObjectsManager::GetRemoteObjectConfig("Kettle");
    for (const auto& [fault, fails] : faults) {
        server->SetFault("/packages/Kettle/1/Kettle.zip", fault);
        Click("Shelf/Card/Download");
        // After the message is closed the card offers the download again, and the second click has
        // to get through without a new start of the app.
        if (fails) {
            ASSERT_TRUE(Sees("ShortSimpleErrorMessage"));
            EXPECT_EQ(FindComponent<QelUIMessageHandler>()->title->Text(), "Could not finish download");
            Click("ShortSimpleErrorMessage/Buttons/Ok");
            EXPECT_TRUE(Sees("Shelf/Card/Download"));
            Click("Shelf/Card/Download");
        }
        EXPECT_TRUE(Sees("Shelf/Card/Open")) << int(fault.kind);
        // The loop variable refers to the array's own element, so comparing addresses finds the
        // last round. The earlier rounds remove the package to let the next one download it anew;
        // the last keeps it for the check of the catalogue below.
        if (&fault != &faults[3].fault) kettle.UninstallExperience();
        // Has the cards show the new state, so that the next round finds Download instead of Open.
        PackageCardsChanged()(nullptr);
    }
    // A page of HTML in place of the list must be refused and logged, while the installed package
    // keeps its Open button.
    server->SetAnswer("/catalogue", {.body = "<html>Sign in first</html>"});
    RemoteObjectsManager::RefreshVersionsImmediatly();
    EXPECT_TRUE(stage.RunUntil([&] { return stage.Logged("the answer is no list of packages"); }));
    EXPECT_TRUE(Sees("Shelf/Card/Open"));
    while (stage.Logged("")) {}
}
