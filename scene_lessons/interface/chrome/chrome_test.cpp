/*
 * Drives the context menus, tips, top bar, configuration menu and breadcrumbs on a simulated
 * stage, by pointer, keys and static calls, and reads the results from objects found by name on
 * the overlay canvas. The fixtures build on one another: Chrome owns the stage and gives it a
 * landscape screen, and the derived ones add menus or a track. What fades, scrolls or is laid out
 * needs time, so the tests run the stage before they look. The test of the header places needs no
 * stage, as it checks plain arithmetic.
 */
#include <gtest/gtest.h>

#include "engine/platform/device.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "foundation/screens/canvas_manager.h"
#include "lesson_scene/objects/hook_messages.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/chrome/breadcrumbs.h"
#include "scene_lessons/interface/chrome/configuration_menu.h"
#include "scene_lessons/interface/chrome/context_menus.h"
#include "scene_lessons/interface/chrome/interactive_tips.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/chrome/top_bar.h"
#include "scene_lessons/interface/chrome/tutorial_panel.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

// With the templates that learners see.
class Chrome : public testing::Test {
protected:
    // Runs before the constructors of the derived fixtures, so whatever they create already meets
    // a landscape screen.
    Chrome() { stage.SetScreen({1920, 1080}); }

    // Finds hidden objects too, so a test can ask whether something is inactive. A name that does
    // not exist gives null, which the test of upright screens relies on.
    static SceneObject* OnScreen(const std::string& name) { return CanvasManager::GetOverlayCanvasGO()->FindWithInactive(name); }
    static Vec2 MiddleOf(const SceneObject* object) { return object->Get<RectTransform>()->WorldRect().Center(); }
    // Aims at the middle of the object as it stands now, so the object needs its layout first. The
    // two frames let the effects of the click run.
    void ClickOn(const std::string& name) {
        stage.Click(MiddleOf(OnScreen(name)));
        stage.Frame(2);
    }
    Stage stage;
};

// ---- context menus ----

class ContextMenus : public Chrome {
protected:
    ContextMenus() {
        // The three menus share one listener, which appends the button's id and not the menu's.
        // Clicking "two" twice therefore leaves "twotwo" in chosen.
        for (const char* id : {"A", "B", "C"}) {
            ContextMenuManager::CreateToggleGroup(id, {{"one", "One"}, {"two", "Two"}}, {stage.Owner(), [this](const std::string& button) { chosen += button; }});
        }
    }
    // An inactive menu counts as 0 whatever its group says, so that a menu taken away and one
    // faded out compare alike.
    static float Seen(const char* id) {
        const SceneObject* menu = OnScreen(std::string("ContextMenu_") + id);
        return menu->IsActive() ? menu->Get<CanvasGroup>()->alpha : 0;
    }
    static bool IsChosen(const char* id, const char* button) { return OnScreen(std::string("ContextMenu_") + id)->FindWithInactive(button)->Child("Chosen")->IsActive(); }
    std::string chosen;
};

TEST_F(ContextMenus, TakeEachOthersPlace) {
    ContextMenuManager::ShowToggleGroup("A", "two");
    // About half of the fade in, hence an alpha near 0.5 with room for the length of a frame; the
    // next 0.2 s complete it.
    stage.Run(0.15f);
    EXPECT_NEAR(Seen("A"), 0.5f, 0.1f);
    stage.Run(0.2f);
    EXPECT_EQ(Seen("A"), 1);
    EXPECT_TRUE(IsChosen("A", "two"));

    ContextMenuManager::ShowToggleGroup("B");
    // Shown without a button id, a menu has none of its buttons marked.
    EXPECT_FALSE(IsChosen("B", "one") || IsChosen("B", "two"));
    stage.Run(0.1f);
    EXPECT_GT(Seen("A"), 0.5f);
    ContextMenuManager::ShowToggleGroup("C", "one");  // while A still fades
    // One menu can fade out at a time. B has to leave now, so A is cut off at once instead of
    // finishing its fade.
    EXPECT_EQ(Seen("A"), 0);
    // A is no longer the current menu, so this must not disturb C, which is fading in.
    ContextMenuManager::HideMenu("A");
    stage.Run(0.4f);
    EXPECT_EQ(Seen("B"), 0);
    EXPECT_EQ(Seen("C"), 1);
}

