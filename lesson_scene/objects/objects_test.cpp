/*
 * Checks how the 3D objects a step declares become live scene objects and how they behave as steps
 * change. A declaration carries an id, a source and blocks; ShowNewStep takes the declarations of
 * the step at hand, and the object shared under an id takes on the blocks of the declaration now
 * shown. The LessonObjects fixture supplies templates as text and helpers to declare, find and
 * measure objects, while Hooks adds a step and controls that act on those objects or send
 * messages. Many tests leave a step, disturb something and come back, because a step must look the
 * same on its return. Expected complaints are checked through the stage's log.
 */
#include <gtest/gtest.h>

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"
#include "lesson_player/core/step.h"
#include "lesson_scene/camera/orbit_input.h"
#include "lesson_scene/objects/animator_description.h"
#include "lesson_scene/objects/basic_object.h"
#include "lesson_scene/objects/hook.h"
#include "lesson_scene/objects/hook_messages.h"
#include "lesson_scene/objects/lesson_pictures.h"
#include "lesson_scene/objects/object_registry.h"
#include "lesson_scene/objects/object_setup.h"
#include "lesson_scene/objects/scene_environment.h"

// Steps that declare 3D objects, without the rest of a lesson. The template "Lamp" has an animator that lifts its "Arm",
// a parameter "Lit", and the views "Near" and "Far".
class LessonObjects : public testing::Test {
protected:
    // Rise lifts the arm linearly from 0 to 10 within one second, so the tests can read the
    // playing position from the height: 5 is half way, 2 is a fifth of the clip.
    LessonObjects() {
        stage.AddResource("Rise.xml", R"(<AnimationClip><curves>
            <AnimationCurve object="Arm" field="Transform.position" keys="0: 0 0 0; 1: 0 10 0" shape="Linear"/></curves></AnimationClip>)");
        // A clip with a length but no curves: playing it moves nothing, so an arm that is back at
        // 0 in "Rest" was put there by something other than this clip.
        stage.AddResource("Still.xml", R"(<AnimationClip length="1"/>)");
        stage.AddResource("LampMoves.xml", R"(<AnimatorController><parameters><AnimatorParameter name="Lit" kind="Truth"/></parameters>
            <layers><AnimatorLayer name="Arm"><states><AnimatorState name="Rest" clip="Still"/><AnimatorState name="Up" clip="Rise"/>
            </states></AnimatorLayer></layers></AnimatorController>)");
        // The state and parameter names under QelMCAnimatorController repeat those in LampMoves,
        // and the tests address both by these names, so a rename has to be made in both. "Near"
        // stands before "Far", which matters to the test of the default view.
        stage.AddResource("Lamp.xml", R"(<object name="Lamp">
            <QelMC3DObjectBasic/><Animator controller="LampMoves"/>
            <QelMCAnimatorController><parameters><QelMCAnimationParameter parameterName="Lit"/></parameters>
              <layers><QelMCAnimationLayer><states><QelMCAnimationState stateName="Rest" isDefaultState="true"/>
                <QelMCAnimationState stateName="Up"/></states></QelMCAnimationLayer></layers></QelMCAnimatorController>
            <object name="Arm"><MeshRenderer mesh="shapes/box"/></object>
            <object name="Near"><OrbitRig damping="0"/><FreelookCameraZoomPanAndInputMap/></object>
            <object name="Far"><OrbitRig damping="0"/><FreelookCameraZoomPanAndInputMap/></object></object>)");
    }

    // The step is created outside the world; whoever needs it inside has to call EnterWorld, as
    // the Hooks fixture does.
    QelMCStep* Step() { return SceneObject::CreateOutside("Step", nullptr, ClassOf<RectTransform>())->Add<QelMCStep>(); }

    // Properties go in before the blocks, so the id and source are known first. The template is
    // already looked up during this call: a source that cannot be found is logged before any step
    // is shown.
    QelMCObjectSetup* Declare(const TagProperties& properties, std::vector<MCLabel> blocks = {}, QelMCStep* step = nullptr) {
        auto* setup = SceneObject::Create("Setup")->Add<QelMCObjectSetup>();
        setup->Initialize(properties);
        for (const MCLabel& block : blocks) setup->AddLabel(block);
        if (step) step->AddContentToDisplay(setup);
        return setup;
    }
    // The properties come by value, so adding the type leaves the caller's set alone.
    // Block("anim", "Up", {{"percentage", "0.5"}}) yields the properties type=anim and
    // percentage=0.5 with the content "Up".
    static MCLabel Block(const std::string& type, const std::string& content, TagProperties more = {}) {
        more.Set("type", type);
        return {more, content};
    }
    // Null means either that no object has this id or that the object lacks the component.
    static QelMC3DObjectBasic* Live(const std::string& id) {
        SceneObject* object = QelMC3DManager::GetObjectByID(id);
        return object ? object->Get<QelMC3DObjectBasic>() : nullptr;
    }
    static float Height(QelMC3DObjectBasic* lamp) { return lamp->object->Child("Arm")->transform->LocalPosition().y; }

    Stage stage;
};

// ---- one live object for each id ----

