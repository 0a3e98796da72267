/*
 * Checks the picture filters, the camera blurs and the screen captures against numbers worked out
 * by hand. Most tests fill small pictures from plain lists, run one operation and read the red
 * channel back as a list, so an expectation can be compared pixel by pixel. The composite tests
 * share a fixture with a sharp and a blurred picture and let a simulated stage run for given
 * times, since when a mix is made matters as much as what it shows. The last tests open a real
 * window, because they look at what a camera has drawn or at files written from it.
 */
#include <gtest/gtest.h>

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/testing/stage.h"
#include "engine/ui/input_field.h"
#include "foundation/core/configuration.h"
#include "foundation/scene/reference_manager.h"
#include "scene_lessons/kit/pixels/camera_blur.h"
#include "scene_lessons/kit/pixels/captures.h"
#include "scene_lessons/kit/pixels/composite_blur.h"
#include "scene_lessons/kit/pixels/image_process.h"

using Pixel = std::array<int, 4>;
using Reds = std::vector<int>;

// The bytes lie as red, green, blue, alpha, so i % 4 picks the channel: byte 6 is the blue of the
// second pixel.
static Picture Filled(int width, int height, Pixel color) {
    Picture picture(width, height);
    for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = uint8_t(color[i % 4]);
    return picture;
}

// From the lowest row on.
static Picture FromReds(int width, const Reds& reds) {
    // The list has to hold whole rows, as the height comes from a division that rounds down: 15
    // reds at width 5 make 3 rows. Green and blue stay 0 and alpha 255.
    Picture picture = Filled(width, int(reds.size()) / width, {0, 0, 0, 255});
    for (size_t i = 0; i < reds.size(); ++i) picture.rgba[i * 4] = uint8_t(reds[i]);
    return picture;
}
// Undoes FromReds: every fourth byte from 0 on, in the same order, lowest row first.
static Reds RedsOf(const Picture& picture) {
    Reds reds;
    for (size_t i = 0; i < picture.rgba.size(); i += 4) reds.push_back(picture.rgba[i]);
    return reds;
}

// ---- filters ----

