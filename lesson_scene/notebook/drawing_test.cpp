/*
 * Drives the drawing panel through a simulated stage, with pointer, touches and keys, and checks
 * the resulting strokes, files and preferences. The fixture opens the panel for one lesson step
 * before each of its tests, on a screen of 1920 by 1080 pixels. Strokes hold points measured from
 * the middle of the screen, so the expected values subtract (960, 540) from pointer positions. A
 * last test calls the stroke geometry directly, without a stage.
 */
#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "engine/platform/preferences.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/elements/image_viewer.h"
#include "lesson_scene/notebook/drawing_gallery.h"
#include "lesson_scene/notebook/drawing_panel.h"

namespace {

// The panel as lessons open it, driven by the pointer.
struct Drawing : testing::Test {
    Stage stage;
    bool closed = false;
    // Members are set up in the order they are declared, and Open uses the stage and hands out a
    // callback that writes closed. Both must therefore stand above this line.
    QelAnnotationHandler* panel = Open();

    QelAnnotationHandler* Open() {
        stage.SetScreen({1920, 1080});
        stage.Load(R"(<object name="OverlayCanvas" use="Style-Default/OverlayCanvas"/>)");
        stage.Frame();
        EXPECT_TRUE(LessonScene::Get().OpenDrawing("Moon_2", {stage.Owner(), [this] { closed = true; }}));
        stage.Frame(2);
        return FindObject("QelMCAnnotationPanel")->Get<QelAnnotationHandler>();
    }
    QelAnnotationStrokeHandler* Stroke(size_t index) { return panel->drawnObjects[index]->Get<QelAnnotationStrokeHandler>(); }
    void Press(const char* tool) {
        SceneObject* object = FindObject(tool);
        stage.Click(object->transform->As<RectTransform>()->WorldRect().Center());
        stage.Frame();
    }
    // The last part must be the ID that Open passes to OpenDrawing, or the gallery tests would
    // look at another step's pictures.
    std::string Folder() { return PersistentFolder() + "/Annotations/Moon_2"; }
    void Keep(const char* name) { WriteBytes(Folder() + "/" + name, EncodePng(Picture(4, 3))); }
};

}  // namespace

TEST_F(Drawing, EachToolDrawsItsShape) {
    // The points between the ends lie on a straight line and are thinned out. The two that stay
    // become 4 and then 8.
    stage.Drag({600, 600}, {900, 600}, 30);
    EXPECT_EQ(Stroke(0)->points.size(), 8u) << "two ends, with two rounds of cut corners";
    EXPECT_EQ(Stroke(0)->points.front(), Vec2(600, 600) - Vec2(960, 540));
    stage.Click({700, 700});
    ASSERT_EQ(Stroke(1)->points.size(), 2u) << "a tap leaves a dot";
    EXPECT_FLOAT_EQ(Length(Stroke(1)->points[1] - Stroke(1)->points[0]), panel->width);

    // Two tools are pressed in a row without drawing, which the count of six at the end relies on:
    // line, dot, arrow, circle, square and text.
    Press("Line");
    Press("Arrow");
    stage.Drag({600, 400}, {800, 500});
    EXPECT_EQ(Stroke(2)->points.size(), 2u);
    EXPECT_EQ(Stroke(2)->object->ChildCount(), 1) << "the arrow's head";
    Press("Circle");
    stage.Drag({600, 400}, {800, 500});
    EXPECT_EQ(Stroke(3)->points.size(), 34u);
    Press("Square");
    stage.Drag({600, 400}, {800, 500});
    // The third point of the square is the corner where the drag ended.
    EXPECT_EQ(Stroke(4)->points[2], Vec2(800, 500) - Vec2(960, 540));
    Press("Text");
    stage.Click({900, 800});
    stage.Type("Sea of Rains");
    EXPECT_EQ(panel->drawnObjects[5]->GetBelow<InputField>()->Text(), "Sea of Rains");
    EXPECT_EQ(panel->drawnObjects.size(), 6u) << "the tools themselves draw nothing";
}

TEST_F(Drawing, UndoneLinesComeBackUntilSomethingNewIsDrawn) {
    for (float y : {500.f, 600.f, 700.f}) stage.Drag({600, y}, {900, y});
    panel->Undo();
    panel->Undo();
    EXPECT_TRUE(panel->undoBtn->Interactable());
    panel->Redo();
    EXPECT_TRUE(panel->drawnObjects[1]->IsActive());
    // One of three lines is left now. The next drag discards the two undone ones, so the panel
    // holds two objects and has nothing to redo.
    panel->Undo();
    stage.Drag({600, 800}, {900, 800});
    EXPECT_EQ(panel->drawnObjects.size(), 2u);
    EXPECT_FALSE(panel->redoBtn->Interactable());
    // One more undo than there are lines: the extra one must do no harm, and the single redo after
    // it must bring back the first line.
    for (int i = 0; i < 3; ++i) panel->Undo();
    EXPECT_FALSE(panel->undoBtn->Interactable());
    panel->Redo();
    EXPECT_TRUE(panel->drawnObjects[0]->IsActive());
    panel->DestroySelf();
    EXPECT_TRUE(closed);
}

