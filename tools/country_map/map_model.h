#pragma once
#include <string>
#include <vector>

#include "tools/country_map/borders.h"

// An object for each country, at the middle of its largest land, with an object "Mesh"; "Borders", and if wanted "Circles": the
// equator, the tropics and the polar circles.
std::string MapModel(const std::vector<Country>& countries, bool withCircles);

// What lies below the countries: "Sea", its "Net" of meridians and parallels, the map's "Edge", and "NobodysLand".
std::string GroundModel(const Country& nobodysLand);
