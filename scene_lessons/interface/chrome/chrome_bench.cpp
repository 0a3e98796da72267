/*
 * Times one idle frame: a generated track is registered and turned into breadcrumbs once, a run of
 * the stage lets them settle, and then the loop measures Frame alone.
 */
#include <benchmark/benchmark.h>

#include "engine/testing/stage.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/chrome/breadcrumbs.h"

// A frame in which nothing happens, below the breadcrumbs of a course with 300 steps.
static void LongBreadcrumbsAtRest(benchmark::State& state) {
    Stage stage;
    stage.SetScreen({1920, 1080});
    std::string course = "#long\n";
    // A lesson begins at every 30th step and a part at every 10th, so 300 steps make 10 lessons
    // and 30 parts; the tabs give the level.
    for (int i = 0; i < 300; ++i) {
        if (i % 30 == 0) course += Concat("Lesson", i, "\n");
        if (i % 10 == 0) course += Concat("\tPart", i, "\n");
        course += Concat("\t\tStep", i, "\n");
    }
    stage.AddResource("Tracks/long.txt", course);
    stage.AddResource("Translation/TrackNames.xml", "<messages v=\"1\"/>");
    TrackManager::AddTracks("Tracks/long");
    BreadcrumbsMenu::SetupStructure(TrackManager::Instance().GetTrackById("long"));
    stage.Run(2);
    for (auto _ : state) stage.Frame();
    state.counters["target"] = 0.1;
}
BENCHMARK(LongBreadcrumbsAtRest)->Unit(benchmark::kMillisecond);
