/*
 * Measures how long a frame takes with many components at work or at rest, and how long it takes
 * to blur or mix pictures of 640 by 360. Scenes and pictures are made before the timed loops, so
 * their cost stays out of the result. Each benchmark also reports a counter named target beside
 * its measured time; nothing here fails when the time is longer.
 */
#include <benchmark/benchmark.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/basics/color_fade.h"
#include "scene_lessons/camera_input/pointer/mover.h"
#include "scene_lessons/kit/motion/follower.h"
#include "scene_lessons/kit/pixels/camera_blur.h"
#include "scene_lessons/kit/pixels/composite_blur.h"

// A thousand components in turn: one follows, one moves and one fades, all without end or all at rest.
static void Fill(bool atWork) {
    SceneObject* leader = SceneObject::Create("Leader");
    const auto material = std::make_shared<Material>("Diffuse");
    // The remainder deals out the kinds: 334 followers, 333 movers and 333 faders.
    for (int i = 0; i < 1000; ++i) {
        SceneObject* object = SceneObject::Create("Thing");
        if (i % 3 == 0) {
            // A follower gets no switch from atWork; it rests because MoveAndFade then leaves the
            // leader where it is.
            object->Add<Follower>()->target = leader->transform;
        } else if (i % 3 == 1) {
            auto* mover = object->Add<Mover>();
            mover->SetEnd(leader->transform);
            // So far off that no movement ends while it is measured; the fade below has the same
            // limit.
            mover->endTime = 1e6f;
            mover->autoMove = atWork;
        } else {
            object->Add<MeshRenderer>()->SetSharedMaterial(material);
            auto* fade = object->Add<ColorFade>();
            fade->toColor = {0, 0, 0, 1};
            fade->timeout = 1e6f;
            fade->autoPlay = atWork;
        }
    }
}

static void MoveAndFade(benchmark::State& state, bool atWork, double target) {
    Stage stage;
    Fill(atWork);
    SceneObject* leader = FindObject("Leader");
    // These frames let the components start before the timing begins.
    stage.Frame(3);
    float x = 0;
    for (auto _ : state) {
        // The leader moves on before each frame, so that those who follow it have something to do
        // every time.
        if (atWork) leader->transform->SetPosition({x += 0.1f, 1, 1});
        RunFrame(1 / 60.f);
    }
    state.counters["target"] = target;
}
static void KitAtWork(benchmark::State& state) { MoveAndFade(state, true, 0.5); }
static void KitAtRest(benchmark::State& state) { MoveAndFade(state, false, 0.02); }
BENCHMARK(KitAtWork)->Unit(benchmark::kMillisecond);
BENCHMARK(KitAtRest)->Unit(benchmark::kMillisecond);

static Picture Speckled() {
    Picture picture(640, 360);
    // The cast keeps the low eight bits: byte 36 becomes 252 and byte 37 becomes 3, so neighbours
    // differ and a blur has something to mix.
    for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = uint8_t(i * 7);
    return picture;
}

static void BlurAPicture(benchmark::State& state) {
    const Picture picture = Speckled();
    CustomBlur blur;
    blur.crossType = true;
    // DoNotOptimize keeps the compiler from dropping a result that nobody reads.
    for (auto _ : state) benchmark::DoNotOptimize(blur.SimpleBlur(picture, 3));
    state.counters["target"] = 8;
}
BENCHMARK(BlurAPicture)->Unit(benchmark::kMillisecond);

static void MixTwoPictures(benchmark::State& state) {  // all of it is blurred
    const Picture blurred = Speckled(), sharp(640, 360);
    Stage stage;
    CustomCompositeBlur blur;
    blur.normalCamera = stage.Load<Camera>("<object><Camera background='#000000'/></object>");
    blur.blurType = CustomCompositeBlur::BlurType::Linear;
    for (auto _ : state) benchmark::DoNotOptimize(blur.MakeTextureBlend(blurred, sharp, 3));
    state.counters["target"] = 8;
}
BENCHMARK(MixTwoPictures)->Unit(benchmark::kMillisecond);
