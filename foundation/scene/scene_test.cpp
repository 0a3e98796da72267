// Checks the scene components by loading small scenes from markup into a Stage, letting time or
// single frames pass, and comparing positions, states and logged messages with values worked out
// by hand. Fixtures share a scene between related tests. Time scale, orientation, platform and the
// debugger's message are set outside the stage, so the tests that change them put them back. The
// define comes first because it can only reach headers included after it.
#define ZX_USE_UTF8 1
#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>
#include <gtest/gtest.h>

#include "engine/platform/device.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "foundation/scene/activation.h"
#include "foundation/scene/bounds_collider.h"
#include "foundation/scene/camera_mask.h"
#include "foundation/scene/carousel_video.h"
#include "foundation/scene/development.h"
#include "foundation/scene/facing.h"
#include "foundation/scene/pulses.h"
#include "foundation/scene/qr_code.h"
#include "foundation/scene/reference_manager.h"
#include "foundation/scene/rotation.h"
#include "foundation/scene/scene_helpers.h"

// The turn about the up axis, which is also the axis RotateConstantly starts with.
static float TurnOf(const Component* component) { return component->transform->LocalEuler().y; }
// Compares around the circle: 359.95 and 0 are 0.05 apart, not 359.95.
static float NearTurn(float a, float b) { return std::abs(std::remainder(a - b, 360.0f)); }

// ---- turning ----

TEST(RotateConstantly, TurnsSmoothlyAndComesBackWhenShownAgain) {
    Stage stage;
    auto* globe = stage.Load<RotateConstantly>("<object><RotateConstantly startAngle=\"10\"/></object>");
    stage.Run(1);
    // Starts at 10 degrees and adds 5 a second for one second.
    EXPECT_NEAR(globe->currAngle, 15, 0.1f);
    EXPECT_NEAR(TurnOf(globe), 15, 0.1f);
    // Neither a second with time halted nor a second after Stop may add to the 15 degrees. The
    // scale is back at 1 before Stop, so the second check depends on Stop alone.
    TheClock().timeScale = 0;
    stage.Run(1);
    TheClock().timeScale = 1;
    globe->object->SendMessage("Stop");
    stage.Run(1);
    EXPECT_NEAR(TurnOf(globe), 15, 0.1f);
    globe->object->SendMessage("Play");
    // 70 s at 5 degrees add 350, and 15 + 350 = 365 wraps to 5.
    stage.Run(70);
    EXPECT_NEAR(globe->currAngle, 5, 0.5f);  // one turn later
    // Showing it again restores the rotation stored at the first enabling, which includes the
    // starting 10 degrees.
    globe->object->SetActive(false);
    globe->object->SetActive(true);
    EXPECT_NEAR(TurnOf(globe), 10, 0.01f);
}

TEST(RotateConstantly, TurnsInSteps) {
    Stage stage;
    auto* disc = stage.Load<RotateConstantly>("<object><RotateConstantly degreesPerSecond=\"90\" discreteSteps=\"4\"/></object>");
    // A turn lasts 4 s and has 4 positions, so a new one comes every second. Reading at 0.5 s, 1.5
    // s and so on stays half a second away from each change; the last reading, at 4.5 s, is back
    // at the first position.
    for (const float turn : {0, 90, 180, 270, 0}) {
        stage.Run(0.5f);
        EXPECT_LT(NearTurn(TurnOf(disc), turn), 0.1f) << turn;
        stage.Run(0.5f);
    }
}

TEST(RotateConstantly, WandersToNewAxes) {
    Stage stage;
    auto* stone = stage.Load<RotateConstantly>("<object><RotateConstantly randomizeAxisFrequency=\"0.5\"/></object>");
    // The two readings, at 0.4 s and 0.6 s, lie on either side of the first change at 0.5 s.
    stage.Run(0.4f);
    EXPECT_EQ(stone->axis, kUp);
    stage.Run(0.2f);
    EXPECT_NE(stone->axis, kUp);
    // The new axis must still have length 1.
    EXPECT_NEAR(Length(stone->axis), 1, 1e-4f);
}

