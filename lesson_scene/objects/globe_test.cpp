/*
 * Checks the globe, its pins, the picture frame and the shipped templates on a small stage with a
 * camera and a simulated pointer. The fixture builds a globe with a pin template from markup; the
 * tests feed it blocks through ApplySetup, let frames or seconds pass and look at positions,
 * panels, labels and the log. Time has to be run by hand, since panels are placed, faded and
 * switched off in the pins' late update. The last two tests load the objects from the data folder,
 * directly and out of bundles.
 */
#include <gtest/gtest.h>

#include "engine/assets/asset_bundle.h"
#include "engine/content/bundle_file.h"
#include "engine/testing/stage.h"
#include "lesson_scene/camera/main_camera.h"
#include "lesson_scene/objects/basic_object.h"
#include "lesson_scene/objects/globe.h"
#include "lesson_scene/objects/globe_pin.h"
#include "lesson_scene/objects/lesson_pictures.h"
#include "lesson_scene/objects/picture_frame.h"

// A globe of radius 1, seen from above the place where the equator meets the first meridian.
class Globe : public testing::Test {
protected:
    Globe() {
        // A square screen puts its middle, (500, 500), on the pin at longitude 0 and latitude 0,
        // which faces the camera.
        stage.SetScreen({1000, 1000});
        stage.Load(
            R"(<object name="Camera" tag="MainCamera" position="0 0 5" rotation="0 180 0"><Camera/><QelMainCameraManager/></object>)");
        // The ball's collider, radius 0.9, lies just under the pins at distance 1, so it covers
        // those on the far side from the pointer. "TextContent" sits below "Deep" to make the
        // search go past direct children.
        globe = stage.Load<QelLessonObjGlobeMap>(R"(<object name="Globe"><QelLessonObjGlobeMap pinPrefab="Ball/Pin" pinDist="1"/>
          <object name="Ball"><SphereCollider radius="0.9"/>
            <object name="Pin" active="false"><SphereCollider radius="0.1"/>
              <QelLessonObjPinOnMap pinHead="Head" textPanelPrefab="Text" imgPanelPrefab="Picture"/>
              <object name="Head"><MeshRenderer mesh="shapes/sphere" material="materials/gold"/></object>
              <object name="Text" rect="center" active="false"><RectTransform position="0 0.2" scale="0.002 0.002 0.002"/><Canvas mode="World"/><CanvasGroup/>
                <object name="Deep"><object name="TextContent"><RichLabel/></object></object></object>
              <object name="Picture" rect="center" active="false"><Canvas mode="World"/><object name="ContentImage"><Image/></object></object>
            </object></object></object>)");
    }
    // The folder is static and would carry over into later tests.
    ~Globe() override { LessonPictures::editedFolder.clear(); }

    static MCLabel Pin(const std::string& x, const std::string& y, TagProperties more = {}, const std::string& text = "Here") {
        more.Set("type", "pin");
        more.Set("x-coord", x);
        more.Set("y-coord", y);
        return {more, text};
    }
    QelLessonObjPinOnMap* At(size_t i) { return globe->pins[i]->Get<QelLessonObjPinOnMap>(); }

    Stage stage;
    QelLessonObjGlobeMap* globe;
};

TEST_F(Globe, PutsPinsByLongitudeAndLatitude) {
    // The "view" block must leave no pin and no gap in the names, so the last block becomes pin3.
    // Its "east" is no number and counts as longitude 0; at latitude 90 the longitude 12 makes no
    // difference.
    globe->ApplySetup({Pin("0", "0"), Pin("90", "0"), Pin("12", "90"), {{{"type", "view"}}, ""}, Pin("east", "-30")});
    // Latitude -30 gives a height of -0.5 and a depth of the square root of 0.75, on a circle of
    // radius 1.
    const Vec3 places[] = {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}, {0, -0.5f, std::sqrt(0.75f)}};
    ASSERT_EQ(globe->pins.size(), 4u);
    for (size_t i = 0; i < 4; ++i) {
        EXPECT_TRUE(Near(globe->pins[i]->transform->Position(), places[i])) << i;
        // With pinDist 1 a pin's place is also its outward direction, so one table serves both
        // checks.
        EXPECT_TRUE(Near(globe->pins[i]->transform->Forward(), places[i])) << i;
        EXPECT_EQ(globe->pins[i]->Name(), Concat("pin", i));
    }
    // This reference tells whether the old pin is really gone: it is empty once the object has
    // been destroyed, while the new pin has the same name and index.
    const Ref<SceneObject> before = globe->pins[0];
    globe->ConfigsWereChangedInEditor();
    stage.Frame();
    EXPECT_FALSE(before);
    EXPECT_EQ(globe->pins.size(), 4u);
    EXPECT_EQ(globe->pins[0]->Name(), "pin0");
}

