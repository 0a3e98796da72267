#pragma once
#include <utility>

#include "engine/math/vector.h"

// The one random source of the app. Tests seed it.
void SeedRandom(unsigned seed);
int RandomInt(int low, int high);        // `high` is never reached; `low` where there is nothing between
float RandomFloat(float low = 0, float high = 1);  // both ends included
Vec3 RandomDirection();                  // unit length, no direction preferred

template <class Items>
void Shuffle(Items& items) {
    for (size_t left = items.size(); left > 1; --left) std::swap(items[left - 1], items[size_t(RandomInt(0, int(left)))]);
}
