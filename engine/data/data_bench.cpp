/*
 * Measures the way from scene text to 5000 live objects, and beside it a floor that only parses
 * the same text with pugixml. Both share one text, which is built on the first call and so outside
 * the timed loops.
 */
#include <benchmark/benchmark.h>

#include <pugixml.hpp>

#include "engine/core/world.h"
#include "engine/data/scene_reader.h"

struct Lamp : Component {
    std::string text;
    float power = 1;
    Color color;
    Ref<SceneObject> target;
};
REGISTER_COMPONENT(Lamp, FIELD(text), FIELD(power), FIELD(color), FIELD(target));

static const std::string& SceneOf5000() {
    static const std::string text = [] {
        std::string scene = "<scene>\n";
        // Each of the 500 rooms holds 9 lamps: 500 * (1 + 9) = 5000 objects. Every lamp's target
        // is a path, so resolving references is part of the measured work.
        for (int room = 0; room < 500; ++room) {
            scene += Concat("  <object name=\"Room ", room, "\" position=\"", room, " 0 1.5\">\n");
            for (int i = 0; i < 9; ++i) {
                scene += Concat("    <object name=\"Lamp ", i, "\" position=\"0 ", i, " 0\" rotation=\"0 90 0\">"
                                "<Lamp text=\"A lamp\" power=\"0.5\" color=\"#FFC64D\" target=\"..\"/></object>\n");
            }
            scene += "  </object>\n";
        }
        return scene + "</scene>";
    }();
    return text;
}

static void ReadAndCreate5000Objects(benchmark::State& state) {
    const std::string& text = SceneOf5000();
    for (auto _ : state) {
        const XmlDocument document = XmlDocument::Parse(text);
        GoLive(ReadObjects(document, {"scene"}).roots);
        // Checking and clearing stay out of the measured time. Without the reset, the second round
        // would find 1000 roots instead of 500.
        state.PauseTiming();
        if (RootObjects().size() != 500) state.SkipWithError("not all were made");
        ResetWorld();
        state.ResumeTiming();
    }
    state.counters["target"] = 40;
}
BENCHMARK(ReadAndCreate5000Objects)->Unit(benchmark::kMillisecond);

static void ReadAndCreate5000Objects_Floor(benchmark::State& state) {
    const std::string& text = SceneOf5000();
    for (auto _ : state) {
        pugi::xml_document document;
        document.load_buffer(text.data(), text.size());
        // Keeps the compiler from dropping a parse whose result nobody uses.
        benchmark::DoNotOptimize(document);
    }
}
BENCHMARK(ReadAndCreate5000Objects_Floor)->Unit(benchmark::kMillisecond);
