/*
 * Rounds by scaling to whole numbers in double and back, then formats the rounded value.
 */
#include "simulations/math/function_graph/rounding.h"

#include <cmath>

#include "engine/core/text.h"

float RoundTo(float value, int decimals) {
    const double power = std::pow(10.0, decimals);
    // Adding 0.0f turns -0 into 0: -0.04 at one decimal rounds to -0 first.
    return float(std::round(double(value) * power) / power) + 0.0f;
}

std::string FixedNumber(float value, int decimals) { return FormatNumber(RoundTo(value, decimals), decimals); }
