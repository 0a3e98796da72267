/*
 * Plays the screen helpers on a simulated stage: dialogs, scene loading behind a loading screen,
 * the language picker, the translator on a running screen and the scaling of a canvas. The fixture
 * supplies a landscape screen and a root canvas; a test registers small XML templates before it
 * calls the code that looks them up. Tests move time themselves through the stage, so a delay can
 * be checked just before and just after its end. The translator is static state that outlives a
 * stage, so a test that depends on it makes it forget first.
 */
#include <gtest/gtest.h>

#include "engine/core/paths.h"
#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"
#include "foundation/text/translator.h"
#include "foundation/widgets/button_behaviors.h"

class ScreensTest : public testing::Test {
protected:
    ScreensTest() {
        stage.SetScreen({1920, 1080});
        // QelMCManager makes this object the parent of what the helpers show, so tests look for
        // dialogs and loading screens among the children of root.
        root = stage.Load("<object name=\"Root\" rect=\"fill\"><Canvas/><QelMCManager/></object>");
        // The clicker in the template has -1 seconds, so the countdown comes from the time given
        // to CreateMessage. Ok closes the dialog through its own onClick, apart from the listener
        // of the caller.
        stage.AddResource("TestDialog.xml", R"(<template><object name="Dialog" rect="center" active="false">
            <QelUIMessageHandler message="Text" mainButton="Ok" autoClickers="Ok"/>
            <object name="Text"><RichLabel/></object>
            <object name="Ok"><Button onClick="..:QelUIMessageHandler.DestroySelf"/><AutoclickButtonAfterSeconds secondsBeforeClick="-1"/></object>
            </object></template>)");
    }
    Stage stage;
    SceneObject* root;
};

TEST_F(ScreensTest, ADialogShowsItsTextAndClosesItself) {
    int clicks = 0;
    const auto click = Callback<>(stage.Owner(), [&] { ++clicks; });
    // Held in a Ref, which reads as empty once the object is destroyed; the check after the
    // countdown relies on that.
    Ref<SceneObject> dialog = QelUIMessageHandler::CreateMessage("TestDialog", "t", "Hello", "ok", "", click, {}, 3);
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->Parent(), root);
    EXPECT_EQ(dialog->GetBelow<RichLabel>()->Text(), "Hello");
    TheClock().timeScale = 0;  // real time counts
    stage.Run(2.9f);
    EXPECT_EQ(clicks, 0);
    stage.Run(0.2f);
    // The clock is shared, so its scale is put back before anything else runs.
    TheClock().timeScale = 1;
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(dialog);

    // A prefab without a message handler is still shown. One that is not found gives nullptr and
    // an entry in the log.
    stage.AddResource("Bare.xml", "<object name=\"Bare\" rect=\"fill\"/>");
    EXPECT_TRUE(QelUIMessageHandler::CreateMessage("Bare", "t", "Hello", "", "")) << "shown as it is";
    EXPECT_EQ(QelUIMessageHandler::CreateMessage("None", "", "", "", ""), nullptr);
    EXPECT_TRUE(stage.Logged("Could not show message, the prefab None was not found"));
}

// The loading screen comes up before the scene is looked for, so a failed load has to take it away
// again.
TEST_F(ScreensTest, ASceneThatDoesNotExistLeavesTheScreenUsable) {
    stage.AddResource("Wait.xml", "<template><object name=\"Wait\" rect=\"fill\"/></template>");
    auto* loader = stage.Load<QelSceneManager>("<object><QelSceneManager loadingScreen=\"template:Wait\"/></object>");
    loader->LoadScene("Nowhere");
    stage.Frame();
    EXPECT_TRUE(root->Child("Wait"));
    // Longer than the default loadingScreenWarmup of 0.5 seconds, so the load has been tried by
    // now.
    stage.Run(0.7f);
    EXPECT_TRUE(stage.Logged("no scene Nowhere"));
    EXPECT_FALSE(root->Child("Wait"));
}