TEST_F(LessonObjects, AreShownAsTheStepAtHandSays) {
    EXPECT_EQ(QelMC3DManager::GetLoadingProgress(), 1);
    // Blanks around the numbers are allowed: " 1 | 2.5 | -3 " has to arrive as (1, 2.5, -3).
    auto* first = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("position", " 1 | 2.5 | -3 ")});
    // No source is given here, since the id alone leads to the object that the first declaration
    // brought in.
    auto* later = Declare({{"id", "lamp"}}, {Block("position", "4|0|0")});
    auto* missing = Declare({{"id", "ghost"}, {"src", "NoSuchThing"}});
    EXPECT_TRUE(stage.Logged("Trying to instantiate a null prefab at ghost"));
    // A template that is missing locally counts as settled; otherwise one wrong name would keep
    // the loading progress below 1.
    EXPECT_EQ(QelMC3DManager::GetLoadingProgress(), 1);

    QelMC3DManager::ShowNewStep({first, missing});
    auto* lamp = Live("lamp");
    ASSERT_TRUE(lamp);
    EXPECT_TRUE(lamp->IsActive());
    EXPECT_EQ(lamp->transform->Position(), Vec3(1, 2.5f, -3));
    EXPECT_EQ(QelMC3DManager::GetObjectByID("ghost"), nullptr);

    // A step without the object hides it but does not destroy it, which is why the same pointer is
    // valid and expected again when a later step brings the object back.
    QelMC3DManager::ShowNewStep({});
    EXPECT_FALSE(lamp->IsActive());
    QelMC3DManager::ShowNewStep({later});
    EXPECT_EQ(Live("lamp"), lamp);
    EXPECT_EQ(lamp->transform->Position(), Vec3(4, 0, 0));
    // Going back applies the first declaration's position anew: (4, 0, 0) must not linger or be
    // added to it.
    QelMC3DManager::ShowNewStep({first});
    EXPECT_EQ(lamp->transform->Position(), Vec3(1, 2.5f, -3));
}

// The lesson editor's declarations come and go, and share their object like those of the player.
TEST_F(LessonObjects, LiveUntilTheirLastDeclarationGoes) {
    // Makes its object straight from the template instead of going through Initialize. The id is
    // therefore set by hand and the declaration has to be registered by hand.
    struct Declaration : QelMCObjectSetup {
        SceneObject* GetMCObject() override { return QelMC3DManager::MakeObject(id, QelResourceManager::GetResource("Lamp"), false); }
    };
    IQelMCObjectSetup* declared[3];
    for (auto& each : declared) {
        auto* setup = SceneObject::Create("Editor")->Add<Declaration>();
        setup->id = "lamp";
        // The assignment inside the argument keeps the pointer in the array and registers it in
        // one go.
        QelMC3DManager::RegisterLessonObjectSetup(each = setup);
    }
    QelMC3DManager::ShowNewStep({declared[0]});
    SceneObject* lamp = QelMC3DManager::GetObjectByID("lamp");
    QelMC3DManager::ShowNewStep({declared[1]});
    // The third declaration was never shown, yet asking it for its object must find the existing
    // one rather than make a second lamp under the same id.
    EXPECT_EQ(declared[2]->GetMCObject(), lamp);

    // Two of three declarations go, among them the one shown first. The frame that follows gives a
    // delayed destruction the chance to happen, so the check after it would notice a lamp that was
    // given up too early.
    QelMC3DManager::ContentWasDeleted({declared[0], declared[2]});
    stage.Frame();
    EXPECT_EQ(QelMC3DManager::GetObjectByID("lamp"), lamp);
    EXPECT_EQ(QelMC3DManager::GetDefinitionForObject("lamp"), declared[1]);
    QelMC3DManager::ContentWasDeleted({declared[1]});
    EXPECT_EQ(QelMC3DManager::GetObjectByID("lamp"), nullptr);
    EXPECT_EQ(QelMC3DManager::GetDefinitionForObject("lamp"), nullptr);
    // The id is free at once, but the object itself is only marked for destruction, so it can
    // still be asked here.
    EXPECT_TRUE(lamp->IsDoomed());
}

// Two declarations with the same source and no id must not end up sharing one object, so ids are
// generated for them.
TEST_F(LessonObjects, WithoutAnIdGetOneEach) {
    auto *a = Declare({{"src", "Lamp"}}), *b = Declare({{"src", "Lamp"}});
    EXPECT_TRUE(a->GetID().starts_with("UniqueIDGenerated_"));
    EXPECT_NE(a->GetID(), b->GetID());
    // Reusing a generated id with another source is a conflict, because one id stands for one
    // object and so for one source.
    Declare({{"id", a->GetID()}, {"src", "Other"}});
    EXPECT_TRUE(stage.Logged("Two objects with same ID are specified with different src files"));
    // Loose text has no place in an object declaration and is reported. The blank piece leaves no
    // trace in the message, which quotes the words alone.
    a->AppendContent("  ");
    a->AppendContent("lost words");
    EXPECT_TRUE(stage.Logged("Content: [lost words]"));
}

// Both declarations are made while the template does not exist yet, and it is added only after the
// steps have changed.
TEST_F(LessonObjects, ThatArriveLateAppearOnlyWhereTheyBelong) {
    auto* early = Declare({{"id", "comet"}, {"src", "Comet"}});
    auto* late = Declare({{"id", "comet"}}, {Block("position", "7|0|0")});
    EXPECT_TRUE(stage.Logged("null prefab"));
    QelMC3DManager::ShowNewStep({early});
    QelMC3DManager::ShowNewStep({late});
    stage.AddResource("Comet.xml", R"(<object name="Comet"><QelMC3DObjectBasic/></object>)");
    // The object is requested through the earlier declaration, but the step at hand belongs to the
    // later one. The new object must therefore take the later blocks and stand at x = 7.
    ASSERT_TRUE(early->GetMCObject());
    EXPECT_EQ(Live("comet")->GetCurrentSetup(), late);
    EXPECT_EQ(Live("comet")->transform->Position(), Vec3(7, 0, 0));

    auto* moon = Declare({{"id", "moon"}, {"src", "Moon"}});
    EXPECT_TRUE(stage.Logged("null prefab"));
    QelMC3DManager::ShowNewStep({moon});
    // The moon's step is over before its template arrives, so asking for the object makes it
    // without showing it.
    QelMC3DManager::ShowNewStep({});
    stage.AddResource("Moon.xml", R"(<object name="Moon" active="false"><QelMC3DObjectBasic/></object>)");
    ASSERT_TRUE(moon->GetMCObject());
    EXPECT_FALSE(moon->GetMCObject()->IsActive());
}

