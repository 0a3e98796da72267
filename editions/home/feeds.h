#pragma once
#include <string>
#include <string_view>
#include <vector>

// The lists that the content server keeps for an edition, as plain texts of lines.
std::vector<std::string> ReadWeeklyFeatures(std::string_view text, int week);             // "week:label:id,id"
std::vector<std::string> ReadArticles(std::string_view text, std::string_view beginning);  // "blogArticle:id"
std::vector<std::string> ReadTags(std::string_view text);

// Whether a list counts as changed for a home screen that shows the former one.
bool HasListChanged(const std::vector<std::string>& before, const std::vector<std::string>& now);
