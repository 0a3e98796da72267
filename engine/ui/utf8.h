/*
 * Reads and writes UTF-8 by hand: NextCharacter decodes at a byte index, which must lie inside the
 * text, and moves it on; CountCharacters repeats that to the end.
 */
#pragma once
#include <string>
#include <string_view>

// Characters of a UTF-8 text, one by one. Bytes that can't be read count as "?".
inline bool IsCharacterStart(std::string_view text, size_t at) {
    return at >= text.size() || (static_cast<unsigned char>(text[at]) & 0xC0) != 0x80;
}

inline char32_t NextCharacter(std::string_view text, size_t& at) {
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(at++);
    if (first < 0x80) return first;
    // The first byte tells how many follow: C3 A9 gives more = 1, the mask 1F leaves 3, and 3 << 6
    // | 29 is E9.
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    char32_t character = more ? first & (0x3F >> more) : '?';
    for (int i = 0; i < more; ++i) {
        // The byte that doesn't fit isn't skipped, so the next call reads it as a start of its
        // own.
        if (at >= text.size() || (byte(at) & 0xC0) != 0x80) return '?';
        character = character << 6 | (byte(at++) & 0x3F);
    }
    return character <= 0x10FFFF ? character : '?';
}

inline size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
    return count;
}

inline std::string ToUtf8(char32_t c) {
    if (c < 0x80) return {char(c)};
    if (c < 0x800) return {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
    if (c < 0x10000) return {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    return {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
}
