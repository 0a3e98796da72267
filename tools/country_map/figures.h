#pragma once
#include "tools/country_map/borders.h"

// The table that the app reads: a line for each country, -1 where nobody says.
std::string FiguresTable(const std::string& sources, const Codes& codes, const std::vector<Country>& countries);
