/*
 * Times the writing of small files, the saving of preferences, and the coding and scaling of a
 * full screen picture. The benchmarks ending in _Floor do the same work with a bare stream or with
 * libpng directly, so the gap to them is what the engine's own layer costs. Input is prepared
 * before the timed loop.
 */
#include <benchmark/benchmark.h>
#include <png.h>

#include <fstream>

#include "engine/core/text.h"
#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "engine/platform/preferences.h"

static std::string TrialFile() {
    return PersistentFolder() + "/trial";
}

static void WriteSmallFile(benchmark::State& state) {
    const std::string text(2000, 'x');
    for (auto _ : state) WriteText(TrialFile(), text);
    state.counters["target"] = 2;
}
BENCHMARK(WriteSmallFile)->Unit(benchmark::kMillisecond);

static void WriteSmallFile_Floor(benchmark::State& state) {
    const std::string text(2000, 'x');
    // The temporary stream closes at the end of the statement, so opening, writing and closing all
    // fall within the time.
    for (auto _ : state) std::ofstream(TrialFile()) << text;
}
BENCHMARK(WriteSmallFile_Floor)->Unit(benchmark::kMillisecond);

static void SaveOneOf200Preferences(benchmark::State& state) {
    for (int i = 0; i < 200; ++i) SetPreference(Concat("LastServerUpdate:List", i), i);
    int value = 0;
    for (auto _ : state) {
        // The value must differ from the last one: setting an equal text marks nothing as changed,
        // and the save would return without writing.
        SetPreference("FontSizeIndex", ++value);
        SavePreferences();
    }
    state.counters["target"] = 1;
}
BENCHMARK(SaveOneOf200Preferences)->Unit(benchmark::kMillisecond);

// A full screen with smooth shades and plain areas, as our screens are.
static Picture ScreenPicture() {
    Picture picture(1920, 1080);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // x * y >> 12 reaches 505 in the far corner, so the shade wraps around once past 255.
            const uint8_t shade = x < 900 ? 240 : uint8_t((x * y) >> 12);
            const uint8_t pixel[] = {shade, uint8_t(y >> 3), 120, 255};
            std::copy(pixel, pixel + 4, picture.At(x, y));
        }
    }
    return picture;
}

static void EncodeScreenAsPng(benchmark::State& state) {
    const Picture picture = ScreenPicture();
    for (auto _ : state) benchmark::DoNotOptimize(EncodePng(picture));
}
BENCHMARK(EncodeScreenAsPng)->Unit(benchmark::kMillisecond);

static void DecodeScreenFromPng(benchmark::State& state) {
    const Bytes bytes = EncodePng(ScreenPicture());
    for (auto _ : state) benchmark::DoNotOptimize(DecodePicture(bytes));
}
BENCHMARK(DecodeScreenFromPng)->Unit(benchmark::kMillisecond);

static void DecodeScreenFromPng_Floor(benchmark::State& state) {
    const Bytes bytes = EncodePng(ScreenPicture());
    // Allocated once outside the loop, so the floor holds no cost for memory, while DecodePicture
    // returns a new picture each time.
    std::vector<uint8_t> pixels(1920 * 1080 * 4);
    for (auto _ : state) {
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        png_image_begin_read_from_memory(&image, bytes.data(), bytes.size());
        // Set between the two calls, because the first fills in the file's own format and the
        // second converts to the one found here.
        image.format = PNG_FORMAT_RGBA;
        png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    }
}
BENCHMARK(DecodeScreenFromPng_Floor)->Unit(benchmark::kMillisecond);

static void ScaleScreenDown(benchmark::State& state) {
    const Picture picture = ScreenPicture();
    for (auto _ : state) benchmark::DoNotOptimize(Scaled(picture, 512, 512));
}
BENCHMARK(ScaleScreenDown)->Unit(benchmark::kMillisecond);
