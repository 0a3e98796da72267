#pragma once
#include <string>
#include <vector>

#include "engine/content/json.h"
#include "engine/math/vector.h"

Json ReadJson(const std::string& path);  // ends the program where there is none

// Flags and names call a country by two letters, tables by three, maps by a number.
struct Code {
    std::string id, letters;
    int number;
};
using Codes = std::vector<Code>;
Codes ReadCodes(const std::string& sources);

// A country's land, on a flat map that shows every place as large as it is.
struct Country {
    struct Land {
        std::vector<Vec2> rim;                 // clockwise
        std::vector<std::vector<Vec2>> holes;  // where other countries lie
    };
    std::string id;
    float area = 0;           // square kilometres
    std::vector<Land> lands;  // the largest first
    std::vector<std::vector<Vec2>> borders;  // with countries that come later
};
// Corners that stand out by less than `fineness` degrees are left out.
std::vector<Country> ReadCountries(const std::string& sources, const Codes& codes, float fineness);

// An object for each country, at the middle of its largest land, with an object "Mesh"; "Borders", and if wanted "Circles": the
// equator, the tropics and the northern polar circle.
std::string MapModel(const std::vector<Country>& countries, bool withCircles);
