/*
 * Tests the pop-up window by itself and then the triggers that open it, both on a simulated stage.
 * The first fixture copies the window's template onto the overlay canvas, feeds it texts directly
 * and reads blocks, labels and scroll position back from its public fields. The second supplies
 * its own trigger and text files, selects steps and clicks the buttons that appear, so control
 * runs the whole way from step to window. The id counter and the language are static and outlive a
 * test, which is why they are set by hand.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/testing/stage.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track.h"
#include "scene_lessons/interface/object_menus/object_menu.h"
#include "scene_lessons/interface/popups/popup_triggers.h"
#include "scene_lessons/interface/popups/step_triggers.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

// ---- the window ----

class PopUpWindow : public testing::Test {
protected:
    PopUpWindow() {
        stage.SetScreen({1920, 1080});
        // The counter runs on from window to window, so without this the expected "TEXT_10" would
        // depend on which tests ran before.
        PopUpHandler::idCount = 0;
        window = StyleManager::GetResource("PopUp")->Copy(CanvasManager::GetOverlayCanvasGO())->Get<PopUpHandler>();
    }
    void Load(const std::string& id, const std::string& text) { window->LoadText(id, text, "", nullptr, nullptr); }
    // Writes a text as its blocks in brackets and then its bookmarks: "[A][B]#m1" is two blocks
    // and one bookmark, which belongs to the first.
    std::string Blocks(const std::string& id) const {
        std::string all;
        for (const auto& label : window->texts[id]->texts) all += "[" + label->Text() + "]";
        for (const auto& mark : window->texts[id]->bookmarks) all += "#" + mark;
        return all;
    }
    static std::string Lines(int count) {
        std::string text;
        for (int i = 0; i < count; ++i) text += "line\n";
        return text;
    }
    Stage stage;
    PopUpHandler* window;
};

TEST_F(PopUpWindow, SplitsTextsAtTheirBookmarks) {
    // In "###m1###A" the blank part before the mark is dropped together with its name, so no
    // bookmark is left. The last part of a text is blank only if it holds nothing but spaces, so a
    // lone newline there still makes a block.
    const struct { const char *text, *blocks; } cases[] = {
        {"P###intro###Q###more###R", "[P][Q][R]#intro#more"}, {"A###m1###B", "[A][B]#m1"}, {"###m1###A", "[A]"}, {"A", "[A]"}, {"   ", ""},
        {"A###m###\n", "[A][\n]#m"},
        {"a<br/>\n  \n\nb", "[a\n\nb]"}, {"a\nb", "[a\nb]"}, {"a<center>b</center>", "[a\nb\n]"}};
    int number = 0;
    for (const auto& [text, blocks] : cases) {
        const std::string id = Concat("case", number++);
        Load(id, text);
        EXPECT_EQ(Blocks(id), blocks) << text;
    }
    EXPECT_EQ(window->texts["case8"]->texts[0]->Align(), TextAlign::Center);
    // The nine named texts have brought the counter to 9, so "x" becomes TEXT_09 and "y" TEXT_10.
    Load("", "x");
    Load("", "y");
    EXPECT_EQ(window->ids.back(), "TEXT_10");
    // Loading a known id again adds blocks behind those it has.
    Load("case3", "more");
    EXPECT_EQ(Blocks("case3"), "[A][more]");
}

TEST_F(PopUpWindow, ShowsOneTextAtATime) {
    Load("a", "A");
    Load("b", "B###mark###C");
    // The id of the text on show, then the arrows that can be seen: "a>" is the first text with
    // only the way forward open.
    const auto state = [&] {
        std::string text;
        for (const char* id : {"a", "b"}) text += window->texts[id]->objects[0]->IsActive() ? id : "";
        return text + (window->prevText->IsActive() ? "<" : "") + (window->nextText->IsActive() ? ">" : "");
    };
    EXPECT_EQ(state(), "a>");
    window->NextText();
    EXPECT_EQ(state(), "b<");
    // There is no third text, so the index is clamped and the last one stays.
    window->NextText();
    EXPECT_EQ(state(), "b<");
    window->SetText("a", "");
    window->FindBookMark("mark");
    EXPECT_EQ(state(), "b<");
    // "b" is on show at this moment, so the text that replaces it must appear at once.
    window->LoadRectTransforms("b", {SceneObject::Create("Own", window->object)->Add<RectTransform>()});
    EXPECT_EQ(window->currentText->objects[0]->Name(), "Own");
}

TEST_F(PopUpWindow, GoesSoftlyToABookmarkAndJumpsToTheTop) {
    // A bookmark names the block before it, so "second" belongs to the middle thirty lines, whose
    // top lies a third of the way down.
    Load("a", Lines(30) + "###first###" + Lines(30) + "###second###" + Lines(30));
    stage.Frame(3);
    const auto* view = window->textUISample->object->GetNearest<ScrollView>();
    window->SelectBookmark("second");
    stage.Run(0.1f);
    // The movement takes 0.3 seconds, so after 0.1 it must still be nearer to the top than its
    // goal.
    EXPECT_GT(view->VerticalPosition(), 0.7f);
    stage.Run(0.5f);
    EXPECT_NEAR(view->VerticalPosition(), 0.61f, 0.03f) << "a third of the way down, and a window high";
    // An unknown name goes to the top without a tween, so two frames are enough.
    window->SelectBookmark("none");
    stage.Frame(2);
    EXPECT_EQ(view->VerticalPosition(), 1);
}

TEST_F(PopUpWindow, HasSixSizesOfLetters) {
    Load("a", "A###m###B");
    const auto size = [&] { return window->texts["a"]->texts[1]->FontSize(); };
    const float sample = size();
    EXPECT_EQ(sample, window->textUISample->FontSize());
    // Indexes are clamped to the list: 9 becomes 5, which is size 44, and -2 becomes 0, which is
    // size 18. The last case leaves index 3 behind, so TextBig then reaches index 4 with size 38.
    const struct { int index; float size; } cases[] = {{9, 44}, {-2, 18}, {3, 32}};
    for (const auto& [index, letters] : cases) {
        window->SetSize(index);
        EXPECT_EQ(size(), letters);
    }
    window->TextBig();
    EXPECT_EQ(size(), 38);
}

// ---- what steps offer ----

class PopUpTriggers : public testing::Test {
protected:
    PopUpTriggers() {
        stage.SetScreen({1920, 1080});
        LanguageManager::ForgetForTests();
        stage.Load(R"(<object name="HtmlManager"><SideHtmlContentManager/></object>)");
        // Types are compared with their capitals: "knowmore" is not "knowMore", so "later"
        // competes with "tip" for the tip button. "deep" names both peek and anchor to show which
        // of them decides the icon.
        AddTexts("PopUpTriggers", R"(<t><trigger id="tip"><step>both</step><step>tips</step></trigger>
            <trigger id="later" type="knowmore"><step>tips</step></trigger><trigger id="deep" type="pedagogical:peek:anchor"><step>both</step></trigger>
            <trigger id="more" type="knowMore"><step>read</step></trigger></t>)");
        AddTexts("PopUpTriggersText", R"(<m><message id="tip"><language>[Title]calor à noite[/Title] {b}Text{/b}###b1###More</language></message>
            <message id="deep"><language>[SideImage]Exams/Images/EarthquakeWaves[/SideImage]Deep</language></message>
            <message id="more"><language>Read this</language></message></m>)");
    }
    void AddTexts(const char* kind, std::string_view xml) { stage.AddResource(Concat("Translation/", kind, ActiveSceneName(), ".xml"), xml); }
    void Select(const char* step) {
        PopUpTriggerManager::StepWasSelected(step);
        stage.Frame(2);
    }
    static SceneObject* OnScreen(const char* name) { return CanvasManager::GetOverlayCanvasGO()->FindWithInactive(name); }
    void ClickOn(const SceneObject* object) { stage.Click(object->Get<RectTransform>()->WorldRect().Center()); }
    // The first digit stands for the tip button, the second for the pedagogical one; a button that
    // was not made counts as hidden.
    static std::string Seen() {
        std::string seen;
        for (const char* name : {"PopUpTipBtn", "PopUpPedagogicalBtn"}) seen += OnScreen(name) && OnScreen(name)->IsActive() ? '1' : '0';
        return seen;
    }
    static std::vector<PopUpHandler*> Windows() { return CanvasManager::GetOverlayCanvasGO()->GetAllBelow<PopUpHandler>(); }
    Stage stage;
};

TEST_F(PopUpTriggers, HaveAButtonOfTheirKind) {
    const std::pair<const char*, const char*> cases[] = {{"both", "11"}, {"tips", "10"}, {"read", "00"}, {"both", "11"}, {"", "00"}, {"none", "00"}};
    for (const auto& [step, buttons] : cases) {
        Select(step);
        EXPECT_EQ(Seen(), buttons) << step;
    }
    // The last case selected "none", so the button is hidden and a simulated click must open
    // nothing.
    PopUpTriggerManager::SimulatePedagogicalClick();
    stage.Frame();
    EXPECT_TRUE(Windows().empty()) << "the step has none";
    Select("both");
    EXPECT_EQ(OnScreen("PopUpPedagogicalBtn")->Get<MOMenuButton>()->icon->GetSprite(), StyleManager::GetResource<Sprite>("AnchorBtn"));
    Select("read");
    EXPECT_FALSE(ContentMenu::KnowMoreContentIsEmpty());
}

TEST_F(PopUpTriggers, OpenAWindowWithTitleAndPicture) {
    Select("both");
    for (int i = 0; i < 2; ++i) ClickOn(OnScreen("PopUpTipBtn"));  // a double click
    stage.Run(0.3f);
    ASSERT_EQ(Windows().size(), 1u);
    const PopUpHandler* tip = Windows()[0];
    EXPECT_EQ(tip->topTitle->Text(), "CALOR À NOITE");
    EXPECT_EQ(tip->currentText->texts.size(), 2u);
    // The blank between the title and the first word is gone too, and the braces have become tags.
    EXPECT_EQ(tip->currentText->texts[0]->Text(), "<b>Text</b>");
    EXPECT_FALSE(tip->sideImageGO->IsActive());

    PopUpTriggerManager::SimulatePedagogicalClick();
    stage.Run(0.3f);
    ASSERT_EQ(Windows().size(), 2u);
    EXPECT_TRUE(Windows()[1]->sideImageGO->IsActive());
    Select("none");
    EXPECT_EQ(Windows().size(), 2u) << "they stay until the learner closes them";
    ClickOn(Windows()[1]->okButton->object);
    stage.Run(0.3f);
    ASSERT_EQ(Windows().size(), 1u);
    ClickOn(Windows()[0]->backButton->object);
    stage.Frame(2);
    EXPECT_TRUE(Windows().empty());
    // Both windows were closed by their own buttons, which does not take them off the manager's
    // list, so this call has to get past two dead entries.
    PopUpTriggerManager::HidePopUp();
}

// Their steps, texts and exams exist.
TEST_F(PopUpTriggers, OfTheShippedLessonLeadSomewhere) {
    stage.AddResource("scenes/InsideTheEarth.xml", "<scene/>");
    LoadScene("InsideTheEarth");
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "InsideTheEarth"; }));
    const auto tracks = ReadTracksFile(FindAsset<TextAsset>("Tracks/DefaultSDs")->text);
    Track* track = tracks.Find("default_InsideTheEarth");
    for (const char* kind : {"PopUpTriggers", "ExamTriggers"}) {
        const auto triggers = ReadStepTriggers(kind);
        EXPECT_FALSE(triggers.empty());
        for (const StepTrigger& trigger : triggers) {
            for (const std::string& step : trigger.steps) EXPECT_TRUE(track->SelectStep(step, false)) << step;
            if (kind == std::string("ExamTriggers")) {
                EXPECT_TRUE(HasResource<TextAsset>("Exams/" + trigger.id));
                continue;
            }
            // With the empty string already inside, the set reaches four only if the three
            // languages give texts that are neither empty nor alike.
            std::set<std::string> texts{""};
            for (const char* language : {"en", "pt-BR", "es"}) {
                QelTranslator::language = language;
                texts.insert(LanguageManager::GetMessage("PopUpTriggersTextInsideTheEarth", trigger.id, "Translation"));
            }
            EXPECT_EQ(texts.size(), 4u) << trigger.id;
        }
    }
    // The language is static, so it is put back for the tests that follow.
    QelTranslator::language = "en";
}

TEST_F(PopUpTriggers, BringNoSidePanelIntoScenesWithoutThem) {
    // This has to come before the first Select, which creates the manager and makes it read the
    // triggers. Finding none, it never asks the side panel for a place to put buttons.
    AddTexts("PopUpTriggers", "<none/>");
    Select("both");
    EXPECT_FALSE(ContentMenu::HasInstance());
}
