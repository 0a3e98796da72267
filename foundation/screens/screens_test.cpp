#include <gtest/gtest.h>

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
        root = stage.Load("<object name=\"Root\" rect=\"fill\"><Canvas/><QelMCManager/></object>");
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
    Ref<SceneObject> dialog = QelUIMessageHandler::CreateMessage("TestDialog", "t", "Hello", "ok", "", click, {}, 3);
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->Parent(), root);
    EXPECT_EQ(dialog->GetBelow<RichLabel>()->Text(), "Hello");
    TheClock().timeScale = 0;  // real time counts
    stage.Run(2.9f);
    EXPECT_EQ(clicks, 0);
    stage.Run(0.2f);
    TheClock().timeScale = 1;
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(dialog);

    EXPECT_EQ(QelUIMessageHandler::CreateMessage("None", "", "", "", ""), nullptr);
    EXPECT_TRUE(stage.Logged("Could not show message, the prefab None was not found"));
}

TEST_F(ScreensTest, ASceneThatDoesNotExistLeavesTheScreenUsable) {
    stage.AddResource("Wait.xml", "<template><object name=\"Wait\" rect=\"fill\"/></template>");
    auto* loader = stage.Load<QelSceneManager>("<object><QelSceneManager loadingScreen=\"template:Wait\"/></object>");
    loader->LoadScene("Nowhere");
    stage.Frame();
    EXPECT_TRUE(root->Child("Wait"));
    stage.Run(0.7f);
    EXPECT_TRUE(stage.Logged("no scene Nowhere"));
    EXPECT_FALSE(root->Child("Wait"));
}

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
    QelTranslator::language = "en";
    stage.AddResource("LanguageSelector.xml", R"(<template><object name="Picker" rect="fill">
        <QelLanguageSelectorGUIHandler languageSelectorBtnPrefab="Entry"/>
        <object name="Entry" active="false"><Button/>
            <object name="LanguageCode"><RichLabel/></object><object name="Separator"><Image/></object></object>
        </object></template>)");
    std::string chosen;
    auto* picker = QelLanguageSelectorGUIHandler::CreateSelectionGO(
        Callback<const std::string&>(stage.Owner(), [&](const std::string& code) { chosen = code; }), {"en", "pt-BR"});
    ASSERT_TRUE(picker);
    SceneObject* english = picker->object->Child("Selector_en");
    SceneObject* portuguese = picker->object->Child("Selector_pt-BR");
    EXPECT_FALSE(english->Get<Button>()->Interactable());
    EXPECT_TRUE(english->Child("Separator")->IsActiveSelf());
    EXPECT_FALSE(portuguese->Child("Separator")->IsActiveSelf());
    EXPECT_EQ(portuguese->GetBelow<RichLabel>()->Text(), "[pt-BR]");
    portuguese->Get<Button>()->Click();
    EXPECT_EQ(chosen, "pt-BR");
    EXPECT_TRUE(picker->IsDoomed());
}

TEST_F(ScreensTest, TheCanvasScaleFollowsTheScreen) {
    auto* scaler = stage.Load<CanvasDynamicScaler>("<object rect=\"fill\"><Canvas/><CanvasScaler/><CanvasDynamicScaler/></object>");
    const struct { Int2 screen; float scale; } cases[] = {
        {{1080, 1920}, 1}, {{720, 1280}, 0.587f}, {{480, 800}, 0.38f}, {{1920, 1080}, 1}, {{1280, 720}, 0.66f}, {{2560, 1600}, 1.1f}, {{1000, 1000}, 0.406f}};
    for (const auto& c : cases) {
        stage.SetScreen(c.screen);
        stage.Frame();
        EXPECT_NEAR(scaler->Get<CanvasScaler>()->scaleFactor, c.scale, 0.001f) << c.screen.x << "x" << c.screen.y;
    }
}
