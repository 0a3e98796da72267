/*
 * Times the layout of short labels, a repeated label, long justified text, changing widths and the
 * quads of a label. Two cases have a twin named _Floor that gives the same strings to Pango alone,
 * as a measure of what shaping and line breaking cost by themselves. The loops ask for a size, a
 * picture or quads, since setting a text does none of that work yet.
 */
#include "engine/text/text_layout.h"

#include <benchmark/benchmark.h>
#include <pango/pangoft2.h>

#include "engine/core/text.h"
#include "engine/text/glyph_atlas.h"

namespace {

constexpr float kWidth = 600;

// Word 0 gives "da energia solar ", word 1 "transformação ", word 79 "fim." and a new paragraph.
// The limit counts bytes, so the last piece may run past it.
std::string LongText() {
    std::string text;
    for (int word = 0; text.size() < 50'000; ++word) {
        text += word % 80 == 79 ? "fim.\n"
                                : Concat(word % 3 ? "trans\u00ADfor\u00ADma\u00ADção " : "da ener\u00ADgia ",
                                         word % 7 ? "" : "solar ");
    }
    return text;
}

// The same work by Pango alone, with a layout for each text.
class PangoAlone {
public:
    PangoAlone() {
        pango_ft2_font_map_set_resolution(PANGO_FT2_FONT_MAP(map_), 72, 72);
        const auto font = pango_font_description_from_string("Inter");
        // An absolute size is in Pango units, 1024 to the pixel, so this asks for 22 pixels.
        pango_font_description_set_absolute_size(font, 22 * PANGO_SCALE);
        pango_context_set_font_description(context_, font);
        pango_font_description_free(font);
    }

    // A width of 0 means one line for each paragraph and no justifying. The result is in Pango
    // units, not pixels.
    int Height(const std::string& text, float width) {
        const auto layout = pango_layout_new(context_);
        pango_layout_set_text(layout, text.data(), static_cast<int>(text.size()));
        if (width > 0) pango_layout_set_width(layout, static_cast<int>(width * PANGO_SCALE));
        pango_layout_set_justify(layout, width > 0);
        int height = 0;
        // Pango lays the text out only when asked for a result; without this call just the setup
        // would be timed.
        pango_layout_get_size(layout, nullptr, &height);
        g_object_unref(layout);
        return height;
    }

private:
    // Must stay above context_: members are built in this order, and the context is made from the
    // map.
    PangoFontMap* map_ = pango_ft2_font_map_new();
    PangoContext* context_ = pango_font_map_create_context(map_);
};

void ShortLabel(benchmark::State& state) {
    int number = 0;
    for (auto _ : state) {
        TextLayout text;
        text.SetText(Concat("Lesson ", ++number, ": Energy"));
        benchmark::DoNotOptimize(text.PreferredSize());
    }
    state.counters["target"] = 40'000;
}
BENCHMARK(ShortLabel);

void ShortLabel_Floor(benchmark::State& state) {
    PangoAlone pango;
    int number = 0;
    for (auto _ : state) benchmark::DoNotOptimize(pango.Height(Concat("Lesson ", ++number, ": Energy"), 0));
}
BENCHMARK(ShortLabel_Floor);

void SameLabelAgain(benchmark::State& state) {
    for (auto _ : state) {
        TextLayout text;
        text.SetText("Download");
        benchmark::DoNotOptimize(text.PreferredSize());
    }
}
BENCHMARK(SameLabelAgain);

void LongJustifiedText(benchmark::State& state) {
    auto words = LongText();
    TextStyle style{.align = TextAlign::Justified};
    for (auto _ : state) {
        TextLayout text;
        text.SetStyle(style);
        text.SetText(words);
        text.SetBox(kWidth);
        // y runs up, so this draws only the lines in the topmost 1000 units, although the whole
        // text was set.
        benchmark::DoNotOptimize(text.Picture(text.LinesBetween(0, -1000)));
    }
}
BENCHMARK(LongJustifiedText)->Unit(benchmark::kMillisecond);

void LongJustifiedText_Floor(benchmark::State& state) {
    PangoAlone pango;
    const auto words = LongText();
    for (auto _ : state) benchmark::DoNotOptimize(pango.Height(words, kWidth));
}
BENCHMARK(LongJustifiedText_Floor)->Unit(benchmark::kMillisecond);

void LongTextAtNewWidth(benchmark::State& state) {
    TextLayout text;
    text.SetText(LongText());
    float width = kWidth;
    for (auto _ : state) {
        // Runs from 601 to 901, then back to 600, so no round repeats the width before it.
        text.SetBox(width = width > 900 ? kWidth : width + 1);
        benchmark::DoNotOptimize(text.Size());
    }
}
BENCHMARK(LongTextAtNewWidth)->Unit(benchmark::kMillisecond);

void QuadsOfLabel(benchmark::State& state) {
    TextLayout text;
    text.SetText("Download lesson");
    for (auto _ : state)
        for (const auto& glyph : text.Picture().glyphs)
            benchmark::DoNotOptimize(GlyphAtlas::Shared().Quad(glyph, {10, 500}));
}
BENCHMARK(QuadsOfLabel);

}  // namespace