TEST_F(Drawing, OnlyOneFingerDraws) {
    const int finger = stage.StartTouch({600, 600});
    stage.MoveTouch(finger, {700, 600});
    // A second touch lands and moves while the first is still down. It must neither start a line
    // nor add its points to the finger's, which ends at its own last position.
    const int palm = stage.StartTouch({1200, 400});
    stage.MoveTouch(palm, {1300, 500});
    stage.MoveTouch(finger, {800, 600});
    stage.EndTouch(palm);
    EXPECT_EQ(panel->drawnObjects.size(), 1u);
    EXPECT_EQ(Stroke(0)->points.back(), Vec2(800, 600) - Vec2(960, 540));
    stage.EndTouch(finger);
    stage.Click({1200, 400});
    EXPECT_EQ(panel->drawnObjects.size(), 2u);
}

TEST_F(Drawing, WordsAreAsWideAsTheirTextAndDoNotStopOtherTools) {
    Press("Text");
    stage.Click({900, 800});  // and nothing is written
    // This starts close to the right edge, with 120 pixels left, while the words need more than
    // 300. The field has to move to the left to stay on the screen.
    stage.Click({1800, 700});
    stage.Type("A long remark at the edge");
    stage.PressKey(Key::Enter);
    ASSERT_EQ(panel->drawnObjects.size(), 1u);
    const Rect words = panel->drawnObjects[0]->transform->As<RectTransform>()->WorldRect();
    EXPECT_GT(words.Size().x, 300);
    EXPECT_LE(words.max.x, 1920);
    EXPECT_EQ(FocusedObject(), panel->object);

    Press("Line");
    // The drag starts in the middle of the words, so it fails if the text field takes the pointer
    // from the line tool.
    stage.Drag(words.Center(), words.Center() + Vec2(-300, -200));
    EXPECT_EQ(panel->drawnObjects.size(), 2u);
    stage.PressKey(Key::Z, false, true);
    EXPECT_FALSE(panel->drawnObjects[1]->IsActive());
    stage.PressKey(Key::Y, false, true);
    EXPECT_TRUE(panel->drawnObjects[1]->IsActive());
}

TEST_F(Drawing, EscapeDropsNothingAndTimeStandsStillMeanwhile) {
    EXPECT_EQ(TheClock().timeScale, 0);
    Press("Text");
    stage.Click({900, 800});
    stage.Type("Sea of Rains");
    // Something is drawn, so even repeated presses must leave the panel open. Once the text is
    // undone, a single press closes it.
    for (int i = 0; i < 3; ++i) stage.PressKey(Key::Escape);
    EXPECT_FALSE(closed);
    EXPECT_EQ(panel->drawnObjects[0]->GetBelow<InputField>()->Text(), "Sea of Rains");
    panel->Undo();
    stage.PressKey(Key::Escape);
    EXPECT_TRUE(closed);
    stage.Frame();
    EXPECT_EQ(TheClock().timeScale, 1);
}

TEST_F(Drawing, LinesAreAsThickOnEveryScreen) {
    stage.SetScreen({1080, 2160});
    // The dot's two ends are one thickness apart, which makes a ribbon as long as it is wide.
    stage.Click({500, 1500});
    EXPECT_FLOAT_EQ(Stroke(0)->thickness, 2 * panel->width) << "a unit has two pixels";
    EXPECT_FLOAT_EQ(Length(Stroke(0)->points[1] - Stroke(0)->points[0]), Stroke(0)->thickness) << "the dot is square";
}

TEST_F(Drawing, KeysMoveAPenAndPutItDown) {
    SetFocus(FindObject("Pen"), true);
    stage.PressKey(Key::Right);
    EXPECT_TRUE(panel->drawnObjects.empty()) << "it is still up";
    stage.PressKey(Key::Enter);
    // The pen went one step of 12 to the right while it was up, so the line starts at (12, 0).
    // Five steps up while it is down end at (12, 60), and the move after the second Enter adds
    // nothing.
    for (int i = 0; i < 5; ++i) stage.PressKey(Key::Up);
    stage.PressKey(Key::Enter);
    stage.PressKey(Key::Left);
    ASSERT_EQ(panel->drawnObjects.size(), 1u);
    EXPECT_EQ(Stroke(0)->points.front(), Vec2(12, 0));
    EXPECT_EQ(Stroke(0)->points.back(), Vec2(12, 60));

    panel->drawMode = QelAnnotationHandler::Circle;
    stage.PressKey(Key::Enter);
    stage.PressKey(Key::Down);
    // Tab takes the focus away with the pen still down. That has to lift it and finish the circle.
    stage.PressKey(Key::Tab);
    EXPECT_NE(FocusedObject(), FindObject("Pen"));
    EXPECT_EQ(Stroke(1)->points.size(), 34u);
    stage.Drag({600, 600}, {900, 600}, 30);
    EXPECT_EQ(panel->drawnObjects.size(), 3u) << "the mouse draws all the same";

    panel->drawMode = QelAnnotationHandler::Text;
    SetFocus(FindObject("Pen"), true);
    stage.PressKey(Key::Enter);
    // In text mode the pen lifts itself a frame after it was put down, so typing has to wait for
    // that.
    stage.Frame(2);
    stage.Type("Moon");
    EXPECT_EQ(panel->drawnObjects.back()->GetBelow<InputField>()->Text(), "Moon");
}

