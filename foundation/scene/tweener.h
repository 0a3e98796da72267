#pragma once
#include <cmath>

#include "engine/math/vector.h"

// Easing: what share of the way is done after a share of the time.
struct Tweener {
    static float QuadraticTween(float percentage) { return Clamp01(percentage) * Clamp01(percentage); }
    static float InverseQuadraticTween(float percentage) { return std::sqrt(Clamp01(percentage)); }
    static float EaseTween(float x) { return x * x / (x * x + (1 - x) * (1 - x)); }  // not held between 0 and 1
    static float SenoidalTween(float percentage) { return (std::sin((Clamp01(percentage) - 0.5f) * kPi) + 1) / 2; }
};
