/*
 * Checks the message boxes on a stage: where texts and actions land, which alert replaces which,
 * and what happens when a canvas or template is not there. The fixture puts small templates under
 * a style of its own, so most tests don't depend on the shipped look. Boxes are found on the
 * overlay canvas by the name made from their first text, and clicked actions leave a letter in
 * noted.
 */
#include "foundation/screens/message_boxes.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/testing/stage.h"
#include "foundation/screens/canvas_manager.h"

class MessageBoxTest : public testing::Test {
protected:
    MessageBoxTest() {
        stage.SetScreen({1280, 720});
        // Set before the first box, as the manager takes the default style when it is made.
        UIMessager::defaultStyle = "Style-Own";
        stage.AddResource("Style-Own/UIMessageOk.xml", kBox);
        stage.AddResource("Style-Own/UIMessageAlert.xml", kBox);
        // "Remark" is the second label below "Ok" and so counts as a text, which makes two texts
        // and two buttons.
        stage.AddResource("Style-Own/UIMessageOkCancelBlock.xml", R"(<object name="Box" rect="fill"><UIMSimple/>
            <object name="Title"><Label/></object>
            <object name="Ok"><Button/><object name="Word"><Label/></object><object name="Remark"><Label/></object></object>
            <object name="No"><Button/><object name="Word"><Label/></object></object></object>)");
    }
    // The style is static and would carry over into other tests.
    ~MessageBoxTest() override { UIMessager::defaultStyle = "Style-Default"; }

    static SceneObject* Box(const char* name) { return CanvasManager::GetOverlayCanvasGO()->Child(name); }
    static std::string TextOf(SceneObject* box, const char* child) {
        return box->FindWithInactive(child)->GetBelowWithInactive<Label>()->Text();
    }
    Callback<> Note(char letter) {
        return Callback<>(stage.Owner(), [this, letter] { noted += letter; });
    }

    // One text and one button; "word" shows whether the button's label was left alone or
    // overwritten.
    static constexpr const char* kBox = R"(<object name="Box" rect="fill"><UIMSimple/>
        <object name="Text"><Label/></object><object name="Ok"><Button/><object name="Word"><Label text="word"/></object></object></object>)";
    Stage stage;
    std::string noted;
};

TEST_F(MessageBoxTest, TextsAndActionsFindTheirPlaces) {
    // The codes 0 to 3 go to Title, Remark, Ok and No in turn.
    UIMessager::ShowOkCancel("Title", "Text", "Yes", "No", Note('y'), Note('n'), true);
    Ref<SceneObject> box = Box("UIM_Title");
    ASSERT_TRUE(box);
    EXPECT_EQ(TextOf(box, "Title"), "Title");
    EXPECT_EQ(TextOf(box, "Remark"), "Text") << "a button's second label is a text";
    EXPECT_EQ(TextOf(box->Child("Ok"), "Word"), "Yes");
    EXPECT_EQ(TextOf(box->Child("No"), "Word"), "No");
    box->Child("Ok")->Get<Button>()->Click();
    // The reference to the box is empty only after the frame in which it is destroyed.
    stage.Frame();
    EXPECT_EQ(noted, "y");
    EXPECT_FALSE(box);
}

TEST_F(MessageBoxTest, AnActionEmptiesTheWordOfAnAlert) {
    UIMessager::ShowMessage("a", false);
    EXPECT_EQ(TextOf(Box("UIM_a"), "Word"), "Ok");
    // An alert passes one text only, so nothing refills the label that SetButton emptied.
    UIMessager::ShowAlert("b", Note('b'), false);
    EXPECT_EQ(TextOf(Box("UIM_b"), "Word"), "");
    UIMessager::ShowCustomMessage({}, {}, "UIMessageOk");
    EXPECT_TRUE(Box("UIMessage"));
}

TEST_F(MessageBoxTest, AnAlertReplacesOnlyTheLastOneThatAllowsIt) {
    // Not overridable, so it has to outlive both alerts that follow.
    UIMessager::ShowAlert("plain", false);
    UIMessager::ShowAlert("first", false, true);
    Ref<SceneObject> first = Box("UIM_first");
    UIMessager::ShowAlert("second", false, true);
    stage.Frame();
    EXPECT_FALSE(first);
    EXPECT_TRUE(Box("UIM_plain"));
    EXPECT_TRUE(Box("UIM_second"));
}

TEST_F(MessageBoxTest, TheNextBoxStandsOnTheCanvasThatIsThereByThen) {
    UIMessager::ShowMessage("a", false);
    // The manager stays but its canvas reference is now empty, so Instance has to fetch the new
    // canvas.
    CanvasManager::GetOverlayCanvasGO()->DestroyNow();
    UIMessager::ShowMessage("b", false);
    EXPECT_TRUE(Box("UIM_b"));
}

TEST_F(MessageBoxTest, ATemplateThatIsNoBoxLeavesNothingBehind) {
    stage.AddResource("Style-Own/Plain.xml", "<object name=\"Plain\" rect=\"fill\"/>");
    UIMessager::ShowCustomMessage({"x"}, {}, "Plain");
    EXPECT_TRUE(stage.Logged("Prefab does note contains UIMHolder... Style-Own"));
    UIMessager::ShowCustomMessage({"x"}, {}, "Missing");
    EXPECT_TRUE(stage.Logged("Path Missing is returning null"));
    UIMessager::shouldRegisterAlert = true;  // by an alert whose template is missing
    // The failed box must use up the mark set above.
    UIMessager::ShowCustomMessage({"x"}, {}, "Missing");
    EXPECT_TRUE(stage.Logged("Path Missing is returning null"));
    UIMessager::ShowMessage("stays", false);
    // Had the mark survived, "stays" would be the remembered alert and would be destroyed here.
    UIMessager::ShowAlert("new", false, true);
    stage.Frame();
    EXPECT_TRUE(Box("UIM_stays"));
    EXPECT_FALSE(Box("Plain"));
}

TEST_F(MessageBoxTest, ShippedBoxesWork) {
    UIMessager::SetStyle("Style-Default");
    for (const bool block : {false, true}) {
        UIMessager::ShowMessage("m", "Go", Note('m'), block);
        UIMessager::ShowAlert("a", Note('a'), block);
        UIMessager::ShowOkCancel("o", "text", "Yes", "No", Note('o'), Note('c'), block);
    }
    UIMessager::ShowCustomMessage({"field", "name", "version"}, {}, "UIMessageAboutPanel");
    SceneObject* canvas = CanvasManager::GetOverlayCanvasGO();
    // Three boxes, each with and without block, and the about panel.
    ASSERT_EQ(canvas->ChildCount(), 7);
    stage.Run(0.3f);
    for (SceneObject* box : canvas->Children()) {
        // Cutting the 4 characters of "UIM_" off the name leaves the first text.
        EXPECT_EQ(box->GetBelow<UIMSimple>()->texts[0]->Text(), box->Name().substr(4));
    }
    stage.PressKey(Key::Escape);  // closes the last one
    EXPECT_EQ(canvas->ChildCount(), 6);
    // Button 0 of the ok/cancel boxes is the ok button, so 'c' must not turn up in noted.
    for (SceneObject* box : canvas->Children()) box->GetBelow<UIMSimple>()->buttons[0].buttonHolder->Click();
    stage.Frame();
    EXPECT_EQ(canvas->ChildCount(), 0);
    // Sorted, so that the order of the clicks doesn't matter.
    std::ranges::sort(noted);
    EXPECT_EQ(noted, "aammoo");
}