TEST_F(ContextMenus, ComeBackAtOnceAndStayWhenTheyAreShownTwice) {
    ContextMenuManager::ShowToggleGroup("A", "one");
    stage.Run(0.4f);
    // Hidden and shown again with no frame between. The fade out that was just begun has to be
    // dropped, or it would switch the menu off later.
    ContextMenuManager::HideMenu("A");
    ContextMenuManager::ShowToggleGroup("A", "two");  // the next step has the same one
    stage.Run(0.4f);
    // The menu is already there, so just the mark moves to the other button and no new fade
    // starts.
    ContextMenuManager::ShowToggleGroup("A", "one");
    stage.Run(0.4f);
    EXPECT_EQ(Seen("A"), 1);
    EXPECT_TRUE(IsChosen("A", "one"));
    ContextMenuManager::HideMenu("A");
    stage.Run(0.4f);
    EXPECT_EQ(Seen("A"), 0);
    // An unknown id is logged and changes nothing on the screen.
    ContextMenuManager::ShowToggleGroup("none", "one");
    EXPECT_TRUE(stage.Logged("Tried to show a context menu that was not created: none"));
}

TEST_F(ContextMenus, TellWhatTheLearnerChose) {
    ContextMenuManager::ShowToggleGroup("A", "one");
    stage.Run(0.4f);
    const SceneObject* two = OnScreen("ContextMenu_A")->FindWithInactive("two");
    stage.Click(MiddleOf(two));
    // A click on the button that is already chosen is reported again, so listeners must bear
    // repeats.
    stage.Click(MiddleOf(two));
    EXPECT_EQ(chosen, "twotwo");
    EXPECT_TRUE(IsChosen("A", "two"));
    EXPECT_FALSE(IsChosen("A", "one"));
}

TEST_F(ContextMenus, BringTheChosenButtonOfALongStripIntoSight) {
    std::vector<ToggleMenuButtonSpec> many;
    // Thirty long texts make a strip wider than its window, without which there would be nothing
    // to scroll.
    for (int i = 0; i < 30; ++i) many.push_back({"b" + std::to_string(i), "A long choice"});
    ContextMenuManager::CreateToggleGroup("many", many);
    ContextMenuManager::ShowToggleGroup("many", "b29");
    // Covers the three frames that the scrolling waits for a layout and the 0.3 s it then takes.
    stage.Run(0.6f);
    const auto* view = OnScreen("ContextMenu_many")->GetBelow<ScrollView>();
    EXPECT_LT(view->Get<RectTransform>()->Width(), 1920);
    EXPECT_NEAR(view->HorizontalPosition(), 1, 1e-3f);
    // Marking another button of the shown menu scrolls as well: from the right end, position 1,
    // back to the left end, 0.
    ContextMenuManager::ResetToggleGroup("many", "b0");
    stage.Run(0.6f);
    EXPECT_NEAR(view->HorizontalPosition(), 0, 1e-3f);
}

TEST_F(ContextMenus, StandInTheFreePartOfTheScene) {
    ContentMenu::UnlockPanel();
    ContentMenu::Show();
    ContextMenuManager::ShowToggleGroup("A");
    const auto place = [] { return OnScreen("ContextMenu_A")->Get<RectTransform>()->WorldRect(); };
    stage.Run(0.5f);
    const Rect wide = place(), panel = OnScreen("Panel")->Get<RectTransform>()->WorldRect();
    // Beside the panel on a wide screen; one unit is allowed for rounding.
    EXPECT_GE(wide.min.x, panel.max.x - 1);
    stage.SetScreen({1080, 2160});
    stage.Run(0.5f);
    // On an upright screen the menu stands above the panel, y growing upwards, and has the full
    // width of 1080.
    EXPECT_GT(place().min.y, OnScreen("Panel")->Get<RectTransform>()->WorldRect().max.y);
    EXPECT_EQ(place().Size().x, 1080);
    stage.SetScreen({1920, 1080});
    stage.Run(0.5f);
    // Turning the screen back must restore the first place, so nothing of the upright layout may
    // stick.
    EXPECT_LT(Distance(place().min, wide.min), 1);
}

// ---- tips ----