TEST(ImageProcess, ChangesColours) {
    using P = ImageProcess;
    // The filter is a plain function pointer, so the lambdas below may capture nothing; they serve
    // to pick an overload and to fill in the default arguments.
    struct Case {
        const char* name;
        ImageProcess::Result (*filter)(Texture&);
        Pixel from, to;
    };
    // Each expectation can be worked out from one pixel. Grey is 255 / 3 = 85; the threshold
    // compares (3 * 255 + 128) / 4 = 223.25, so 223 gives white and 224 black; brighter adds 0.6
    // to 51 / 255 = 0.2 and gets 0.8, or 204; box blur divides nine times 64 by 4 and gets 144.
    // Alpha is part of the comparison: some filters keep it, others make it 255.
    const Case cases[] = {
        {"grey", [](Texture& t) { return P::SetGrayscale(t); }, {255, 0, 0, 255}, {85, 85, 85, 255}},
        {"sepia", [](Texture& t) { return P::SetSepia(t); }, {255, 255, 255, 255}, {255, 242, 209, 255}},
        {"negative", [](Texture& t) { return P::SetNegative(t); }, {255, 100, 0, 9}, {0, 155, 255, 255}},
        {"white from", [](Texture& t) { return P::SetTreshold(t, 223); }, {255, 255, 255, 128}, {255, 255, 255, 255}},
        {"black below", [](Texture& t) { return P::SetTreshold(t, 224); }, {255, 255, 255, 128}, {0, 0, 0, 255}},
        {"darker", [](Texture& t) { return P::SetBrightness(t, -0.5f); }, {51, 255, 0, 7}, {3, 128, 3, 7}},
        {"brighter", [](Texture& t) { return P::SetBrightness(t, 0.6f); }, {51, 255, 0, 7}, {204, 255, 153, 7}},
        {"fewer colours", [](Texture& t) { return P::SetDecreaseColourDepth(t, 64); }, {128, 0, 255, 7}, {127, 0, 254, 7}},
        {"rotated", [](Texture& t) { return P::SetRotateChannels(t); }, {10, 20, 30, 40}, {20, 30, 10, 40}},
        {"blue", [](Texture& t) { return P::SetOnlyBlue(t); }, {10, 20, 30, 40}, {0, 0, 30, 255}},
        {"tinted", [](Texture& t) { return P::SetColorize(t, 64, 0, 128, false); }, {100, 20, 30, 40}, {36, 20, 0, 255}},
        {"contrast", [](Texture& t) { return P::SetContrast(t, 0.1f); }, {255, 0, 100, 40}, {255, 0, 0, 40}},
        {"same gamma", [](Texture& t) { return P::SetGamma(t, 1, 1, 1); }, {10, 128, 254, 40}, {10, 128, 254, 40}},
        {"gamma", [](Texture& t) { return P::SetGamma(t, 2, 1, 1); }, {64, 128, 254, 40}, {128, 128, 254, 40}},
        {"box blur", [](Texture& t) { return P::SetBoxBlur(t); }, {64, 0, 255, 40}, {144, 0, 254, 40}},
        {"edges", [](Texture& t) { return P::SetEdgeDetection(t); }, {64, 0, 255, 40}, {0, 0, 0, 40}},
        {"emboss", [](Texture& t) { return P::SetEmboss(t); }, {64, 0, 255, 40}, {127, 127, 127, 40}},
        {"capped offset", [](Texture& t) { return P::SetMatrix3(t, 0, 1, 200); }, {64, 0, 255, 40}, {127, 127, 127, 40}},
    };
    for (const Case& each : cases) {
        // All nine pixels are alike, so filters that look at neighbours also give one colour
        // everywhere, up to the edges. The second check makes sure that the filter worked on a
        // copy and left its source alone.
        Texture texture(Filled(3, 3, each.from));
        EXPECT_EQ(each.filter(texture)->Pixels(), Filled(3, 3, each.to)) << each.name;
        EXPECT_EQ(texture.Pixels(), Filled(3, 3, each.from)) << each.name;
    }
}

TEST(ImageProcess, LooksAtNeighbours) {
    using P = ImageProcess;
    // Two rows of four: 0 to 120 below, 160 to 240 above.
    Texture texture(FromReds(4, {0, 40, 80, 120, 160, 200, 240, 240}));
    const auto reds = [](const P::Result& result) { return RedsOf(result->Pixels()); };
    EXPECT_EQ(reds(P::SetFlip(texture, false, true)), Reds({120, 80, 40, 0, 240, 240, 200, 160}));
    EXPECT_EQ(reds(P::SetFlip(texture, true, false)), Reds({160, 200, 240, 240, 0, 40, 80, 120}));
    EXPECT_EQ(reds(P::SetFlip(texture, false, false)), Reds({240, 240, 200, 160, 120, 80, 40, 0}));
    // A block takes over one of its pixels, not their mean: 200 stands in column 1 of row 1, the
    // middle of the first block, while the mean of that block would be 120. The fourth column is a
    // block of its own, cut off by the edge.
    EXPECT_EQ(reds(P::SetPixelate(texture, 3)), Reds({200, 200, 200, 240, 200, 200, 200, 240}));
    // Size 2 takes in the pixel, the one to its right and the two above them: (0 + 40 + 160 + 200)
    // / 4 = 100. At the right edge 120 and 240 remain, which makes 180.
    EXPECT_EQ(reds(P::SetBlur(texture, 2)), Reds({100, 140, 170, 180, 180, 220, 240, 240}));
    // The rectangle begins at column 1 but is 2 wide and 1 high counted from the picture's corner,
    // so column 1 of the lowest row is all that changes.
    EXPECT_EQ(reds(P::SetBlur(texture, 2, {{1, 0}, {3, 1}})), Reds({0, 140, 80, 120, 160, 200, 240, 240}));
    EXPECT_EQ(reds(P::SetEdgeEnhance(texture)), Reds({10, 10, 0, 0, 10, 10, 0, 0}));
    EXPECT_EQ(reds(P::SetNoise2(texture)), Reds({254, 254, 0, 0, 254, 254, 0, 0}));
    // With Repeat, neighbours beyond an edge come from the opposite side, which changes the third
    // pixel of the upper row from 0 to 10.
    texture.SetWrap(TextureWrap::Repeat);
    EXPECT_EQ(reds(P::SetEdgeEnhance(texture)), Reds({10, 10, 0, 0, 10, 10, 10, 0}));
    // A size of zero or below has to give an unchanged copy.
    for (const int size : {0, -2}) {
        EXPECT_EQ(P::SetPixelate(texture, size)->Pixels(), texture.Pixels());
        EXPECT_EQ(P::SetBlur(texture, size)->Pixels(), texture.Pixels());
        EXPECT_EQ(P::SetDecreaseColourDepth(texture, size)->Pixels(), texture.Pixels());
    }
}

