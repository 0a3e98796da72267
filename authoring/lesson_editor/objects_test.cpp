/*
 * Drives the lesson editor as an author would, from lesson text to the screen and back to text, to
 * test how 3D objects are added, shown, changed and removed. The fixture sets up a stage with a
 * camera and the manager. Open reads a text with the editor's tag specs, Step and Object reach
 * into the open lesson, and Save gives the text that the editor would write. Many changes take
 * effect only with later frames, so the tests run some between an act and its check.
 */
#include <gtest/gtest.h>

#include "authoring/lesson_editor/editor_camera.h"
#include "authoring/lesson_editor/hook_editor.h"
#include "authoring/lesson_editor/hook_selector.h"
#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/object_properties.h"
#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/lesson_editor/object_source_picker.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_button.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "authoring/model_editor/transform_gizmo.h"
#include "catalogue/packages/catalogue_stage.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/sprite.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/reader.h"
#include "lesson_scene/objects/animator_description.h"

using Panel = EditorObjectPropertiesGUIHandler;

// An author at a lesson, without a catalogue: the app's own copies of the 3D objects serve.
class EditedObjects : public testing::Test {
protected:
    // The screen brings the QelMCManager through whose instance Open shows a lesson, so it has to
    // be loaded before the first Open. The inactive View below the EditorCamera holds the rig for
    // looking around freely.
    EditedObjects() {
        stage.SetScreen({1920, 1080});
        camera = stage.Load<Camera>(R"(<object tag="MainCamera" position="0 0 -6"><Camera fieldOfView="35"/><QelMainCameraManager/></object>)");
        stage.Load(R"(<object name="EditorCameraView"><EditorCamera/>
            <object name="View" active="false"><OrbitRig claim="100"/><FreelookCameraZoomPanAndInputMap/></object></object>)");
        stage.Load(R"(<object use="Controls/Screen"><QelMCManager/></object>)");
    }
    // The tag specs are one instance for the whole process, so lines kept from the text of one
    // test would otherwise reach the next.
    ~EditedObjects() override { EditorTagSpecs::GetInstance().ForgetKeptLines(); }

    // Can be called again within a test: the lesson from before is destroyed first, and the frame
    // lets it go before the new text is read. References from Step, Object or Choose belong to the
    // old lesson and must be fetched anew.
    void Open(const std::string& text) {
        if (lesson) lesson->object->Destroy();
        stage.Frame();
        SceneObject* root = MCSetupReader::ReadFile(text, EditorTagSpecs::GetInstance());
        lesson = root->Get<QelMCLessonEditor>();
        QelMCManager::instance->ShowContent(root);
        stage.Frame(3);
    }
    std::string Save() {
        std::string text;
        WriteElement(text, lesson->object);
        return text;
    }
    // Step and Object check no index; a test must know that its text has that many steps and
    // objects.
    QelMCStepEditor& Step(int index = 0) { return *lesson->GetSteps()[size_t(index)]; }
    QelMCObjectSetupEditor& Object(int step = 0, int index = 0) { return *Step(step).Get3DContent()[size_t(index)]; }
    // Selects the object by its toggle, as a press would, and waits two frames for the properties
    // panel. The result is dereferenced at once, so this fits only where the panel is sure to
    // appear.
    Panel& Choose(QelMCObjectSetupEditor& object3D) {
        object3D.myToggle->SetOn(true);
        stage.Frame(2);
        return *FindComponent<Panel>();
    }
    Vec2 Pixel(Vec3 point) { return Vec2(camera->WorldToScreen(point)); }

    CatalogueStage catalogue;
    Stage& stage = catalogue.stage;
    Ref<Camera> camera;
    Ref<QelMCLessonEditor> lesson;
};

// Both steps name the same id and source but differ in position, and only the first says anything
// about Clouds. Positions stand as "1 | 0 | 0", shorter than the editor's own six decimals, so a
// value that is written anew without need shows up as a difference.
static const std::string kGlobes =
    "[Lesson]\n\n[Step | id = a]\n[Config | type = step-title]\nOne\n"
    "[3DObject | id = earth | src = Globe | remote = true]\n[Config | type = animatorBool | parameter = Clouds]\nfalse\n"
    "[Config | type = position]\n1 | 0 | 0\n[End]\n\n"
    "[Step | id = b]\n[Config | type = step-title]\nTwo\n[3DObject | id = earth | src = Globe | remote = true]\n"
    "[Config | type = position]\n0 | 1 | 0\n[End]\n\n[End]";