TEST_F(Chrome, TipsHaveAButtonWhileThereIsOneToShow) {
    SceneObject* scene = stage.Load(R"(<scene><object name="Arrow" active="false"/><object name="Word"/>
        <object name="Tip"><GenericInteractiveTip tipsOn="/Arrow" tipsOff="/Word"/></object></scene>)");
    const auto* word = FindObject("Word");
    stage.Frame(3);
    EXPECT_FALSE(ContentMenu::HasInstance()) << "tips alone bring no side panel";
    // Asking for the instance creates the side panel, and after that the tip's button can appear.
    ContentMenu::Instance();
    stage.Frame(3);
    ASSERT_TRUE(OnScreen("ToggleTipBtn")->IsActive());
    EXPECT_FALSE(OnScreen("PulsateTipBtn")->IsActive());
    // With the tip on, the object in tipsOn is shown and the one in tipsOff hidden; switching it
    // off reverses both.
    ClickOn("ToggleTipBtn");
    EXPECT_TRUE(scene->IsActive());
    EXPECT_FALSE(word->IsActive());
    // A message from the scene ends the tip like a second click would, but the button stays on
    // offer, as the check of IsShowingToggle says.
    QelMCHookMessageManager::BroadcastBoolMessage("TipControl", "", false);
    EXPECT_TRUE(word->IsActive());
    EXPECT_TRUE(InteractivityManager::IsShowingToggle());

    InteractivityManager::ShowToggles();
    SceneObject* tip = FindObject("Tip");
    // A tip that is switched off while it shows has to put its objects back, and with no tip left
    // the button goes within two frames.
    tip->SetActive(false);
    EXPECT_FALSE(scene->IsActive());
    stage.Frame(2);
    EXPECT_FALSE(OnScreen("ToggleTipBtn")->IsActive());
    tip->DestroyNow();
    InteractivityManager::HideToggles();  // asks nobody any more
}

// ---- the bar above ----

TEST_F(Chrome, TheBarIsPulledAwayAndTappedBack) {
    TopMenu::Show();
    stage.Frame(3);
    auto* grip = OnScreen("Grip")->Get<RectTransform>();
    // The grip is taken a little below its middle, and the later moves are counted from this
    // point.
    const Vec2 at = grip->WorldRect().Center() - Vec2(0, 12);
    stage.Press(at);
    stage.MovePointer(at + Vec2(0, 15));
    // The pointer went up 15, but the grip stands just 5 above its resting height of 12. So small
    // a pull does not put the bar away.
    EXPECT_NEAR(grip->LocalPosition().y, 17, 0.01f);
    EXPECT_TRUE(TopMenu::IsShowing());
    stage.MovePointer(at + Vec2(0, 90));
    // The bar goes while the pointer is still down, as soon as the pull is long enough. The
    // release must then not count as the tap that brings it back.
    EXPECT_FALSE(TopMenu::IsShowing());
    stage.Release();
    EXPECT_FALSE(TopMenu::IsShowing()) << "a drag is no tap";
    stage.Run(0.4f);
    // The grip returns to its resting height, and the bar's lower anchor must still lie within the
    // 1080 of the screen, or nobody could tap the bar back.
    EXPECT_EQ(grip->LocalPosition().y, 12);
    EXPECT_LE(OnScreen("BottomAnchor")->Get<RectTransform>()->WorldRect().max.y, 1080);
    stage.Click(grip->WorldRect().Center() - Vec2(0, 12));
    EXPECT_TRUE(TopMenu::IsShowing());
}

TEST_F(Chrome, FullScreenHidesTheBarAndTheSidePanel) {
    ContentMenu::UnlockPanel();
    ContentMenu::Show();
    TopMenu::Show();
    stage.Frame(3);
    ClickOn("FullscreenBtn");
    EXPECT_TRUE(FullscreenButton::IsFullScreen());
    // The handler is called directly, without a pointer. This second call leaves full screen and
    // has to bring back both the bar and the panel.
    OnScreen("FullscreenBtn")->Get<FullscreenButton>()->ButtonClicked();
    EXPECT_TRUE(TopMenu::IsShowing() && ContentMenu::IsShowing());
}