// ---- blurs ----

TEST(CameraBlur, AddsUpNeighbours) {
    CustomBlur blur;
    blur.multiplier = 1;
    const Picture picture = FromReds(5, {30, 30, 30, 30, 30, 30, 60, 90, 120, 150, 9, 9, 9, 9, 9});
    // Each inner pixel fits the sum of itself and its left neighbour over 3: (60 + 30) / 3 = 30,
    // (90 + 60) / 3 = 50, (120 + 90) / 3 = 70. The outermost rows and columns stay as they were.
    EXPECT_EQ(RedsOf(blur.SimpleBlur(picture, 1)), Reds({30, 30, 30, 30, 30, 30, 30, 50, 70, 150, 9, 9, 9, 9, 9}));
    blur.crossType = true;
    // The cross also takes in the pixel below and divides by 4: (90 + 60 + 30) / 4 = 45.
    EXPECT_EQ(RedsOf(blur.SimpleBlur(picture, 1)), Reds({30, 30, 30, 30, 30, 30, 30, 45, 60, 150, 9, 9, 9, 9, 9}));
    blur.multiplier = 0.87f;
    const Picture plain = FromReds(9, Reds(81, 100));
    // Range 3 leaves a border of 3 in a picture of 9 by 9, so columns and rows 3 to 5 are blurred.
    // 30, 32 and 50 are three corners of that square, and 40 is its centre. 1100 / 13.92 gives 79.
    for (const int inner : {30, 32, 50}) EXPECT_EQ(RedsOf(blur.SimpleBlur(plain, 3))[size_t(inner)], 79);  // 11 of them by 13.92
    blur.crossType = false;
    EXPECT_EQ(RedsOf(blur.SimpleBlur(plain, 3))[40], 99);  // 6 by 6.09
    EXPECT_EQ(blur.SimpleBlur(plain, 5), plain) << "too small";
    EXPECT_EQ(blur.SimpleBlur(plain, 0), plain);
}

// Sharp and blurred picture are both 5 by 3. The background is black, so the 200 in the middle of
// the sharp one is the single pixel that differs from it and counts as a thing.
struct Composites : testing::Test {
    Stage stage;
    Camera* camera = stage.Load<Camera>("<object name='Eye' tag='MainCamera' position='3 0 0'><Camera background='#000000'/></object>");
    Picture sharp = FromReds(5, {0, 0, 0, 0, 0, 0, 0, 200, 0, 0, 0, 0, 0, 0, 0});  // one thing before the background
    Picture blurred = FromReds(5, {0, 30, 60, 90, 120, 0, 30, 60, 90, 120, 0, 30, 60, 90, 120});

    template <class T>
    T* Make() {
        // Puts the effect on the camera's own object and gives it new textures each time, so a
        // test may change them without touching the fixture's pictures.
        T* made = camera->Add<T>();
        made->normalCamera = camera;
        made->blurredTexture = std::make_shared<Texture>(blurred);
        made->normalImage = std::make_shared<Texture>(sharp);
        made->targetMaterial = std::make_shared<Material>("Diffuse");
        made->ammount = 1;
        return made;
    }
    // The second of the three rows, the one with the thing in its third column.
    static Reds Middle(const Picture& picture) {
        const Reds reds = RedsOf(picture);
        return {reds.begin() + 5, reds.begin() + 10};
    }
};