TEST(RotateAroundObject, GoesAroundItsReference) {
    Stage stage;
    stage.Load("<object name=\"Sun\" position=\"1 0 0\"/>");
    auto* moon = stage.Load<RotateAroundObject>(R"(<object position="1 0 2"><RotateAroundObject reference="/Sun" startingAngle="90"
        continuous="false"/></object>)");
    stage.Frame();
    EXPECT_TRUE(stage.Logged("Requested to use animator speed on a RotateAroundObject object without animator"));
    // The moon starts 2 ahead of the sun, at offset (0, 0, 2). The starting 90 degrees bring that
    // to (2, 0, 0), so it stands at (3, 0, 0).
    EXPECT_LT(Distance(moon->transform->Position(), {3, 0, 0}), 1e-3f);
    // Steps fall due after 0.5, 1 and 1.5 s; the extra 0.05 s gets past the last one, since the
    // timer must exceed the limit. Another 90 degrees lead to offset (0, 0, -2).
    stage.Run(1.55f);  // three steps of 30 degrees
    EXPECT_LT(Distance(moon->transform->Position(), {1, 0, -2}), 1e-3f);
}

TEST(LookAtTarget, TurnsAndTellsOthers) {
    Stage stage;
    stage.Load("<object name=\"Goal\" position=\"5 0 0\"/>");
    // A spinner at rest serves as the receiver: the message Play sets its rotating flag, which is
    // easy to read.
    auto* listener = stage.Load<RotateConstantly>("<object name=\"Listener\"><RotateConstantly rotating=\"false\"/></object>");
    auto* eye = stage.Load<LookAtTarget>(R"(<object><LookAtTarget target="/Goal" toUpdate="/Listener" updateMessage="Play"/></object>)");
    stage.Frame();
    EXPECT_TRUE(listener->rotating);
    // After one frame the eye is on its way but not there. The goal lies along x, so the full turn
    // is 90 degrees.
    EXPECT_GT(TurnOf(eye), 1);
    EXPECT_LT(TurnOf(eye), 80);
    stage.Run(2);
    EXPECT_NEAR(TurnOf(eye), 90, 0.1f);
    // Standing on the target leaves no direction to look in, and the last heading must stay.
    eye->transform->SetPosition({5, 0, 0});
    stage.Run(0.1f);
    EXPECT_NEAR(TurnOf(eye), 90, 0.1f);
}

// ---- bounds ----

TEST(Sides, HaveAnOrder) {
    // The answer is the index of a side, counted from the shortest. In {3, 1, 2} the second
    // shortest is 2, at index 2.
    EXPECT_EQ(CreateColliderFromAllBounds::GetOnOrder(1, {3, 1, 2}), 2);
    // Of two equal sides the earlier one comes first.
    EXPECT_EQ(CreateColliderFromAllBounds::GetOnOrder(0, {2, 2, 5}), 0);
    // A rank beyond the last one means the longest side, here 9 at index 1.
    EXPECT_EQ(CreateColliderFromAllBounds::GetOnOrder(9, {3, 9, 2}), 1);
}

// Offers a model whose only mesh sits in a child, so that the bounds have to be gathered from
// below and the offsets of both objects count: 10 + 1 along x puts the middle at (11, 2, 3).
class BoundsCollider : public testing::Test {
protected:
    BoundsCollider() {
        model = stage.Load(R"(<object name="Model" position="10 0 0"><object position="1 2 3" scale="4 0.1 2"><MeshRenderer mesh="shapes/box"/></object></object>)");
    }
    Stage stage;
    SceneObject* model;
};

TEST_F(BoundsCollider, ABoxElsewhereMovesToTheMeshes) {
    auto* maker = stage.Load<CreateColliderFromAllBounds>("<object name=\"Limits\" position=\"-5 0 0\"><CreateColliderFromAllBounds root=\"/Model\"/></object>");
    // Fetched before the call, because the maker removes itself when it succeeds and can't be
    // asked for its object afterwards.
    SceneObject* limits = maker->object;
    const BoxCollider* box = maker->CalculateBounds(true, false);
    // With these arguments the thinnest side comes out as 0.001 instead of the mesh's 0.1; the
    // other two keep their lengths.
    EXPECT_LT(Distance(box->Size(), {4, 0.001f, 2}), 1e-3f);
    EXPECT_LT(Distance(limits->transform->Position(), {11, 2, 3}), 1e-3f);
    EXPECT_EQ(limits->layer, kUnseenLayer);
    EXPECT_FALSE(limits->Get<CreateColliderFromAllBounds>());
}

