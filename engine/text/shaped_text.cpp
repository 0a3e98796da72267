#include "engine/text/shaped_text.h"

#include <pango/pango.h>

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/core/text.h"
#include "engine/text/fonts.h"

namespace {

constexpr float kUnit = 1.f / (kShapingSize * PANGO_SCALE);
constexpr float kTabWidth = 2;

std::uint32_t generation = 0;

// Fills one paragraph: Pango tells where lines may break, which font has which letter, and shapes the runs.
class Shaper {
public:
    Shaper(const ShapedText& text, ShapedParagraph& paragraph)
        : text_(text), paragraph_(paragraph), letters_(text.marked.text.data() + paragraph.start) {}

    void Run() {
        ReadCharacters();
        const auto attributes = FontAttributes();
        const auto context = ShapingContext(text_.font, text_.bold, text_.italic);
        const auto items = pango_itemize(context, letters_, 0, Length(), attributes, nullptr);
        for (auto item = items; item; item = item->next) ShapeItem(*static_cast<PangoItem*>(item->data));
        g_list_free_full(items, [](void* item) { pango_item_free(static_cast<PangoItem*>(item)); });
        if (attributes) pango_attr_list_unref(attributes);
        paragraph_.isShaped = true;
    }

private:
    int Length() const { return static_cast<int>(paragraph_.length); }

    void ReadCharacters() {
        const auto count = g_utf8_strlen(letters_, Length());
        std::vector<PangoLogAttr> breaks(static_cast<std::size_t>(count) + 1);
        pango_get_log_attrs(letters_, Length(), 0, pango_language_from_string("pt"), breaks.data(),
                            static_cast<int>(breaks.size()));

        const auto& changes = text_.marked.changes;
        auto change =
            std::upper_bound(changes.begin(), changes.end(), paragraph_.start,
                             [](std::uint32_t start, const MarkedText::Change& c) { return start < c.start; });
        std::uint32_t look = change == changes.begin() ? 0 : std::prev(change)->look;

        auto& characters = paragraph_.characters;
        characters.reserve(static_cast<std::size_t>(count));
        const char* at = letters_;
        for (long i = 0; i < count; ++i, at = g_utf8_next_char(at)) {
            const auto byte = static_cast<std::uint32_t>(at - letters_);
            for (; change != changes.end() && change->start <= paragraph_.start + byte; ++change) look = change->look;
            const auto code = g_utf8_get_char(at);
            const auto& log = breaks[static_cast<std::size_t>(i)];
            characters.push_back({byte, 0, look, code == ' ' || code == 0xA0 || code == '\t', code == 0xAD,
                                  log.is_line_break, log.is_cursor_position, log.is_word_start});
        }
    }

    // Only what changes the font splits the runs: colours and sizes never get in the way of kerning.
    PangoAttrList* FontAttributes() const {
        const auto& marked = text_.marked;
        if (marked.changes.empty()) return nullptr;
        const auto list = pango_attr_list_new();
        const auto add = [&](PangoAttribute* attribute, std::uint32_t from, std::uint32_t to) {
            attribute->start_index = from;
            attribute->end_index = to;
            pango_attr_list_insert(list, attribute);
        };
        const auto& characters = paragraph_.characters;
        for (std::size_t i = 0; i < characters.size();) {
            auto end = i + 1;
            while (end < characters.size() && characters[end].look == characters[i].look) ++end;
            const auto& look = marked.looks[characters[i].look];
            const auto from = characters[i].byte;
            const auto to = end < characters.size() ? characters[end].byte : paragraph_.length;
            if (look.bold) add(pango_attr_weight_new(PANGO_WEIGHT_BOLD), from, to);
            if (look.italic) add(pango_attr_style_new(PANGO_STYLE_ITALIC), from, to);
            if (look.icon) {
                add(pango_attr_family_new(kIconFont), from, to);
                add(pango_attr_weight_new(PANGO_WEIGHT_NORMAL), from, to);
                add(pango_attr_style_new(PANGO_STYLE_NORMAL), from, to);
            }
            i = end;
        }
        return list;
    }

    std::uint32_t CharacterAt(std::uint32_t byte) const {
        const auto& characters = paragraph_.characters;
        const auto found = std::lower_bound(characters.begin(), characters.end(), byte,
                                            [](const ShapedCharacter& c, std::uint32_t b) { return c.byte < b; });
        return static_cast<std::uint32_t>(found - characters.begin());
    }

