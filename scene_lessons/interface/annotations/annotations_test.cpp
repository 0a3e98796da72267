/*
 * Plays a learner's work with the annotation tools through real clicks, drags and typing, then
 * compares the result as a short text made by All. Most of the tests turn on what is still there
 * after a scene is left, cut off or damaged. The fixture loads the scene, selects the heart and
 * shows step A, in that order, so a test can begin to draw at once. Visit repeats this within a
 * test and stands for the learner's return.
 */
#include <gtest/gtest.h>

#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "foundation/core/xml_manipulator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/annotations/annotation_controls.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "scene_lessons/interface/annotations/annotation_menu.h"

// Lets the stone be selected and turned, but gives it no lasting id.
class Turnable : public MCTargetBehaviour {};
REGISTER_COMPONENT(Turnable);

// A scene with two models and two steps, and the tools that learners see.
class Annotations : public testing::Test {
protected:
    Annotations() {
        // Restoring an empty record clears what earlier tests left in the static store.
        PersistenceManager::Restore(XmlManipulator::SerializeObject(PersistenceManager::PersistData()));  // of earlier tests
        // The pixel positions in the tests count on this size; its middle is x 640, y 360.
        stage.SetScreen({1280, 720});
        // Both scenes have the same content, so what appears in one but not in the other can only
        // come from the scene's own saved state.
        for (const char* scene : {"Lab", "Other"}) {
            stage.AddResource(Concat("scenes/", scene, ".xml"), R"(<scene>
                <object name="Eye" tag="MainCamera" position="0 0 -12"><Camera/><MCam/></object>
                <object name="Heart"><PObjectReference IdU="heart"/></object>
                <object name="Stone" position="9 0 0"><Turnable/></object>
                <object name="Tools" use="Controls/Screen"><object use="Style-Default/AnnotationMenu"/></object></scene>)");
        }
        stage.AddResource("Tracks/lab.txt", "//v=1\n#default_Lab\nLesson\n\tPart\n\t\tA\n\t\tB\n");
        TrackManager::AddTracks("Tracks/lab");
        Visit("Lab");
    }
    // The value is static and would otherwise reach the next test.
    ~Annotations() override { AnnotationManagerMk2::orthoCamMod = 1; }

    // As when the app was closed meanwhile: nothing was told that the scene would be left.
    void Visit(const std::string& scene, const std::string& selected = "Heart") {
        const auto load = LoadScene(scene);
        // A failed load ends only this method, not the test that called it.
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        TrackManager::SetupTrack();
        // Annotations belong to the selected object, so the selection comes before the step.
        Rig()->Select(FindObject(selected));
        Step("A");
        stage.Frame(3);
    }
    static void Step(const std::string& id) {
        // There may be no track; the manager is then told directly all the same.
        if (Track* track = TrackManager::GetCurrentTrack()) track->SelectStep(id, true);
        AnnotationManagerMk2::ShowStep(id);
    }
    static MCam* Rig() { return MCam::GetInstance(); }
    static AnnotationManagerMk2* Manager() { return AnnotationManagerMk2::Instance(); }
    static AnnotationMenuInterfaceHandler* Menu() { return AnnotationMenuInterfaceHandler::Instance(); }
    void DrawStroke(float height = 360) {
        Menu()->FreehandBtnClick(true);
        stage.Frame(2);
        // A level line of 200 pixels through x 640, where a vertical eraser stroke cuts it in two.
        stage.Drag({540, height}, {740, height}, 12);
        stage.Frame(2);
    }
    // "Heart A 1+0": the object, the step, strokes and texts of each; a "!" where they are seen.
    static std::string All() {
        std::string text;
        Manager()->LimparLista();
        for (const auto& anchor : Manager()->allAnchors) {
            text += Concat(anchor->object->Name(), ' ', anchor->stepId, ' ', anchor->drawer->lines.lines.size(), '+', anchor->texts.size(),
                           anchor->Showing() ? "! " : " ");
        }
        return text;
    }
    std::string File() const { return stage.Folder() + "/Lab/annotations.xml"; }

    Stage stage;
};

