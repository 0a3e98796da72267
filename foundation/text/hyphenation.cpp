/*
 * Puts soft hyphens into a text so that long words can break. GetHyphenization cuts the text at
 * blanks outside tags, HyphenateWord cuts a word into runs of letters, and HyphenateRun matches a
 * run against the patterns. All calls share one Hyphenator, built at the first word from the
 * patterns of the language set then and kept until Initialize drops it; a change of language
 * therefore needs that call.
 */
#include "foundation/text/hyphenation.h"

#include <glib.h>

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/resources.h"
#include "engine/platform/files.h"
#include "foundation/text/translator.h"

// A run of 6 letters is the shortest that may break, with at least 2 letters on either side.
static constexpr size_t kLongestWhole = 5, kFewestLetters = 2;

// One element for each character, so that indexes count letters, not bytes. GLib doesn't check the
// bytes here: the text must be valid UTF-8.
static std::u32string Decode(std::string_view text) {
    std::u32string letters;
    for (const char* c = text.data(); c < text.data() + text.size(); c = g_utf8_next_char(c)) letters += char32_t(g_utf8_get_char(c));
    return letters;
}

static std::string Encode(const std::u32string& letters) {
    std::string text;
    for (char32_t letter : letters) {
        char buffer[6];
        text.append(buffer, size_t(g_unichar_to_utf8(letter, buffer)));
    }
    return text;
}

// The line "a1bc" gives the letters "abc" and the digits 0, 1, 0, 0: always one digit more than
// letters, digit i standing before letter i. Of two patterns with the same letters the later one
// counts.
Hyphenator::Hyphenator(std::string_view patterns) {
    for (std::string_view line : Split(patterns, '\n')) {
        line = Trim(line);
        if (line.empty() || line.starts_with('%') || line.find_first_of("0123456789") == line.npos) continue;
        std::u32string letters;
        std::string digits(1, 0);
        for (char32_t c : Decode(line)) {
            if (c >= '0' && c <= '9') {
                digits.back() = char(c - '0');
            } else {
                letters += c;
                digits += char(0);
            }
        }
        longest_ = std::max(longest_, letters.size());
        levels_[std::move(letters)] = std::move(digits);
    }
}

// The dots mark the word's ends, so a pattern with a dot matches only there. Lower case serves the
// lookup alone; each letter gives one character, which keeps the places aligned with the original
// letters.
std::string Hyphenator::HyphenateRun(const std::u32string& letters) const {
    if (letters.size() <= kLongestWhole) return Encode(letters);
    std::u32string word = U".";
    for (char32_t letter : letters) word += char32_t(g_unichar_tolower(letter));
    word += U'.';

    std::string levels(word.size() + 1, 0);
    for (size_t start = 0; start < word.size(); ++start) {
        for (size_t length = 1; length <= std::min(longest_, word.size() - start); ++length) {
            const auto pattern = levels_.find(word.substr(start, length));
            if (pattern == levels_.end()) continue;
            for (size_t i = 0; i <= length; ++i) levels[start + i] = std::max(levels[start + i], pattern->second[i]);
        }
    }

    std::u32string result;
    for (size_t i = 0; i < letters.size(); ++i) {
        // The dot in front shifts the places by one: levels[i + 1] stands before letters[i]. With
        // the pattern "n1t", "winter" has "nt" at 3 in ".winter.", so levels[4] is 1 and the break
        // comes before letter 3, "win" and "ter".
        const bool mayBreak = i >= kFewestLetters && i + kFewestLetters <= letters.size() && levels[i + 1] % 2 == 1;
        if (mayBreak) result += U'\u00AD';
        result += letters[i];
    }
    return Encode(result);
}

