#pragma once
#include <string>
#include <string_view>

// Puts titles in the order of a printed list: capitals and accents count only between titles that are equal without
// them. Below 0: the first title comes first.
int CompareTitles(std::string_view first, std::string_view second);

std::string InCapitals(std::string_view text);  // with accents and in any script; what is no valid text stays as it is