TEST_F(Globe, PinsShowTheirPanelsAsTheirStepSays) {
    globe->ApplySetup({Pin("0", "0", {{"panel-mode", "TOGGLE"}, {"color", "#FF0000"}}), Pin("-20", "0", {{"panel-mode", "hover"}}),
                       Pin("20", "0", {{"panel-mode", "always"}, {"panel-offset-y", "0.5"}}, " Oslo \n"),
                       Pin("180", "0", {{"panel-mode", "toggle"}})});
    stage.MovePointer({500, 500});
    EXPECT_FALSE(At(0)->IsPanelVisible());
    // Pins 0 and 3 lie on the same line of sight, one in front of the ball and one behind; the
    // click must reach the front one alone.
    stage.Click({500, 500});
    stage.Run(1);
    EXPECT_TRUE(At(0)->IsPanelVisible());
    EXPECT_TRUE(At(0)->textPanelPrefab->IsActive());
    EXPECT_FALSE(At(3)->IsPanelVisible()) << "it is behind the globe";
    stage.Click({500, 500});
    // Longer than the opening run, because the panel is switched off only after its alpha has run
    // down, which takes about 1.2 seconds at the default speed.
    stage.Run(2);
    EXPECT_FALSE(At(0)->IsPanelVisible());
    EXPECT_FALSE(At(0)->textPanelPrefab->IsActive());
    EXPECT_EQ(At(0)->pinHead->Get<Renderer>()->OwnMaterial()->GetColor(), (Color{1, 0, 0, 1}));

    const Vec3 hovered = Camera::Main()->WorldToScreen(globe->pins[1]->transform->Position());
    stage.MovePointer(Vec2(hovered));
    // One frame is enough: the late update changes the visible flag as soon as hovering changes,
    // long before the fade ends.
    stage.Frame();
    EXPECT_TRUE(At(1)->IsPanelVisible());
    stage.MovePointer({10, 10});
    stage.Frame();
    EXPECT_FALSE(At(1)->IsPanelVisible());

    const auto* label = At(2)->textPanelPrefab->GetBelow<RichLabel>();
    ASSERT_TRUE(label);
    EXPECT_EQ(label->Text(), "Oslo");
    const Vec3 head = Camera::Main()->WorldToScreen(At(2)->pinHead->transform->Position());
    const Vec3 panel = Camera::Main()->WorldToScreen(At(2)->textPanelPrefab->transform->Position());
    // The offset goes straight up, and drawing the panel nearer to the camera does not shift it on
    // the screen, so both share their x to within a pixel.
    EXPECT_NEAR(panel.x, head.x, 1);
    EXPECT_GT(panel.y, head.y + 50);
    // Front here means that the panel looks the same way as the camera, towards negative z.
    EXPECT_GT(Dot(At(2)->textPanelPrefab->transform->Forward(), -kForward), 0.9f);  // its front faces the camera
}

TEST_F(Globe, PinsShowPicturesOfTheLesson) {
    LessonPictures::editedFolder = stage.Folder();
    // The unusual size of 4 by 2 shows below that the sprite was made from this very file.
    WriteBytes(stage.Folder() + "/port.png", EncodePng(Picture(4, 2)));
    globe->ApplySetup({Pin("0", "0", {{"image-src", "port"}}), Pin("9", "0", {{"image-src", "gone"}})});
    EXPECT_EQ(At(0)->imgPanelPrefab->GetBelowWithInactive<Image>()->GetSprite()->Size(), Vec2(4, 2));
    EXPECT_NE(stage.Log().find("Could not find src for image in pin. SRC: " + stage.Folder() + "/gone.png"), std::string::npos);
    // The pin with the missing picture is still made; its image just stays empty.
    EXPECT_FALSE(At(1)->imgPanelPrefab->GetBelowWithInactive<Image>()->GetSprite());
}