TEST_F(Chrome, ATutorialPanelKeepsTheSidePanelClosedWhileItIsThere) {
    ContentMenu::UnlockPanel();
    ContentMenu::Show();
    SceneObject* panel = stage.Load("<object><TutorialPanelHandler openConfigMenu=\"true\"/></object>");
    // Gives the handler some frames to start and to open the configuration menu that its attribute
    // asks for.
    stage.Frame(11);
    ContentMenu::Show();
    EXPECT_FALSE(ContentMenu::IsShowing());
    EXPECT_TRUE(ConfigMenu::IsShowingMenu());
    panel->SetActive(false);
    // No frame lies between switching the tutorial off and this call, so the side panel must be
    // released at once.
    ContentMenu::Show();
    EXPECT_TRUE(ContentMenu::IsShowing());
}

// ---- the configuration menu ----

TEST_F(Chrome, TheMenuOffersTheSizesOfThisScreen) {
    TopMenu::Show();
    stage.Frame(3);
    const Vec2 gear = MiddleOf(PartsNamed(OnScreen("Buttons"), "CallMenuBtn")[0]);
    stage.Click(gear);
    stage.Run(0.1f);
    // The second click comes about 0.1 s after the first and must leave the menu open.
    stage.Click(gear);  // as many people do
    stage.Run(0.5f);
    EXPECT_TRUE(ConfigMenu::IsShowingMenu());
    // The largest size in the menu's table is offered when it equals the screen, since the
    // comparison includes equality.
    EXPECT_TRUE(OnScreen("1920by1080")->IsActive());
    // The toggle takes effect at once, without a question, unlike the choice of a window size.
    ClickOn("Laser");
    EXPECT_TRUE(InterfaceInitializer::Instance()->UserWantsLaser());
    stage.PressKey(Key::Escape);
    EXPECT_FALSE(ConfigMenu::IsShowingMenu());
}

// ---- breadcrumbs ----

TEST(Breadcrumbs, HeadersStayInSightAndPushEachOtherOut) {
    // Two lessons of 100 with two parts of 200 each, whose names are 80 wide.
    const auto at = [](float scrolled) {
        // Moves a row by the distance scrolled: at 150 the second part, which begins at 300, has
        // its left edge at 150.
        const auto row = [&](std::initializer_list<float> lefts, float width) {
            std::vector<HeaderPlaces::Crumb> crumbs;
            for (const float left : lefts) crumbs.push_back({left - scrolled, width});
            return crumbs;
        };
        return HeaderPlaces::For(row({0, 500}, 100), row({100, 300, 600, 800}, 80));
    };
    // Scrolled by 150, the first part would stand at 100 - 150 = -50 and is held at 100, right of
    // the lesson's header. The second part is at 150 and the name is 80 wide, so it is pushed to
    // 150 - 80 = 70. Scrolled by 450, the second lesson is at 50 and pushes the first header, 100
    // wide, to -50.
    const struct { float scrolled; int lesson; float lessonLeft; int part; float partLeft; } cases[] = {
        {0, 0, 0, 0, 100},      // over their own
        {150, 0, 0, 0, 70},     // the second part pushes the first one's name out
        {250, 0, 0, 1, 100},
        {450, 0, -50, 2, 150},  // the next lesson comes, with its first part
        {500, 1, 0, 2, 100},
        {900, 1, 0, 3, 100},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.scrolled);
        const HeaderPlaces places = at(c.scrolled);
        EXPECT_EQ(places.lesson, c.lesson);
        EXPECT_EQ(places.lessonLeft, c.lessonLeft);
        EXPECT_EQ(places.part, c.part);
        EXPECT_EQ(places.partLeft, c.partLeft);
    }
    // Before the beginning of the strip the header moves along with its lesson and is not held at
    // 0.
    EXPECT_EQ(at(-30).lessonLeft, 30);  // pulled beyond its beginning
}

class BreadcrumbsInTheBar : public Chrome {
protected:
    BreadcrumbsInTheBar() {
        // Tabs give the level: lessons A and B, parts a1, a2 and b1, steps s1 to s4.
        stage.AddResource("Tracks/crumbs.txt", "#crumbs\nA\n\ta1\n\t\ts1\n\t\ts2\n\ta2\n\t\ts3\nB\n\tb1\n\t\ts4\n");
        stage.AddResource("Translation/TrackNamesLab.xml", "<messages v=\"1\"/>");
        stage.AddResource("scenes/Lab.xml", "<scene/>");
        const auto load = LoadScene("Lab");
        // Loading takes frames of its own, so the stage runs until the scene is there and the
        // track is added after that.
        stage.RunUntil([&] { return load->IsDone(); });
        TrackManager::AddTracks("Tracks/crumbs");
    }
    // Tracks are registered through a static call, so they are cleared before the next test adds
    // the same one.
    ~BreadcrumbsInTheBar() override { TrackManager::ClearLoadedTracks(); }
};