TEST_F(BoundsCollider, ABoxOnTheModelLeavesItInPlace) {
    model->Add<CreateColliderFromAllBounds>()->CreateBounds();
    // Moving this object would carry the meshes along, so the box has to be offset inside it
    // instead.
    EXPECT_EQ(model->transform->Position(), Vec3(10, 0, 0));
    EXPECT_LT(Distance(model->Get<BoxCollider>()->WorldBounds().Center(), {11, 2, 3}), 1e-3f);
    EXPECT_LT(Distance(model->Get<BoxCollider>()->Size(), {4, 0.1f, 2}), 1e-3f);
}

TEST_F(BoundsCollider, NothingToMeasureIsSaid) {
    SceneObject* empty = SceneObject::Create("Empty");
    empty->Add<CreateColliderFromAllBounds>()->CreateBounds();
    EXPECT_TRUE(stage.Logged("Collider empty!"));
    // Without anything to measure the component stays, unlike after a success.
    EXPECT_TRUE(empty->Get<CreateColliderFromAllBounds>());
}

// ---- small ones ----

TEST(Pulses, RiseAndFall) {
    Stage stage;
    auto* glow = stage.Load<PulsateAlpha>("<object><MeshRenderer mesh=\"shapes/quad\"/><PulsateAlpha start=\"1\"/></object>");
    auto* heart = stage.Load<PulsateScale>("<object scale=\"2\"><PulsateScale percent=\"0.8\" reverse=\"true\" totalTime=\"0.5\"/></object>");
    glow->Get<Renderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
    // The waits add up to 0.02, 0.5, 1 and 2 s. The heart shrinks to 2 * 0.8 = 1.6 in half a
    // second and is back at 2 after one. The glow takes a second from 0.5 to 1 and another one
    // down again.
    const struct { float wait, alpha, scale; } cases[] = {{0.02f, 0.5f, 2}, {0.48f, 0.75f, 1.6f}, {0.5f, 1, 2}, {1, 0.5f, 2}};
    for (const auto& c : cases) {
        stage.Run(c.wait);
        EXPECT_NEAR(glow->Get<Renderer>()->OwnMaterial()->GetColor().a, c.alpha, 0.02f);
        EXPECT_NEAR(heart->transform->LocalScale().x, c.scale, 0.04f);
    }
}

TEST(SceneHelpers, CopiesAndNames) {
    Stage stage;
    auto* root = stage.Load(R"(<object><object name="Plate" rotation="0 40 0"><ReplicateToTargets targets="../A; ../B"/>
        <object name="Venus" rect="center"><Label/></object><WriteNamesInText/></object><object name="A"/><object name="B" position="0 5 0"/></object>)");
    // The names are written before the copying, so the copies must carry the finished text.
    root->Child("Plate")->Get<WriteNamesInText>()->NamePlates();
    root->Child("Plate")->Get<ReplicateToTargets>()->Replicate();
    for (const char* name : {"A", "B"}) {
        SceneObject* copy = root->Child(name)->Child("Mesh");
        ASSERT_TRUE(copy);
        // A copy that kept the replicator could go on to copy itself.
        EXPECT_FALSE(copy->Get<ReplicateToTargets>());
        EXPECT_NEAR(TurnOf(copy->transform), 40, 0.01f);
        EXPECT_EQ(copy->GetBelow<Label>()->Text(), "Venus");
    }
}

