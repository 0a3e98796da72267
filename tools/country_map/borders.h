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
    std::vector<std::vector<Vec2>> borders;  // with countries that come later, and with nobody's land
};
// All countries, and land that belongs to none. Corners that stand out by less than `fineness` degrees are left out.
std::vector<Country> ReadCountries(const std::string& sources, const Codes& codes, float fineness);
Country TakeNobodysLand(std::vector<Country>& countries);  // most of it Antarctica

float Area(const std::vector<Vec2>& rim);  // below 0 where it runs clockwise