TEST_F(EditedObjects, AreSeenOnTheButtonOfTheirStep) {
    stage.Load("<object><RemoteObjectsManager/></object>");
    // The result is dropped on purpose: the call is here to use up a message that this late setup
    // may cause.
    stage.Logged("registered before the scheduler was there");
    std::vector<std::unique_ptr<RemoteObjectSetupConfig>> packages;
    for (const char* id : {"plain", "Globe", "Water"}) {
        auto& package = *packages.emplace_back(std::make_unique<RemoteObjectSetupConfig>(id, id, RemoteObjectSetupConfig::Asset, 1, ""));
        // "plain" is left without a preview image, to stand for a package that is known but has
        // nothing to show.
        if (id != std::string_view("plain")) package.OverridePreviewImage(std::make_shared<Sprite>(std::make_shared<Texture>(Picture(4, 4)), Vec2(0)));
    }
    // The sprites are taken before the packages are moved into the manager, since the vector can't
    // be used afterwards.
    const auto globe = packages[1]->loadedPreviewImg, water = packages[2]->loadedPreviewImg;
    RemoteObjectsManager::ForceAddListOfObjects(std::move(packages));
    const auto object3D = [](const char* source) { return Concat("[3DObject | id = ", source, " | src = ", source, "]\n"); };
    // The first step has four objects, but "plain" has no picture and "Stranger" isn't in the
    // catalogue. So Globe takes the background and Water the foreground. The second step fills the
    // background only, and the third shows no icon.
    Open("[Lesson]\n[Step]\n" + object3D("plain") + object3D("Globe") + object3D("Stranger") + object3D("Water") + "[End]\n[Step]\n" +
         object3D("Water") + "[End]\n[Step]\n" + object3D("plain") + "[End]\n[End]");
    const auto buttons = lesson->object->GetAllBelow<EditorStepButtonGUIHandler>();
    ASSERT_EQ(buttons.size(), 3u);
    // A hidden icon counts as none, whatever sprite it may still hold.
    const auto shows = [](const Ref<Image>& icon) { return icon->object->IsActive() ? icon->GetSprite() : nullptr; };
    EXPECT_EQ(shows(buttons[0]->myIconBackground), globe);
    EXPECT_EQ(shows(buttons[0]->myIconForeground), water);
    EXPECT_EQ(shows(buttons[1]->myIconBackground), water);
    EXPECT_EQ(shows(buttons[1]->myIconForeground), nullptr);
    EXPECT_EQ(shows(buttons[2]->myIconBackground), nullptr);

    // Index 1 is Globe. Once it is gone, Water is the first object with a picture and moves from
    // the foreground to the background.
    Object(0, 1).DeleteObject();
    stage.Frame();
    EXPECT_EQ(shows(buttons[0]->myIconBackground), water);
}

TEST_F(EditedObjects, ANewOneStaysWhereItWasPut) {
    Open("[Lesson]\n[Step]\n[End]\n[End]");
    Step().Add3DObjectButtonClicked();
    // The cancel reaches the step as a null package, and the step then has to drop the entry it
    // made for the new object.
    FindComponent<ObjectSourcePicker>()->OnCancel();  // no object after all
    stage.Frame();
    EXPECT_TRUE(Step().Get3DContent().empty());

    Step().Add3DObjectButtonClicked();
    // The new entry is in the step while the picker is still open. Destroying the picker directly
    // doesn't run its callback, so the entry stays and can be given a package by hand, without a
    // catalogue.
    FindComponent<ObjectSourcePicker>()->object->Destroy();
    RemoteObjectSetupConfig package("Globe", "Globe", RemoteObjectSetupConfig::Asset, 1, "");
    Object().SourceWasSelected(&package);
    stage.Frame(5);
    Panel* panel = FindComponent<Panel>();
    ASSERT_TRUE(panel);
    SceneObject* globe = Object().GetMCObject();
    ASSERT_TRUE(globe && globe->IsActive());
    EXPECT_EQ(Object().GetID(), "Globe_0");
    EXPECT_EQ(Object().GetActiveView(), Object().GetAllAvailableViews().front());

    panel->showEditLocationTools->SetOn(true);
    EXPECT_TRUE(OrbitRig::Driving()->object->IsBelow(EditorCamera::instance->object)) << "its own view would move with it";
    stage.Run(2);  // the camera arrives
    // Aims at a point above the origin by a tenth of the camera's distance: at a distance of 5,
    // 0.2 * 5 * 0.5 gives a height of 0.5. The camera has to be at rest before this, or the pixel
    // would be out of date by the time of the drag.
    const Vec2 arrow = Pixel(Vec3(0, 0.2f * Distance(camera->transform->Position(), Vec3(0)) * 0.5f, 0));
    stage.Drag(arrow, arrow + Vec2(0, 100));
    const Vec3 place = globe->transform->Position();
    EXPECT_GT(place.y, 0.1f);
    EXPECT_TRUE(lesson->HasUnsavedChanges());

    // Opening what was saved and saving it again must give the same text. The position is compared
    // with a small tolerance, as it went through decimal text, and a lesson just opened counts as
    // unchanged.
    const std::string saved = Save();
    Open(saved);
    EXPECT_EQ(Save(), saved);
    EXPECT_LT(Distance(Object().GetMCObject()->transform->Position(), place), 1e-5f);
    EXPECT_FALSE(lesson->HasUnsavedChanges());
}