TEST(SceneHelpers, ReferencesAreFoundByTheirId) {
    Stage stage;
    auto* picture = stage.Load(R"(<object name="Picture" rect="center"><RawImage/><object name="Child"/></object>)");
    ReferenceManager::Register("Screen", picture);
    // The second object under the same id is reported and dropped; the checks below still find the
    // picture.
    ReferenceManager::Register("Screen", SceneObject::Create("Other"));
    EXPECT_TRUE(stage.Logged("Registering ID Screen more than once in references manager"));
    auto* shower = stage.Load<RTtoSprite>("<object><RTtoSprite reference=\"Screen\"/></object>");
    // Set before the first frame, because OnStart passes the texture on once and doesn't look
    // again.
    shower->renderTexture = Texture::Plain("black");
    stage.Frame();
    EXPECT_EQ(picture->Get<RawImage>()->GetTexture(), Texture::Plain("black"));
    EXPECT_EQ(ReferenceManager::GetChildrens("Screen").size(), 1u);
    EXPECT_EQ(ReferenceManager::GetComponent<RawImage>("Screen"), picture->Get<RawImage>());
    EXPECT_EQ(ReferenceManager::GetAllActive(true).size(), 1u);
    EXPECT_FALSE(ReferenceManager::IsActive("Nowhere"));
    EXPECT_TRUE(stage.Logged("Asking for ID Nowhere, not registered, returning null."));
    // An object that is gone must come back as null, not as a dangling pointer.
    picture->DestroyNow();
    EXPECT_EQ(ReferenceManager::GetTransform("Screen"), nullptr);
}

TEST(SceneHelpers, ACameraKeepsItsShape) {
    Stage stage;
    stage.SetScreen({2000, 1000});
    auto* camera = stage.Load<Camera>("<object><Camera/><KeepCameraConstantAspectRatio/></object>");
    stage.Frame();
    // The default aspect of 1 on 2000 by 1000 needs half the width.
    EXPECT_FLOAT_EQ(camera->viewport.Size().x, 0.5f);
}

TEST(SceneHelpers, AGroupDimsWhileSomethingIsHidden) {
    Stage stage;
    stage.Load("<object name=\"Tile\" rect=\"center\"><CanvasGroup/></object>");
    auto* pin = stage.Load<SetCanvasGroupAlpha>("<object><SetCanvasGroupAlpha canvasGroup=\"/Tile\" valueOff=\"0.4\"/></object>");
    // No frame is run: the opacity has to change within the call that hides or shows the object.
    pin->object->SetActive(false);
    EXPECT_FLOAT_EQ(pin->canvasGroup->alpha, 0.4f);
    pin->object->SetActive(true);
    EXPECT_FLOAT_EQ(pin->canvasGroup->alpha, 1);
}

TEST(QrCode, ReadsACode) {
    // Each pixel has a different blue value and nothing in red and green, so the result shows both
    // which channel is read and in what order.
    std::vector<std::array<uint8_t, 4>> pixels{{0, 0, 10, 0}, {0, 0, 20, 0}, {0, 0, 30, 0}, {0, 0, 40, 0}};
    // The rows change places, since the pixels come with the bottom row first and the decoder
    // wants the top one first.
    EXPECT_EQ(QRCodeFromCamera::LuminancePlane(pixels, 2, 2), (std::vector<uint8_t>{30, 40, 10, 20}));

    // Red on white: blue carries the contrast.
    const ZXing::BitMatrix code = ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode).setEncoding(ZXing::CharacterSet::UTF8).encode("Liçõ es 12", 200, 200);
    pixels.clear();
    // Written from the last row up, to match the bottom-first order that the reader turns round.
    for (int y = code.height() - 1; y >= 0; --y) {
        for (int x = 0; x < code.width(); ++x) pixels.push_back({255, uint8_t(code.get(x, y) ? 0 : 255), uint8_t(code.get(x, y) ? 0 : 255), 255});
    }
    Stage stage;
    auto* reader = QRCodeFromCamera::Instance();
    // The accented letters also check that the text comes through as UTF-8.
    EXPECT_EQ(reader->DecodeQRFromPixels(pixels, code.width(), code.height()), "Liçõ es 12");
    EXPECT_EQ(reader->DecodeQRFromTexture(*Texture::Plain("white")), std::nullopt);
    // A size that claims 250,000 pixels, far more than there are, must be refused without reading
    // past the end.
    EXPECT_EQ(reader->DecodeQRFromPixels(pixels, 500, 500), std::nullopt);
}