TEST_F(Annotations, AreThereAgainAfterTheAppWasClosed) {
    DrawStroke();
    Menu()->TextBtnClick();
    stage.Frame(3);
    stage.Type("The left chamber");
    Menu()->EndEditBtnClick();
    Step("B");
    DrawStroke();
    Menu()->EndEditBtnClick();
    // Step B is shown, so only its annotation has the mark; after the return to step A the marks
    // are the other way round.
    EXPECT_EQ(All(), "Heart A 1+1 Heart B 1+0! ");

    Visit("Other");
    EXPECT_EQ(All(), "");
    Visit("Lab");
    EXPECT_EQ(All(), "Heart A 1+1! Heart B 1+0 ");
    const UIAnnText* text = Manager()->allAnchors[0]->texts[0];
    EXPECT_EQ(text->targetText->Text(), "The left chamber");
    // A restored text is closed: its words are shown, but not its input field.
    EXPECT_FALSE(text->inputField->object->IsActive());
    EXPECT_TRUE(Manager()->allAnchors[0]->selector->object->IsActive());
    EXPECT_FALSE(Manager()->allAnchors[1]->selector->object->IsActive());
}

TEST_F(Annotations, SurviveAnEndInTheMiddleOfTheWork) {
    DrawStroke();
    Menu()->TextBtnClick();
    stage.Frame(3);
    stage.Type("Half a");
    // Longer than the one second that a write waits, so "Half a" is in the file while the field is
    // still open.
    stage.Run(1.1f);
    stage.Type(" word");  // written down while the scene goes
    // The "<" begins the closing tag and proves that the file holds no more than this yet.
    EXPECT_NE(ReadText(File()).value_or("").find("Half a<"), std::string::npos);
    EXPECT_TRUE(Manager()->currentAnchor->texts[0]->inputField->IsTyping());

    Visit("Lab");
    EXPECT_FALSE(AnnotationManagerMk2::editing);
    ASSERT_EQ(All(), "Heart A 1+1! ");
    // " word" was never given its second; it is there because leaving the scene writes once more.
    EXPECT_EQ(Manager()->allAnchors[0]->texts[0]->Text(), "Half a word");
}

TEST_F(Annotations, AreKeptWhenTheAppIsQuit) {
    DrawStroke();
    Menu()->TextBtnClick();
    stage.Frame(3);
    stage.Type("Last words");
    // Comes right after typing, before the delayed write is due, so quitting itself must save.
    EndApp();
    const std::string kept = ReadText(File()).value_or("");
    EXPECT_NE(kept.find("Last words"), std::string::npos);
    EXPECT_NE(kept.find("<PointSequenceSS>"), std::string::npos);
}

TEST_F(Annotations, AreReadFromAFileThatBreaksOff) {
    for (const float height : {200, 300, 400}) {
        DrawStroke(height);
        Menu()->EndEditBtnClick();
        // 20 degrees is too far for the same viewpoint, so each stroke begins an annotation of its
        // own.
        Rig()->transform->TurnAround(Vec3(0), kUp, 20);
    }
    ASSERT_EQ(All(), "Heart A 1+0! Heart A 1+0! Heart A 1+0! ");
    const std::string whole = ReadText(File()).value_or("");
    size_t last = 3;
    for (const float share : {0.9f, 0.5f, 0.1f}) {
        // Each share is cut from the whole text, not from what the last round left.
        WriteText(File(), whole.substr(0, size_t(float(whole.size()) * share)));
        Visit("Lab");
        EXPECT_TRUE(stage.Logged(share > 0.2f ? "are damaged" : "can't be read")) << share;
        // Starting below 3 and falling in each of three rounds, the counts must be exactly 2, 1
        // and 0.
        EXPECT_LT(Manager()->allAnchors.size(), last);
        last = Manager()->allAnchors.size();
    }
    DrawStroke();
    // Breaks off before any annotation is complete, so Restore gives up before it clears.
    Manager()->Restore("<AnnotationManagerMk2SS><panels><Anno");  // what is there stays
    EXPECT_TRUE(stage.Logged("can't be read"));
    EXPECT_EQ(All(), "Heart A 1+0! ");
}