// ---- blocks ----

TEST_F(LessonObjects, StartTheirAnimationAfreshInEachStep) {
    // Speed 0 freezes the clip at half of its one second, so the height stays at 10 * 0.5 = 5
    // however many frames pass.
    auto* up = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("anim", "Up", {{"percentage", "0.5"}}), Block("animatorSpeed", "0"),
                                                           Block("animatorBool", "TRUE", {{"parameter", "Lit"}})});
    auto* plain = Declare({{"id", "lamp"}});
    for (int round = 0; round < 2; ++round) {  // coming back gives the same picture
        QelMC3DManager::ShowNewStep({up});
        stage.Frame(10);
        auto* lamp = Live("lamp");
        EXPECT_FLOAT_EQ(Height(lamp), 5);
        // Property names are found in any mix of cases, as the spellings here and below show, and
        // the block's "TRUE" reads back as "true".
        EXPECT_EQ(lamp->GetProperty("ANIMATORBOOL:Lit"), "true");
        EXPECT_EQ(lamp->GetProperty("animatorSpeed"), "0.00");
        // Moves the clip to a fifth, a height of 2, as a disturbance that the second round must
        // not inherit.
        lamp->SetFloatProperty("Animation", 0.2f);
        stage.Frame();
        EXPECT_FLOAT_EQ(Height(lamp), 2);

        // This declaration names nothing about the animator, so the state, the parameter and the
        // speed have to fall back to the template's values instead of keeping those of the step
        // before.
        QelMC3DManager::ShowNewStep({plain});
        stage.Frame();
        EXPECT_FLOAT_EQ(Height(lamp), 0);
        EXPECT_EQ(lamp->GetProperty("AnimatorBool:Lit"), "false");
        EXPECT_EQ(lamp->GetProperty("animatorspeed"), "1.00");
    }
}

TEST_F(LessonObjects, SayWhatABlockLacks) {
    // The stone has neither an animator nor a view, so the blocks that need one have to complain.
    stage.AddResource("Stone.xml", R"(<object name="Stone"><QelMC3DObjectBasic/></object>)");
    struct {
        MCLabel block;
        const char* message;
    } cases[] = {{Block("anim", "Up"), "Will not play requested animation, no Animator found on Object - stone"},
                 {Block("animatorSpeed", "2"), "Will not set requested animator speed, no Animator found on Object - stone"},
                 {Block("animatorBool", "true"), "Will not set requested animator bool, no Animator found on Object - stone"},
                 {Block("position", "1|2"), "Could not parse the position value for stone, use format: ' x | y | z'"},
                 {Block("rotation", "1|2"), "Could not parse the euler rotation value for stone, use format: ' x | y | z'"},
                 {Block("rotation", "1|2|up"), "Could not parse the rotation value for stone, use format: ' x | y | z'"},
                 {Block("scale", ""), "Could not parse the scale value for stone, use format: ' x | y | z'"},
                 {Block("image-override", "a@b@c"), "Could not parse the override value for stone"},
                 {Block("image-replace", "", {{"mesh", "x"}}), "Could not image replace for stone"},
                 {Block("view", "Nowhere"), "stone has no view Nowhere"}};
    std::vector<MCLabel> blocks;
    // The faulty blocks share a single declaration, which also shows that one of them does not
    // keep the later ones from being handled.
    for (const auto& each : cases) blocks.push_back(each.block);
    QelMC3DManager::ShowNewStep({Declare({{"id", "stone"}, {"src", "Stone"}}, blocks)});
    const std::string log = stage.Log();
    for (const auto& each : cases) EXPECT_NE(log.find(each.message), std::string::npos) << each.message;
    stage.Logged("has no view");
    // The incomplete position "1|2" must leave the object where it was, not move it along the two
    // axes that could be read.
    EXPECT_EQ(Live("stone")->transform->Position(), Vec3(0));
}

TEST_F(LessonObjects, ChooseTheirViews) {
    stage.Load(R"(<object name="Camera" tag="MainCamera"><Camera/></object>)");
    auto* far = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("view", "Far")});
    auto* none = Declare({{"id", "lamp"}});
    QelMC3DManager::ShowNewStep({far});
    stage.Frame();
    auto* lamp = Live("lamp");
    auto* view = lamp->object->Child("Far")->Get<FreelookCameraZoomPanAndInputMap>();
    EXPECT_EQ(lamp->GetProperty("viewpoint"), "Far");
    EXPECT_FALSE(lamp->object->Child("Near")->IsActive());

    int clicks = 0;
    // Counts how often the view reports being chosen. Showing a step must not count, whereas
    // choosing through the property does: Near and then Far adds one for Far.
    view->onClickEvent.Add(stage.Owner(), [&] { ++clicks; });
    view->myFreelook->horizontal.value = 77;  // the learner has looked around
    // Showing the same step again is no change of view, yet the 77 left by looking around must
    // return to 0.
    QelMC3DManager::ShowNewStep({far});
    EXPECT_EQ(view->myFreelook->horizontal.value, 0);
    EXPECT_EQ(clicks, 0);
    lamp->SetProperty("Viewpoint", "Near");
    lamp->SetProperty("Viewpoint", "Far");
    EXPECT_EQ(clicks, 1);

    // With no view block and no default view, the previous view must be let go, so that no rig
    // drives the camera.
    QelMC3DManager::ShowNewStep({none});
    EXPECT_EQ(lamp->GetProperty("viewpoint"), "");
    EXPECT_EQ(OrbitRig::Driving(), nullptr);
    // The default view is the fallback for a step that names none, and here it is "Near", the
    // first in the template.
    lamp->useDefaultView = true;
    QelMC3DManager::ShowNewStep({none});
    EXPECT_EQ(lamp->GetProperty("viewpoint"), "Near");
}

