// country_map SOURCES DATA: makes the map of the world's countries, their figures and their names for the app's data folder.
// SOURCES holds, unpacked:
//   countries-10m.json                    borders, Natural Earth (public domain), from the npm package world-atlas
//   naturalearth_lowres.dbf               population and gross domestic product, Natural Earth, from Debian's python3-geopandas
//   country-by-*.json                     surface, and the population of small countries, from the npm package country-json (MIT)
//   codeMappings.json                     codes of countries, and
//   territories_en.json, _pt, _es         their names, Unicode CLDR, from the npm packages cldr-core and cldr-localenames-full
#include <algorithm>
#include <cstdio>
#include <iterator>
#include <map>

#include "engine/core/text.h"
#include "engine/platform/files.h"
#include "tools/country_map/borders.h"
#include "tools/country_map/figures.h"
#include "tools/country_map/map_model.h"
#include "tools/country_map/projection.h"

// Where pupils know a country by another name than the list's first one.
static const std::map<std::string, std::string> kUsualNames{
    {"CD_en", "DR Congo"}, {"CD_pt", "República Democrática do Congo"}, {"CG_en", "Republic of the Congo"}, {"CG_es", "República del Congo"},
    {"CI_es", "Costa de Marfil"}, {"SA_es", "Arabia Saudita"}};

static const std::string& NameOf(const Json& names, const std::string& id, const std::string& language) {
    if (const auto usual = kUsualNames.find(id + "_" + language); usual != kUsualNames.end()) return usual->second;
    const bool isLong = id == "HK" || id == "MO" || id == "PS";  // "Hong Kong SAR China"
    return names[isLong ? id + "-alt-short" : id].Text();
}

static std::string NamesFile(const std::string& sources, const std::vector<Country>& countries) {
    const std::pair<const char*, const char*> languages[] = {{"EN", "en"}, {"PT", "pt"}, {"ES", "es"}};
    std::string text = "<messages v=\"1\">\n";
    for (const Country& country : countries) {
        text += Concat("  <message id=\"", country.id, "\">\n");
        for (const auto& [type, language] : languages) {
            const Json file = ReadJson(Concat(sources, "/territories_", language, ".json"));
            const Json& names = file["main"][language]["localeDisplayNames"]["territories"];
            text += Concat("    <language type=\"", type, "\">", ReplaceAll(NameOf(names, country.id, language), "&", "&amp;"), "</language>\n");
        }
        text += "  </message>\n";
    }
    return text + "</messages>\n";
}

// Antarctica has no neighbours: its coast can be plainer than that of land which lies between countries.
static Country Ground(Country fine, Country plain) {
    const auto isAntarctic = [](const Country::Land& land) { return land.rim[0].y < OnMap({0, -60}).y; };
    std::erase_if(fine.lands, isAntarctic);
    std::ranges::copy_if(plain.lands, std::back_inserter(fine.lands), isAntarctic);
    return fine;
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("country_map SOURCES DATA\n", stderr);
        return 2;
    }
    const std::string sources = arguments[1], data = arguments[2];
    const Codes codes = ReadCodes(sources);
    // One map to come near to, and one for the whole world, which is drawn more quickly.
    std::vector<Country> countries = ReadCountries(sources, codes, 0.02f), fromFar = ReadCountries(sources, codes, 0.2f);
    std::vector<Country> plainer = ReadCountries(sources, codes, 0.06f);
    const Country ground = Ground(TakeNobodysLand(countries), TakeNobodysLand(plainer));
    TakeNobodysLand(fromFar);
    const bool done = !countries.empty() && WriteText(data + "/CountriesOfTheWorld/map.glb", MapModel(countries, true)) &&
                      WriteText(data + "/CountriesOfTheWorld/far_map.glb", MapModel(fromFar, false)) &&
                      WriteText(data + "/CountriesOfTheWorld/ground.glb", GroundModel(ground)) &&
                      WriteText(data + "/CountriesOfTheWorld/figures.txt", FiguresTable(sources, codes, countries)) &&
                      WriteText(data + "/Translation/NomesPaises.xml", NamesFile(sources, countries));
    return done ? 0 : 1;
}
