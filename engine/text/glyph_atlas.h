#pragma once
#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/math/shapes.h"
#include "engine/text/text_layout.h"

// One picture that holds many glyphs, lowest row first.
struct AtlasPage {
    int size = 0;  // width and height
    bool colored =
        false;  // red, green, blue, opacity (colours already multiplied by it) instead of one byte of coverage
    std::vector<std::uint8_t> pixels;
    Int2 changedMin{0}, changedMax{0};  // what to upload; equal where there is nothing

    int Channels() const { return colored ? 4 : 1; }
    bool HasChanged() const { return changedMin != changedMax; }
    void MarkUploaded() { changedMin = changedMax = Int2(0); }
};

// A glyph on the screen: `area` in pixels, `picture` in texture coordinates of the page.
struct GlyphQuad {
    int page = 0;
    Rect area, picture;
};

// Pictures of all glyphs in use, shared by all texts. It draws nothing itself: the renderer uploads what changed in the
// pages, and draws quads.
class GlyphAtlas {
public:
    static GlyphAtlas& Shared();

    // `origin` is where the text's upper left corner lies on the screen, `scale` the pixels per unit of the layout.
    // Blanks have no quad. Baselines come to lie on whole pixels, so letters stay sharp.
    std::optional<GlyphQuad> Quad(const TextGlyph& glyph, Vec2 origin, float scale = 1);

    std::vector<AtlasPage>& Pages() { return pages_; }

    // To be called once a frame before any quad is made. When the pages are too many, it drops them all: Generation()
    // changes, and quads of an older one must be made anew.
    void Trim();
    int Generation() const { return generation_; }

private:
    struct Key {
        std::uint64_t glyph, size;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        std::size_t operator()(const Key& key) const;
    };
    struct Entry {
        int page = -1;  // none: nothing to see
        Int2 corner{0}, size{0};
        Vec2 offset{0};  // from the point on the baseline to the lower left corner
    };
    struct Shelf {
        int page, bottom, height, used;
    };

    Entry Add(const TextGlyph& glyph, int size, int quarter);
    Entry Place(Int2 size, bool colored);
    Shelf& FindShelf(Int2 size, bool colored);

    std::vector<AtlasPage> pages_;
    std::vector<Shelf> shelves_;
    std::unordered_map<Key, Entry, KeyHash> entries_;
    int generation_ = 0;
    std::size_t pageLimit_ = 8;
    int framesSinceDrop_ = 0;
};

// The bar on the screen: whole pixels high, and at least one.
Rect BarArea(const TextBar& bar, Vec2 origin, float scale = 1);