TEST_F(Globe, TellsTheEditorWhatItTakes) {
    const auto configs = globe->GetSpecialConfigs();
    ASSERT_EQ(configs.size(), 1u);
    EXPECT_EQ(configs[0].parameters.size(), 6u);
    // The default block must work as it stands: its mode "always" opens the panel within
    // ApplySetup, before a frame has passed.
    globe->ApplySetup({globe->GetDefaultConfigOfType("pin")});
    EXPECT_TRUE(At(0)->IsPanelVisible());
    globe->GetDefaultConfigOfType("flag");
    EXPECT_TRUE(stage.Logged("Requesting default config of a unknown type: 'flag'. This class only handles 'pin'."));
}

TEST_F(Globe, AFrameTakesItsWidthFromTheStep) {
    auto* frame = stage.Load<QelLessonObjPictureFrame>(
        R"(<object><QelMC3DObjectBasic/><QelLessonObjPictureFrame leftBone="L" rightBone="R"/>
           <object name="L"/><object name="R" position="1.5 0 0"/></object>)");
    frame->ApplySetup({{{{"type", "width"}, {"size-x", "2"}}, ""}});
    frame->ApplySetup({frame->GetDefaultConfigOfType("width")});  // changes nothing
    // The width of 2 is split evenly about the middle, so both bones move although the markup has
    // the left one at 0.
    EXPECT_EQ(frame->leftBone->transform->LocalPosition(), Vec3(-1, 0, 0));
    EXPECT_EQ(frame->rightBone->transform->LocalPosition(), Vec3(1, 0, 0));
    frame->ConfigsWereChangedInEditor();  // an author has taken the first block away
    // The mirror image of the right bone's 1.5 in the markup.
    EXPECT_EQ(frame->leftBone->transform->LocalPosition(), Vec3(-1.5f, 0, 0));
}

// ---- what ships ----

TEST_F(Globe, ShippedObjectsHaveWhatTheirAnimatorsPromise) {
    for (const char* name : {"Globe", "WaterMolecule"}) {
        auto* object = stage.Load<QelMC3DObjectBasic>(Concat("<object use=\"", name, "\"/>"));
        ASSERT_TRUE(object) << name;
        EXPECT_GE(object->GetViewHandlers().size(), 3u);
        auto* animator = object->Get<Animator>();
        ASSERT_TRUE(animator->controller) << name;
        for (const auto& parameter : animator->controller->parameters) {
            // Gives each parameter the opposite of its starting value: one that starts at 0 is
            // switched on, another off. The run after it leaves time for the change to play.
            animator->SetBool(parameter.name, parameter.value == 0);
            stage.Run(0.3f);
        }
        animator->Rebind();
        animator->Evaluate();
    }
}

// They may move into packages: what they are made of is open to content, and found inside.
TEST_F(Globe, ShippedObjectsWorkInPackages) {
    for (const auto& [folder, name] :
         {std::pair("globe", "Globe"), {"water", "WaterMolecule"}, {"frame", "PictureFrame"}, {"skies", "StarrySpace"}}) {
        const std::string files = DataFolder() + "/templates/" + folder, path = stage.Folder() + "/" + folder + ".bundle";
        // The bundle is written to the stage's own folder, so the data folder is merely read.
        ASSERT_TRUE(WriteBundle(files, path, IndexOfFolder(files, {})));
        const auto bundle = AssetBundle::Open(path);
        ASSERT_TRUE(bundle) << folder;
        const SceneObject* prefab = bundle->FindTemplate(name);
        ASSERT_TRUE(prefab) << name;
        // Nothing is compared after this: the test is that a copy can be made from the bundle and
        // live through two frames.
        prefab->Copy();
        stage.Frame(2);
    }
}
