/*
 * Turns a text with markup into paragraphs of characters, glyphs and runs, and shares the result
 * among labels with the same text and font style. ShapeText only reads the markup and splits the
 * paragraphs; ShapedText::Paragraph starts a Shaper for one of them when it is first asked for.
 * The Shaper reads the characters, lets Pango divide them by font and direction, then shapes item
 * by item.
 */
#include "engine/text/shaped_text.h"

#include <pango/pango.h>

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/text/fonts.h"
#include "engine/text/recent_cache.h"
#include "engine/text/word_shaper.h"

namespace {

// Layouts keep a copy of this count and compare it to notice that their glyphs are out of date.
std::uint32_t generation = 0;

// Fills one paragraph: Pango tells where lines may break, which font has which letter, and shapes the runs.
class Shaper {
public:
    Shaper(const ShapedText& text, ShapedParagraph& paragraph)
        : text_(text), paragraph_(paragraph), letters_(text.marked.text.data() + paragraph.start) {}

    void Run() {
        // Must come first: the attributes and the runs both look up characters by number.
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
        // The change in force at the paragraph's start is the one before the first later change:
        // with changes at 0, 12 and 40, a paragraph at 20 starts with the look of 12. Without one,
        // look 0 holds.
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
            // The advance stays 0 until ShareAdvances fills it. A no-break space is a blank too,
            // so justified lines stretch it.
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
                // Added after bold and italic, so these win and an icon keeps the normal face.
                add(pango_attr_family_new(kIconFont), from, to);
                add(pango_attr_weight_new(PANGO_WEIGHT_NORMAL), from, to);
                add(pango_attr_style_new(PANGO_STYLE_NORMAL), from, to);
            }
            i = end;
        }
        return list;
    }

    void ShapeItem(const PangoItem& item) {
        auto& glyphs = paragraph_.glyphs;
        ShapedRun run{.first = shaped_, .level = item.analysis.level};
        run.firstGlyph = static_cast<std::uint32_t>(glyphs.size());
        run.font = item.analysis.font ? FontNumber(item.analysis.font) : 0;

        const std::string_view letters(letters_ + item.offset, static_cast<std::size_t>(item.length));
        const bool splits = HasSeparateWords(item);
        for (std::size_t start = 0, end; start < letters.size(); start = end) {
            // Each space makes a word of its own: "one two" is shaped as "one", " " and "two". An
            // item that must not be split goes through whole.
            end = letters[start] == ' ' ? start + 1 : letters.find(' ', start);
            if (end == std::string_view::npos || !splits) end = letters.size();
            const auto word = letters.substr(start, end - start);
            for (auto glyph : ShapeWord(item, run.font, word)) {
                // ShapeWord counts characters from the word's start; the glyph is a copy, so the
                // shift stays out of the word's own data.
                glyph.character += shaped_;
                glyphs.push_back(glyph);
            }
            shaped_ += static_cast<std::uint32_t>(g_utf8_strlen(word.data(), static_cast<long>(word.size())));
        }
        run.end = shaped_;
        run.endGlyph = static_cast<std::uint32_t>(glyphs.size());
        ShareAdvances(run);
        // Only the first glyph is looked at: number 0 is a font's sign for a missing letter.
        if (run.endGlyph > run.firstGlyph && glyphs[run.firstGlyph].glyph == 0) ShowBoxes(run, letters);
        paragraph_.runs.push_back(run);
    }

    // The label's own font draws the boxes for characters that no font has.
    void ShowBoxes(ShapedRun& run, std::string_view letters) {
        run.font = FamilyFont(text_.font);
        // The code packs four letters into 32 bits, the first one highest: 0x4C61746E becomes
        // Latn.
        const auto script = g_unicode_script_to_iso15924(g_unichar_get_script(g_utf8_get_char(letters.data())));
        const char name[] = {char(script >> 24), char(script >> 16), char(script >> 8), char(script), 0};
        LogOnce(LogLevel::Warning, Concat("RichText: no font has all letters of the script ", name));
    }

    // Several characters can make one glyph, such as a letter with its accent: they share its width.
    void ShareAdvances(const ShapedRun& run) {
        auto& characters = paragraph_.characters;
        // Marks the characters that own a glyph. If characters 0 and 2 do, with 0.6 and 0.5, then
        // 1 joins 0: both get 0.3, and 2 keeps 0.5. The sum stays the same.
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
    std::uint32_t shaped_ = 0;  // characters
};

// In "a\r\nb" the paragraphs start at 0 and 3, with a length of 1 each. An empty text gives one
// empty paragraph, and a line break at the end adds one, so the list is never empty.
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

// The budget counts estimates by key length, not measured memory. A text that leaves the cache
// lives on while a label holds its pointer.
RecentCache<std::shared_ptr<ShapedText>>& Cache() {
    static RecentCache<std::shared_ptr<ShapedText>> texts(16'000'000);
    return texts;
}

}  // namespace

const ShapedParagraph& ShapedText::Paragraph(std::size_t index) {
    auto& paragraph = paragraphs[index];
    if (!paragraph.isShaped) Shaper(*this, paragraph).Run();
    return paragraph;
}

// The search skips the first paragraph, so the result is at least 0. A byte in a line break
// belongs to the paragraph before it.
std::size_t ShapedText::ParagraphAt(std::size_t byte) const {
    const auto after = std::upper_bound(paragraphs.begin() + 1, paragraphs.end(), byte,
                                        [](std::size_t b, const ShapedParagraph& p) { return b < p.start; });
    return static_cast<std::size_t>(after - paragraphs.begin()) - 1;
}

std::shared_ptr<ShapedText> ShapeText(const std::string& text, const TextStyle& style) {
    constexpr std::size_t kLongestShared = 20'000;
    const bool isShared = text.size() <= kLongestShared;
    std::string key;
    if (isShared) {
        // Holds what changes the glyphs. A new style field that does so must join both this key
        // and the test in TextLayout::SetStyle.
        key = Concat(style.font, '\n', style.bold, style.italic, style.tags, '\n', text);
        if (const auto& known = Cache().Find(key)) return known;
    }
    const auto shaped = std::make_shared<ShapedText>();
    shaped->marked = ReadMarkup(text, style.tags);
    shaped->font = style.font;
    shaped->bold = style.bold;
    shaped->italic = style.italic;
    shaped->paragraphs = SplitParagraphs(shaped->marked.text);
    if (isShared) Cache().Find(key) = shaped;
    return shaped;
}

// Clearing alone would not reach texts that layouts still hold; the higher count makes them ask
// again.
void ForgetShapedTexts() {
    Cache().Clear();
    ++generation;
}

std::uint32_t ShapingGeneration() {
    return generation;
}