TEST_F(EditedObjects, StepsShareOneAndEachKeepsItsOwnLook) {
    Open(kGlobes);
    SceneObject* globe = Object().GetMCObject();
    EXPECT_EQ(globe->transform->Position(), Vec3(1, 0, 0));
    lesson->SelectStepToEdit(1);
    stage.Frame(2);
    // The same scene object serves both steps; selecting a step only lays that step's position on
    // it. The save below proves that looking at another step writes nothing.
    EXPECT_EQ(Object(1).GetMCObject(), globe);
    EXPECT_EQ(globe->transform->Position(), Vec3(0, 1, 0));
    EXPECT_EQ(Save(), kGlobes);

    Choose(Object(1)).showEditScaleTools->SetOn(true);
    // Sets the scale directly in place of a drag, so the editor has to be told through
    // TransformWasEdited before the value can reach the text.
    globe->transform->SetLocalScale({2, 2, 2});
    Object(1).TransformWasEdited();
    Object(1).SetAnimatorBool("Clouds", true);
    const std::string changed = Save();
    lesson->SelectStepToEdit(0);
    stage.Frame(2);
    EXPECT_FALSE(FindComponent<Panel>());
    // Clouds was switched on for the second step alone. The first step's own block says false, so
    // going back must switch the shared object off again, and doing so must not alter the saved
    // text.
    EXPECT_FALSE(Object().GetAnimator()->GetBoolParameterValue("Clouds"));
    EXPECT_EQ(Save(), changed);
    EXPECT_NE(changed.find("[Config | type = scale]\n2.000000 | 2.000000 | 2.000000\n"), changed.npos);
    EXPECT_NE(changed.find("0 | 1 | 0\n"), changed.npos);  // what still says the same stays as it was written

    // The first step still uses the globe, so it outlives the second step. Only when the last user
    // deletes it does the object itself go.
    lesson->UserRequestedDeleteStep(1);
    stage.Frame(2);
    EXPECT_TRUE(globe->IsActive());
    Object().DeleteObject();
    stage.Frame(2);
    EXPECT_FALSE(FindComponent<QelMCAnimatorController>());
}

TEST_F(EditedObjects, OneOfAStepHasTheFirstView) {
    Open("[Lesson]\n[Step]\n[3DObject | id = earth | src = Globe | remote = true]\n[Config | type = view]\nglobe\n"
         "[3DObject | id = frame | src = PictureFrame | remote = true]\n[End]\n[End]");
    // The first object names the view "globe" in the text. A view chosen on the second must take
    // it away from the first, because a step has one active view among all its objects.
    Panel& panel = Choose(Object(0, 1));
    Toggle* other = nullptr;
    for (Toggle* each : panel.defaultViewPanel->GetAllBelow<Toggle>()) {
        if (each->object->Name() == "From the left") other = each;
    }
    ASSERT_TRUE(other);
    other->SetOn(true);
    stage.Frame(2);
    EXPECT_EQ(Object(0, 0).GetActiveView(), "");
    EXPECT_EQ(Object(0, 1).GetActiveView(), "From the left");
    EXPECT_TRUE(other->IsOn());

    stage.Run(2);  // the camera arrives
    const Vec3 place = camera->transform->Position();
    Step().editorModeCamera->SetOn(true);
    stage.Run(2);
    EXPECT_TRUE(OrbitRig::Driving()->object->IsBelow(EditorCamera::instance->object));
    // The limit grows with the distance from the origin: for a camera 6 away, it may stand up to
    // 0.6 from where it was.
    EXPECT_LT(Distance(camera->transform->Position(), place), 0.1f * Length(place));  // it begins where the author looked from
    Step().objectModeCamera->SetOn(true);
    EXPECT_FALSE(OrbitRig::Driving()->object->IsBelow(EditorCamera::instance->object));

    // With no view named, the camera still stays with the second object and doesn't fall back to
    // the editor's own.
    other->SetOn(false);
    EXPECT_EQ(Step().GetActiveView(), "");
    EXPECT_TRUE(OrbitRig::Driving()->object->IsBelow(Object(0, 1).GetMCObject())) << "as learners see a step that names no view";
}

