#include "lesson_player/core/contracts.h"

#include <algorithm>

static auto Find(auto& entries, std::string_view key) {
    return std::ranges::find(entries, key, &std::pair<std::string, std::string>::first);
}

const std::string& TagProperties::Get(std::string_view key) const {
    static const std::string none;
    const auto found = Find(entries_, key);
    return found == entries_.end() ? none : found->second;
}

bool TagProperties::Has(std::string_view key) const { return Find(entries_, key) != entries_.end(); }

bool TagProperties::Set(std::string_view key, std::string value) {
    const auto found = Find(entries_, key);
    if (found != entries_.end()) {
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

std::string MCLabel::GetTextRepresentation() const {
    std::string text = "[Config";
    for (const auto& [key, value] : properties) text += " | " + key + " = " + value;
    return text + "]\n" + content + "\n";
}