TEST_F(ScreensTest, AnAbandonedLoadTakesItsLoadingScreenAlong) {
    stage.AddResource("Wait.xml", "<template><object name=\"Wait\" rect=\"fill\"/></template>");
    stage.AddResource("scenes/Next.xml", "<scene><object name=\"NextRoot\"/></scene>");
    auto* loader = stage.Load<QelSceneManager>("<object><QelSceneManager loadingScreen=\"template:Wait\"/></object>");
    loader->LoadScene("Next");
    // One frame is well inside the warmup of 0.5 seconds, so the load of Next still waits and can
    // be given up by the following call.
    stage.Frame();
    loader->LoadScene("Nowhere");
    stage.Run(1);
    EXPECT_TRUE(stage.Logged("no scene Nowhere"));
    // Neither the screen of the load given up nor that of the failed one may stay behind.
    EXPECT_FALSE(root->Child("Wait"));

    // As a lesson's scene may have one.
    auto* own = stage.Load("<scene><object name=\"Own\"/><object><QelSceneManager loadingScreen=\"/Own\"/></object></scene>");
    // The first manager remains the one to ask, but it takes over the loading screen of a manager
    // that arrives later.
    EXPECT_EQ(loader->GetLoadingScreen("Next"), own);
    // Destroyed at once, so that the borrowed screen has gone when a manager without a screen of
    // its own arrives. The loader then falls back to the template it began with.
    own->DestroyNow();
    stage.Load("<object><QelSceneManager/></object>");
    ASSERT_TRUE(loader->GetLoadingScreen("Next"));
    EXPECT_EQ(loader->GetLoadingScreen("Next")->Name(), "Wait");
}

// Both entries are named X, so the name finds the later one, b, while index 4 matches a alone. Y
// matches no entry, and without a default loading screen the answer is nullptr.
TEST_F(ScreensTest, TheLastMatchingLoadingScreenCounts) {
    QelSceneManager manager;
    Ref<SceneObject> a = SceneObject::Create("a"), b = SceneObject::Create("b");
    manager.overrideLoadingScreens = {{"X", 4, a}, {"X", 5, b}};
    EXPECT_EQ(manager.GetLoadingScreen("X"), b);
    EXPECT_EQ(manager.GetLoadingScreen(4), a);
    EXPECT_EQ(manager.GetLoadingScreen("Y"), nullptr);
}

TEST_F(ScreensTest, ThePickerListsLanguagesAndTellsTheChoice) {
    QelTranslator::ForgetForTests();
    QelTranslator::Initialize();
    // Set after Initialize, so that the test does not depend on the language chosen there.
    QelTranslator::language = "en";
    // Entry is an inactive pattern: the picker makes one entry from it for each language and names
    // it Selector_ followed by the code.
    stage.AddResource("LanguageSelector.xml", R"(<template><object name="Picker" rect="fill">
        <QelLanguageSelectorGUIHandler languageSelectorBtnPrefab="Entry"/>
        <object name="Entry" active="false"><Button/>
            <object name="LanguageCode"><RichLabel/></object><object name="Separator"><Image/></object></object>
        </object></template>)");
    std::string chosen;
    auto* picker = QelLanguageSelectorGUIHandler::CreateSelectionGO(
        Callback<const std::string&>(stage.Owner(), [&](const std::string& code) { chosen = code; }),
        std::vector<std::string>{"en", "pt-BR"});
    ASSERT_TRUE(picker);
    SceneObject* english = picker->object->Child("Selector_en");
    SceneObject* portuguese = picker->object->Child("Selector_pt-BR");
    // The language in use is listed but cannot be chosen again.
    EXPECT_FALSE(english->Get<Button>()->Interactable());
    // The separator stands between entries, so of two entries the first shows it and the last does
    // not.
    EXPECT_TRUE(english->Child("Separator")->IsActiveSelf());
    EXPECT_FALSE(portuguese->Child("Separator")->IsActiveSelf());
    EXPECT_EQ(portuguese->GetBelow<RichLabel>()->Text(), "[pt-BR]");
    portuguese->Get<Button>()->Click();
    EXPECT_EQ(chosen, "pt-BR");
    // No frame has run since the click, so the picker is only marked for destruction and can still
    // be asked.
    EXPECT_TRUE(picker->IsDoomed());
}