TEST_F(Drawing, ColourAndWidthAreKept) {
    panel->SetColor("ff0000");
    panel->SetColor("no colour");
    panel->ToggleColorPanel();
    panel->colorPanel->Child("5BC8F5")->Get<Button>()->Click();
    EXPECT_FALSE(panel->colorPanel->IsActive());
    EXPECT_TRUE(panel->colorPanel->Child("5BC8F5")->Child("Chosen")->IsActiveSelf());
    panel->SetColor("ff0000");
    for (int i = 0; i < 9; ++i) panel->SizeUp();
    EXPECT_EQ(panel->width, 20);
    EXPECT_EQ(GetTextPreference("AnnotationLastColor"), "FF0000");
    // An index that no list has: the reopened panel must fall back to a width of 3 and still find
    // its colour.
    SetPreference("AnnotationLastIndex", -2);
    panel->object->DestroyNow();
    panel = Open();
    EXPECT_EQ(panel->currColor, (Color{1, 0, 0, 1}));
    EXPECT_EQ(panel->width, 3);
}

TEST_F(Drawing, PicturesAreKeptForEachStepAndCanBeThrownAway) {
    for (const char* name : {"a.png", "b.png"}) Keep(name);
    // A file that can't be decoded counts as a picture too, so that the learner can throw it away:
    // three files, three images.
    WriteText(Folder() + "/broken.png", "no picture");
    panel->ShowGallery();
    stage.Frame(2);
    auto* gallery = panel->object->GetBelow<QelAnnotationGaleryHandler>();
    ASSERT_TRUE(gallery);
    ASSERT_EQ(gallery->images.size(), 3u);
    stage.Logged("");

    // Finds the cards by their trash buttons, anew at each call, because every deletion changes
    // what is there.
    const auto cards = [&] {
        std::vector<SceneObject*> shown;
        for (Button* trash : gallery->object->GetAllBelow<Button>()) {
            if (trash->object->Name() == "TrashBtn") shown.push_back(trash->object->Parent());
        }
        return shown;
    };
    cards()[0]->Get<Button>()->Click();
    stage.Frame();
    auto* viewer = FindComponent<QelMCImageViewerHandler>();
    ASSERT_TRUE(viewer);
    viewer->ClosePopup();

    while (!cards().empty()) {
        cards()[0]->Child("TrashBtn")->Get<Button>()->Click();
        stage.Frame();
        // The gallery goes away with its last picture. Asking for the cards again would then use a
        // pointer to a destroyed object, so the loop has to end here.
        if (!FindComponent<QelAnnotationGaleryHandler>()) break;
    }
    EXPECT_TRUE(ListFiles(Folder()).empty());
    EXPECT_FALSE(panel->showingGallery);
    EXPECT_FALSE(panel->galleryBtn->Interactable());
}

TEST_F(Drawing, APictureOfTheScreenOpensTheGallery) {
    ASSERT_TRUE(OpenWindow("test", {960, 540}));
    stage.Drag({300, 200}, {500, 300}, 20);
    panel->SaveScreenshot();
    // The picture isn't there when SaveScreenshot returns; the frames run on until the gallery
    // shows.
    ASSERT_TRUE(stage.RunUntil([&] { return panel->showingGallery; }));
    const auto files = ListFiles(Folder(), ".png");
    ASSERT_EQ(files.size(), 1u);
    EXPECT_EQ(PictureSize(*ReadBytes(Folder() + "/" + files[0])), Int2(960, 540));
    stage.Drag({300, 200}, {500, 300});
    EXPECT_EQ(panel->drawnObjects.size(), 1u) << "nothing is drawn behind the gallery";
    CloseWindow();
}

TEST_F(Drawing, NoPictureLeavesItsFolder) {
    // This ID would lead out of the folder for drawings, so saving has to refuse it and log why.
    panel->contextID = "../../Moon";
    panel->SaveScreenshot();
    EXPECT_TRUE(stage.Logged("no folder can be called ../../Moon"));
}

TEST(DrawingStroke, LongLinesLoseOnlyWhatNobodySees) {
    std::vector<Vec2> points;
    // A roof with its top at (2500, 2500). All other points between the ends lie on its two
    // slopes, so just the ends and the top remain.
    for (int i = 0; i < 5000; ++i) points.push_back({float(i), i < 2500 ? float(i) : float(5000 - i)});
    const auto simple = QelAnnotationStrokeHandler::RamerDouglasPeucker(points, 5);
    ASSERT_EQ(simple.size(), 3u);
    EXPECT_EQ(simple[1], Vec2(2500, 2500));
    EXPECT_EQ(QelAnnotationStrokeHandler::PerpendicularDistance({3, 4}, {0, 0}, {0, 0}), 5);
}