TEST_F(Annotations, ContinueWhereTheViewpointIsNearlyTheSame) {
    DrawStroke();
    Menu()->EndEditBtnClick();
    // Puts the camera at a distance and angle, opens an annotation and tells whether an existing
    // one was taken: a new one makes the list longer by one.
    const auto continues = [&](float degrees, float distance) {
        Rig()->transform->SetPosition(Vec3(0, 0, -12 * distance));
        Rig()->transform->TurnAround(Vec3(0), kUp, degrees);
        const size_t before = Manager()->allAnchors.size();
        Manager()->StartEdit();
        const bool same = Manager()->allAnchors.size() == before;
        Manager()->EndEdit(true);  // a new one is empty and goes
        EXPECT_EQ(Manager()->allAnchors.size(), before);
        return same;
    };
    EXPECT_TRUE(continues(4, 1));
    EXPECT_FALSE(continues(6, 1));
    // The limit is a factor of two in both directions: 1.9 times as far still counts, 2.1 times
    // doesn't, and neither does 0.45, which is nearer than half.
    EXPECT_TRUE(continues(0, 1.9f));
    EXPECT_FALSE(continues(0, 2.1f));
    EXPECT_FALSE(continues(0, 0.45f));
    Step("B");
    // The viewpoint is the first one again, but an annotation of step A isn't continued in step B.
    EXPECT_FALSE(continues(0, 1));
}

TEST_F(Annotations, OpenAgainByTheirSign) {
    DrawStroke();
    Menu()->EndEditBtnClick();
    const Vec3 viewpoint = Rig()->transform->Position();
    // Moves away from the viewpoint, so that the check below shows the camera being brought back
    // by the click on the sign.
    Rig()->transform->TurnAround(Vec3(0), kUp, 15);
    stage.Frame(2);
    const SceneObject* sign = Manager()->allAnchors[0]->selector->object->FindWithInactive("Sign");
    stage.Click(Vec2(Camera::Main()->WorldToScreen(sign->transform->Position())));
    stage.Frame(2);
    EXPECT_TRUE(AnnotationManagerMk2::editing);
    EXPECT_TRUE(Near(Rig()->transform->Position(), viewpoint));
    Menu()->TrashEditBtnClick();
    stage.Frame(2);
    EXPECT_EQ(All(), "");
    EXPECT_FALSE(AnnotationManagerMk2::editing || Menu()->endEditBtn->IsActive());
    stage.Run(1.1f);
    // With the last annotation gone, the delayed write removes the file instead of leaving an
    // empty one.
    EXPECT_FALSE(FileExists(File()));
}

TEST_F(Annotations, WaitForTheirObjectAndAreNeverLost) {
    DrawStroke();
    Menu()->EndEditBtnClick();
    // Renames the id in the file, so the annotation now belongs to an object that the scene
    // doesn't have.
    WriteText(File(), ReplaceAll(ReadText(File()).value_or(""), ">heart<", ">lung<"));
    Visit("Lab");
    EXPECT_EQ(All(), "");
    // The annotation is only waiting at this point and must still go along to the next visit.
    ZorSceneManager::PrepareToLoad();  // left again before it came
    Visit("Lab");
    // The object comes only a few frames after the visit, within the second that StopWaiting
    // allows.
    stage.Load(R"(<object name="Lung"><PObjectReference IdU="lung"/></object>)");
    stage.Frame();
    EXPECT_EQ(All(), "Lung A 1+0! ");
    // Losing the object sends the annotation back to waiting instead of deleting it.
    FindObject("Lung")->Destroy();
    stage.Frame();
    EXPECT_EQ(All(), "");
    Step("A");
    // After a second without the object, the annotation gets a holder of its own.
    stage.Run(1.1f);
    EXPECT_EQ(All(), "VirtualAnchor000 A 1+0! ");  // seen where it was
}

TEST_F(Annotations, ThingsWithoutALastingIdHaveTheirsBesideThem) {
    Rig()->Select(FindObject("Stone"));
    DrawStroke();
    Menu()->EndEditBtnClick();
    Visit("Lab");
    ASSERT_EQ(All(), "VirtualAnchor000 A 1+0! ");
    // The holder stands where the stone was, at x 9.
    EXPECT_EQ(FindObject("VirtualAnchor000")->transform->Position(), Vec3(9, 0, 0));
    Rig()->Select(FindObject("Stone"));
    Manager()->allAnchors[0]->EditThis();
    Menu()->EndEditBtnClick();
    // Opening the annotation must not leave the camera on the holder, which has nothing to turn.
    EXPECT_EQ(Rig()->targetObject->Name(), "Stone");  // which can be turned as before
}