    void ShapeItem(PangoItem& item) {
        const auto offset = static_cast<std::uint32_t>(item.offset);
        ShapedRun run{.first = CharacterAt(offset), .end = 0, .level = item.analysis.level};
        run.end = run.first + static_cast<std::uint32_t>(item.num_chars);
        run.font = item.analysis.font ? FontNumber(item.analysis.font) : 0;
        run.firstGlyph = static_cast<std::uint32_t>(paragraph_.glyphs.size());

        const auto glyphs = pango_glyph_string_new();
        pango_shape_full(letters_ + item.offset, item.length, letters_, Length(), &item.analysis, glyphs);
        for (int i = 0; i < glyphs->num_glyphs; ++i) {
            const auto& glyph = glyphs->glyphs[i];
            const auto character = CharacterAt(offset + static_cast<std::uint32_t>(glyphs->log_clusters[i]));
            AddGlyph(glyph.glyph, character, static_cast<float>(glyph.geometry.width) * kUnit,
                     static_cast<float>(glyph.geometry.x_offset) * kUnit,
                     static_cast<float>(-glyph.geometry.y_offset) * kUnit);
        }
        pango_glyph_string_free(glyphs);
        run.endGlyph = static_cast<std::uint32_t>(paragraph_.glyphs.size());
        ShareAdvances(run);
        paragraph_.runs.push_back(run);
    }

    void AddGlyph(std::uint32_t glyph, std::uint32_t character, float advance, float x, float y) {
        if (letters_[paragraph_.characters[character].byte] == '\t') glyph = PANGO_GLYPH_EMPTY, advance = kTabWidth;
        // No font has this character: glyph 0 is the font's empty box.
        if (glyph & PANGO_GLYPH_UNKNOWN_FLAG) glyph = 0, advance = 0.6f;
        paragraph_.glyphs.push_back({glyph, character, advance, x, y});
    }

    // Several characters can make one glyph, such as a letter with its accent: they share its width.
    void ShareAdvances(const ShapedRun& run) {
        auto& characters = paragraph_.characters;
        std::vector<bool> starts(run.end - run.first + 1);
        for (auto i = run.firstGlyph; i < run.endGlyph; ++i) {
            characters[paragraph_.glyphs[i].character].advance += paragraph_.glyphs[i].advance;
            starts[paragraph_.glyphs[i].character - run.first] = true;
        }
        for (auto i = run.first; i < run.end;) {
            auto end = i + 1;
            while (end < run.end && !starts[end - run.first]) ++end;
            const float share = characters[i].advance / static_cast<float>(end - i);
            for (; i < end; ++i) characters[i].advance = share;
        }
    }

    const ShapedText& text_;
    ShapedParagraph& paragraph_;
    const char* letters_;
};

std::vector<ShapedParagraph> SplitParagraphs(const std::string& text) {
    std::vector<ShapedParagraph> paragraphs;
    std::size_t start = 0;
    for (;;) {
        const auto end = std::min(text.find('\n', start), text.size());
        const bool carriageReturn = end > start && text[end - 1] == '\r';
        paragraphs.push_back(
            {static_cast<std::uint32_t>(start), static_cast<std::uint32_t>(end - start - carriageReturn)});
        if (end == text.size()) return paragraphs;
        start = end + 1;
    }
}

// Keeps what was used lately: when the younger half is full, the older one goes.
class ShapedTexts {
public:
    std::shared_ptr<ShapedText>& Find(const std::string& key) {
        if (const auto found = young_.find(key); found != young_.end()) return found->second;
        if (bytes_ > kYoungBytes) {
            old_ = std::exchange(young_, {});
            bytes_ = 0;
        }
        bytes_ += key.size() + 100;
        auto& entry = young_[key];
        if (const auto found = old_.find(key); found != old_.end()) entry = std::move(found->second);
        return entry;
    }

    void Clear() {
        young_.clear();
        old_.clear();
        bytes_ = 0;
    }

private:
    static constexpr std::size_t kYoungBytes = 500'000;
    std::unordered_map<std::string, std::shared_ptr<ShapedText>> young_, old_;
    std::size_t bytes_ = 0;
};

ShapedTexts& Cache() {
    static ShapedTexts texts;
    return texts;
}

}  // namespace

const ShapedParagraph& ShapedText::Paragraph(std::size_t index) {
    auto& paragraph = paragraphs[index];
    if (!paragraph.isShaped) Shaper(*this, paragraph).Run();
    return paragraph;
}

std::size_t ShapedText::ParagraphAt(std::size_t byte) const {
    const auto after = std::upper_bound(paragraphs.begin() + 1, paragraphs.end(), byte,
                                        [](std::size_t b, const ShapedParagraph& p) { return b < p.start; });
    return static_cast<std::size_t>(after - paragraphs.begin()) - 1;
}

std::shared_ptr<ShapedText> ShapeText(const std::string& text, const TextStyle& style) {
    constexpr std::size_t kLongestShared = 20'000;
    std::shared_ptr<ShapedText> own;
    const auto key = [&] { return Concat(style.font, '\n', style.bold, style.italic, style.tags, '\n', text); };
    auto& shaped = text.size() <= kLongestShared ? Cache().Find(key()) : own;
    if (shaped) return shaped;

    shaped = std::make_shared<ShapedText>();
    shaped->marked = ReadMarkup(text, style.tags);
    shaped->font = style.font;
    shaped->bold = style.bold;
    shaped->italic = style.italic;
    shaped->paragraphs = SplitParagraphs(shaped->marked.text);
    return shaped;
}

void ForgetShapedTexts() {
    Cache().Clear();
    ++generation;
}

std::uint32_t ShapingGeneration() {
    return generation;
}
