/*
 * Keeps drawn glyphs in shared pages and tells where on the screen and in a page each one lies.
 * Quad rounds size and position to a few steps, looks the result up, and on a miss has Add draw
 * the glyph, place it on a shelf and copy it into the page's changed area. Pages are only added
 * while quads are made; Trim alone drops them, so it has to run before the frame's first quad.
 */
#include "engine/text/glyph_atlas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/text/glyph_picture.h"

namespace {

constexpr int kPageSize = 1024;
constexpr float kLargestPicture = 256;    // larger letters are this picture, stretched
constexpr float kFinePositionsUpTo = 40;  // larger letters can stand on whole pixels without looking uneven
constexpr int kSizeSteps = 16;            // sizes in between share a picture

}  // namespace

GlyphAtlas& GlyphAtlas::Shared() {
    static GlyphAtlas atlas;
    return atlas;
}

// The font sits above bit 32, and a product carries only upwards, so without the last step it
// would never reach the lower half of the hash.
std::size_t GlyphAtlas::KeyHash::operator()(const Key& key) const {
    const auto mixed = (key.glyph * 0x9E3779B97F4A7C15u) ^ (key.size * 0xC2B2AE3D27D4EB4Fu);
    return mixed ^ (mixed >> 32);
}

std::optional<GlyphQuad> GlyphAtlas::Quad(const TextGlyph& glyph, Vec2 origin, float scale) {
    const float pixels = glyph.size * scale;
    const Vec2 point = origin + glyph.position * scale;
    // Written as !(pixels > 0) so that NaN fails too. Pango's marks for empty and unknown glyphs
    // lie above 0xFFFFFF.
    if (!(pixels > 0) || !IsFinite(pixels) || !IsFinite(point) || glyph.glyph > 0xFFFFFF) return std::nullopt;

    // In sixteenths of a pixel: 22.3 becomes 357, drawn as 22.3125. It ends at 4096, and `stretch`
    // does the rest: 2000 pixels are 256 times 7.8125.
    const int size = std::max(1, static_cast<int>(std::lround(std::min(pixels, kLargestPicture) * kSizeSteps)));
    const float stretch = pixels > kLargestPicture ? pixels / kLargestPicture : 1;
    const float steps = pixels <= kFinePositionsUpTo ? 4 : 1;
    // With quarters, 10.3 becomes 10.25, which is pixel 10 and quarter 1; 10.9 becomes 11 and
    // quarter 0. Since floor goes down, -0.25 is pixel -1 and quarter 3.
    const float x = std::round(point.x * steps) / steps;
    const int quarter = static_cast<int>((x - std::floor(x)) * 4);

    // `quarter` is at most 3, so two bits hold it beside the size.
    const Key key{std::uint64_t{glyph.font} << 32 | glyph.glyph,
                  static_cast<std::uint64_t>(size) << 2 | static_cast<unsigned>(quarter)};
    auto found = entries_.find(key);
    if (found == entries_.end()) found = entries_.emplace(key, Add(glyph, size, quarter)).first;
    const auto& entry = found->second;
    // Blanks are stored too, so they are drawn only once.
    if (entry.page < 0) return std::nullopt;

    const Vec2 corner = Vec2(std::floor(x), std::round(point.y)) + entry.offset * stretch;
    const Vec2 inPage = Vec2(entry.corner) / float(kPageSize);
    return GlyphQuad{entry.page, Rect::FromSize(corner, Vec2(entry.size) * stretch),
                     Rect::FromSize(inPage, Vec2(entry.size) / float(kPageSize))};
}