// ---- activation ----

TEST(Activation, AtMostOneObjectIsOn) {
    Stage stage;
    auto* group = stage.Load<ObjToggleGroup>(R"(<object><ObjToggleGroup groupItens="A; B; C" allowSwitchOff="false"/>
        <object name="A" active="false"/><object name="B"/><object name="C"/><object name="Stranger"/></object>)");
    // Joins the names of the items that are on, so "B" also proves that A and C are off.
    const auto state = [&] {
        std::string on;
        for (const auto& item : group->groupItens) on += item->IsActiveSelf() ? item->Name() : "";
        return on;
    };
    stage.Frame();
    // B and C both start active; the first of them stays.
    EXPECT_EQ(state(), "B");
    group->ToggleOn(group->groupItens[2]);
    EXPECT_EQ(state(), "C");
    // C is on and switching off isn't allowed, so turning it off has to bring another item on,
    // here A.
    group->Toggle(group->groupItens[2]);
    EXPECT_EQ(state(), "A");
    group->allowSwitchOff = true;
    group->Toggle(group->groupItens[0]);
    EXPECT_EQ(state(), "");
    // An object outside the group is reported and leaves the state as it was.
    group->ToggleOn(group->object->Child("Stranger"));
    EXPECT_TRUE(stage.Logged("Stranger is not amoung objects in this toggle group."));
    EXPECT_EQ(state(), "");
}

TEST(Activation, ObjectsBelongToScreensAndPlatforms) {
    Stage stage;
    const auto load = [&](Int2 screen) {
        // The screen is set before loading, and the children are read straight afterwards without
        // a frame, so the choice has to be made during the load.
        stage.SetScreen(screen);
        auto* root = stage.Load(R"(<object><ControlVisibilityBasedOnScreenOrientation enableOnLandscape="Wide" enableOnPortrait="Tall"
            enableOnLandscapeLeft="Left"/><object name="Wide" active="false"/><object name="Tall" active="false"/><object name="Left" active="false"/></object>)");
        std::string on;
        for (SceneObject* child : root->Children()) on += child->IsActive() ? child->Name() : "";
        return on;
    };
    SetOrientation(ScreenOrientation::LandscapeLeft);
    EXPECT_EQ(load({1920, 1080}), "WideLeft");
    SetOrientation(ScreenOrientation::PortraitUp);
    // A square screen counts as portrait.
    EXPECT_EQ(load({1080, 1080}), "Tall");
    SetOrientation({});

    SetRunningPlatform(Platform::Android);
    EXPECT_TRUE(stage.Load("<object><DisableGOUnlessSpecificPlatform onlyStayOnThesePlatforms=\"IPhonePlayer; Android\"/></object>")->IsActive());
    // An empty list names no platform, so the object goes off.
    EXPECT_FALSE(stage.Load("<object><DisableGOUnlessSpecificPlatform/></object>")->IsActive());
    SetRunningPlatform({});
}

TEST(Activation, AnAnimatorMirrorsAToggle) {
    Stage stage;
    // The smallest controller that will do: one truth parameter for the toggle to drive, and one
    // layer.
    auto controller = std::make_shared<AnimatorController>();
    controller->parameters.push_back({"open", ParameterKind::Truth});
    controller->layers.push_back({.name = "Base"});
    auto* toggle = stage.Load<Toggle>("<object rect=\"center\"><Toggle isOn=\"true\"/><Animator/><UIToggleSetsAnimatorBool boolName=\"open\"/></object>");
    auto* animator = toggle->Get<Animator>();
    animator->controller = controller;
    stage.Frame();
    EXPECT_TRUE(animator->GetBool("open"));
    // No frame follows, so the animator must hear of the change at once.
    toggle->SetOn(false);
    EXPECT_FALSE(animator->GetBool("open"));
    EXPECT_TRUE(animator->keepStateWhileOff);

    stage.Load("<object><UIToggleSetsAnimatorBool/></object>");
    stage.Frame();
    EXPECT_TRUE(stage.Logged("We require both a toggle and an animator"));
}