TEST_F(LessonObjects, GiveTheCameraToTheSameViewWhateverCameBefore) {
    auto *a = Declare({{"id", "a"}, {"src", "Lamp"}}, {Block("view", "Near")}),
         *b = Declare({{"id", "b"}, {"src", "Lamp"}}, {Block("view", "Near")});
    // The step before contains nothing, a or b. The first entry spells out the vector type so that
    // the bare braces after it can be read as the same type.
    for (const auto& before : {std::vector<IQelMCObjectSetup*>{}, {a}, {b}}) {
        QelMC3DManager::ShowNewStep(before);
        stage.Frame();
        QelMC3DManager::ShowNewStep({a, b});
        stage.Frame();
        // Both objects name a view, and the one declared last in the step gets the camera, even if
        // the other held it before.
        EXPECT_TRUE(OrbitRig::Driving()->object->IsBelow(Live("b")->object));
    }
}

TEST_F(LessonObjects, LeaveTheCameraToTheViewThatTheStepNames) {
    // The tent wants its default view whenever the step names none for it, so it competes with the
    // view named for the lamp.
    stage.AddResource("Tent.xml", R"(<object name="Tent"><QelMC3DObjectBasic useDefaultView="true"/>
        <object name="Inside"><OrbitRig/><FreelookCameraZoomPanAndInputMap/></object></object>)");
    // Names the driving view as "object/view", for example "lamp/Far", or "none" if no rig drives
    // the camera.
    const auto seen = [&] {
        stage.Frame();
        const OrbitRig* rig = OrbitRig::Driving();
        return rig ? rig->object->Parent()->Name() + "/" + rig->object->Name() : "none";
    };
    auto* lamp = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("view", "Far")});
    auto *tent = Declare({{"id", "tent"}, {"src", "Tent"}}), *late = Declare({{"id", "late"}, {"src", "Late"}});
    EXPECT_TRUE(stage.Logged("null prefab"));
    // The tent stands after the lamp in the step, but a default view must not outrank one that the
    // step names, whatever the order.
    QelMC3DManager::ShowNewStep({lamp, tent, late});
    EXPECT_EQ(seen(), "lamp/Far");
    // The late object uses the tent's template and so wants its default view too. Arriving in the
    // middle of a step must not take the camera from the lamp.
    stage.AddResource("Late.xml", R"(<object use="Tent"/>)");
    ASSERT_TRUE(late->GetMCObject());
    EXPECT_EQ(seen(), "lamp/Far");

    Live("tent")->SelectViewpoint("Inside");  // as the controls in the text do
    EXPECT_EQ(seen(), "tent/Inside");
    // "Far" is already the lamp's chosen view, but choosing it again has to bring the camera back
    // from the tent.
    Live("lamp")->SelectViewpoint("Far");
    EXPECT_EQ(seen(), "lamp/Far");
    // Without the lamp no view is named in this step, so the tent's default view may have the
    // camera.
    QelMC3DManager::ShowNewStep({tent});
    EXPECT_EQ(seen(), "tent/Inside");
}

TEST_F(LessonObjects, WithoutAViewAreSeenByTheScenesOwn) {
    // The scene's own view has the claim -1, and the views of the objects are expected to come
    // before it while one of them is chosen.
    auto* own = stage.Load<FreelookCameraZoomPanAndInputMap>(
        R"(<object name="Own"><OrbitRig claim="-1"/><FreelookCameraZoomPanAndInputMap/></object>)");
    auto *near = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("view", "Near")}), *plain = Declare({{"id", "lamp"}});
    QelMC3DManager::ShowNewStep({near});
    stage.Frame(3);
    stage.Drag({300, 300}, {500, 400});
    EXPECT_EQ(own->myFreelook->horizontal.value, 0);  // the learner turns what is seen only
    QelMC3DManager::ShowNewStep({plain});
    // The last drag left the pointer at (500, 400), so it is brought back to the start before the
    // next one.
    stage.MovePointer({300, 300});
    stage.Drag({300, 300}, {500, 400});
    EXPECT_NE(own->myFreelook->horizontal.value, 0);
    // Showing the step again resets the scene's own view as well, not just the views that belong
    // to objects.
    QelMC3DManager::ShowNewStep({plain});
    EXPECT_EQ(own->myFreelook->horizontal.value, 0);
}