TEST_F(Annotations, NeedAnObjectAndLeaveNothingEmpty) {
    Menu()->TextBtnClick();
    Menu()->EndEditBtnClick();  // nothing was written
    EXPECT_EQ(All(), "");
    Rig()->UnSelect();
    // The menu looks at the selection in its update, so the tools go one frame later.
    stage.Frame();
    EXPECT_FALSE(Menu()->tools->IsActive());
    Menu()->FreehandBtnClick(true);
    EXPECT_TRUE(stage.Logged("no object is selected"));
    EXPECT_FALSE(AnnotationManagerMk2::editing);
}

TEST_F(Annotations, TextsKeepTheirPlaceAtEachZoom) {
    Menu()->TextBtnClick();
    UIAnnText* text = Manager()->currentAnchor->texts[0];
    const Vec3 middle = Manager()->currentAnchor->position;
    Manager()->SetZoom(2);
    text->dragPanel->SetPosition(middle + Vec3(2, 1, 0));
    text->OnDragEnd();
    Manager()->SetZoom(1);
    // At zoom 2 the text was put 2 and 1 away from the middle; at zoom 1 that is half, 1 and 0.5.
    // The place is kept free of the zoom.
    EXPECT_TRUE(Distance(text->dragPanel->Position(), middle + Vec3(1, 0.5f, 0)) < 0.01f);
}

TEST_F(Annotations, OneTextAtATimeHasItsTools) {
    // One digit for each text in order, 1 where its tools are seen: "01" means that only the
    // second has them.
    const auto withTools = [] {
        std::string names;
        for (const auto& text : Manager()->allAnchors[0]->texts) names += text->tools[0]->IsActive() ? '1' : '0';
        return names;
    };
    for (const char* words : {"one", "two"}) {
        Menu()->TextBtnClick();
        stage.Frame(3);
        stage.Type(words);
    }
    EXPECT_EQ(withTools(), "01");
    const UIAnnText* first = Manager()->currentAnchor->texts[0];
    // A new text goes below the one before it instead of covering it.
    EXPECT_GT(first->dragPanel->Position().y, Manager()->currentAnchor->texts[1]->dragPanel->Position().y);
    const auto* paper = first->inputField->object->Get<RectTransform>();
    stage.Click(Vec2(Camera::Main()->WorldToScreen(paper->ToWorld(Vec3(paper->LocalRect().Center(), 0)))));
    EXPECT_EQ(withTools(), "10");
    Menu()->EndEditBtnClick();
    EXPECT_EQ(withTools(), "00");
}

TEST_F(Annotations, ColoursAndSizesReachThePen) {
    const struct {
        const char* code;
        Color color;
    } cases[] = {{"#FF0000", {1, 0, 0, 1}}, {"00ff0080", {0, 1, 0, 128 / 255.f}}, {"nothing", {0, 0, 1, 1}}};
    for (const auto& each : cases) {
        Menu()->SetAnnotationHexColor(each.code);
        EXPECT_EQ(Manager()->defaultColor, each.color) << each.code;
    }
    EXPECT_TRUE(stage.Logged("\"nothing\" is no colour"));

    auto* sizes = stage.Load<UIAnnSizeControl>("<object><UIAnnSizeControl/></object>");
    stage.Frame();
    // 0.5 is the largest size, so the second step up changes nothing; going down ends at 0.05 in
    // the same way.
    for (const float expected : {0.5f, 0.5f}) {
        sizes->Increase();
        EXPECT_EQ(Manager()->defaultWidth, expected);
    }
    for (const float expected : {0.2f, 0.1f, 0.05f, 0.05f}) {
        sizes->Decrease();
        EXPECT_EQ(Manager()->defaultWidth, expected);
    }
}

TEST_F(Annotations, TheEraserTogglesTheTool) {
    DrawStroke();
    // Set from outside, the toggle acts like a tap and starts the eraser through EraserToggled.
    Menu()->eraseButton->SetOn(true);
    stage.Frame(2);
    stage.Drag({640, 300}, {640, 420}, 12);
    // The vertical drag crosses the stroke at x 640 and leaves its two halves as separate strokes.
    EXPECT_EQ(All(), "Heart A 2+0! ");
    Menu()->eraseButton->SetOn(false);
    stage.Frame(2);
    // Well away from the first line, so the count rises by the new stroke alone.
    stage.Drag({540, 200}, {740, 200}, 12);
    EXPECT_EQ(All(), "Heart A 3+0! ");
    Menu()->EndEditBtnClick();
    stage.Drag({540, 250}, {740, 250}, 12);
    // Once editing has ended, the same movement draws nothing.
    EXPECT_EQ(All(), "Heart A 3+0! ");
}
