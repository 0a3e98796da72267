/*
 * Tests the side panel at two levels. PanelSize loads a bare ContentMenu on a canvas of known
 * scale and checks shares, widths and cover. LessonPanel builds a small scene named "Trial" from
 * resources made in its constructor, opens it and goes through steps, index, notes, the know-more
 * tab, sizes of letters and turns of the screen. Layout and saving take time, so many tests run
 * frames between an action and its check.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "foundation/core/file_helpers.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/markup/content_from_markup.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

// ---- the panel alone ----

class PanelSize : public testing::Test {
protected:
    // 1920 pixels at a scale of 1.5 make a canvas of 1280 units, on which the expected widths
    // rest. The panel starts 50 wide, less than the smallest size Show can give it, so an
    // untouched panel can be told from a closed one.
    PanelSize() {
        stage.SetScreen({1920, 1080});
        panel = stage.Load<ContentMenu>(R"(<object rect="fill"><Canvas/><CanvasScaler scaleFactor="1.5"/>
            <ContentMenu myTransform="Panel" coverForHide="Panel/Cover"/>
            <object name="Panel" rect="left-fill" size="50 0"><object name="Cover" rect="fill"><Image/></object></object></object>)");
    }
    float Width() const { return panel->myTransform->Width(); }

    Stage stage;
    ContentMenu* panel;
};

TEST_F(PanelSize, IsAShareOfTheScreenThatLeavesTheHandleInReach) {
    ContentMenu::Show(0.3f, true);
    EXPECT_EQ(Width(), 50) << "locked until the lesson has begun";
    ContentMenu::UnlockPanel();
    // 0.3 of 1280 is 384. At 0.2 the cover is halfway between its limits of 0.25 and 0.15. A share
    // of 0 is raised to the 100 units of the handle.
    const struct { float asked, width, cover; } cases[] = {{0.3f, 384, 0}, {0.2f, 256, 0.5f}, {0.1f, 128, 1}, {0, 100, 1}};
    for (const auto& c : cases) {
        ContentMenu::Show(c.asked, false);
        EXPECT_NEAR(Width(), c.width, 0.01f);
        EXPECT_NEAR(panel->coverForHide->GetColor().a, c.cover, 0.001f);
    }
    EXPECT_FLOAT_EQ(ContentMenu::hiddenPercentage, 0.078125f);
    EXPECT_FALSE(ContentMenu::IsShowing());
    // From the closed state Show() goes to the default share of 0.3, hence 384 again.
    ContentMenu::Show();
    EXPECT_NEAR(Width(), 384, 0.01f);
}

TEST_F(PanelSize, StaysClosedWhereAQuickLearnerIsAlreadyAtAStepWithoutText) {
    ContentMenu::Show();
    ContentMenu::Hide();
    // Both calls above met the lock and left only their wish behind. Begin follows the last one,
    // which was Hide.
    ContentMenu::Begin();
    EXPECT_FALSE(ContentMenu::IsShowing());
    ContentMenu::Show();
    EXPECT_TRUE(ContentMenu::IsShowing());
}

TEST_F(PanelSize, FollowsTheLearnersHandAlsoWhereTheSystemMayNotOpenIt) {
    ContentMenu::UnlockPanel();
    ContentMenu::LockAutomaticOpen();
    ContentMenu::Show();
    EXPECT_FALSE(ContentMenu::IsShowing());
    // 1900 / 1920 is 0.99 and is cut to 0.6. The pull works although Show() was refused just
    // before.
    ContentMenu::DraggerPulled({1900, 500});
    EXPECT_FLOAT_EQ(ContentMenu::GetShowingPercentage(), 0.6f);
    // Closing on release goes through Hide, which counts as an automatic request, so this lock has
    // to be off.
    ContentMenu::UnlockAutomaticOpen();
    // 400 / 1920 is 0.21, below the 0.25 at which a released panel closes.
    ContentMenu::DraggerPulled({400, 500});
    ContentMenu::DraggerReleased();
    EXPECT_FALSE(ContentMenu::IsShowing());
}

// ---- in a lesson ----

class LessonPanel : public testing::Test {
protected:
    LessonPanel() {
        stage.SetScreen({1920, 1080});
        // The tabs make the levels: Ice, Fire and Steam are the steps, One and Part the headings
        // above them.
        stage.AddResource("Tracks/Trial.txt", "#default_Trial\nOne\n\tPart\n\t\tIce\n\t\tFire\n\t\tSteam\n");
        // The line before the first "#", the space after "#Ice" and the indent of "Wet" must not
        // show up in the panel; the words expected below are without them.
        stage.AddResource("htmls/steps/Trial_EN.txt", "before\n#Ice \n[Title]Cold[/Title]\nIt is cold.\n#Fire\nHot [Action]selectStep:Steam[/Action]\n#Steam\n  Wet\n");
        for (const char* language : {"PT", "ES"}) stage.AddResource(Concat("htmls/steps/Trial_", language, ".txt"), "#Ice\nFrio\n");
        std::string names;
        // Each name equals its id, so the index can be compared with the ids.
        for (const char* id : {"One", "Part", "Ice", "Fire", "Steam"}) names += Concat("<message id=\"", id, "\"><language>", id, "</language></message>");
        stage.AddResource("Translation/TrackNamesTrial.xml", Concat("<messages>", names, "</messages>"));
        stage.AddResource("scenes/Trial.xml", "<scene><object name=\"Lesson\" use=\"SceneLesson\"/></scene>");
        stage.AddResource("scenes/Other.xml", "<scene><object name=\"Other\"/></scene>");
        TrackManager::AddTracks("Tracks/Trial");
        TrackManager::ClearLoadedTracks();
        // This is static and would carry a choice from an earlier test into this one.
        TrackManager::trackToUse.clear();
        Open("Trial");
        stage.Frame(20);
    }
    // ASSERT_TRUE needs a function that returns nothing, so it can't stand in the constructor
    // itself. When it fails it leaves only Open, and the test goes on.
    void Open(const char* scene) {
        const auto load = LoadScene(scene);
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    }
    // Joins the texts of the active pieces in their order. Hidden pieces don't count, but each
    // active one must have a "Text" below it.
    static std::string Words() {
        std::string words;
        for (SceneObject* piece : ContentMenu::GetContentHolder()->object->Children()) {
            if (piece->IsActiveSelf()) words += piece->FindWithInactive("Text")->Get<TextGraphic>()->Text();
        }
        return words;
    }
    static void Click(const Ref<SceneObject>& button) { button->Get<Button>()->Click(); }
    // Reads the file itself, so the tests see what was really saved and not what the editor holds.
    std::string Notes(const char* step) const { return FileHandler::ReadFile(Concat(stage.Folder(), "/Trial/", step, "_notes.txt")); }

    Stage stage;
};

TEST_F(LessonPanel, ShowsTheTextOfEachStep) {
    ContentMenu& panel = *ContentMenu::Instance();
    EXPECT_TRUE(ContentMenu::IsShowing());
    // The title is taken out of the text and has a place of its own.
    EXPECT_EQ(panel.title->Text(), "Cold");
    EXPECT_EQ(Words(), "It is cold.\n");
    EXPECT_FALSE(panel.prevBtnGO->IsActiveSelf());
    Click(panel.nextBtnGO);
    // The second click reaches Steam, the last of three steps, where done takes the place of next.
    Click(panel.nextBtnGO);
    EXPECT_EQ(Words(), "Wet\n");
    EXPECT_TRUE(panel.doneBtnGO->IsActiveSelf());
    EXPECT_FALSE(panel.nextBtnGO->IsActiveSelf());

    panel.indexToggle->SetOn(true);
    EXPECT_EQ(SideHtmlContentManager::Instance()->GetStepShowingID(), "index");
    EXPECT_EQ(Words(), "\nOne\nPart\nIce\nFire\nSteam\n");
    panel.contentToggle->SetOn(true);
    EXPECT_EQ(Words(), "Wet\n");
    // The same form of action as in the text of Fire, here leading back to the first step.
    SideHtmlContentManager::Instance()->ExecuteUniqueAction("selectStep:Ice");
    EXPECT_EQ(Words(), "It is cold.\n");
}

// Leaves the lesson at its second step and comes back twice, the second time on an upright screen.
// Both times the step must be kept and the panel open.
TEST_F(LessonPanel, GoesOnWhereTheLearnerLeftIt) {
    TrackManager::SelectNextStep();
    for (const Int2 screen : {Int2(1920, 1080), Int2(1080, 1920)}) {
        Open("Other");
        stage.SetScreen(screen);
        Open("Trial");
        stage.Frame(20);
        EXPECT_EQ(Words(), "Hot \n");
        EXPECT_TRUE(ContentMenu::IsShowing());
    }
}

TEST_F(LessonPanel, NotesUnderEditAreNeverLost) {
    // Takes the same steps as the edit button before it types.
    const auto write = [](const char* text) {
        SideHtmlContentManager::EditingNotes();
        ContentMenu::OpenNotesEditor();
        ContentMenu::Instance()->notesEditor->SetText(text);
    };
    write("Ice floats");
    TrackManager::SelectNextStep();
    EXPECT_EQ(Notes("Ice"), "Ice floats") << "kept for the step where it was begun";
    // The editor must already hold the notes of the new step, which has none.
    EXPECT_EQ(ContentMenu::GetStepNotesFromEditor(), "");

    write("Fire needs air");
    // No step or scene changes here: time alone must bring the text to the file.
    stage.Run(1.2f);
    EXPECT_EQ(Notes("Fire"), "Fire needs air") << "whatever ends the program now";
    write("Fire needs air and wood");
    // Leaves the scene at once, before the timed saving can be counted on.
    Open("Other");
    EXPECT_EQ(Notes("Fire"), "Fire needs air and wood");
}

TEST_F(LessonPanel, NotesLieInTheFolderOfTheirSceneOnly) {
    // An id that leads out of the scene's folder is refused with a message in the log.
    SideHtmlContentManager::CreateStepNotes("x", "../../out");
    EXPECT_TRUE(stage.Logged("No notes can be kept"));
    SideHtmlContentManager::CreateStepNotes("x", "Ice");
    EXPECT_TRUE(SideHtmlContentManager::StepHasNotes("Ice"));
    // Notes of nothing but white space count as none, and the file is gone after the question.
    WriteText(stage.Folder() + "/Trial/Ice_notes.txt", " \n");
    EXPECT_FALSE(SideHtmlContentManager::StepHasNotes("Ice"));
    EXPECT_FALSE(FileExists(stage.Folder() + "/Trial/Ice_notes.txt"));
}

TEST_F(LessonPanel, TheKnowMoreTabGivesWayWhenItIsEmptied) {
    ContentMenu& panel = *ContentMenu::Instance();
    // A capital in the opening tag and none in the closing one must still give a matching pair.
    // The slider's brackets have to pass through to become a real slider.
    ContentMenu::SetKnowMoreContent("[i]Ice[/i] is [Color=red]cold[/color]\n[Slider:Gap][Init:0.5]");
    ContentMenu::AllowKnowMoreTabToBeVisible(true);
    // The tab has to be open, so that emptying it must also lead back to the content page.
    ContentMenu::SetKnowMoreTabShowing();
    EXPECT_TRUE(panel.knowMorePage->IsActive());
    EXPECT_EQ(ContentMenu::GetTextFromKnowMoreTab("Text")->Text(), "<i>Ice</i> is <color=red>cold</color>\n");
    EXPECT_EQ(ContentMenu::GetSliderFromKnowMoreTab("Gap")->Value(), 0.5f);
    TrackManager::SelectNextStep();
    EXPECT_TRUE(ContentMenu::KnowMoreContentIsEmpty());
    EXPECT_FALSE(panel.knowMoreToggle->object->IsActiveSelf());
    EXPECT_TRUE(panel.contentPage->IsActive());
}

TEST_F(LessonPanel, TheSizeOfLettersStaysWithinTheListAndIsKept) {
    auto& texts = *SideHtmlContentManager::Instance();
    const int last = int(ContentMenu::GetFontSizeReferences().size()) - 1;
    texts.fontSizeIndex = 99;  // stored when there were more
    EXPECT_EQ(texts.GetFontSizeReference(), ContentMenu::GetFontSizeReferences().back());
    // Has to count from the last valid place and not from 99, so the stored number is last - 1.
    SideHtmlContentManager::DecreaseFontSize();
    EXPECT_EQ(GetIntPreference("FontSizeIndex"), last - 1);
    // The letters take their new size only with the next frame.
    stage.Frame();
    const float size = ContentMenu::GetContentHolder()->object->GetBelow<TextGraphic>()->FontSize();
    EXPECT_EQ(size, ContentMenu::GetFontSizeReferences()[size_t(last - 1)]->Height());
}

TEST_F(LessonPanel, TheNotesTakeNoMoreRoomThanTheirLettersNeed) {
    stage.SetScreen({1280, 720});
    stage.Frame(3);
    const float before = ContentMenu::GetNotesHolder()->Height();
    // Three steps up must fit into the list. If the size stopped at its end, three steps down
    // would finish below the start and the heights would differ.
    for (int i = 0; i < 3; ++i) SideHtmlContentManager::IncreaseFontSize();
    stage.Frame(3);
    EXPECT_GT(ContentMenu::GetNotesHolder()->Height(), before);
    for (int i = 0; i < 3; ++i) SideHtmlContentManager::DecreaseFontSize();
    stage.Frame(3);
    EXPECT_EQ(ContentMenu::GetNotesHolder()->Height(), before);
}

TEST_F(LessonPanel, OpensForWhoWritesANote) {
    stage.SetScreen({1080, 1920});
    stage.Frame(3);
    ContentMenu::Hide();
    // The add button belongs to a step without notes, like this one. Its click must open the panel
    // as well as the editor.
    ContentMenu::Instance()->addBtn->Get<Button>()->Click();
    EXPECT_TRUE(ContentMenu::IsShowing());
    EXPECT_TRUE(ContentMenu::Instance()->notesEditor->object->IsActive());
}

TEST_F(LessonPanel, ATabletCanBeTurnedAndTurnedBack) {
    SceneObject* bar = stage.Load(R"(<object use="CountriesOfTheWorld/Bar"><object name="Card"><object name="Columns" use="CountriesOfTheWorld/Columns"/></object></object>)");
    // Placed beside the panel under the same parent, so that both are laid out on one canvas.
    bar->SetParent(ContentMenu::Instance()->object->Parent());
    const auto places = [&] {
        // The panel takes a new screen size only in the second frame that shows it, so a single
        // frame wouldn't do.
        stage.Frame(5);
        const Rect panel = ContentMenu::Instance()->myTransform->WorldRect(), lower = bar->Get<RectTransform>()->WorldRect();
        return Concat(panel.min.x, ' ', panel.min.y, ' ', panel.max.x, ' ', panel.max.y, ' ', lower.min.y, ' ', lower.max.y);
    };
    const std::string wide = places();
    stage.SetScreen({1080, 1920});
    const std::string upright = places();
    EXPECT_NE(upright, wide);
    // Two full rounds, because an error that grows with each turn may be too small to see after
    // the first.
    for (int i = 0; i < 2; ++i) {
        stage.SetScreen({1920, 1080});
        EXPECT_EQ(places(), wide);
        stage.SetScreen({1080, 1920});
        EXPECT_EQ(places(), upright);
    }
}

// The table must not hold the column open: after 0.3 and 0.5, going back to 0.3 has to give the
// first width again.
TEST_F(LessonPanel, ATableFollowsThePanelAlsoWhenItGetsNarrower) {
    const RectTransform* column = ContentMenu::GetContentHolder();
    std::string title;
    const char* table = "[Table]\n[tr][td]a[/td][td]b[/td][/tr]\n[/Table]";
    for (RectTransform* piece : ContentCreatorFromText::GetContentFromText(table, SideHtmlContentManager::Instance()->GetFontSizeReference(), title)) {
        piece->object->SetParent(column->object);
    }
    float first = 0;
    for (const float share : {0.3f, 0.5f, 0.3f}) {
        ContentMenu::Show(share, false);
        stage.Frame(5);
        // Only the first round sets this, as later widths are no longer compared with 0.
        if (first == 0) first = column->Width();
    }
    EXPECT_EQ(column->Width(), first);
}