TEST_F(EditedObjects, OfOneKindHaveNumbers) {
    Open("[Lesson]\n[Step]\n[3DObject | id = a | src = Globe | remote = true]\n"
         "[3DObject | id = b | src = Globe | remote = true]\n[End]\n[End]");
    EXPECT_EQ(Object(0, 0).title->Text(), "Globe");
    EXPECT_EQ(Object(0, 1).title->Text(), "Globe 2");
    // Index 0 goes, so the object with id b moves up and loses its number: with one globe left,
    // the title is plain "Globe" again.
    Object().DeleteObject();
    EXPECT_EQ(Object().title->Text(), "Globe");
}

TEST_F(EditedObjects, ASkyGoesWithItsObject) {
    stage.Load("<object><QelEnvironmentManager/></object>");
    // Remembered after the environment manager is loaded and before the lesson opens, so it is the
    // sky that must come back.
    const auto own = TheEnvironment().skybox;
    Open("[Lesson]\n[Step]\n[3DObject | id = sky | src = StarrySpace | remote = true]\n[End]\n[End]");
    EXPECT_NE(TheEnvironment().skybox, own);
    Object().DeleteObject();
    stage.Frame(2);
    EXPECT_EQ(TheEnvironment().skybox, own);
}

TEST_F(EditedObjects, WhatCouldNotBeLoadedIsTriedAgainWithTheNextVisit) {
    catalogue.Open();
    catalogue.Publish("rock", 1, "type:Asset\nprefabName:Rock\n");
    WriteText(catalogue.PackageFolder("rock") + "content/Rock.xml", "<object name=\"Rock\"><QelMC3DObjectBasic/></object>");
    ASSERT_TRUE(catalogue.Sync());
    // The fault is set after the sync: the catalogue already knows the package, and only fetching
    // its content fails.
    catalogue.server->SetFault("/packages/rock/1", {HttpFault::Kind::Wrong, 503});
    Open("[Lesson]\n[Step]\n[3DObject | id = rock | src = rock | remote = true]\n[End]\n[Step]\n[End]\n[End]");
    EXPECT_TRUE(stage.RunUntil([&] { return stage.Logged("Could not load our object"); }));
    catalogue.server->ClearFaults();
    // Leaving the step and coming back is what starts the second attempt. Without the visit to the
    // other step, the selection wouldn't change.
    lesson->SelectStepToEdit(1);
    lesson->SelectStepToEdit(0);
    EXPECT_TRUE(stage.RunUntil([&] { return Object().GetMCObject(); }));
}