TEST(Activation, ATextureRisesAndDrifts) {
    Stage stage;
    auto* water = stage.Load<ControlMaskImageProgressOffsets>("<object rect=\"center\"><RawImage/><ControlMaskImageProgressOffsets/></object>");
    stage.Run(1.5f);
    // In 1.5 s the texture drifts by 0.5 along x, a third of its width a second.
    EXPECT_LT(Distance(water->Get<RawImage>()->uvRect.min, {0.5f, 0.5f}), 0.02f);
    water->SetPercShowing(1);
    stage.Run(1.6f);
    // After 3.1 s the drift is 1.033, which wraps to 0.03. With everything showing, y has gone
    // from 0.5 to -0.5.
    EXPECT_LT(Distance(water->Get<RawImage>()->uvRect.min, {0.03f, -0.5f}), 0.02f);
    EXPECT_LT(Distance(water->Get<RawImage>()->uvRect.Size(), Vec2(1)), 1e-5f);
}

// ---- second cameras ----

class CameraMaskTest : public testing::Test {
protected:
    CameraMaskTest() {
        stage.SetScreen({1000, 600});
        stage.Load(R"(<scene><object name="Eye" tag="MainCamera"><Camera fieldOfView="60"/>
            <object name="Lens"><Camera fieldOfView="30"/><CameraMask mask="/Mask" startEnabled="true"/></object></object>
            <object name="Mask"/></scene>)");
        lens = FindObject("Lens")->Get<CameraMask>();
        stage.Frame(2);
    }
    Stage stage;
    CameraMask* lens;
};

TEST_F(CameraMaskTest, StaysInTheViewAndUnderTheFinger) {
    lens->SetTarget({700, 0});
    // Positions are measured from the middle of the screen, so half the width, 500, is the
    // farthest one allowed.
    EXPECT_EQ(lens->TargetPosition(), Vec2(500, 0));
    lens->SetTarget({0, 0});
    // The finger takes hold 10 to the right of the middle and moves by 100. The target ends at
    // 100, not 110: it keeps its distance to the finger instead of jumping under it.
    lens->object->SendMessage("WasClicked", Vec2(510, 300));
    lens->object->SendMessage("WasDraggedAbs", PosDelta{{610, 300}, {100, 0}});
    EXPECT_LT(Distance(lens->TargetPosition(), {100, 0}), 0.01f);
    EXPECT_GT(lens->transform->Forward().x, 0.05f);
    stage.Frame();
    EXPECT_NEAR(lens->mask->transform->LocalScale().x, 0.1f, 1e-4f);
}

TEST_F(CameraMaskTest, TheKeyZAndEachEnablingSwitchIt) {
    auto* camera = lens->Get<Camera>();
    EXPECT_TRUE(camera->IsEnabled());
    // Z switches the camera off, so the enabling that follows has to switch it on again.
    stage.PressKey(Key::Z);
    stage.Frame();
    EXPECT_FALSE(camera->IsEnabled());
    lens->object->SetActive(false);
    lens->object->SetActive(true);
    EXPECT_TRUE(camera->IsEnabled());
}

TEST(CameraMask, WithoutItsPartsItGoes) {
    Stage stage;
    stage.Load("<object name=\"Lens\"><CameraMask/></object>");
    stage.Frame(2);
    EXPECT_TRUE(stage.Logged("CameraMask: targetCamera not found"));
    EXPECT_TRUE(stage.Logged("CameraMask: mask not defined"));
    // Only the component goes; its object is still found by name.
    EXPECT_FALSE(FindObject("Lens")->Get<CameraMask>());
}