TEST_F(Composites, BlurWhatIsBehindOrBefore) {
    using Blur = CustomCompositeBlur;
    auto* blur = Make<Blur>();
    struct Case {
        Blur::BlurType type;
        Blur::BlurSection area;
        Reds middle;
    };
    // Far leaves the thing at 200 and averages around it: Linear with the left neighbour, (0 + 30)
    // / 2 = 15, Cross with three values, (0 + 30 + 30) / 3 = 20, while PixelSkip takes the blurred
    // value as it is. Near averages at the thing alone, (30 + 60) / 2 = 45, and shows the blurred
    // values elsewhere.
    const Case cases[] = {
        {Blur::BlurType::Linear, Blur::BlurSection::Far, {0, 15, 200, 75, 105}},
        {Blur::BlurType::Cross, Blur::BlurSection::Far, {0, 20, 200, 80, 110}},
        {Blur::BlurType::PixelSkip, Blur::BlurSection::Far, {0, 30, 200, 90, 120}},
        {Blur::BlurType::Linear, Blur::BlurSection::Near, {0, 30, 45, 90, 120}},
        {Blur::BlurType::Cross, Blur::BlurSection::Near, {0, 30, 45, 90, 120}},
    };
    for (const Case& each : cases) {
        blur->blurType = each.type;
        blur->blurArea = each.area;
        EXPECT_EQ(Middle(blur->MakeTextureBlend(blurred, sharp, 1)), each.middle) << int(each.type) << int(each.area);
    }
    blur->blurArea = Blur::BlurSection::Far;
    EXPECT_EQ(Middle(blur->MakeTextureBlend(blurred, sharp, 0)), Reds({0, 30, 200, 90, 120})) << "nothing to add up";

    blur->blurType = Blur::BlurType::PixelSkip;
    blur->pixelRange = 1;
    // The blurred picture is half as wide and high as the sharp one, so each of its pixels covers
    // two by two. Range 1 mixes it with its right neighbour: (0 + 40) / 2 = 20, (40 + 80) / 2 =
    // 60, and the last stays 80.
    const Picture half = FromReds(3, {0, 40, 80, 0, 40, 80});
    EXPECT_EQ(RedsOf(blur->MakeTextureBlend(half, FromReds(6, Reds(24, 0)), 0)),
              Reds({20, 20, 60, 60, 80, 80, 20, 20, 60, 60, 80, 80, 20, 20, 60, 60, 80, 80, 20, 20, 60, 60, 80, 80}));
    blur->viewBlurArea = true;
    const Picture tinted = blur->MakeTextureBlend(half, FromReds(6, Reds(24, 0)), 0);
    // Bytes 8 to 11 are the third pixel. Neither source has any green, so the 204 can come only
    // from marking the blurred area.
    EXPECT_EQ((Pixel{tinted.rgba[8], tinted.rgba[9], tinted.rgba[10], tinted.rgba[11]}), (Pixel{40, 204, 0, 255}));
}

