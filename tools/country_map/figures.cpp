/*
 * Writes a table of people, area and wealth for the countries of the map. Figures from two sources
 * meet under the country's id: the JSON lists are read first, then the dBase rows replace people
 * and add wealth where they have them. An area that is still missing is measured on the map.
 * Density and wealth per head are worked out last, from the figures chosen, and -1 stands for
 * unknown throughout.
 */
#include "tools/country_map/figures.h"

#include <cmath>
#include <map>
#include <cstring>
#include <set>

#include "engine/core/text.h"
#include "engine/platform/files.h"

using Row = std::map<std::string, std::string>;

// A dBase file: a head with the columns' names and widths, then rows of plain text.
static std::vector<Row> ReadDbf(const std::string& path) {
    const std::string bytes = ReadText(path).value_or("");
    // Puts a number together from its lowest byte up: 0x21 0x01 is 0x121, or 289. Past the end of
    // the bytes it gives 0.
    const auto number = [&](size_t at, int size) {
        size_t value = 0;
        for (int i = size - 1; i >= 0 && at + size_t(i) < bytes.size(); --i) value = value << 8 | uint8_t(bytes[at + size_t(i)]);
        return value;
    };
    const size_t rowSize = number(10, 2);
    std::vector<Row> rows;
    // Without a file the row size is 0, which ends the loop before it starts; with such a step it
    // would never end. A last row that is cut short is left out.
    for (size_t at = number(8, 2); rowSize && at + rowSize <= bytes.size(); at += rowSize) {
        Row& row = rows.emplace_back();
        // The first byte of a row is a mark for deleted rows, not part of a column.
        size_t field = at + 1;
        for (size_t column = 32; bytes[column] != '\r'; column += 32) {
            const size_t width = number(column + 16, 1);
            row[bytes.c_str() + column] = Trim(std::string_view(bytes).substr(field, width));
            field += width;
        }
    }
    return rows;
}

struct Figures {
    double people = -1, area = -1, wealth = -1;  // wealth: dollars a year
    int peopleYear = -1, wealthYear = -1;
};

// These lists know countries by name only, so the first one serves to find the id. Figures of 0
// are left out and stay unknown.
static void ReadSmallCountries(const std::string& sources, std::map<std::string, Figures>& all) {
    const Json codes = ReadJson(sources + "/country-by-abbreviation.json"), people = ReadJson(sources + "/country-by-population.json"),
               areas = ReadJson(sources + "/country-by-surface-area.json");
    std::map<std::string, std::string> ids;
    for (const Json& each : codes.Items()) ids[each["country"].Text()] = each["abbreviation"].Text();
    for (const Json& each : people.Items()) {
        Figures& figures = all[ids[each["country"].Text()]];
        if (each["population"].Number() > 0) figures.people = each["population"].Number(), figures.peopleYear = 2018;
    }
    for (const Json& each : areas.Items()) {
        if (each["area"].Number() > 0) all[ids[each["country"].Text()]].area = each["area"].Number();
    }
}

// Their wealth in 2019 is not known; what the source has is older.
static const std::set<std::string> kOlderWealth{"VE", "SY", "KP", "ER", "SS", "TW", "EH", "GL", "NC", "FK", "CU", "YE", "TM", "IR"};

static void ReadLargeCountries(const std::string& sources, const std::map<std::string, std::string>& idsByLetters, std::map<std::string, Figures>& all) {
    std::map<std::string, Figures> large;
    for (const Row& row : ReadDbf(sources + "/naturalearth_lowres.dbf")) {
        const auto found = idsByLetters.find(row.at("iso_a3"));
        if (found == idsByLetters.end()) continue;
        Figures& figures = large[found->second];  // two rows may be one country
        // The first row must not add to the -1 for unknown, so that becomes 0 before the sum: rows
        // of 5 and 3 make 8. Wealth comes in millions.
        figures.people = std::max(figures.people, 0.) + ParseDouble(row.at("pop_est")).value_or(0);
        figures.wealth = std::max(figures.wealth, 0.) + ParseDouble(row.at("gdp_md_est")).value_or(0) * 1e6;
    }
    for (const auto& [id, figures] : large) {
        // Replaces the people from the small list together with their year, by which the table
        // later names the source. The area is left alone.
        all[id].people = figures.people;
        all[id].peopleYear = 2019;
        if (figures.wealth <= 0) continue;
        all[id].wealth = figures.wealth;
        all[id].wealthYear = kOlderWealth.contains(id) ? -1 : 2019;
    }
}

// Below 0 means unknown and is written as plain -1. 12.346 becomes 12.35, and 1234.5 becomes 1235.
static std::string Written(double value) {  // small ones with two decimals
    if (value < 0) return "-1";
    return value < 1000 ? FormatNumber(std::round(value * 100) / 100) : std::to_string(std::llround(value));
}

// Keeps three digits: for 8515767 the step is 10000, which gives 8520000. The value must be above
// 0, as it has a logarithm only then.
static double Rounded(double value) {
    const double step = std::pow(10, std::floor(std::log10(value)) - 2);
    return std::round(value / step) * step;
}

std::string FiguresTable(const std::string& sources, const Codes& codes, const std::vector<Country>& countries) {
    // These two come first because emplace leaves a key that is already there as it is.
    std::map<std::string, std::string> idsByLetters{{"-99", "XK"}, {"SOL", "SO"}};
    for (const Code& code : codes) idsByLetters.emplace(code.letters, code.id);
    std::map<std::string, Figures> all;
    ReadSmallCountries(sources, all);
    ReadLargeCountries(sources, idsByLetters, all);

    std::string table =
        "ID;GEO_POP;GEO_POP_ANO;GEO_POP_FONTE;GEO_AREA;GEO_AREA_ANO;GEO_AREA_FONTE;GEO_PIB;GEO_PIB_ANO;GEO_PIB_FONTE;"
        "GEO_DENS;GEO_DENS_FONTE;GEO_PIB_PC;GEO_PIB_PC_FONTE";
    for (const Country& country : countries) {
        // A country in neither source gets a new entry here, with all figures unknown.
        Figures& f = all[country.id];
        const bool isMeasured = f.area < 0;  // on the map itself, to three digits
        if (isMeasured) f.area = Rounded(country.area);
        const char* people = f.peopleYear == 2019 ? "Natural Earth" : "country-json";
        // Needs both figures above 0, so an unknown one gives -1 and not a quotient of it, and
        // nothing is divided by 0.
        const auto share = [](double whole, double parts) { return whole > 0 && parts > 0 ? whole / parts : -1; };
        // The 14 values must keep the order of the head above. The area's year is always written
        // as unknown, and density names the source of the people.
        table += Concat('\n', country.id, ';', Written(f.people), ';', f.peopleYear, ';', people, ';', Written(f.area), ";-1;", isMeasured ? "Natural Earth" : "country-json", ';',
                        Written(f.wealth), ';', f.wealthYear, ";Natural Earth;", Written(share(f.people, f.area)), ';', people, ';',
                        Written(share(f.wealth, f.people)), ";Natural Earth");
    }
    return table;
}
