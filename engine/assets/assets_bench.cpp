/*
 * Measures how long a bundle of 500 files takes to open, how long a 5 MB model takes from request
 * to screen-ready object, and the longest frame meanwhile. The benchmarks ending in _Floor do the
 * bare work through libzip, or Assimp and DecodePicture(), for comparison. The test files are made
 * once, at first use, and shared; the counters called target stand beside the results and check
 * nothing.
 */
#include <assimp/postprocess.h>
#include <assimp/scene.h>
#include <benchmark/benchmark.h>
#include <zip.h>

#include <assimp/Importer.hpp>
#include <chrono>
#include <random>
#include <thread>

#include "engine/assets/asset_bundle.h"
#include "engine/assets/made_model.h"
#include "engine/assets/model.h"
#include "engine/content/bundle_file.h"
#include "engine/core/world.h"
#include "engine/platform/picture.h"
#include "engine/platform/window.h"

static const std::string& Folder() {
    static const std::string folder = PersistentFolder() + "/assets_trial";
    return folder;
}

// ---- bundles ----

static const std::string& BundleOf500() {
    static const std::string path = [] {
        const std::string folder = Folder() + "/assets";
        for (int i = 0; i < 500; ++i) WriteText(Concat(folder, "/models/part", i, "/asset", i, ".xml"), "<object/>");
        WriteBundle(folder, Folder() + "/assets.bundle", IndexOfFolder(folder));
        return Folder() + "/assets.bundle";
    }();
    return path;
}

static void OpenBundleOf500(benchmark::State& state) {
    // Asked for before the loop, so that writing the 500 files isn't timed.
    const std::string& path = BundleOf500();
    // The bundle is dropped at the end of the expression, so the time includes unloading it, just
    // as the floor below closes its archive.
    for (auto _ : state) benchmark::DoNotOptimize(AssetBundle::Open(path));
    state.counters["target"] = 10;
}
BENCHMARK(OpenBundleOf500)->Unit(benchmark::kMillisecond);

static void OpenBundleOf500_Floor(benchmark::State& state) {
    const std::string& path = BundleOf500();
    for (auto _ : state) zip_discard(zip_open(path.c_str(), ZIP_RDONLY, nullptr));
}
BENCHMARK(OpenBundleOf500_Floor)->Unit(benchmark::kMillisecond);

// ---- models ----

// 5 MB: a ball of 57,600 vertices with a photo around it.
static std::string Ball() {
    // 240 rows of 240 give the 57,600 vertices. Between them lie 239 × 239 squares of two
    // triangles, which makes 342,726 corners.
    constexpr int kSide = 240;
    std::vector<Vec3> places;
    std::vector<float> uvs;
    std::vector<uint32_t> corners;
    for (int row = 0; row < kSide; ++row) {
        for (int i = 0; i < kSide; ++i) {
            // Divided by kSide - 1, so that the last column reaches the full circle and lies on
            // the first. It has u = 1 where the first has 0, so the photo's edges meet there.
            const float around = 2 * kPi * float(i) / (kSide - 1), down = kPi * float(row) / (kSide - 1);
            places.emplace_back(std::sin(down) * std::cos(around), std::cos(down), -std::sin(down) * std::sin(around));
            uvs.insert(uvs.end(), {float(i) / (kSide - 1), float(row) / (kSide - 1)});
            // The last row and column only close the squares of their neighbours and begin none.
            if (row + 1 == kSide || i + 1 == kSide) continue;
            // The first square has a = 0 and below = 240, which gives the triangles 0, 240, 1 and
            // 1, 240, 241.
            const auto a = uint32_t(row * kSide + i), below = a + kSide;
            corners.insert(corners.end(), {a, below, a + 1, a + 1, below, below + 1});
        }
    }
    MadeModel model;
    // On a ball of radius 1 around the origin each position is also the normal, so both attributes
    // share these numbers.
    const int positions = model.Add(places);
    const Json attributes = Json::Object({{"POSITION", positions}, {"NORMAL", positions}, {"TEXCOORD_0", model.Add(uvs, "VEC2", 5126, kSide * kSide)}});
    const Json ball = Json::Object({{"attributes", attributes}, {"indices", model.Add(corners, "SCALAR", 5125, int(corners.size()))}, {"material", 0}});
    // The fixed seed gives the same photo in every run, so results can be compared.
    std::mt19937 random(1);
    Picture photo(1024, 1024);
    // Every fourth byte is the alpha. A row has 1024 × 4 = 4096 bytes, so the others rise by 1
    // every 8 rows, up to 127, plus noise of at most 15: 142 fits a byte. The noise keeps the PNG
    // from packing down to very little.
    for (size_t i = 0; i < photo.rgba.size(); ++i) photo.rgba[i] = i % 4 == 3 ? 255 : uint8_t(i / 4096 / 8 + (random() & 15));
    const Bytes file = EncodePng(photo, PictureChannels::Rgb);
    const int image = model.AddBytes(file.data(), file.size());
    model.json.Set("meshes", Json::Array({Json::Object({{"primitives", Json::Array({ball})}})}));
    model.json.Set("nodes", Json::Array({Json::Object({{"mesh", 0}})}));
    model.json.Set("scenes", Json::Array({Json::Object({{"nodes", Json::Array({0})}})}));
    const Json paint = Json::Object({{"baseColorTexture", Json::Object({{"index", 0}})}, {"metallicFactor", 0}});
    model.json.Set("materials", Json::Array({Json::Object({{"pbrMetallicRoughness", paint}})}));
    model.json.Set("images", Json::Array({Json::Object({{"bufferView", image}, {"mimeType", "image/png"}})}));
    model.json.Set("textures", Json::Array({Json::Object({{"source", 0}})}));
    return model.File();
}