TEST_F(BreadcrumbsInTheBar, ShowTheTrackAndTheSelectedStep) {
    Track* track = TrackManager::Instance().GetTrackById("crumbs");
    ASSERT_TRUE(track);
    BreadcrumbsMenu::SetupStructure(track);
    stage.Run(1);
    const SceneObject* row = OnScreen("BreadcrumbsHolder");
    std::string order;
    // Lessons and parts stand side by side in one row. Steps do not appear here because they lie
    // two levels below their part, as the check of s3 shows.
    for (const SceneObject* child : row->Children()) order += child->IsActive() ? child->Name() + " " : "";
    EXPECT_EQ(order, "A a1 a2 B b1 ");
    EXPECT_EQ(OnScreen("s3")->Parent()->Parent()->Name(), "a2");
    // Part a2 is the second of the first lesson, hence "1.2."; the closing size tag shows that the
    // number has a letter size of its own.
    EXPECT_NE(OnScreen("a2")->GetBelow<TextGraphic>()->Text().find("1.2. </size>"), std::string::npos);

    // Selecting a step selects its part and lesson too. With s4, which lies in another lesson, all
    // three must be given up.
    BreadcrumbsMenu::SelectStep(track->SelectStep("s3", false));
    const auto isSelected = [](const char* name) { return OnScreen(name)->Get<BreadcrumbsElement>()->IsSelected(); };
    EXPECT_TRUE(isSelected("s3") && isSelected("a2") && isSelected("A"));
    BreadcrumbsMenu::SelectStep(track->SelectStep("s4", false));
    EXPECT_FALSE(isSelected("s3") || isSelected("a2") || isSelected("A"));
    const SceneObject* dot = OnScreen("s2")->Child("StepHasNotesIndicator");
    for (const char* notes : {"remember this", ""}) {
        SideHtmlContentManager::CreateStepNotes(notes, "s2");
        // Looks at the dot's own switch, so a hidden parent cannot falsify it. Notes show it and
        // empty notes hide it again.
        EXPECT_EQ(dot->IsActiveSelf(), *notes != 0);
    }
    BreadcrumbsMenu::ScrollMenuToElement("nowhere");
    EXPECT_TRUE(stage.Logged("Requested to scroll to an invalid element -- id nowhere not found"));

    BreadcrumbsMenu::SetupStructure(track);  // anew, in place of the first one
    stage.Run(1);
    EXPECT_EQ(OnScreen("BreadcrumbsAnchor")->ChildCount(), 1);
}

TEST_F(BreadcrumbsInTheBar, StepsCanBeChosenByKeyboard) {
    // With no focus to start from, the first Tab goes to the first object in order. Lessons and
    // parts are then passed over, since CanBeFocused holds for steps alone.
    SetFocus(nullptr);
    BreadcrumbsMenu::SetupStructure(TrackManager::Instance().GetTrackById("crumbs"));
    stage.Run(1);
    for (const char* expected : {"TopLogo", "s1", "s2", "s3"}) {
        stage.PressKey(Key::Tab);
        ASSERT_TRUE(FocusedObject());
        EXPECT_EQ(FocusedObject()->Name(), expected);
    }
    stage.PressKey(Key::Enter);
    EXPECT_NE(stage.Log().find("SELECTING STEP BY ID: s3"), std::string::npos);
}

TEST_F(BreadcrumbsInTheBar, UprightScreensGetThemWhenTheyAreTurned) {
    stage.SetScreen({1080, 1920});
    BreadcrumbsMenu::SetupStructure(TrackManager::Instance().GetTrackById("crumbs"));
    stage.Run(0.5f);
    // The track is set up but no row is made while the screen is upright. It must be remembered,
    // because turning the screen makes the row without another call.
    EXPECT_FALSE(OnScreen("BreadcrumbsHolder"));
    stage.SetScreen({1920, 1080});
    stage.Run(0.5f);
    EXPECT_TRUE(OnScreen("BreadcrumbsHolder"));
}