TEST(CarouselVideo, FadesAwayFromTheMiddle) {
    Stage stage;
    stage.SetScreen({1000, 500});
    stage.Load("<object name=\"VideoCam\"><Camera/></object>");
    auto* video = stage.Load<QelVideoPlayer>(R"(<object rect="fill"><Canvas/><object name="Card" rect="left-bottom" size="200 100"/>
        <object><QelVideoPlayer targetSpace="../Card"/></object></object>)");
    // With the pivot in the middle, the anchored position is the centre of the card.
    video->targetSpace->SetPivot({0.5f, 0.5f});
    // Opacity falls in a straight line from the middle of the screen to its edge: at 400 it is 1 -
    // 100 / 500 = 0.8, at 20 only 0.04, where the video rests. The last case checks that it starts
    // again.
    const struct { float x, opacity; bool plays; } cases[] = {{400, 0.8f, true}, {20, 0.04f, false}, {500, 1, true}};
    for (const auto& c : cases) {
        video->targetSpace->SetAnchoredPosition({c.x, 250});
        stage.Frame();
        EXPECT_NEAR(video->Get<VideoPlayer>()->cameraOpacity, c.opacity, 1e-4f);
        EXPECT_EQ(video->IsPlaying(), c.plays);
    }
    const Rect view = FindObject("VideoCam")->Get<Camera>()->viewport;
    // The card covers 200 by 100 around (500, 250), so it begins at (400, 200). On 1000 by 500
    // that is 0.4 of each side, and its size is 0.2 of each.
    EXPECT_LT(Distance(view.min, {0.4f, 0.4f}) + Distance(view.Size(), {0.2f, 0.2f}), 1e-4f);
}

// ---- development ----

TEST(HudDebugger, TheFirstOneStays) {
    Stage stage;
    stage.SetScreen({800, 600});
    auto* first = stage.Load("<object><HUDDebugger defaultGenericMessage1=\"one\"/></object>");
    stage.Frame();
    // Held by a Ref because the object is destroyed during the next frames; the Ref then reads as
    // false, where a plain pointer would dangle.
    Ref<SceneObject> second = stage.Load("<object><HUDDebugger defaultGenericMessage1=\"two\"/></object>");
    stage.Frame(2);
    EXPECT_FALSE(second);
    EXPECT_EQ(first->Name(), "HUDDebuggerobj");
    const auto labels = first->GetAllBelow<Label>();
    ASSERT_EQ(labels.size(), 2u);
    EXPECT_EQ(labels[0]->Text(), "Phase: Not Pressed; Touches: 0\nPosition: (x: 0; y: 0); ");
    // The later debugger goes, but its message has replaced the first one's.
    EXPECT_EQ(labels[1]->Text(), "two\n");
    // The message is static and outlives the stage, so it is emptied for whatever test comes next.
    HUDDebugger::genericMessage1.clear();
}

TEST(Screenshots, AreNumbered) {
    Stage stage;
    ASSERT_TRUE(OpenWindow("Screenshots", {64, 48}));
    auto* camera = stage.Load<CaptureScreenshotOnEditor>("<object><CaptureScreenshotOnEditor startCount=\"8\"/></object>");
    camera->Capture();
    // Frames pass between the captures so that the first picture is written before the second is
    // asked for.
    stage.Frame(2);
    camera->Capture();
    stage.Frame(2);
    for (const char* name : {"/Screenshot8.png", "/Screenshot9.png"}) {
        const auto bytes = ReadBytes(stage.Folder() + name);
        ASSERT_TRUE(bytes) << name;
        // The picture has the size of the window opened above.
        EXPECT_EQ(PictureSize(*bytes), Int2(64, 48));
    }
    CloseWindow();
}

TEST(Viewpoint, IsMadeOnce) {
    Stage stage;
    auto* viewpoint = stage.Load<QelVRViewpoint>("<object position=\"1 0 0\"><QelVRViewpoint/></object>");
    viewpoint->CreateDefaultVRView();
    // The second call must find the first one's child and add no other.
    viewpoint->CreateDefaultVRView();
    ASSERT_EQ(viewpoint->object->ChildCount(), 1);
    // The viewpoint lies 1 above and 1.5 ahead of its object at (1, 0, 0).
    EXPECT_LT(Distance(viewpoint->vrIdealPos->transform->Position(), {1, 1, 1.5f}), 1e-4f);
}