TEST_F(Composites, WaitUntilTheCameraRests) {
    SceneObject* image = stage.Load("<object rect='fill'><Image/></object>");
    ReferenceManager::Register("CameraEffectImage", image);
    auto* blur = Make<CustomCompositeBlur>();
    blur->loadingIndicator = SceneObject::Create("Waiting");
    const auto sprite = [&] { return image->Get<Image>()->GetSprite(); };
    stage.Run(0.15f);
    EXPECT_FALSE(sprite());
    stage.Run(0.15f);
    ASSERT_TRUE(sprite());
    EXPECT_FALSE(blur->loadingIndicator->IsActive());
    const auto texture = sprite()->texture;
    // Taken after the first mix, so that the sum below counts just the mixes caused by the two
    // movements.
    const unsigned changes = texture->Changes();
    for (const bool turns : {false, true}) {  // both show something else
        blur->normalImage = std::make_shared<Texture>(turns ? sharp : blurred);
        // Turning and moving must each start the wait anew: the indicator is still there after
        // half a second and gone after another 0.2.
        turns ? camera->transform->Turn(kUp, 20) : camera->transform->Move(kUp);
        stage.Frame();
        EXPECT_TRUE(blur->loadingIndicator->IsActive());
        stage.Run(0.5f);
        EXPECT_TRUE(blur->loadingIndicator->IsActive());
        stage.Run(0.2f);
        EXPECT_FALSE(blur->loadingIndicator->IsActive());
    }
    // One mix for each movement, into the same texture as before.
    EXPECT_EQ(texture->Changes(), changes + 2);
    // Mode 5 after mode 1 has to end at Linear, and a negative amount at 0. The indicator shows at
    // once, without a frame in between.
    blur->SetMode(1);
    blur->SetMode(5);
    blur->SetBlurAmmount(-7);
    EXPECT_EQ(blur->blurType, CustomCompositeBlur::BlurType::Linear);
    EXPECT_EQ(blur->ammount, 0);
    EXPECT_TRUE(blur->loadingIndicator->IsActive());
}

TEST_F(Composites, MixAgainWhileThePicturesChange) {
    using Blur = CustomCompositeCloseBlur;
    auto* blur = Make<Blur>();
    // Linear changes the thing, (30 + 60) / 3 = 30, and Cross what is around it, (0 + 30 + 30) / 4
    // = 15.
    for (const auto& [type, middle] : {std::pair(Blur::BlurType::Linear, Reds{0, 30, 30, 90, 120}),
                                      {Blur::BlurType::Cross, Reds{0, 15, 200, 60, 83}}}) {
        blur->blurType = type;
        EXPECT_EQ(Middle(blur->SimpleBlend(blurred, sharp, 1)), middle) << int(type);
    }
    blur->blurType = Blur::BlurType::PixelSkip;
    // Two columns at a time show the value of the right one; the fifth has no partner and keeps
    // its 120.
    EXPECT_EQ(RedsOf(blur->SimpleBlend(blurred, sharp, 1)), Reds({30, 30, 90, 90, 120, 30, 30, 90, 90, 120, 30, 30, 90, 90, 120}));

    // This object has no Image, so the mixes are followed through the material's texture.
    ReferenceManager::Register("CameraEffectImage", SceneObject::Create("Nothing"));
    // The expected counts mean one mix in frameSkip + 2 frames: 20 / 2 = 10 and 20 / 5 = 4.
    for (const auto& [skip, mixed] : {std::pair(0, 10u), {3, 4u}}) {
        blur->frameSkip = skip;
        stage.Frame(9);
        const unsigned before = blur->targetMaterial->GetTexture()->Changes();
        for (int i = 0; i < 20; ++i) {
            blur->normalImage->SetPixels(FromReds(5, Reds(15, 100 + i)));
            stage.Frame();
        }
        EXPECT_EQ(blur->targetMaterial->GetTexture()->Changes() - before, mixed) << skip;
    }
}

// ---- what is drawn ----

struct Drawn : testing::Test {
    // The window has to outlast the Stage. Each test makes that as a local variable, which is gone
    // before the fixture's destructor closes the window.
    Drawn() { OpenWindow("test", {64, 48}); }
    ~Drawn() override { CloseWindow(); }
};

TEST_F(Drawn, CapturesShowTheWholeScene) {
    Stage stage;
    stage.SetScreen({64, 48});
    // The object that shows the capture comes before the camera it names, and the board comes
    // last, so neither may depend on the order in the file.
    stage.Load(R"(<scene><object><SetTextureFromCapture source="/Eye" isInterface="true"/><Image/></object>
        <object name="Eye"><Camera background="#0000FF" clear="Color" viewport="0.5 0.5 1 1"/><ScreenToTexture/></object>
        <object position="0 0 5" scale="3 3 3"><MeshRenderer mesh="Workshop/board" material="Workshop/fibre"/></object></scene>)");
    stage.Frame(2);
    auto* eye = FindObject("Eye");
    EXPECT_FALSE(eye->Get<Camera>()->IsEnabled());
    EXPECT_EQ(eye->Get<Camera>()->viewport.min, Vec2(0.5f));
    const Picture& picture = eye->Get<ScreenToTexture>()->GetTexture()->Pixels();
    ASSERT_EQ(picture.width, 512);
    // Blue in the corner, though the viewport starts at the middle: the capture fills its whole
    // texture.
    EXPECT_EQ(picture.At(2, 2)[2], 255);
    EXPECT_EQ(picture.At(2, 2)[0], 0);
    EXPECT_NE(picture.At(256, 256)[0], 0) << "what comes later in the file";
    EXPECT_EQ(FindComponent<Image>()->GetSprite(), eye->Get<ScreenToTexture>()->GetSprite());
}