static const std::string& BallBundle() {
    static const std::string path = [] {
        WriteText(Folder() + "/ball/ball.glb", Ball());
        WriteBundle(Folder() + "/ball", Folder() + "/ball.bundle", IndexOfFolder(Folder() + "/ball"));
        return Folder() + "/ball.bundle";
    }();
    return path;
}

struct Shower : Component {
    std::shared_ptr<AssetBundle> bundle;
    SceneObject* shown = nullptr;
    // Apart from creating the component, so that ShowModel() can run some frames before it starts
    // the clock.
    void Begin() { StartRoutine(Show()); }
    Routine Show() {
        const auto request = bundle->Request(typeid(Template), "ball");
        const auto isFinished = [request] { return IsFinished(*request); };
        co_await Until(isFinished);
        // Setting shown is the sign on which the loop in ShowModel() ends.
        shown = bundle->FindTemplate("ball")->Copy();
    }
};
REGISTER_COMPONENT(Shower);

struct Timing {
    double all = 0, longestFrame = 0;  // seconds
};

// From the wish to the moment when the graphics device has all of it. It isn't drawn: without a graphics card that takes
// longer than all the rest, in every frame.
static Timing ShowModel() {
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); };
    auto* shower = SceneObject::Create("shower")->Add<Shower>();
    shower->bundle = AssetBundle::Open(BallBundle());
    for (int i = 0; i < 3; ++i) RunFrame(0.016f);
    Timing timing;
    const auto start = Clock::now();
    shower->Begin();
    for (bool isShown = false; !isShown;) {
        // Read before the frame runs, so one more whole frame follows after the copy appeared, and
        // it counts in both times.
        isShown = shower->shown;
        const auto frame = Clock::now();
        RunFrame(0.016f);
        timing.longestFrame = std::max(timing.longestFrame, since(frame));
        // The pause lies outside the measured frame but counts in the whole time.
        if (!isShown) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    timing.all = since(start);
    shower->shown->DestroyNow();
    // Unloaded so that the next iteration has to read the model from the file again.
    shower->bundle->Unload();
    shower->object->DestroyNow();
    return timing;
}

static void MakeStage() {
    static const bool made = [] {
        OpenWindow("models", {320, 200});
        BallBundle();
        return true;
    }();
    (void)made;
}

static void ShowModelOf5MB(benchmark::State& state) {
    MakeStage();
    // With UseManualTime(), only the seconds handed over here count, not the opening and clearing
    // up in ShowModel().
    for (auto _ : state) state.SetIterationTime(ShowModel().all);
    state.counters["target"] = 150;
}
BENCHMARK(ShowModelOf5MB)->Unit(benchmark::kMillisecond)->UseManualTime();

static void ShowModelOf5MB_Floor(benchmark::State& state) {
    const std::string path = Folder() + "/ball/ball.glb";
    // Called for ball.glb, which it writes on the way; the bundle itself isn't read here.
    BallBundle();
    for (auto _ : state) {
        Assimp::Importer importer;
        const aiScene* scene = importer.ReadFile(path, aiProcess_Triangulate);
        const auto* bytes = reinterpret_cast<const uint8_t*>(scene->mTextures[0]->pcData);
        // Assimp leaves an embedded PNG packed and gives its size in bytes as mWidth, so it has to
        // be decoded here to match what the engine does.
        benchmark::DoNotOptimize(DecodePicture(Bytes(bytes, bytes + scene->mTextures[0]->mWidth)));
    }
}
BENCHMARK(ShowModelOf5MB_Floor)->Unit(benchmark::kMillisecond)->UseRealTime();

static void LongestFrameWhileModelLoads(benchmark::State& state) {
    MakeStage();
    // The same run as above, but only its slowest frame counts.
    for (auto _ : state) state.SetIterationTime(ShowModel().longestFrame);
    state.counters["target"] = 16;
}
BENCHMARK(LongestFrameWhileModelLoads)->Unit(benchmark::kMillisecond)->UseManualTime();