GlyphAtlas::Entry GlyphAtlas::Add(const TextGlyph& glyph, int size, int quarter) {
    const auto drawn =
        DrawGlyph(glyph.font, glyph.glyph, static_cast<float>(size) / kSizeSteps, static_cast<float>(quarter) / 4);
    // One clear pixel at each side must fit as well, or FindShelf would hand out a place that runs
    // off the page.
    if (drawn.size.x <= 0 || drawn.size.y <= 0 || std::max(drawn.size.x, drawn.size.y) > kPageSize - 2) return {};
    auto entry = Place(drawn.size, drawn.colored);
    entry.offset = drawn.offset;

    auto& page = pages_[static_cast<std::size_t>(entry.page)];
    const auto rowBytes = static_cast<std::size_t>(drawn.size.x * page.Channels());
    for (int y = 0; y < drawn.size.y; ++y) {
        // Drawn pictures start with their top row, pages with their lowest, so rows are copied in
        // reverse.
        const auto from = drawn.pixels.begin() + static_cast<std::ptrdiff_t>(rowBytes) * (drawn.size.y - 1 - y);
        const auto to =
            static_cast<std::ptrdiff_t>((entry.corner.y + y) * kPageSize + entry.corner.x) * page.Channels();
        std::copy_n(from, rowBytes, page.pixels.begin() + to);
    }
    // Without this the area would reach from the page's corner at 0, 0, where MarkUploaded leaves
    // it.
    if (!page.HasChanged()) page.changedMin = entry.corner;
    page.changedMin = glm::min(page.changedMin, entry.corner);
    page.changedMax = glm::max(page.changedMax, entry.corner + drawn.size);
    return entry;
}

// Glyphs stand on shelves of about their height, one clear pixel apart.
GlyphAtlas::Entry GlyphAtlas::Place(Int2 size, bool colored) {
    auto& shelf = FindShelf(size + 1, colored);
    Entry entry{shelf.page, {shelf.used, shelf.bottom}, size, {}};
    shelf.used += size.x + 1;
    return entry;
}

GlyphAtlas::Shelf& GlyphAtlas::FindShelf(Int2 size, bool colored) {
    // Rounded up to a multiple of 4, so that nearly equal heights share a shelf: 18 becomes 20.
    const int height = (size.y + 3) / 4 * 4;
    int top = kPageSize;
    int page = -1;
    for (auto shelf = shelves_.rbegin(); shelf != shelves_.rend(); ++shelf) {
        if (pages_[static_cast<std::size_t>(shelf->page)].colored != colored) continue;
        if (shelf->height == height && shelf->used + size.x <= kPageSize) return *shelf;
        // The first match from the back is the newest shelf of this kind, so everything above it
        // on its page is free.
        if (page < 0) page = shelf->page, top = shelf->bottom + shelf->height;
    }
    if (top + height > kPageSize) {
        page = static_cast<int>(pages_.size());
        top = 1;
        const auto bytes = static_cast<std::size_t>(kPageSize) * kPageSize * (colored ? 4 : 1);
        pages_.push_back({kPageSize, colored, std::vector<std::uint8_t>(bytes)});
    }
    return shelves_.emplace_back(Shelf{page, top, height, 1});
}

// The ninth page triggers the first drop. If the next one comes within 600 frames, the limit goes
// to 16, then 32. Entries and shelves hold page indexes, so all three lists must be emptied
// together.
void GlyphAtlas::Trim() {
    ++framesSinceDrop_;
    if (pages_.size() <= pageLimit_) return;
    // Full again within seconds: this much is simply in use.
    if (std::exchange(framesSinceDrop_, 0) < 600 && generation_ > 0) pageLimit_ *= 2;
    pages_.clear();
    shelves_.clear();
    entries_.clear();
    ++generation_;
}

Rect BarArea(const TextBar& bar, Vec2 origin, float scale) {
    Rect area{origin + bar.area.min * scale, origin + bar.area.max * scale};
    // Taken before the edge is rounded, so equal bars are equally high anywhere: 10.4 to 11.8
    // becomes 10 to 11, while rounding both edges would give 2 pixels.
    const float height = std::max(1.f, std::round(area.max.y - area.min.y));
    area.min.y = std::round(area.min.y);
    area.max.y = area.min.y + height;
    return area;
}