TEST_F(Drawn, TheCameraIsBlurredWhileTheKeyIsHeld) {
    Stage stage;
    stage.SetScreen({64, 48});
    SceneObject* image = stage.Load("<object><Canvas/><object name='Blurred' rect='fill'><Image/></object>"
                                    "<object name='Field'><InputField/></object></object>");
    ReferenceManager::Register("CameraEffectImage", image->Child("Blurred"));
    stage.Load("<object tag='MainCamera'><Camera clear='Color' background='#648200'/><CustomBlur applyBlur='true'/></object>");
    const auto sprite = [&] { return image->Child("Blurred")->Get<Image>()->GetSprite(); };
    stage.Frame(3);
    SetFocus(image->Child("Field"));
    // The key stays down from here on. Typing in the field holds the blur back, and dropping the
    // focus is enough to start it.
    stage.HoldKey(Key::K);
    EXPECT_FALSE(sprite()) << "somebody types";
    SetFocus(nullptr);
    stage.Frame();
    ASSERT_TRUE(sprite());
    EXPECT_EQ(sprite()->texture->Pixels().At(32, 24)[0], 99);  // of 100
    stage.Frame(2);
    // While the key is held and nothing changes, no further frame may be drawn.
    const int drawn = DrawnFrames();
    stage.Frame(5);
    EXPECT_EQ(DrawnFrames(), drawn);
}

TEST_F(Drawn, ScreenshotsNeverReplaceEachOtherNorLeaveTheirFolder) {
    Stage stage;
    stage.SetScreen({64, 48});
    stage.Load<ConfigurationHandler>("<object><ConfigurationHandler/></object>");
    const std::string folder = CapturarTela::Folder() + "/";
    // Lies in the way of the second picture, as counting starts at 7.
    WriteText(folder + "TelaCapturada_08.jpg", "old");
    auto* aid = stage.Load<CapturarTela>("<object><CapturarTela comecarContador='7' escala='2'/></object>");
    // The key calls account for one frame themselves, hence frames - 1: hold(3) takes three
    // pictures, hold(1) one.
    const auto hold = [&](int frames) {
        stage.HoldKey(Key::P);
        stage.Frame(frames - 1);
        stage.ReleaseKey(Key::P);
    };
    hold(2);
    EXPECT_EQ(ListFiles(folder).size(), 1u) << "nobody allowed it";
    ConfigurationHandler::instance->configs["sceneScreenshots"] = "true";
    hold(3);
    // Three frames, three pictures: 08 is taken, so the count goes from 07 on to 09 and 10.
    EXPECT_EQ(ListFiles(folder), (std::vector<std::string>{"TelaCapturada_07.jpg",
                                                           "TelaCapturada_08.jpg", "TelaCapturada_09.jpg", "TelaCapturada_10.jpg"}));
    EXPECT_EQ(ReadText(folder + "TelaCapturada_08.jpg"), "old");
    // The screen of 64 by 48 times the scale of 2.
    EXPECT_EQ(PictureSize(*ReadBytes(folder + "TelaCapturada_07.jpg")), Int2(128, 96));
    // The folders in the name are dropped, and the picture lands beside the others.
    aid->nomeArquivo = "../../Outside_";
    CapturarTela::contador = 100;
    hold(1);
    EXPECT_TRUE(FileExists(folder + "Outside_100.jpg"));
}