// Uses the templates that come with the app instead of the small one of the fixture, and keeps all
// five dialogs open side by side.
TEST_F(ScreensTest, ShippedDialogsShowTheirTextsAndCloseByThemselves) {
    int yes = 0, no = 0;
    const auto onYes = Callback<>(stage.Owner(), [&] { ++yes; }), onNo = Callback<>(stage.Owner(), [&] { ++no; });
    const std::string text = "Text";
    // Reached by index below: 0 is the question, 1 and 2 are the alerts, 3 is the error and 4 the
    // message that closes after 3 seconds.
    const std::vector<Ref<SceneObject>> dialogs{
        QelUIMessageHandler::ShowYesNoDialogue("Title", text, "Yes", "No", onYes, onNo),
        QelUIMessageHandler::ShowSimpleAlert(text, "Ok"),
        QelUIMessageHandler::ShowSimpleAlert(text, "Ok", "", -1, true),
        QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", "Title", text, "Ok", "", onYes),
        QelUIMessageHandler::ShowSimpleMessage(text, "", 3),
    };
    // Just short of the 3 seconds of the last dialog, so all five must still be there to show
    // their texts.
    stage.Run(2.9f);
    for (const auto& dialog : dialogs) {
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->GetBelow<QelUIMessageHandler>()->message->Text(), text) << dialog->Name();
    }
    stage.Run(0.2f);
    EXPECT_FALSE(dialogs[4]) << "its time is over";

    dialogs[3]->Get<QelUIMessageHandler>()->mainButton->Click();
    // With several dialogs open, the focus decides which one gets the key. Escape answers No even
    // though the main button has the focus, so the single yes counted below comes from the error
    // dialog.
    SetFocus(dialogs[0]->Get<QelUIMessageHandler>()->mainButton->object);
    stage.PressKey(Key::Escape);
    EXPECT_EQ(yes, 1);
    EXPECT_EQ(no, 1);
    EXPECT_FALSE(dialogs[0] || dialogs[3]);
    EXPECT_TRUE(dialogs[1] && dialogs[2]) << "never by themselves";
}

TEST_F(ScreensTest, TheDebugLineIsMadeOnceAndAgainWhenItHasGone) {
    QelUIMessageHandler::ShowOrUpdateDebugMessageOnScreen("one", -1);
    QelUIMessageHandler::ShowOrUpdateDebugMessageOnScreen("two", -1);
    EXPECT_EQ(root->ChildCount(), 1);
    EXPECT_EQ(QelUIMessageHandler::GetDebugMessageOnScreen(), "two");
    // Destroy does not remove the line at once. The next call must notice that it is doomed and
    // make a new one instead of writing to it; after the frame one child is left, and it reads
    // three.
    root->Child(0)->Destroy();
    QelUIMessageHandler::ShowOrUpdateDebugMessageOnScreen("three", -1);
    stage.Frame();
    EXPECT_EQ(root->ChildCount(), 1);
    EXPECT_EQ(QelUIMessageHandler::GetDebugMessageOnScreen(), "three");
}

// The dialog is as high as its text prefers plus 120, but at most 450.
TEST_F(ScreensTest, ADialogGrowsWithItsMessageUpToALimit) {
    auto* adjuster = stage.Load<MessageHandlerPopupSizeAdjuster>(R"(<object rect="center" size="400 10">
        <MessageHandlerPopupSizeAdjuster mainText="Text"/><object name="Text" size="400 10"><RichLabel/></object></object>)");
    // The adjuster works during a frame, so one has to pass between setting the text and reading
    // the height.
    const auto heightWith = [&](int lines) {
        std::string text;
        for (int i = 0; i < lines; ++i) text += "line\n";
        adjuster->mainText->SetText(text);
        stage.Frame();
        return adjuster->Get<RectTransform>()->Height();
    };
    const float low = heightWith(2);
    EXPECT_EQ(low, adjuster->mainText->PreferredHeight() + 120);
    EXPECT_EQ(heightWith(40), 450);
    // The limit holds for the dialog alone: the text object keeps the full height of its 40 lines.
    EXPECT_EQ(adjuster->mainText->Get<RectTransform>()->Height(), adjuster->mainText->PreferredHeight());
}

// Sixty sentences need more room than the dialog has. The panel has to stay between 0 and 1080,
// and the rest is reached by scrolling, so the content is higher than its view.
TEST_F(ScreensTest, ALongMessageScrollsInsideItsDialog) {
    std::string text;
    for (int i = 0; i < 60; ++i) text += "A sentence that takes some room. ";
    SceneObject* dialog = QelUIMessageHandler::ShowYesNoDialogue("Title", text, "Yes", "No", {});
    // Gives the layout some frames to settle before anything is measured.
    stage.Frame(3);
    const Rect panel = static_cast<RectTransform*>(dialog->Child("Panel")->transform)->WorldRect();
    EXPECT_GT(panel.min.y, 0);
    EXPECT_LT(panel.max.y, 1080);
    auto* view = dialog->GetBelow<ScrollView>();
    EXPECT_GT(view->content->Height(), view->Get<RectTransform>()->Height());
}