// What a step looks like depends on nothing but the step: not on those before, nor on what the learner did there.
TEST_F(LessonObjects, GiveTheSamePictureWheneverTheirStepComesBack) {
    ASSERT_TRUE(OpenWindow("test", {120, 80}));
    auto* camera =
        stage.Load<Camera>(R"(<object name="Camera" tag="MainCamera"><Camera/><object rotation="30 30 0"><Light shadows="false"/></object></object>)");
    camera->target = Texture::MakeTarget({120, 80});
    // Shows the step, lets 40 frames of 0.1 s pass, which is four seconds for movements to settle,
    // then renders once into the target and reads it back. The layers are switched on just for
    // that one rendering.
    const auto picture = [&](const std::vector<IQelMCObjectSetup*>& step) {
        QelMC3DManager::ShowNewStep(step);
        for (int i = 0; i < 40; ++i) RunFrame(0.1f);
        camera->layers = ~0u;
        camera->Render();
        camera->layers = 0;  // what happens in between needs no pictures
        return camera->target->Read();
    };
    camera->layers = 0;
    // Puts plain materials under these two names before the globe is declared, so that this test
    // works with them.
    for (const char* large : {"surface", "weather"}) stage.AddResource(Concat("Globe/", large, ".xml"), R"(<Material shader="Diffuse"/>)");
    auto* asia = Declare({{"id", "globe"}, {"src", "Globe"}},
                         {Block("view", "Asia"), Block("animatorBool", "false", {{"parameter", "Clouds"}}),
                          Block("pin", "Delhi", {{"x-coord", "77"}, {"y-coord", "28"}, {"panel-mode", "always"}})});
    // Turning is set here but not mentioned for Asia, so the return to Asia succeeds only if an
    // unnamed parameter falls back by itself.
    auto* europe = Declare({{"id", "globe"}}, {Block("view", "Europe"), Block("animatorBool", "true", {{"parameter", "Turning"}}),
                                               Block("position", "1|0|0")});
    // The block is added after the declaration was made, and it still has to count when the step
    // is shown.
    asia->AddLabel(Block("position", "0|0|0"));
    auto* water = Declare({{"id", "water"}, {"src", "WaterMolecule"}}, {Block("anim", "Bend"), Block("animatorSpeed", "0")});
    const Picture first = picture({asia, water});
    // Guards the comparison below: if both steps looked alike, finding equal pictures afterwards
    // would prove nothing.
    EXPECT_FALSE(picture({europe}) == first);
    // The learner zooms and turns in the step between; none of it may show in the picture of the
    // first step.
    stage.Wheel({500, 500}, 1);
    stage.Drag({300, 300}, {500, 400});
    EXPECT_TRUE(picture({asia, water}) == first);

    // Ten frames let things come to rest with the layers on again; the count of drawn frames must
    // then stay the same over twenty more.
    camera->layers = ~0u;
    stage.Frame(10);
    const int drawn = DrawnFrames();
    stage.Frame(20);
    EXPECT_EQ(DrawnFrames(), drawn) << "at rest nothing is drawn";
    CloseWindow();
}

TEST_F(LessonObjects, TakePicturesOnTheirMeshes) {
    // The folder is shared by whatever runs in this program, so it is emptied again at the end of
    // the test.
    LessonPictures::editedFolder = stage.Folder();
    // The odd size of 2 by 3 serves to recognise the picture on the mesh.
    WriteBytes(stage.Folder() + "/sea.png", EncodePng(Picture(2, 3)));
    // Entries are parted by "|", and each reads picture @ mesh. The mesh path may begin with the
    // object's id, as in lamp/Arm, or leave it out. The missing picture and the path that leads
    // out of the folder are reported, and neither may cost the arm its good picture.
    auto* setup = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("image-override", "sea @ lamp/Arm | gone @ Arm | ../../outside @ Arm"),
                                                              Block("image-replace", "", {{"mesh", "rm"}, {"image-src", "sea"}})});
    QelMC3DManager::ShowNewStep({setup});
    EXPECT_TRUE(stage.Logged("no picture for a 3D object at " + stage.Folder() + "/gone.png"));
    EXPECT_TRUE(stage.Logged("a place outside its lesson"));
    auto* lamp = Live("lamp");
    auto* arm = lamp->object->Child("Arm")->Get<MeshRenderer>();
    EXPECT_EQ(arm->OwnMaterial()->GetTexture()->Size(), Int2(2, 3));

    // With the blocks gone, the editor's notice has to take the picture off again; the arm had no
    // texture of its own.
    setup->labels.clear();
    lamp->ConfigsWereChangedInEditor();
    EXPECT_EQ(arm->OwnMaterial()->GetTexture(), nullptr);
    LessonPictures::editedFolder.clear();
}

// ---- animators as authors see them ----

TEST_F(LessonObjects, RememberWhatAnAuthorChangedOnTheirAnimator) {
    auto* description = stage.Load<QelMCAnimatorController>(R"(<object use="Lamp"/>)");
    // Nothing has been played yet, so the answer is the state marked as the default.
    EXPECT_EQ(description->GetAnimationPlaying(0), "Rest");
    // Repeated changes of one thing must merge: two calls for the animation, three for the
    // parameter and one for the speed leave three labels, and the parameter keeps its last value,
    // true.
    description->SetAnimationPlaying("Up", 0, 0.5f);
    description->SetAnimationPlaying("Up", 0, 0.1f);
    for (bool on : {true, false, true}) description->SetBoolParameterValue("Lit", on);
    description->SetAnimatorSpeed(1.5f);
    std::string text;
    for (const MCLabel& block : description->GetSaveStateLabelList()) text += block.GetTextRepresentation() + "\n";
    EXPECT_NE(text.find("Up"), std::string::npos) << text;
    EXPECT_NE(text.find("True"), std::string::npos) << text;
    EXPECT_NE(text.find("1.5"), std::string::npos) << text;
    EXPECT_EQ(description->GetSaveStateLabelList().size(), 3u);

    // The lamp has a single layer, number 0. An unknown layer, state or parameter is each answered
    // with its own message.
    description->SetAnimationPlaying("Up", 1, 0);
    EXPECT_TRUE(stage.Logged("Trying to play at a unavailable layer 1."));
    description->SetAnimationPlaying("Down", 0, 0);
    EXPECT_TRUE(stage.Logged("Could not find state Down in state list for layer 0"));
    description->SetBoolParameterValue("Loud", true);
    EXPECT_TRUE(stage.Logged("Could not find parameter Loud"));
}

// ---- controls in the text ----

class Hooks : public LessonObjects {
protected:
    Hooks() : step(Step()) { step->object->EnterWorld(); }

