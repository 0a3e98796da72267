#pragma once
#include "engine/math/vector.h"

// The one random source of the app. Tests seed it.
void SeedRandom(unsigned seed);
int RandomInt(int low, int high);        // `high` is never reached; `low` where there is nothing between
float RandomFloat(float low = 0, float high = 1);  // both ends included
Vec3 RandomDirection();                  // unit length, no direction preferred
