#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/home_screen.h"
#include "engine/core/paths.h"
#include "engine/math/random.h"
#include "engine/platform/picture.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface_mesh.h"

// A content server that happens to run on this machine must not change the catalogue.
static const bool isOffline = !setenv("VOSSARA_remoteObjectListURL", "http://localhost:1/", 1) && !setenv("VOSSARA_configRemoteURL", "", 1);

// A catalogue of 200 lessons that the device knows already, each with texts and a picture of its own.
static void FillCatalogue(const std::string& folder) {
    Picture picture(640, 400);
    for (auto& channel : picture.rgba) channel = uint8_t(RandomInt(0, 8) * 4 + 100);
    const Bytes preview = EncodePng(picture, PictureChannels::Rgb);
    std::string versions;
    for (int i = 0; i < 200; ++i) {
        const std::string id = Concat("lesson", i), base = Concat(folder, "/RemoteObjectConfigs/", id);
        versions += id + ":1\n";
        WriteText(base + "_Description.txt", Concat("packageName:", id, "\ntype:Experience\nversion:1\norder:", i, "\ntags:space\nbookmarked:",
                                                    i % 40 == 0, "\npreviewImgVersion:1\ntermsVersion:1\nlocalFileVersion:", i % 3 - 1, "\n"));
        WriteText(base + "_Terms.xml", Concat("<terms><term id=\"title\"><language type=\"en\">Why lesson ", i, " is worth a look</language></term>"
                                              "<term id=\"time\"><language type=\"en\">15 min</language></term></terms>"));
        WriteBytes(base + "_Icon.png", preview);
    }
    WriteText(folder + "/AllRemoteAssets.txt", versions);
}

static bool OpenHome(Stage& stage) {
    GoLive({FindTemplate("App")->CopyOutside()});
    const auto load = LoadScene("QuenarimMainSelectorMenu");
    const auto isUsable = [] {
        const auto* home = FindComponent<EditionMenuManager>();
        return home && home->allObjectsBeforeUpdate && home->allObjectsBeforeUpdate->size() == 200;
    };
    return stage.RunUntil(isUsable);
}

// The program itself, from its call until the home was drawn and it has ended.
static void StartWith200Lessons(benchmark::State& state) {
    const Stage stage;
    FillCatalogue(stage.Folder());
    const std::string program = ParentFolder(std::filesystem::read_symlink("/proc/self/exe").string()) + "/vossara";
    const std::string call = Concat("\"", program, "\" --scene QuenarimMainSelectorMenu --frames 2 --data \"", stage.Folder(), "\" >/dev/null 2>&1");
    for (auto _ : state) {
        if (std::system(call.c_str())) state.SkipWithError("the app doesn't start");
    }
    state.counters["target"] = 1200;
}
BENCHMARK(StartWith200Lessons)->Unit(benchmark::kMillisecond)->UseRealTime();

static double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// The longest of 120 frames, from the top of the home to its end. Without a window: what a software renderer does isn't
// ours. The triangles that a graphics card would get are made all the same.
static void LongestFrameWhileScrolling(benchmark::State& state) {
    Stage stage;
    FillCatalogue(stage.Folder());
    if (!OpenHome(stage)) state.SkipWithError("the home isn't whole");
    ScrollView* page = FindComponent<EditionMenuManager>()->catalogueHolder->GetNearest<ScrollView>();
    Painter painter;
    for (auto _ : state) {
        double longest = 0;
        for (int i = 0; i <= 120; ++i) {
            page->SetVerticalPosition(1 - float(i) / 120);
            const double before = ProcessorSeconds();
            stage.Frame();
            painter.Clear();
            for (const Canvas* canvas : RunningCanvases()) PaintCanvas(*canvas, painter);
            longest = std::max(longest, ProcessorSeconds() - before);
        }
        state.SetIterationTime(longest);
    }
    state.counters["target"] = 8;
}
BENCHMARK(LongestFrameWhileScrolling)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

// Of the whole process, after every lesson was in sight.
static void HomeMemoryInMegabytes(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    {
        Stage stage;
        FillCatalogue(stage.Folder());
        if (!OpenHome(stage)) state.SkipWithError("the home isn't whole");
        ScrollView* page = FindComponent<EditionMenuManager>()->catalogueHolder->GetNearest<ScrollView>();
        for (auto _ : state) {
            for (int i = 0; i <= 120; ++i) {
                page->SetVerticalPosition(1 - float(i) / 120);
                stage.Frame(5);
            }
            size_t pages = 0, resident = 0;
            std::ifstream("/proc/self/statm") >> pages >> resident;
            state.SetIterationTime(double(resident) * 4096 / 1e9);  // shown as milliseconds
        }
    }
    CloseWindow();
    state.counters["target"] = 250;
}
BENCHMARK(HomeMemoryInMegabytes)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
