/*
 * Times four kinds of work: preparing a large draw list, rewriting a long line, drawing a full
 * frame, and drawing a frame in which the overlay alone changes. Every benchmark builds its scene
 * in a reset world, runs its timed loop and resets the world again; those that need a window open
 * and close their own. The counter "work" is processor time per round in milliseconds, "seen" and
 * "target" are plain numbers put beside the result.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <sys/resource.h>

#include <cmath>

#include "engine/core/world.h"
#include "engine/math/random.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/shapes.h"

static MeshRenderer* AddShape(const char* shape, Vec3 place, std::shared_ptr<Material> material) {
    auto* renderer = SceneObject::Create(shape)->Add<MeshRenderer>();
    renderer->mesh = FindShape(shape);
    renderer->transform->SetPosition(place);
    renderer->SetSharedMaterial(std::move(material));
    return renderer;
}

static Camera* AddCamera(Vec3 place, Vec3 towards) {
    auto* camera = SceneObject::Create("Camera")->Add<Camera>();
    camera->transform->SetPosition(place);
    camera->transform->LookAt(towards);
    camera->fieldOfView = 40;
    return camera;
}

// All that happens before the graphics device is asked: what there is, whether it differs, what is seen in which order.
static void PrepareManyObjects(benchmark::State& state) {
    ResetWorld();
    // A fixed seed gives the same places in every run, so that times can be compared.
    SeedRandom(1);
    std::vector<std::shared_ptr<Material>> materials;
    for (int i = 0; i < 50; ++i) {
        materials.push_back(std::make_shared<Material>("Shared Pipeline/Lit"));
        // Ten of the fifty materials get 1, the others 0.
        materials.back()->SetNumber("_Surface", i % 5 == 0);
    }
    std::vector<Transform*> moved;
    for (int i = 0; i < 2000; ++i) {
        const Vec3 place(RandomFloat(-20, 20), RandomFloat(-20, 20), RandomFloat(5, 60));
        // Fifty is even, so a material always meets the same shape: the odd ones go to boxes, the
        // even ones to spheres, forty objects each.
        auto* renderer = AddShape(i % 2 ? "box" : "sphere", place, materials[size_t(i) % materials.size()]);
        if (i % 10 == 0) moved.push_back(renderer->transform);
    }
    const Camera* camera = AddCamera({0, 0, -5}, {0, 0, 10});
    DrawList list;
    size_t seen = 0;
    for (auto _ : state) {
        // A tenth of the objects, 200 of 2000, moves before each collection, so the description
        // differs from round to round.
        for (Transform* transform : moved) transform->Move({0, 0.001f, 0});
        DrawingStamp stamp;
        list.Collect();
        list.Describe(stamp);
        seen = list.SeenBy(*camera).size();
    }
    state.counters["seen"] = double(seen);
    state.counters["target"] = 2;
    ResetWorld();
}
BENCHMARK(PrepareManyObjects)->Unit(benchmark::kMillisecond);

static void RewriteLongLine(benchmark::State& state) {
    ResetWorld();
    OpenWindow("bench", {64, 64});
    auto* line = SceneObject::Create("Line")->Add<LineRenderer>();
    line->SetMaterial(std::make_shared<Material>("Sprites/Default"));
    const Camera* camera = AddCamera({0, 0, -5}, {0, 0, 10});
    std::vector<Vec3> points(5000);
    DrawList list;
    float phase = 0;
    GpuValues values;
    for (auto _ : state) {
        phase += 0.1f;
        // The phase grows every round and is added to the last height, so the line never gets the
        // points it already has.
        for (size_t i = 0; i < points.size(); ++i) points[i] = {float(i) * 0.001f, points[i].x + phase, 0};
        line->SetPoints(points);
        list.Collect();
        line->Prepare();
    }
    // Stands outside the loop and is not part of the measured time.
    benchmark::DoNotOptimize(list.SeenBy(*camera));
    state.counters["target"] = 0.2;
    ResetWorld();
    CloseWindow();
}
BENCHMARK(RewriteLongLine)->Unit(benchmark::kMillisecond);

// User and system time of the whole process, with all its threads, in seconds.
static double ProcessorSeconds() {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return double(usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) + double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) * 1e-6;
}

// A whole frame at full size, with shadows and smooth edges, while the viewer moves.
static void DrawFullFrame(benchmark::State& state) {
    ResetWorld();
    OpenWindow("bench", {1920, 1080});
    SeedRandom(3);
    auto* light = SceneObject::Create("Sun")->Add<Light>();
    light->transform->SetEuler({50, -30, 0});
    TheEnvironment().skybox = std::make_shared<Material>("Skybox/Gradient");
    std::vector<std::shared_ptr<Material>> materials;
    for (int i = 0; i < 8; ++i) {
        materials.push_back(std::make_shared<Material>("Shared Pipeline/Lit"));
        materials.back()->SetColor({RandomFloat(), RandomFloat(), RandomFloat(), 1});
    }
    const char* shapes[] = {"box", "sphere", "cylinder", "torus"};
    // Six rows of ten, 1.5 apart. Number 23 is a torus in column 3 of row 2, at x -2.5 and z 3.
    for (int i = 0; i < 60; ++i) AddShape(shapes[i % 4], {float(i % 10) * 1.5f - 7, 0.5f, float(i / 10) * 1.5f}, materials[size_t(i) % 8]);
    AddShape("plane", {0, 0, 0}, materials[0])->transform->SetLocalScale({30, 1, 30});
    Camera* camera = AddCamera({0, 6, -9}, {0, 0, 2});
    // One frame before the clock starts takes the work that is done just once, and glFinish waits
    // until the device is through with it.
    RunFrame(0.016f);
    glFinish();
    const double before = ProcessorSeconds();
    for (auto _ : state) {
        // The viewer moves each round, so no frame can reuse the picture of the last.
        camera->transform->TurnAround({0, 0, 3}, kUp, 0.5f);
        RunFrame(0.016f);
        // Without waiting, the loop would measure how fast commands are handed over, not how fast
        // they are carried out.
        glFinish();
    }
    // Of all threads together: what the frame costs where the processor draws.
    state.counters["work"] = (ProcessorSeconds() - before) * 1000 / double(state.iterations());
    ResetWorld();
    // Takes out the skybox set above, so that the next benchmark starts from the default
    // surroundings.
    TheEnvironment() = {};
    CloseWindow();
}
// Judged by the clock on the wall, because processor time of this thread leaves out the waiting in
// glFinish.
BENCHMARK(DrawFullFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

// The interface moves over a scene that rests.
class Mark : public OverlayDrawer {
public:
    int frame = 0;
    // The number in the stamp is what tells that the overlay differs from the last frame.
    void Describe(DrawingStamp& stamp) override { stamp.Add(frame); }
    void Draw(Int2) override {
        SetClip(Rect{Vec2(0), Vec2(20, 20)});
        // Fills its small corner with 0 and 1 in turn, so that each frame really shows something
        // new.
        ClearTarget(Vec4(frame % 2));
    }
};

static void MoveOnlyTheInterface(benchmark::State& state) {
    ResetWorld();
    OpenWindow("bench", {1920, 1080});
    AddCamera({0, 6, -9}, {0, 0, 2});
    AddShape("sphere", {0, 0, 0}, std::make_shared<Material>("Shared Pipeline/Lit"));
    Mark mark;
    // Three untimed frames let the scene settle; the mark counts on, so each of them has a new
    // overlay.
    for (int i = 0; i < 3; ++i, ++mark.frame) RunFrame(0.016f);
    glFinish();
    const double before = ProcessorSeconds();
    for (auto _ : state) {
        // Camera and sphere stay as they are; this number is the one thing the loop changes.
        ++mark.frame;
        RunFrame(0.016f);
        glFinish();
    }
    state.counters["work"] = (ProcessorSeconds() - before) * 1000 / double(state.iterations());
    state.counters["target"] = 8;
    ResetWorld();
    CloseWindow();
}
BENCHMARK(MoveOnlyTheInterface)->Unit(benchmark::kMillisecond)->UseRealTime();
