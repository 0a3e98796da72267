/*
 * Stores the keys and values of tag lines and turns texts into markup lines and back. Lookups walk
 * a list instead of a map, which keeps the written order for TagLineText.
 */
#include "lesson_player/core/contracts.h"

#include <algorithm>

static auto Find(auto& entries, std::string_view key) {
    return std::ranges::find(entries, key, &std::pair<std::string, std::string>::first);
}

const std::string& TagProperties::Get(std::string_view key) const {
    // The result is a reference, so absent keys need a string that outlives the call. Only Has can
    // tell an absent key from an empty value.
    static const std::string none;
    const auto found = Find(entries_, key);
    return found == entries_.end() ? none : found->second;
}

bool TagProperties::Has(std::string_view key) const { return Find(entries_, key) != entries_.end(); }

bool TagProperties::Set(std::string_view key, std::string value) {
    const auto found = Find(entries_, key);
    if (found != entries_.end()) {
        // Replaced in place, so the key keeps its position in the tag line.
        found->second = std::move(value);
        return false;
    }
    entries_.emplace_back(key, std::move(value));
    return true;
}

void TagProperties::Remove(std::string_view key) {
    std::erase_if(entries_, [&](const auto& entry) { return entry.first == key; });
}

std::optional<float> TagProperties::Number(std::string_view key) const { return ParseNumber(Get(key)); }
std::optional<bool> TagProperties::Truth(std::string_view key) const { return ParseTruth(Get(key)); }

static bool LooksLikeMarkup(std::string_view line) {
    // Trimmed first, so a line that already starts with blanks counts as well: " [a]" is written
    // as "  [a]", and reading takes just one blank off again.
    const std::string_view words = Trim(line);
    return words.starts_with('[') || words.starts_with("//");
}

std::string AsContentLines(std::string_view text) {
    std::string lines;
    for (std::string_view line : Split(text, '\n')) {
        if (LooksLikeMarkup(line)) lines += ' ';
        lines += line;
        lines += '\n';
    }
    return lines;
}

std::string FromContentLines(std::string_view lines) {
    std::string text;
    for (std::string_view line : Split(lines, '\n')) {
        if (line.starts_with(' ') && LooksLikeMarkup(line)) line.remove_prefix(1);
        text += line;
        text += '\n';
    }
    // The loop also ends the last line with a line break that the input did not have there.
    text.pop_back();
    return text;
}

// Items without a value follow all pairs: "[Config | type = hint | loose]".
std::string TagLineText(std::string_view tag, const TagProperties& properties, const std::vector<std::string>& improper) {
    std::string text = Concat("[", tag);
    for (const auto& [key, value] : properties) text += Concat(" | ", key, " = ", value);
    for (const std::string& item : improper) text += Concat(" | ", Trim(item));
    return text + "]\n";
}

// Trimming has to come before the escaping, or it would take the protecting blank off the first
// line.
std::string MCLabel::GetTextRepresentation() const { return TagLineText("Config", properties, improper) + AsContentLines(Trim(content)); }