TEST_F(ScreensTest, ASceneCanBringTheLanguageButton) {
    QelTranslator::ForgetForTests();
    stage.Load(R"(<scene><object><QelTranslator addChangeButtonToScene="true" availableLanguagesOverride="en;es"/></object>
        <object name="Screen" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
    stage.Frame(2);
    SceneObject* screen = FindObject("Screen");
    SceneObject* button = screen->Child("LanguagePicker");
    ASSERT_TRUE(button);
    // A new child goes to the end, in front of the button, so the button has to move back to the
    // last place in the following frames.
    SceneObject::Create("Later", screen);
    stage.Frame(3);
    EXPECT_EQ(screen->Child(screen->ChildCount() - 1), button) << "it stays on top while the screen is built";
    button->Get<Button>()->Click();
    // The picker offers the languages of availableLanguagesOverride, en and es, and no others.
    EXPECT_TRUE(FindObject("Selector_es"));
    EXPECT_FALSE(FindObject("Selector_pt-BR"));
    QelTranslator::ForgetForTests();
}

// What a learner does who opens the app in the wrong language.
TEST(Language, ChangesOnARunningScreenAndBack) {
    Stage stage;
    stage.SetScreen({1280, 720});
    QelTranslator::ForgetForTests();
    // Sets the starting language, so that a choice stored earlier does not decide the first check.
    SetPreference("UserSelectedLanguage", "en");
    stage.AddResource("scenes/Page.xml", R"(<scene><object name="OverlayCanvas" use="Style-Default/OverlayCanvas">
        <object name="Word"><Label/><LocalizeText termID="simpleDialogueClose"/></object>
        <object name="Missing"><Label/><LocalizeText termID="languageSetupDisplayEs"/></object>
        <object name="Language" use="ChangeLangButton"/></object></scene>)");
    // The managers are loaded apart from the page, as they have to go on working while the page is
    // replaced.
    stage.Load(R"(<object><ConfigurationHandler/><QelSceneManager loadingScreen="template:LoadingScreen"/>
        <object><QelTranslator preloadTranslationFiles="Terms/core"/></object></object>)");
    const auto open = LoadScene("Page");
    stage.RunUntil([&] { return open->IsDone(); });
    stage.Frame();
    const auto shown = [](const char* name) { return FindObject(name)->Get<Label>()->Text(); };
    EXPECT_EQ(shown("Word"), "Close");

    // Goes from English to Portuguese and back. The button is looked up in each round, because the
    // page may have been built anew since the last one.
    for (const auto& [code, word] : {std::pair("pt-BR", "Fechar"), std::pair("en", "Close")}) {
        FindObject("Language")->Get<Button>()->Click();
        Ref<SceneObject> entry = FindObject(Concat("Selector_", code));
        ASSERT_TRUE(entry);
        stage.Frame(3);
        EXPECT_FALSE(FindObject("Bar")) << "all languages fit";
        entry->Get<Button>()->Click();
        // Word can be missing for a while during the change, so it is looked for before its text
        // is read.
        EXPECT_TRUE(stage.RunUntil([&] { return FindObject("Word") && shown("Word") == word; })) << word;
        EXPECT_TRUE(stage.RunUntil([&] { return !FindObject("LoadingScreen"); }));
        EXPECT_EQ(shown("Missing"), "Español") << "no text of its own in this language";
        EXPECT_EQ(GetTextPreference("UserSelectedLanguage"), code);
    }
    stage.Logged("Got an error downloading");
    QelTranslator::ForgetForTests();
}

TEST_F(ScreensTest, TheCanvasScaleFollowsTheScreen) {
    auto* scaler = stage.Load<CanvasDynamicScaler>("<object rect=\"fill\"><Canvas/><CanvasScaler/><CanvasDynamicScaler/></object>");
    const struct { Int2 screen; float scale; } cases[] = {
        {{1080, 1920}, 1}, {{720, 1280}, 0.587f}, {{480, 800}, 0.38f}, {{1920, 1080}, 1}, {{1280, 720}, 0.66f}, {{2560, 1600}, 1.1f}, {{1000, 1000}, 0.406f}};
    for (const auto& c : cases) {
        stage.SetScreen(c.screen);
        // The scaler picks up the new screen size during a frame.
        stage.Frame();
        EXPECT_NEAR(scaler->Get<CanvasScaler>()->scaleFactor, c.scale, 0.001f) << c.screen.x << "x" << c.screen.y;
    }
}
