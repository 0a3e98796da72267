#include "tools/country_map/projection.h"

#include <cmath>

// The "Equal Earth" projection of Šavrič, Patterson and Jenny, in radii of the Earth.
static glm::dvec2 Flat(double east, double north) {
    constexpr double a1 = 1.340264, a2 = -0.081106, a3 = 0.000893, a4 = 0.003796;
    const double t = std::asin(std::sqrt(3) / 2 * std::sin(north / kDegrees)), t2 = t * t, t6 = t2 * t2 * t2;
    const double x = 2 * std::sqrt(3) * (east / kDegrees) * std::cos(t) / (3 * (9 * a4 * t6 * t2 + 7 * a3 * t6 + 3 * a2 * t2 + a1));
    return {x, t * (a1 + a2 * t2 + t6 * (a3 + a4 * t2))};
}
static const double kRadius = kHalfWidth / Flat(180, 0).x;  // of the Earth on the map

const float kSquareKilometres = float(6371.0 * 6371.0 / (kRadius * kRadius));

Vec2 OnMap(Vec2 place) { return Flat(place.x - (kWestEdge + 180), place.y) * kRadius; }