std::string Hyphenator::HyphenateWord(std::string_view text) const {
    const std::u32string word = Decode(text);
    const auto isLetter = [](char32_t c) { return g_unichar_isalpha(c) != 0; };
    std::string result;
    bool isInTag = false;
    for (size_t i = 0; i < word.size();) {
        size_t end = i;
        while (!isInTag && end < word.size() && isLetter(word[end])) ++end;
        // Inside a tag the loop above doesn't move, so its letters are copied here one by one.
        if (end == i) {
            if (word[i] == U'<') isInTag = true;
            if (word[i] == U'>') isInTag = false;
            result += Encode({word[i++]});
            continue;
        }
        const std::u32string run = word.substr(i, end - i);
        const bool isTail = i > 0 && end == word.size();  // "follow-up" keeps its second part whole
        result += isTail && word[i - 1] != U'>' ? Encode(run) : HyphenateRun(run);
        i = end;
    }
    return result;
}

// ---- the service ----

static std::unique_ptr<Hyphenator> myHypenator;

static const char* SystemFile(const std::string& resource) {
    if (resource == "hyph-en-us.pat") return "/usr/share/hyphen/hyph_en_US.dic";
    if (resource == "hyph-es.pat") return "/usr/share/hyphen/hyph_es_ES.dic";
    return "/usr/share/hyphen/hyph_pt_BR.dic";
}

// The first line tells the letters' encoding.
static std::string ReadSystemPatterns(const char* path) {
    const std::string text = ReadText(path).value_or("");
    if (text.starts_with("UTF-8") || text.empty()) return text;
    const std::string encoding(Trim(text.substr(0, text.find('\n'))));
    const std::string name = encoding.starts_with("ISO8859") ? "ISO-" + encoding.substr(3) : encoding;
    gchar* converted = g_convert(text.data(), gssize(text.size()), "UTF-8", name.c_str(), nullptr, nullptr, nullptr);
    const std::string result = converted ? converted : "";
    g_free(converted);
    return result;
}

std::string ResourcesPatternsLoader::LoadPatterns() const {
    if (const auto shipped = FindAsset<TextAsset>(patternsFilePath)) return ReplaceAll(shipped->text, "\r", "");
    const std::string patterns = ReadSystemPatterns(SystemFile(patternsFilePath));
    if (patterns.empty()) LogError("TextJustificationHyphenSupporter: no patterns ", patternsFilePath, "; long words stay whole");
    return patterns;
}

void TextJustificationHyphenSupporter::Initialize() { myHypenator = nullptr; }

std::string TextJustificationHyphenSupporter::GetWordHyphenization(const std::string& word) {
    if (!myHypenator) {
        const std::string& language = QelTranslator::language;
        // Any language but exactly "en" or "es" takes the Portuguese patterns. Even without
        // patterns the Hyphenator is kept, so a failed load isn't repeated before Initialize.
        const char* file = language == "en" ? "hyph-en-us.pat" : language == "es" ? "hyph-es.pat" : "hyph-pt.pat";
        myHypenator = std::make_unique<Hyphenator>(ResourcesPatternsLoader(file).LoadPatterns());
    }
    return myHypenator->HyphenateWord(word);
}

std::string TextJustificationHyphenSupporter::GetHyphenization(const std::string& fulltext) {
    if (!g_utf8_validate(fulltext.data(), gssize(fulltext.size()), nullptr)) return fulltext;
    std::string result;
    size_t start = 0;
    bool isInTag = false;
    const size_t lastTagEnd = fulltext.rfind('>');
    // The end of the text counts as a blank, which hands on the last word.
    for (size_t i = 0; i <= fulltext.size(); ++i) {  // blanks inside a tag don't end a word
        // A "<" with no ">" after it is plain text: "a < b" is still cut at its blanks.
        if (i < fulltext.size() && fulltext[i] == '<') isInTag = lastTagEnd != fulltext.npos && lastTagEnd > i;
        if (i < fulltext.size() && fulltext[i] == '>') isInTag = false;
        if (i < fulltext.size() && (fulltext[i] != ' ' || isInTag)) continue;
        result += GetWordHyphenization(fulltext.substr(start, i - start));
        if (i < fulltext.size()) result += ' ';
        start = i + 1;
    }
    return result;
}