TEST_F(EditedObjects, SpecialBlocksHaveCardsThatChangeTheObject) {
    Open("[Lesson]\n[Step]\n[3DObject | id = earth | src = Globe | remote = true]\n[End]\n[End]");
    Panel& panel = Choose(Object());
    // Presses the first button whose caption or object name fits, so where several cards have a
    // "Delete" it is the one of the topmost card. The test fails if no button fits.
    const auto press = [&](const std::string& name) {
        for (Button* each : panel.specialConfigPanel->GetAllBelow<Button>()) {
            if (each->CaptionText() == name || each->object->Name() == name) return each->Click();
        }
        FAIL() << name;
    };
    press("pin");
    press("pin");
    stage.Frame(2);
    auto fields = panel.specialConfigPanel->GetAllBelow<InputField>();
    ASSERT_FALSE(fields.empty());
    fields.front()->SetText("Summit");  // the latest stands above
    // The first slider of a row named "x-coord" is also on the topmost card, so text and slider
    // change the same pin. The break leaves the other pin at its 10.00, and the two searches below
    // tell them apart.
    for (Slider* each : panel.specialConfigPanel->GetAllBelow<Slider>()) {
        if (each->object->Parent()->Name() == "x-coord") {
            each->SetValue(-20);
            break;
        }
    }
    const std::string saved = Save();
    EXPECT_NE(saved.find("x-coord = 10.00 | y-coord = 12.00]\n...\n"), saved.npos) << saved;
    EXPECT_NE(saved.find("x-coord = -20.00 | y-coord = 12.00]\nSummit\n"), saved.npos);
    press("Delete");
    stage.Frame(2);
    EXPECT_EQ(Save().find("Summit"), std::string::npos);
    EXPECT_NE(Save().find("x-coord = 10.00"), std::string::npos);
}

TEST_F(EditedObjects, ControlsInTheTextSetHowTheStepBegins) {
    const std::string text =
        "[Lesson]\n\n[Step | id = a]\n[Config | type = step-title]\n\n"
        "[HookToggle | target = earth | property = AnimatorBool:Clouds]\nClouds\n[HookSlider | target = gone | property = AnimatorSpeed]\n"
        "[HookFloatMessage | target = lamp | property = light | value = 0.5]\nLight\n"
        "[3DObject | id = earth | src = Globe | remote = true]\n[End]\n\n[End]";
    Open(text);
    // A control whose target is missing is reported but kept, as the unchanged text on the next
    // check shows.
    EXPECT_TRUE(stage.Logged("Cannot find target object with ID gone"));
    EXPECT_EQ(Save(), text);
    auto* hook = lesson->object->GetBelow<QelMC3DHookEditor>();
    EXPECT_TRUE(hook->boolToggle->IsOn());
    hook->boolToggle->SetOn(false);
    // Switching the control off is stored as a block of the 3D object, not on the control's own
    // tag line.
    EXPECT_EQ(Object().GetMCLabels().back().content, "False");

    Step().CreateNew3DViewSelectHookBtn("earth", "globe");
    EXPECT_NE(Save().find("[HookViewSelector | target = earth | property = globe]\nglobe\n"), std::string::npos);
    Step().CreateNewGeneralBoolBtn();
    EXPECT_FALSE(Step().contentHolder2D->object->GetAllBelow<QelMC3DHookEditor>().back()->hookBoolMessageToggle->IsOn());
    EXPECT_NE(Save().find("value = False"), std::string::npos) << "in the lesson one without a value is on";
    Object().DeleteObject();
    stage.Frame(3);
    // Controls that aim at the deleted object go with it, among them the view button made above.
    // The one for "lamp" aims elsewhere and must stay.
    const std::string left = Save();
    EXPECT_EQ(left.find("target = earth"), left.npos);
    EXPECT_NE(left.find("target = lamp"), left.npos);
}

TEST_F(EditedObjects, TheSelectorOffersWhatTheStepsObjectsCanDo) {
    Open("[Lesson]\n[Step]\n[3DObject | id = earth | src = Globe | remote = true]\n[End]\n[End]");
    Step().Add3DHookButtonClicked();
    stage.Frame(2);
    auto* selector = FindComponent<Editor3DHookSelectorGUIHandler>();
    ASSERT_TRUE(selector);
    Button* clouds = nullptr;
    for (Button* each : selector->object->GetAllBelow<Button>()) {
        const SceneObject* name = each->object->Child("ParameterName");
        if (name && name->Get<TextGraphic>()->Text() == "Clouds") clouds = each;
    }
    ASSERT_TRUE(clouds);
    clouds->Click();
    // The second click comes before any frame has run, so the selector is still there to receive
    // it. It must not make a second control.
    clouds->Click();
    stage.Frame(2);
    EXPECT_FALSE(FindComponent<Editor3DHookSelectorGUIHandler>());
    const std::string saved = Save();
    const std::string made = "[HookToggle | target = earth | property = AnimatorBool:Clouds]";
    // Equal first and last positions mean at most one match, as both are npos when there is none.
    // The next check rules that case out.
    EXPECT_EQ(saved.find(made), saved.rfind(made));
    EXPECT_NE(saved.find(made), saved.npos);
}
