/*
 * Draws small scenes in a real window and compares single pixels with the colours they should
 * have. A scene comes from XML text, the code then swaps materials or moves objects, Draw runs a
 * frame and copies the screen, and At reads from that copy. A change therefore shows in At only
 * after another Draw. Some cases watch DrawnFrames instead, because frames in which nothing has
 * changed must not be drawn again.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/platform/files.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/camera_effect.h"
#include "engine/render/environment.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/gpu.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "engine/core/world.h"
#include "engine/render/projector.h"
#include "engine/testing/stage.h"

// Scenes drawn for real, in a small window; what counts are a few pixels.
class SceneDrawing : public testing::Test {
protected:
    static constexpr Int2 kSize{160, 90};

    // If no window opens, the fatal failure keeps the body of the test from running; TearDown
    // still runs.
    void SetUp() override { ASSERT_TRUE(OpenWindow("test", kSize)); }
    void TearDown() override {
        // The environment is global, so fog, ambient light or probes set by one test would
        // otherwise colour the next.
        TheEnvironment() = {};
        // The members, stage among them, are destroyed after this, when the window is already
        // closed.
        CloseWindow();
    }

    // Shares of the window, from its lower left.
    Color At(float x, float y) {
        // The product is cut to a whole pixel: At(0.25, 0.5) reads column 40, row 45. Shares have
        // to stay below 1, since 1 would give column 160 and the last one is 159.
        const uint8_t* pixel = picture.At(int(x * kSize.x), int(y * kSize.y));
        return Color::FromBytes(pixel[0], pixel[1], pixel[2]);
    }
    // Runs the frame first, so that the copy shows everything changed since the last call.
    void Draw() {
        stage.Frame();
        picture = CaptureScreen();
    }

    Stage stage;
    Picture picture;
};

// Adds up the differences of the three channels, which may come to about 7 steps of 255 together;
// alpha is not compared. It is a macro so that a failure names the line of the caller. A colour
// written in braces needs parentheses around it, or its commas would split the argument.
#define EXPECT_COLOR(found, wanted)                                                                     \
    do {                                                                                                \
        const Color f = (found), w = (wanted);                                                          \
        EXPECT_LT(std::abs(f.r - w.r) + std::abs(f.g - w.g) + std::abs(f.b - w.b), 0.03f) << FormatColor(f); \
    } while (false)

static const Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1}, kBlack{0, 0, 0};

TEST_F(SceneDrawing, ANewSceneBeginsWithPlainSurroundings) {
    stage.AddResource("scenes/Next.xml", "<scene/>");
    // Both values differ from what is expected below, so the checks pass only if loading has reset
    // them.
    TheEnvironment().fog = true;
    TheEnvironment().ambientIntensity = 3;
    const auto load = LoadScene("Next");
    // Loading goes on over several frames, so frames have to run until it is done.
    EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    EXPECT_FALSE(TheEnvironment().fog);
    EXPECT_EQ(TheEnvironment().ambientIntensity, 1);
}

TEST_F(SceneDrawing, ARenderTextureIsSharedByItsName) {
    stage.AddResource("Monitor/screen.xml", "<RenderTexture size=\"64 32\"/>");
    stage.Load(R"(<object position="0 0 -5"><Camera clear="Color" background="#0F0" target="Monitor/screen"/></object>)");
    Draw();
    // The camera got its target by name alone. Asking for the same name must give the very texture
    // it drew into, which the green at its middle pixel (32, 16) proves.
    const auto screen = FindAsset<Texture>("Monitor/screen");
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->Size(), Int2(64, 32));
    EXPECT_EQ(screen->Read().At(32, 16)[1], 255);
}

TEST_F(SceneDrawing, CamerasDrawTheirLayersIntoTheirPartsAndIntoTexturesThatOthersShow) {
    // The layers of a camera are bits: 1 sees layer 0, 2 sees layer 1 and 4 sees layer 2. So the
    // left camera sees Near, the right one sees Far, and the monitor camera sees neither and
    // leaves a plain green picture.
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera id="left" viewport="0 0 0.5 1" clear="Color" background="#000" layers="1"/></object>
      <object position="0 0 -5"><Camera id="right" viewport="0.5 0 1 1" clear="Color" background="#000" layers="2"/></object>
      <object position="100 0 -5"><Camera id="monitor" clear="Color" background="#0F0" layers="4"/></object>
      <object name="Near"><MeshRenderer mesh="shapes/quad"/></object>
      <object name="Far" layer="1"><MeshRenderer mesh="shapes/quad"/></object>
    </scene>)");
    auto* near = FindObject("Near")->Get<MeshRenderer>();
    auto* far = FindObject("Far")->Get<MeshRenderer>();
    near->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    near->OwnMaterial()->SetColor(kRed);
    far->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    const auto monitor = Texture::MakeTarget({32, 32});
    // Index 2 counts on the cameras being listed in the order of the scene text.
    FindComponents<Camera>()[2]->target = monitor;
    // Far, which the right camera sees, now shows what the monitor camera draws.
    far->OwnMaterial()->SetTexture(monitor);
    Draw();
    EXPECT_COLOR(At(0.25f, 0.5f), kRed);
    EXPECT_COLOR(At(0.75f, 0.5f), kGreen);
    // Column 3 lies in the left camera's part but beside its quad, so only the background is
    // there.
    EXPECT_COLOR(At(0.02f, 0.5f), kBlack);

    const int drawn = DrawnFrames();
    stage.Frame(3);
    EXPECT_EQ(DrawnFrames(), drawn) << "nothing moved";
    // This camera draws into a texture only, yet its change has to bring a new picture to the
    // window as well.
    FindComponents<Camera>()[2]->background = kBlue;
    Draw();
    EXPECT_COLOR(At(0.75f, 0.5f), kBlue);
}

// The middle of the picture stays where its viewport is; what stands beside it is seen, too.
TEST_F(SceneDrawing, ACameraCanFillItsTargetAroundItsViewport) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera viewport="0.5 0 1 1" fillsTarget="true" clear="Color" background="#000" fieldOfView="60"/></object>
      <object name="Middle"><MeshRenderer mesh="shapes/quad"/></object>
      <object name="Beside" position="-5.1 0 0"><MeshRenderer mesh="shapes/quad"/></object>
    </scene>)");
    for (const auto& [name, color] : {std::pair{"Middle", kRed}, std::pair{"Beside", kGreen}}) {
        auto* renderer = FindObject(name)->Get<MeshRenderer>();
        renderer->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
        renderer->OwnMaterial()->SetColor(color);
    }
    auto* camera = FindComponent<Camera>();
    // WorldToScreen gives pixels of the window; dividing by its size makes them the shares that At
    // takes. The check after it makes sure that the quad really lies left of the viewport, which
    // begins at 0.5.
    const Vec2 beside = Vec2(camera->WorldToScreen({-5.1f, 0, 0})) / Vec2(kSize);
    EXPECT_LT(beside.x, 0.5f);
    Draw();
    EXPECT_COLOR(At(0.75f, 0.5f), kRed);
    EXPECT_COLOR(At(beside.x, beside.y), kGreen);
    // The middle must not move when the filling ends; only what lies outside the viewport
    // disappears.
    camera->fillsTarget = false;
    Draw();
    EXPECT_COLOR(At(0.75f, 0.5f), kRed);
    EXPECT_COLOR(At(beside.x, beside.y), kBlack);
}

TEST_F(SceneDrawing, AnOwnMaterialChangesOneObjectOnly) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object name="A" position="-1.5 0 0"><MeshRenderer mesh="shapes/box"/></object>
      <object name="B" position="1.5 0 0"><MeshRenderer mesh="shapes/box"/></object>
    </scene>)");
    const auto shared = std::make_shared<Material>("Custom/UnlitDiffuse");
    shared->SetColor(kGreen);
    auto* a = FindObject("A")->Get<MeshRenderer>();
    a->SetSharedMaterial(shared);
    FindObject("B")->Get<MeshRenderer>()->SetSharedMaterial(shared);
    // Until here both boxes hold the same material. OwnMaterial gives A one of its own, so B has
    // to stay green.
    a->OwnMaterial()->SetColor(kRed);
    a->OwnMaterial()->SetNumber("_Nonsense", 3);  // a property that the shader lacks does no harm
    Draw();
    EXPECT_COLOR(At(0.33f, 0.5f), kRed);
    EXPECT_COLOR(At(0.67f, 0.5f), kGreen);
    // From then on the own material is also A's shared one, and asking again makes no further
    // copy.
    EXPECT_EQ(a->OwnMaterial(), a->SharedMaterial().get());
}

TEST_F(SceneDrawing, EqualOrdersKeepTheirPlaceAndHigherOnesComeLater) {
    stage.Load(R"(<object position="0 0 -5"><Camera clear="Color" background="#000"/></object>)");
    std::vector<MeshRenderer*> sheets;
    for (Color color : {kRed, kGreen, kBlue}) {  // all at one place, all clear: the last one drawn covers
        auto* sheet = SceneObject::Create("Sheet")->Add<MeshRenderer>();
        sheet->mesh = FindAsset<Mesh>("shapes/quad");
        sheet->SetMaterial(std::make_shared<Material>("Custom/UnlitTransparent"));
        sheet->OwnMaterial()->SetColor(color);
        sheets.push_back(sheet);
    }
    for (int i = 0; i < 5; ++i) {
        Draw();
        EXPECT_COLOR(At(0.5f, 0.5f), kBlue);
    }
    // One step above the others is enough to bring the first sheet, red, to the end of the
    // drawing.
    sheets[0]->OwnMaterial()->SetOrder(2001);
    Draw();
    EXPECT_COLOR(At(0.5f, 0.5f), kRed);
    // Blue comes nearer to the camera while red goes back to 2000, the order that ReadPragma gives
    // to a blended shader. With equal orders again, red must not stay on top.
    sheets[2]->transform->SetPosition({0, 0, -1});
    sheets[0]->OwnMaterial()->SetOrder(2000);
    Draw();
    EXPECT_COLOR(At(0.5f, 0.5f), kBlue);
}

// The camera looks straight down. The light falls at 50 degrees towards positive x, so the shadow
// of the box lies to its right: a top edge 1 high reaches 1 / tan 50°, about 0.84, along the
// ground. The middle of the picture is then in shadow and its right end in full light.
TEST_F(SceneDrawing, LightsShowColoursAndThrowSoftShadows) {
    stage.Load(R"(<scene>
      <object position="0 6 0" rotation="90 0 0"><Camera clear="Color" background="#000" fieldOfView="20"/></object>
      <object rotation="50 90 0"><Light shadowStrength="1"/></object>
      <object scale="20 1 20"><MeshRenderer mesh="shapes/plane"/></object>
      <object name="Box" position="-1 0.5 0"><MeshRenderer mesh="shapes/box"/></object>
    </scene>)");
    // Black ambient light leaves the lamp as the source of brightness, so that the shadow stands
    // out clearly.
    TheEnvironment().ambient = AmbientMode::Flat;
    TheEnvironment().ambientColor = kBlack;
    for (MeshRenderer* renderer : FindComponents<MeshRenderer>()) {
        renderer->SetMaterial(std::make_shared<Material>("Diffuse"));
        renderer->OwnMaterial()->SetColor({0.5f, 0.5f, 0.5f});
    }
    Draw();
    const float lit = At(0.9f, 0.5f).g, shaded = At(0.52f, 0.5f).g;
    EXPECT_GT(lit, 0.35f);
    EXPECT_LT(shaded, lit * 0.4f);
    int between = 0;  // over the edge of the shadow
    // Goes one pixel at a time, about 29 in all, from the shadow into the light. No pixel in
    // between would mean a hard edge, more than 12 a blur that is too wide.
    for (float x = 0.52f; x < 0.7f; x += 1.f / kSize.x) {
        const float light = At(x, 0.5f).g;
        between += light > shaded + 0.05f && light < lit - 0.05f;
    }
    EXPECT_GE(between, 1);
    EXPECT_LE(between, 12);

    // With no shadow cast, the same spot must be as bright as the open ground, which shows that it
    // was dark from the shadow and not from the box itself.
    FindObject("Box")->Get<MeshRenderer>()->castsShadows = false;
    Draw();
    EXPECT_NEAR(At(0.52f, 0.5f).g, lit, 0.05f);
}

TEST_F(SceneDrawing, EdgesHaveNoStairs) {
    // The quad is turned by 20 degrees so that its edges cut through pixels at an angle.
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object rotation="0 0 20" scale="3 3 3"><MeshRenderer mesh="shapes/quad"/></object>
    </scene>)");
    FindComponent<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    Draw();
    int between = 0;
    for (int x = 0; x < kSize.x; ++x) {
        // Counts pixels that are neither background nor full quad. Without smoothing each pixel
        // would be one or the other, and the count would stay near zero.
        for (int y = 0; y < kSize.y; ++y) between += picture.At(x, y)[1] > 20 && picture.At(x, y)[1] < 235;
    }
    EXPECT_GT(between, 50);
}

// The eye sees the viewer's world reflected at z = 0, and the quad named Mirror shows its picture.
// Layers 15 are the bits of layers 0 to 3, so the eye leaves out the mirror on layer 4, which
// would otherwise stand in its own picture.
TEST_F(SceneDrawing, AMirrorCameraDrawsOnRequestWithItsOwnMatrices) {
    stage.Load(R"(<scene>
      <object name="Viewer" tag="MainCamera" position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object name="Mirror" scale="4 4 1" layer="4"><MeshRenderer mesh="shapes/quad"/></object>
      <object name="Behind" position="-1 0 -9" rotation="0 180 0" scale="2 9 1"><MeshRenderer mesh="shapes/quad"/></object>
      <object name="Beyond" position="0 0 3" scale="9 9 1"><MeshRenderer mesh="shapes/quad"/></object>
      <object name="Eye"><Camera clear="Color" background="#00F" layers="15" mirrored="true"/></object>
    </scene>)");
    for (const char* name : {"Mirror", "Behind", "Beyond"}) {
        auto* renderer = FindObject(name)->Get<MeshRenderer>();
        renderer->SetMaterial(std::make_shared<Material>(name[0] == 'M' ? "Custom/Mirror" : "Custom/UnlitDiffuse"));
        // The third letter tells the other two apart: Behind has an h there and becomes green,
        // Beyond has a y and becomes red.
        renderer->OwnMaterial()->SetColor(name[0] == 'M' ? Color{} : name[2] == 'h' ? kGreen : kRed);
    }
    const Camera* viewer = Camera::Main();
    auto* eye = FindObject("Eye")->Get<Camera>();
    // Switched off, the eye draws only when Render is called.
    eye->SetEnabled(false);
    eye->target = Texture::MakeTarget(kSize);
    Mat4 reflection(1);  // in the plane z = 0
    reflection[2][2] = -1;
    // The reflection is applied to world points first and the viewer's matrix after it, so the eye
    // sees as if from z = 5, looking back at the mirror.
    eye->SetViewMatrix(viewer->ViewMatrix() * reflection);
    // A plane moves into view space by the inverse transpose of the matrix. This one keeps points
    // with -z - 0.01 >= 0, the viewer's side of the mirror. Beyond, at z = 3, stands between the
    // reflected eye and the mirror and would cover the picture in red without this cut.
    const Vec4 plane = glm::transpose(glm::inverse(eye->ViewMatrix())) * Vec4(0, 0, -1, -0.01f);
    eye->SetProjectionMatrix(eye->ObliqueProjection(plane));
    // Has to come before Draw, which shows the texture on the mirror.
    eye->Render();
    FindObject("Mirror")->Get<MeshRenderer>()->OwnMaterial()->SetTexture("_ReflectionTex", eye->target);
    Draw();
    EXPECT_COLOR(At(0.45f, 0.5f), kGreen);  // what stands behind the viewer, on its own side
    EXPECT_COLOR(At(0.6f, 0.5f), kBlue);    // nothing of what stands behind the mirror
}

// An effect that can be switched between doing nothing at all and painting the whole result blue.
struct Recolour : CameraEffect {
    bool works = false;
    void Apply(Texture&, Texture& result) override {
        if (!works) return;
        DrawInto(&result);
        ClearTarget({0, 0, 1, 1});
    }
};
// Lets the scene text below name the component as an element.
REGISTER_COMPONENT(Recolour);

TEST_F(SceneDrawing, AnEffectThatDrawsNothingLeavesThePicture) {
    stage.Load(R"(<object><Camera clear="Color" background="#0F0"/><Recolour/></object>)");
    Draw();
    // Apply returned without touching its result, so the camera's own picture has to come through.
    EXPECT_COLOR(At(0.5f, 0.5f), kGreen);
    FindComponent<Recolour>()->works = true;
    Draw();
    EXPECT_COLOR(At(0.5f, 0.5f), kBlue);
}

TEST_F(SceneDrawing, TheHighlightedGetALineAlsoBehindOthers) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object name="Ball"><MeshRenderer mesh="shapes/sphere" material="materials/porcelain"/></object>
      <object name="Wall" position="0 0 -1" scale="9 9 1"><MeshRenderer mesh="shapes/quad"/></object>
    </scene>)");
    FindObject("Wall")->Get<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    FindObject("Wall")->Get<MeshRenderer>()->OwnMaterial()->SetColor(kBlack);
    // Counts bright pixels in the middle row, by their red channel alone.
    const auto yellow = [&] {
        int count = 0;
        for (int x = 0; x < kSize.x; ++x) count += picture.At(x, kSize.y / 2)[0] > 150;
        return count;
    };
    Draw();
    EXPECT_EQ(yellow(), 0);
    // Layer 6 is what gets the line. The black wall still stands in front of the ball, so anything
    // bright must come from the line.
    FindObject("Ball")->SetLayerBelow(6);
    Draw();
    // The row cuts the outline on the left and on the right, hence at least 2. More than 10 would
    // mean that the ball is filled and not just outlined.
    EXPECT_GE(yellow(), 2);
    EXPECT_LE(yellow(), 10);
}

TEST_F(SceneDrawing, ProbesLightWhatIsNearThem) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object position="-1.5 0 0"><MeshRenderer mesh="shapes/box"/></object>
      <object position="1.5 0 0"><MeshRenderer mesh="shapes/box"/></object>
    </scene>)");
    // Both boxes share one material, so a difference in colour can come only from the probes.
    const auto material = std::make_shared<Material>("Diffuse");
    for (MeshRenderer* renderer : FindComponents<MeshRenderer>()) renderer->SetSharedMaterial(material);
    auto probes = std::make_shared<LightProbes>();
    probes->probes = {{{-3, 0, 0}}, {{3, 0, 0}}};
    probes->probes[0].light.AddAmbient(kRed);
    // Unlike the ambient red, this light has a direction. The front faces of the boxes look along
    // -kForward, towards the camera, and should show it.
    probes->probes[1].light.AddDirectional(-kForward, kGreen, 1);
    TheEnvironment().probes = probes;
    Draw();
    EXPECT_GT(At(0.33f, 0.5f).r, 0.8f);
    EXPECT_LT(At(0.33f, 0.5f).g, 0.3f);
    EXPECT_GT(At(0.67f, 0.5f).g, 0.8f);
}

// From 3 units away a cone of 30 degrees covers 3 * tan 15°, about 0.8, to each side. At x = 1 the
// projector darkens only the right of the middle; moved by -2 it stands at x = -1 and darkens only
// the left.
TEST_F(SceneDrawing, AProjectorDarkensWhatStandsBeforeIt) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object name="Wall" scale="9 9 1"><MeshRenderer mesh="shapes/quad"/></object>
      <object position="1 0 -3"><Projector fieldOfView="30"/></object>
    </scene>)");
    FindComponent<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Custom/UnlitDiffuse"));
    auto* projector = FindComponent<Projector>();
    projector->material = std::make_shared<Material>("Custom/Projector");
    Draw();
    EXPECT_COLOR(At(0.6f, 0.5f), kBlack);
    EXPECT_COLOR(At(0.4f, 0.5f), (Color{1, 1, 1}));
    projector->transform->Move({-2, 0, 0});
    Draw();
    EXPECT_COLOR(At(0.4f, 0.5f), kBlack);
}

TEST_F(SceneDrawing, EveryShaderCompilesWithAllItCanHave) {
    const std::string folder = DataFolder() + "/shaders/";
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string path = std::filesystem::relative(file.path(), folder).string();
        if (!path.ends_with(".glsl") || path.starts_with("include")) continue;
        // The name is the path below the folder without its last five characters, ".glsl".
        const auto shader = Shader::Find(path.substr(0, path.size() - 5));
        ASSERT_TRUE(shader) << path;
        const auto source = ReadText(file.path().string());
        const bool isObject = source->find("object.glsl") != source->npos;
        // Shaders that include object.glsl have to work with all four vertex sources, the others
        // only with the first.
        for (int from = 0; from < (isObject ? 4 : 1); ++from) {
            shader->Use(VertexSource(from));
            // Switches on the bits of 16 properties, three lights and fog, after the bare variant
            // above. Use compiles at once, and a failure stays noted in the shader, so one check
            // after the loop is enough.
            shader->Use(VertexSource(from), 0xFFFF | 3 << kLightsShift | kFogFeature);
        }
        EXPECT_FALSE(shader->HasFailed()) << path;
        ++count;
    }
    // Without this, an empty folder would pass.
    EXPECT_GT(count, 20);
}

TEST_F(SceneDrawing, AbsurdValuesLeaveTheRestVisible) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000" nearPlane="-3" farPlane="-9"/></object>
      <object position="9 0 -5"><Camera order="-1" fieldOfView="0" viewport="0.9 0.9 0.1 0.1"/></object>
      <object position="9 0 -5"><Camera order="-2" orthographic="true" orthographicSize="0"/></object>
      <object name="Good"><MeshRenderer mesh="shapes/quad"/></object>
      <object scale="0 0 0"><MeshRenderer mesh="shapes/sphere" material="materials/gold"/></object>
      <object scale="1e30 1e30 1e30" position="0 0 1e30"><MeshRenderer mesh="shapes/box" material="materials/gold"/></object>
      <object><MeshRenderer material="materials/gold"/></object>
      <object><MeshRenderer id="broken" material="materials/gold"/></object>
      <object position="0 1 0"><Light kind="Spot" range="0" spotAngle="0"/></object>
      <object rotation="50 0 0"><Light shadowStrength="40" intensity="0"/></object>
      <object position="2 0 0"><LensFlare brightness="-4"/></object>
      <object position="2 0 0"><ParticleSystem material="materials/gold" rate="1e20" lifetime="-1" size="1e38" mostParticles="-4"/></object>
    </scene>)");
    auto* good = FindObject("Good")->Get<MeshRenderer>();
    // Drawn on top, the good quad can't be covered by the huge or broken objects, so its green
    // shows that drawing got through all of them.
    good->SetMaterial(std::make_shared<Material>("Custom/OnTop"));
    good->OwnMaterial()->SetColor(kGreen);
    for (MeshRenderer* renderer : FindComponents<MeshRenderer>()) {
        // Only the two renderers without a mesh get the broken one.
        if (renderer->mesh) continue;
        renderer->mesh = std::make_shared<Mesh>();
        renderer->mesh->SetPositions({{NAN, 0, 0}, {INFINITY, 1, 0}, {1, 1, 1}});
        // Indices 7, 8 and 9 point past the three vertices, and the last one is left over without
        // a whole triangle.
        renderer->mesh->SetTriangles({0, 1, 2, 7, 8, 9, 1});
    }
    auto* line = SceneObject::Create("Line")->Add<LineRenderer>();
    line->SetMaterial(std::make_shared<Material>("Sprites/Default"));
    // Three equal points give the line no direction from which its width could be laid out.
    line->SetPoints({{1, 0, 0}, {1, 0, 0}, {1, 0, 0}});
    line->closed = true;
    Draw();
    line->SetWidth(NAN);
    Draw();
    EXPECT_COLOR(At(0.5f, 0.5f), kGreen);
}

TEST_F(SceneDrawing, SlowMovementIsDrawnQuicklyAndItsRestFinely) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera/></object>
      <object name="Box"><MeshRenderer mesh="shapes/box" material="materials/gold"/></object>
    </scene>)");
    // Turns the box for 30 frames of the given length, then returns how many of the next 30, with
    // nothing moving, were drawn. RunFrame is called directly because the length of the frame is
    // what matters.
    const auto framesAfterMoving = [&](float seconds) {
        for (int i = 0; i < 30; ++i) {
            FindObject("Box")->transform->TurnInWorld(kUp, 1);
            RunFrame(seconds);
        }
        RunFrame(seconds);  // the last picture may have waited
        const int drawn = DrawnFrames();
        for (int i = 0; i < 30; ++i) RunFrame(seconds);
        return DrawnFrames() - drawn;
    };
    // Short frames are drawn finely from the start and leave nothing to improve. Long ones are
    // drawn with less detail, so one fine picture has to follow when the movement ends.
    EXPECT_EQ(framesAfterMoving(0.016f), 0);
    EXPECT_EQ(framesAfterMoving(0.1f), 1) << "once more, with smooth edges";

    const int drawn = DrawnFrames();
    for (int i = 0; i < 60; ++i) {
        FindObject("Box")->transform->TurnInWorld(kUp, 1);
        RunFrame(1 / 60.f);
    }
    // When the processor does the drawing, every second of the 60 frames is drawn, otherwise each
    // one. Two more or fewer are allowed.
    EXPECT_NEAR(DrawnFrames() - drawn, IsDrawnByProcessor() ? 30 : 60, 2) << "the processors have other things to do, too";
    Draw();
    EXPECT_GT(At(0.5f, 0.5f).r, 0.3f);
}

// ---- lines, trails, particles ----

TEST_F(SceneDrawing, LinesHaveWidthColoursAndPointsThatStay) {
    // The points count in world space, so the line runs through the middle although its object
    // stands at 9 9 9. It has only two points, yet must swell to 1.5 halfway between them.
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object position="9 9 9"><LineRenderer points="-4 0 0; 4 0 0" startColor="#F00" endColor="#00F" widths="0.2; 1.5; 0.2"/></object>
    </scene>)");
    auto* line = FindComponent<LineRenderer>();
    line->SetMaterial(std::make_shared<Material>("Sprites/Default"));
    Draw();
    EXPECT_GT(At(0.12f, 0.5f).r, 0.8f);
    EXPECT_GT(At(0.88f, 0.5f).b, 0.8f);
    EXPECT_GT(At(0.5f, 0.6f).r, 0.3f) << "broad in the middle";
    EXPECT_COLOR(At(0.12f, 0.6f), kBlack);

    // A point that is not a number is refused and the old one stays.
    line->SetPoint(1, {NAN, 0, 0});
    EXPECT_EQ(line->Points()[1], Vec3(4, 0, 0));
    // Growing keeps the points there are and adds zeros.
    line->SetPointCount(3);
    EXPECT_EQ(line->Points()[0], Vec3(-4, 0, 0));
    EXPECT_EQ(line->Points()[2], Vec3(0));
    line->SetPointCount(0);
    Draw();
    EXPECT_COLOR(At(0.5f, 0.5f), kBlack);

    // With the object at 9 9 9 these become -4 0 0 and 4 0 0, the same line as before.
    line->SetPoints({{-13, -9, -9}, {-5, -9, -9}});
    line->worldSpace = false;  // with its object at 9 9 9
    Draw();
    EXPECT_GT(At(0.12f, 0.5f).r, 0.8f);
}

TEST_F(SceneDrawing, ATrailFollowsAndFades) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object name="Ball" position="-3 0 0"><TrailRenderer time="0.5" startWidth="0.5" endWidth="0.5"/></object>
    </scene>)");
    SceneObject* ball = FindObject("Ball");
    auto* trail = ball->Get<TrailRenderer>();
    trail->SetMaterial(std::make_shared<Material>("Sprites/Default"));
    // Fifteen steps of 0.4 bring the ball from x = -3 to 3, and the trail passes the spot that is
    // read below.
    for (int i = 0; i < 15; ++i) {
        ball->transform->Move({0.4f, 0, 0});
        stage.Frame();
    }
    Draw();
    EXPECT_GT(At(0.3f, 0.5f).r, 0.8f);
    // One frame with a negative time wipes the trail out; the old value is put back so that new
    // pieces can live again.
    const float time = std::exchange(trail->time, -1.f);
    stage.Frame();
    trail->time = time;
    Draw();
    EXPECT_COLOR(At(0.3f, 0.5f), kBlack);
    ball->transform->Move({-1, 0, 0});
    // One second is longer than the 0.5 that a piece lives, so the trail begun by this move is
    // gone before frames are counted.
    stage.Run(1);
    const int drawn = DrawnFrames();
    stage.Frame(3);
    EXPECT_EQ(DrawnFrames(), drawn) << "a trail that is gone costs nothing";
}

// The fountain makes about 0.5 * 100 + 5 = 55 particles. After 0.7 seconds none has reached its
// lifetime of 1, and the oldest have risen 0.7 * 3 = 2.1, from y = -2 to the middle of the
// picture.
TEST_F(SceneDrawing, ParticlesFlyAndEnd) {
    stage.Load(R"(<scene>
      <object position="0 0 -5"><Camera clear="Color" background="#000"/></object>
      <object name="Fountain" position="0 -2 0" rotation="-90 0 0">
        <ParticleSystem duration="0.5" loop="false" rate="100" burst="5" lifetime="1" speed="3" angle="2" size="0.8"/>
      </object>
    </scene>)");
    auto* system = FindComponent<ParticleSystem>();
    system->SetMaterial(std::make_shared<Material>("Particles/Additive"));
    stage.Frame();
    EXPECT_GE(system->ParticleCount(), 5);
    stage.Run(0.7f);
    Draw();
    EXPECT_GT(At(0.5f, 0.5f).r, 0.5f);
    EXPECT_COLOR(At(0.1f, 0.5f), kBlack);
    const int count = system->ParticleCount();
    EXPECT_GT(count, 30);
    // Play on a system that already runs must not add a second burst.
    system->Play();
    EXPECT_EQ(system->ParticleCount(), count) << "it played already";
    // Together about 2.2 seconds have passed, more than the 0.5 of emission and the lifetime of 1,
    // so the last particle has ended.
    stage.Run(1.5f);
    EXPECT_EQ(system->ParticleCount(), 0);
    EXPECT_FALSE(system->IsPlaying());
    // With neither emission nor burst, Play must not create a single particle.
    system->emits = false;
    system->burst = 0;
    system->Play();
    stage.Run(0.2f);
    EXPECT_EQ(system->ParticleCount(), 0);
}
