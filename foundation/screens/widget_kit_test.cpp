/*
 * Loads the WidgetKit scene and works it as a person would, finding buttons by their captions and
 * sending input to the middle of what is on the screen. What comes back is read from the answer
 * fields of the kit or from the widgets themselves. The helpers for clicks, taps and pages let
 * three frames pass after the input, so that whatever it opened is laid out before the next step.
 * Strokes and key presses do not wait, so tests add frames or time themselves.
 */
#include "foundation/screens/widget_kit.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/interface_changes.h"
#include "engine/ui/toggle.h"
#include "foundation/screens/color_picker.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/image_viewer.h"
#include "foundation/screens/list_picker.h"
#include "foundation/widgets/color_controls.h"
#include "foundation/widgets/nested_scroll.h"

// The scene as a person uses it: by mouse, by touch and by keyboard.
class WidgetKitTest : public testing::Test {
protected:
    WidgetKitTest() {
        stage.SetScreen({1920, 1080});
        LoadScene("WidgetKit");
        // The assignment is meant: the stage runs until the component is found, and kit then
        // points to it.
        stage.RunUntil([&] { return (kit = FindComponent<WidgetKit>()); });
        stage.Frame(3);
    }
    static Vec2 MiddleOf(const SceneObject* object) { return object->Get<RectTransform>()->WorldRect().Center(); }
    static Vec2 MiddleOf(const Component* component) { return MiddleOf(component->object); }

    // A button that can be seen, by what is written on it.
    static Button* Written(const std::string& text) {
        // The first match counts, so a caption should be unique among the buttons that can be
        // found at that moment.
        for (Button* button : FindComponents<Button>()) {
            if (button->CaptionText() == text) return button;
        }
        ADD_FAILURE() << "nobody reads " << text;
        return nullptr;
    }
    void Click(const std::string& text) {
        stage.Click(MiddleOf(Written(text)));
        stage.Frame(3);
    }
    void Tap(Vec2 at) {
        stage.EndTouch(stage.StartTouch(at));
        stage.Frame(3);
    }
    // Clicks the chip with this caption. If there is none, nothing is clicked, and the check at
    // the end reports a page that is not open.
    void OpenPage(const std::string& name) {
        for (Toggle* chip : FindComponents<Toggle>()) {
            if (chip->CaptionText() == name) stage.Click(MiddleOf(chip));
        }
        stage.Frame(3);
        EXPECT_TRUE(FindObject("Pages")->Child(name)->IsActive()) << name;
    }
    void Stroke(Vec2 from, Vec2 to) {
        const int finger = stage.StartTouch(from);
        // Moves in eight equal steps instead of one jump: a stroke by (-120, -10) advances by
        // (-15, -1.25) each time.
        for (int i = 1; i <= 8; ++i) stage.MoveTouch(finger, from + (to - from) * float(i) / 8.f);
        stage.EndTouch(finger);
    }
    Stage stage;
    WidgetKit* kit = nullptr;
};

TEST_F(WidgetKitTest, DialogsAnswerToMouseAndKeyboard) {
    Click("Ask");
    stage.PressKey(Key::Escape);
    stage.Frame();
    EXPECT_EQ(kit->dialogAnswer->Text(), "You stay.");
    EXPECT_FALSE(FindComponent<QelUIMessageHandler>());
    // Focus goes back to the button that opened the dialog; the Enter that follows relies on it to
    // open the question again.
    EXPECT_EQ(FocusedObject(), Written("Ask")->object);

    stage.PressKey(Key::Enter);  // the button has the focus again
    stage.Frame(2);
    // The question opens with the focus on the answer that changes nothing.
    EXPECT_EQ(FocusedObject(), Written("Stay")->object);
    for (int i = 0; i < 2; ++i) stage.PressKey(Key::Tab);  // the first one shows who has the focus
    stage.PressKey(Key::Enter);
    EXPECT_EQ(kit->dialogAnswer->Text(), "You leave.");

    Click("Tell me first");
    stage.Click(MiddleOf(Written("Ask")));  // covered
    // The alert covers the page, so the click on Ask opened no second dialog.
    EXPECT_EQ(FindComponents<QelUIMessageHandler>().size(), 1u);
    stage.PressKey(Key::Escape);  // also after a click beside it
    stage.Frame();
    EXPECT_FALSE(FindComponent<QelUIMessageHandler>());
    Click("Save the picture");
    EXPECT_TRUE(FindComponent<QelUIMessageHandler>());
    // Somewhat longer than the default time of a message, which closes without a click.
    stage.Run(3.2f);
    EXPECT_FALSE(FindComponent<QelUIMessageHandler>());
}

TEST_F(WidgetKitTest, PickersAnswerToTouch) {
    OpenPage("Pickers");
    Tap(MiddleOf(Written("Choose one of three")));
    Tap(MiddleOf(FindObject("Selector_Mars")));
    EXPECT_EQ(kit->itemAnswer->Text(), "Mars");

    const Color before = kit->colorAnswer->GetColor();
    Tap(MiddleOf(Written("Choose a colour")));
    auto* picker = FindComponent<QelColorPicker>();
    Tap(MiddleOf(picker->presetButtons[6]));
    // A preset recolors the image at once, before anything is accepted.
    EXPECT_NE(kit->colorAnswer->GetColor(), before);
    Tap(MiddleOf(picker->closeBtn));
    // The close button counts as not accepted, so the color from before the picker comes back.
    EXPECT_EQ(kit->colorAnswer->GetColor(), before);

    Tap(MiddleOf(Written("Open the palette")));
    Tap(MiddleOf(FindObject("ColorBtn Green")));
    EXPECT_EQ(kit->paletteAnswer->GetColor(), Color::FromBytes(0x3F, 0xA3, 0x6B));
    const auto* grid = FindObject("ColorPickerButtons")->Get<RectTransform>();
    // Five square cells across and two down: a grid 500 wide has to be 200 high.
    EXPECT_NEAR(grid->Height(), grid->Width() / 5 * 2, 0.01f);
    Tap(MiddleOf(FindObject("OKBtn")));
    EXPECT_FALSE(FindComponent<UIColorPicker>());
}

