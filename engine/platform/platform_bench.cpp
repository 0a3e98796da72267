#include <benchmark/benchmark.h>
#include <png.h>

#include <fstream>

#include "engine/platform/files.h"
#include "engine/platform/picture.h"

static std::string TrialFile() {
    return PersistentFolder() + "/trial";
}

static void WriteSmallFile(benchmark::State& state) {
    const std::string text(2000, 'x');
    for (auto _ : state) WriteText(TrialFile(), text);
    state.counters["target"] = 500;
}
BENCHMARK(WriteSmallFile)->Unit(benchmark::kMicrosecond);

static void WriteSmallFile_Floor(benchmark::State& state) {
    const std::string text(2000, 'x');
    for (auto _ : state) std::ofstream(TrialFile()) << text;
}
BENCHMARK(WriteSmallFile_Floor)->Unit(benchmark::kMicrosecond);