    // Builds a hook with every control it could need, two fields sharing the toggle and two the
    // slider. The caller's text adds further attributes such as myHookType; an empty text leaves
    // the type at its default. Properties are set before the holder.
    QelMCObjectHook* Hook(const std::string& fields, const TagProperties& properties) {
        auto* hook = stage.Load<QelMCObjectHook>(
            R"(<object rect="fill"><QelMCObjectHook contentLabel="Caption" sendGeneralMessageBtn="Button" boolToggle="Toggle"
                 sendBoolMessageToggle="Toggle" valueSlider="Slider" sendFloatMessageSlider="Slider" targetPropertyName="Speed" )" +
            fields + R"(/>
               <object name="Caption"><RichLabel/></object><object name="Speed"><RichLabel/></object><object name="Button"><Button/></object>
               <object name="Toggle"><Toggle/></object><object name="Slider"><Slider max="20"/></object></object>)");
        hook->Initialize(properties);
        hook->SetHolder(step);
        return hook;
    }
    Ref<QelMCStep> step;
};

TEST_F(Hooks, ActOnTheStepsObjects) {
    auto* toggle = Hook(R"(myHookType="ANIMATOR_BOOL_PARAMETER")", {{"target", "lamp"}, {"property", "AnimatorBool:Lit"}});
    auto* slider = Hook(R"(myHookType="ANIMATOR_SPEED_SETTER")", {{"target", "lamp"}, {"property", "AnimatorSpeed"}});
    auto* view = Hook(R"(myHookType="VIEW_SELECTOR")", {{"target", "lamp"}, {"property", "Far"}});
    // The hooks spend these frames without a lamp to act on and must connect to it once it is
    // declared.
    stage.Frame(3);  // the object is declared after them
    auto* setup = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("animatorBool", "true", {{"parameter", "Lit"}})}, step);
    QelMC3DManager::ShowNewStep({setup});
    stage.Frame();
    auto* lamp = Live("lamp");
    EXPECT_TRUE(toggle->boolToggle->IsOn());
    // The slider counts in quarters of the speed: 4 stands for 1.00x, and the 2 set below gives
    // 0.50x.
    EXPECT_EQ(slider->valueSlider->Value(), 4);
    EXPECT_EQ(slider->targetPropertyName->Text(), "1.00x");

    toggle->boolToggle->Switch();
    slider->valueSlider->SetValue(2);
    view->sendGeneralMessageBtn->Click();
    EXPECT_EQ(lamp->GetProperty("animatorBool:Lit"), "false");
    EXPECT_EQ(lamp->GetProperty("animatorSpeed"), "0.50");
    EXPECT_EQ(slider->targetPropertyName->Text(), "0.50x");
    EXPECT_EQ(lamp->GetProperty("viewpoint"), "Far");

    // Showing the step resets the lamp to its blocks, and Show makes the controls read it again.
    // Otherwise they would keep the learner's values, off and 2, while the lamp has true and 1.00.
    QelMC3DManager::ShowNewStep({setup});  // the learner comes back: controls tell the truth
    for (auto* hook : {toggle, slider}) hook->Show();
    EXPECT_TRUE(toggle->boolToggle->IsOn());
    EXPECT_EQ(slider->valueSlider->Value(), 4);
}

TEST_F(Hooks, OfATabThatIsOpenedLeadToTheirView) {
    auto* tab = stage.Load(R"(<object rect="fill" active="false"><TabLeadsToItsView/></object>)");
    auto* view = Hook(R"(myHookType="VIEW_SELECTOR")", {{"target", "lamp"}, {"property", "Far"}});
    // The hook moves into the closed tab, so its view must wait until the tab opens; no button is
    // clicked in this test.
    view->object->SetParent(tab);
    auto* setup = Declare({{"id", "lamp"}, {"src", "Lamp"}}, {Block("view", "Near")}, step);
    QelMC3DManager::ShowNewStep({setup});
    stage.Frame(3);
    EXPECT_EQ(Live("lamp")->GetProperty("viewpoint"), "Near");
    tab->SetActive(true);
    stage.Frame(3);
    EXPECT_EQ(Live("lamp")->GetProperty("viewpoint"), "Far");

    // The tab is closed and the step shown again to bring the view back to Near, so that a jump to
    // Far on opening would be noticed. With two selectors in the tab no choice is made.
    tab->SetActive(false);
    Hook(R"(myHookType="VIEW_SELECTOR")", {{"target", "lamp"}, {"property", "Near"}})->object->SetParent(tab);
    QelMC3DManager::ShowNewStep({setup});
    tab->SetActive(true);
    stage.Frame(3);
    EXPECT_EQ(Live("lamp")->GetProperty("viewpoint"), "Near") << "with two of them the learner chooses";
}

