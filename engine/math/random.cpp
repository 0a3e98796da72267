/*
 * Draws numbers and directions from one Mersenne Twister, which the system seeds at first use and
 * SeedRandom can reseed to get a repeatable sequence.
 */
#include "engine/math/random.h"

#include <cmath>
#include <random>

static std::mt19937& Source() {
    static std::mt19937 source{std::random_device{}()};
    return source;
}

void SeedRandom(unsigned seed) { Source().seed(seed); }

int RandomInt(int low, int high) {
    if (high <= low) return low;
    return std::uniform_int_distribution<int>(low, high - 1)(Source());
}

float RandomFloat(float low, float high) {
    const float share = float(Source()()) / float(std::mt19937::max());
    return low + (high - low) * share;
}

Vec3 RandomDirection() {
    // Slices of equal height cut equal areas from a sphere, so an even z favours no direction.
    const float z = RandomFloat(-1, 1), angle = RandomFloat(0, 2 * kPi), ring = std::sqrt(1 - z * z);
    return {ring * std::cos(angle), ring * std::sin(angle), z};
}