TEST_F(WidgetKitTest, ThePictureAndItsMapMoveEachOther) {
    OpenPage("Pictures");
    Click("Open the picture");
    ASSERT_TRUE(FindComponent<ImageViewer>());
    ViewerMinimap& map = *FindComponent<ImageViewer>()->minimap;
    // The anchors of the preview area give the visible part of the picture as fractions, from 0 to
    // 1 on both axes.
    const auto frame = [&] { return Rect{map.previewArea->AnchorMin(), map.previewArea->AnchorMax()}; };
    EXPECT_LT(Distance(frame().min, {0, 0}) + Distance(frame().max, {1, 1}), 1e-4f);  // all is seen

    map.slider->SetValue(5);  // twice as large
    stage.Frame(6);
    // At twice the size half of each axis is visible. Centered, that is 0.5 less and plus 0.25, so
    // 0.25 to 0.75.
    EXPECT_LT(Distance(frame().min, {0.25f, 0.25f}) + Distance(frame().max, {0.75f, 0.75f}), 1e-3f);
    EXPECT_LT(Distance(map.macroScrollRect->Position(), {0.5f, 0.5f}), 1e-3f);

    const Vec2 grip = MiddleOf(map.previewArea);
    stage.Press(grip);
    // Farther than the map has room for, so the view stops at the right edge, 1, while its height
    // stays at 0.5.
    stage.MovePointer(grip + Vec2(500, 0));
    stage.Frame(2);
    EXPECT_LT(Distance(map.macroScrollRect->Position(), {1, 0.5f}), 1e-3f);
    stage.Release();
    stage.Frame(6);
    stage.Drag({900, 500}, {1300, 500});  // the picture itself
    // At the right edge the frame began at 0.5. Dragging the picture to the right uncovers what
    // lies to the left, so the frame moves back from there.
    EXPECT_LT(frame().min.x, 0.45f);
    EXPECT_GT(frame().min.x, 0.2f);

    stage.PressKey(Key::Escape);
    EXPECT_FALSE(FindComponent<ImageViewer>());
    // The same minimap is used on after closing, so the viewer has to be kept and opened again
    // rather than made anew. Zoom and position must start over.
    ImageViewer::SetSprite(std::string("samples/Planets"));  // a new picture begins anew
    stage.Frame(3);
    EXPECT_EQ(map.slider->Value(), 0);
    EXPECT_LT(Distance(frame().max, {1, 1}), 1e-4f);
    const auto pictureSize = [&] { return map.macroImage->Get<RectTransform>()->WorldRect().Size(); };
    const Vec2 size = pictureSize();
    stage.SetScreen({1080, 1920});
    stage.Frame(3);
    // Upright, the picture is fitted to the width of 1080; turned back, it must regain the size it
    // had.
    EXPECT_NEAR(pictureSize().x, 1080, 1);
    stage.SetScreen({1920, 1080});
    stage.Frame(3);
    EXPECT_LT(Distance(pictureSize(), size), 1);
    ImageViewer::SetSprite(std::string("samples/Nothing"));
    EXPECT_TRUE(stage.Logged("Path Nothing is returning null on ZorResources..."));
}

TEST_F(WidgetKitTest, ViewsScrollByTouch) {
    OpenPage("Scrolling");
    auto* row = FindComponent<NestedScrollRect>();
    const Vec2 at = MiddleOf(row);
    // Mostly sideways, so the row moves on by one of its three steps. The time that follows lets
    // it come to rest at 1/3.
    Stroke(at, at - Vec2(120, 10));
    stage.Run(0.7f);
    EXPECT_NEAR(row->Get<ScrollView>()->HorizontalPosition(), 1 / 3.f, 1e-3f);
    // Begins on the row but runs mostly up, so the row must stay where it is.
    Stroke(at, at + Vec2(10, 300));
    stage.Run(0.7f);
    EXPECT_NEAR(row->Get<ScrollView>()->HorizontalPosition(), 1 / 3.f, 1e-3f);

    // A growing y points upwards here, so +150 is read as Up.
    Stroke(MiddleOf(kit->swipes), MiddleOf(kit->swipes) + Vec2(0, 150));
    EXPECT_EQ(kit->swipeAnswer->Text(), "Up");
}

TEST_F(WidgetKitTest, NothingIsDrawnAnewWhileNobodyDoesAnything) {
    for (const char* page : {"Dialogs", "Pickers", "Pictures", "Scrolling", "Layout", "Values"}) {
        OpenPage(page);
        // Lets anything that moves when a page opens come to rest first; after that, half a second
        // without input must not change the count. A widget that writes its state anew in every
        // frame would show up here.
        stage.Run(1);
        const unsigned before = InterfaceChangeCount();
        stage.Run(0.5f);
        EXPECT_EQ(InterfaceChangeCount(), before) << page;
    }
}