TEST_F(Hooks, SendMessagesToWhoeverListens) {
    std::string heard;
    using Bus = QelMCHookMessageManager;
    // A listener registered twice is called twice, which is why "tip-" appears double in the
    // result.
    for (int twice = 0; twice < 2; ++twice) {
        Bus::RegisterBoolMessageListener(
            "TipControl", {stage.Owner(), [&](const std::string& message, bool on) { heard += message + (on ? "+" : "-"); }});
    }
    Bus::RegisterFloatMessageListener(
        "Zoom", {stage.Owner(), [&](const std::string& message, float value) { heard += message + FormatNumber(value); }});
    // The name "Zoom" is used for both a float and a simple listener. The kinds are kept apart:
    // the slider reaches the first, the button the second.
    Bus::RegisterSimpleMessageListener("Zoom", {stage.Owner(), [&](const std::string& message) { heard += message + "!"; }});
    {
        // The owner dies at the end of this block, so its listener must stay silent and "dead"
        // must not turn up in the text.
        Tracked gone;
        Bus::RegisterSimpleMessageListener("Zoom", {&gone, [&](const std::string&) { heard += "dead"; }});
    }
    // "maybe" is no truth value, and the toggle is expected to be on in that case.
    auto* tip = Hook(R"(myHookType="BOOL_MESSAGE")", {{"target", "TipControl"}, {"property", "tip"}, {"value", "maybe"}});
    auto* zoom = Hook(R"(myHookType="FLOAT_MESSAGE")", {{"target", "Zoom"}, {"property", "to"}, {"value", "0.5"}});
    auto* reset = Hook(R"(myHookType="GENERAL_MESSAGE")", {{"target", "Zoom"}, {"property", "reset"}});
    EXPECT_TRUE(tip->sendBoolMessageToggle->IsOn());
    EXPECT_EQ(zoom->sendFloatMessageSlider->Value(), 0.5f);
    // Setting the controls to their first values is not an act of the learner and must send
    // nothing.
    EXPECT_EQ(heard, "");
    tip->sendBoolMessageToggle->SetOn(false);
    zoom->sendFloatMessageSlider->SetValue(2);
    reset->sendGeneralMessageBtn->Click();
    // Switching off gives "tip-" from both registrations, the slider at 2 gives "to2", and the
    // button gives "reset!".
    EXPECT_EQ(heard, "tip-tip-to2reset!");
    // Nobody listens under this name; the call has to pass without harm.
    Bus::BroadcastSimpleMessage("Nobody", "hello");
}

TEST_F(Hooks, TellTheTruthWhenTheirStepIsShownAgainWhereverTheyStand) {
    int heard = 0;
    QelMCHookMessageManager::RegisterBoolMessageListener("Clouds", {stage.Owner(), [&](const std::string&, bool) { ++heard; }});
    auto* clouds = Hook(R"(myHookType="BOOL_MESSAGE")", {{"target", "Clouds"}, {"property", "show"}, {"value", "false"}});
    auto* height = Hook(R"(myHookType="FLOAT_MESSAGE")", {{"target", "Clouds"}, {"property", "height"}, {"value", "0.5"}});
    // A second call with the same holder must not connect the hook twice: one switch is still
    // heard once.
    clouds->SetHolder(step);  // as a carousel does
    clouds->sendBoolMessageToggle->Switch();
    EXPECT_EQ(heard, 1);
    height->sendFloatMessageSlider->SetValue(3);
    // Announces the step by its id, upon which the hooks return to their declared values, off and
    // 0.5. They do so silently: the count is 2 after the next switch, not 3.
    OnLessonStepShown()(step->GetID());
    EXPECT_FALSE(clouds->sendBoolMessageToggle->IsOn());
    EXPECT_EQ(height->sendFloatMessageSlider->Value(), 0.5f);
    clouds->sendBoolMessageToggle->Switch();
    EXPECT_EQ(heard, 2);
}

TEST_F(Hooks, SayWhatIsWrongAndEndWithTheirStep) {
    // Unlike GetProperty, which takes any case, the hook insists on the exact spelling
    // "AnimatorSpeed".
    Hook(R"(myHookType="ANIMATOR_SPEED_SETTER")", {{"target", "lamp"}, {"property", "animatorspeed"}});
    EXPECT_TRUE(stage.Logged("We only support property type AnimatorSpeed with injected slider."));
    Hook("", {{"target", "lamp"}, {"property", "Lit"}});
    EXPECT_TRUE(stage.Logged("We support property type AnimatorBool with injected toggle."));
    Hook("", {{"target", "lamp"}});
    EXPECT_TRUE(stage.Logged("We need both 'target' and 'property' properties."));
    // The property has the right form, so the unknown parameter can come to light only when the
    // lamp is there to be asked.
    Hook("", {{"target", "lamp"}, {"property", "AnimatorBool:Loud"}});
    Declare({{"id", "lamp"}, {"src", "Lamp"}}, {}, step);
    stage.Frame();
    EXPECT_TRUE(stage.Logged("Could not find boolean animation paramenter for Loud"));

    // This hook waits for an object that is never declared, so it is still waiting when its step
    // is destroyed.
    auto* waiting = Hook(R"(myHookType="VIEW_SELECTOR")", {{"target", "never"}, {"property", "Far"}});
    waiting->AppendContent("From the ");
    waiting->AppendContent("Sun");
    // The caption arrives in pieces and is checked once the end of the text has been announced.
    waiting->DoneAppending();
    EXPECT_EQ(waiting->contentLabel->Text(), "From the Sun");
    // The step goes before the hook. The frames after each removal would bring out a wait that
    // still reaches for something destroyed.
    step->object->DestroyNow();
    stage.Frame(3);
    waiting->object->DestroyNow();
    stage.Frame(3);
}

// ---- surroundings ----

TEST_F(LessonObjects, BringTheirSkyForOneStepOnly) {
    // The environment is shared, so a copy is kept here and put back as the last act of the test.
    const Environment before = TheEnvironment();
    stage.Load(R"(<object><SceneEnvironment><environment skybox="materials/sky" fog="true" fogDensity="0.5"/></SceneEnvironment>
                  <QelEnvironmentManager/></object>)");
    const auto own = TheEnvironment().skybox;
    stage.AddResource("Night.xml", R"(<object><SetSkyboxOnAwake skybox="materials/gold" ambientIntensity="0.3"/></object>)");
    auto* night = Declare({{"id", "night"}, {"src", "Night"}});
    QelMC3DManager::ShowNewStep({night});
    EXPECT_EQ(TheEnvironment().skybox->name, "materials/gold");
    // The night object replaces the whole of the surroundings, not just the sky: the scene's fog
    // has to be gone as well.
    EXPECT_FALSE(TheEnvironment().fog);
    // The reset comes before the next step is shown; afterwards the sky, the fog and the ambient
    // intensity, 0.3 under the night sky, must be the scene's again.
    QelEnvironmentManager::ResetEnvironmentToDefault();
    QelMC3DManager::ShowNewStep({});
    EXPECT_EQ(TheEnvironment().skybox, own);
    EXPECT_TRUE(TheEnvironment().fog);
    EXPECT_EQ(TheEnvironment().ambientIntensity, 1);
    TheEnvironment() = before;
}

