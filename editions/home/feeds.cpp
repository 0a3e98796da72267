/*
 * Reads the feeds' plain texts into lists of ids or tags and tells whether two lists differ. The
 * three readers share Lines, which drops carriage returns, so Windows line ends make no
 * difference. Lines that don't fit are passed over without an error.
 */
#include "editions/home/feeds.h"

#include <algorithm>

#include "engine/core/text.h"

static std::vector<std::string> Lines(std::string_view text) {
    const std::string plain = ReplaceAll(std::string(text), "\r", "");
    std::vector<std::string> lines;
    for (const std::string_view line : Split(plain, '\n')) lines.emplace_back(line);
    return lines;
}

std::vector<std::string> ReadWeeklyFeatures(std::string_view text, int week) {
    for (const std::string& line : Lines(text)) {
        const auto fields = Split(line, ':');
        // A label can't hold a colon, as 5:a:b,c:d would have four fields. The first fitting line
        // wins.
        if (fields.size() != 3 || ParseInt(fields[0]) != week) continue;
        const auto ids = Split(fields[2], ',');
        return {ids.begin(), ids.end()};
    }
    return {};
}

std::vector<std::string> ReadArticles(std::string_view text, std::string_view beginning) {
    std::vector<std::string> ids;
    for (const std::string& line : Lines(text)) {
        if (line.starts_with(beginning)) ids.push_back(line.substr(beginning.size()));
    }
    return ids;
}

std::vector<std::string> ReadTags(std::string_view text) {
    std::vector<std::string> tags;
    for (const std::string& line : Lines(text)) {
        if (const auto tag = Trim(line); !tag.empty()) tags.emplace_back(tag);
    }
    return tags;
}

bool HasListChanged(const std::vector<std::string>& before, const std::vector<std::string>& now) {
    // Order and repeats don't matter, just the length and whether each id was there before.
    const auto wasThere = [&](const std::string& id) { return std::ranges::find(before, id) != before.end(); };
    return before.size() != now.size() || !std::ranges::all_of(now, wasThere);
}