TEST_F(LessonObjects, InstallTheirLightProbesWhileTheyAreThere) {
    stage.AddResource("Glow.xml",
                      R"(<LightProbes><probes><Probe position="0 1 0"><light shares="0.2 0.2 0.2"/></Probe></probes></LightProbes>)");
    stage.Load(R"(<object position="0 1 0"><Light kind="Point"/></object>)");  // exactly there: it shines from nowhere
    auto* lamp = stage.Load(R"(<object name="Probed"><PrefabLightProbeData lightProbeData="Glow" addAmbientAtRuntime="true"
                               ambientColor="#FFFFFF" includeRealtimeLights="true"/></object>)");
    // Switched off before a frame has passed, so the probes must not be installed by an object
    // that is not active.
    lamp->SetActive(false);
    stage.Frame(3);
    EXPECT_EQ(TheEnvironment().probes, nullptr);
    lamp->SetActive(true);
    stage.Frame(2);
    ASSERT_TRUE(TheEnvironment().probes);
    // The probe's own 0.2 and the white ambient colour of 1 add up to 1.2; the light at the very
    // same place adds nothing.
    EXPECT_TRUE(Near(TheEnvironment().probes->At({0, 1, 0}).At(kUp), Vec3(1.2f)));
    // The asset still holds 0.2. If the ambient light were added to the asset itself, it would
    // grow with each activation.
    EXPECT_EQ(FindAsset<LightProbes>("Glow")->probes[0].light.shares[0], Vec3(0.2f));
    // Removal is immediate: no frame passes before the check.
    lamp->SetActive(false);
    EXPECT_EQ(TheEnvironment().probes, nullptr);
}

// ---- from packages ----

TEST_F(LessonObjects, FromAPackageAreThereWhenItHasCome) {
    const std::string folder = stage.Folder() + "/server/packages/comet/1/";
    // The lesson asks for the package by "comet", while the template inside it is called "Comet";
    // the description links the two.
    WriteText(folder + "description.txt", "type:Asset\nprefabName:Comet\norder:1\n");
    WriteText(folder + "content/Comet.xml", R"(<object name="Comet"><QelMC3DObjectBasic/></object>)");
    const auto server = std::make_unique<ContentServer>(stage.Folder() + "/server");
    // The server's address is known only once it runs, so the configuration is put together here
    // rather than written out.
    stage.AddResource("Config.txt", Concat("version:1\nTargetFPS:60\nminutesBetweenServerChecks:60\nconfigRemoteURL:", server->Address(),
                                           "/configuration.txt\nremoteObjectListURL:", server->Address(),
                                           "/catalogue\nremoteFileBucketURL:", server->Address(), "/packages/\n"));
    WriteText(stage.Folder() + "/server/configuration.txt", "version:1\n");
    // The version is kept beyond a single test; -1 is below the 1 in the configuration, whatever
    // was loaded before.
    ConfigurationHandler::currConfigVersion = -1;
    stage.Load(R"(<scene><object><ConfigurationHandler configFile="Config"/></object><object><RemoteObjectsManager/></object></scene>)");

    // The blanks and the capital letter in " True " must not keep it from being read as true.
    const TagProperties remote{{"id", "comet"}, {"src", "comet"}, {"remote", " True "}};
    auto* setup = Declare(remote, {Block("position", "0|3|0")});  // before the catalogue knows it
    QelMC3DManager::ShowNewStep({setup});
    // Unlike a template missing locally, a package on its way holds the progress below 1 until its
    // object is there.
    EXPECT_LT(QelMC3DManager::GetLoadingProgress(), 1);
    ASSERT_TRUE(stage.RunUntil([&] { return Live("comet"); }));
    EXPECT_EQ(Live("comet")->transform->Position(), Vec3(0, 3, 0));
    EXPECT_EQ(QelMC3DManager::GetLoadingProgress(), 1);

    auto* package = RemoteObjectsManager::GetRemoteObjectConfig("comet");
    // The package counts who needs it: one declaration makes 1, and destroying the manager has to
    // give that claim back.
    EXPECT_EQ(package->requesters, 1);
    QelMC3DManager::instance->object->DestroyNow();  // the learner leaves
    EXPECT_EQ(package->requesters, 0);
    auto* left = Declare(remote);
    left->object->DestroyNow();  // while it is on its way
    // The declaration was destroyed with its request still under way, so the claim may be returned
    // a little later and is waited for.
    EXPECT_TRUE(stage.RunUntil([&] { return package->requesters == 0; }));
}

TEST_F(LessonObjects, FromAPackageNobodyKnowsHoldNothingUp) {
    auto* setup = Declare({{"id", "x"}, {"src", "unknown"}, {"remote", "true"}});
    // The wait for an unknown package lasts about five seconds: after 4.9 s it still counts as
    // loading, after 5.4 s it has been given up, logged and left without an object.
    stage.Run(4.9f);
    EXPECT_LT(QelMC3DManager::GetLoadingProgress(), 1);
    stage.Run(0.5f);
    EXPECT_EQ(QelMC3DManager::GetLoadingProgress(), 1);
    EXPECT_NE(stage.Log().find("Could not find remote config for our object"), std::string::npos);
    EXPECT_EQ(setup->GetMCObject(), nullptr);
}
