/*
 * Holds three corners and works out angles, sines, cosines, distances and the centroid from them
 * at each call. Only the three stored distances can lag behind: the setters leave them alone, so
 * CalculateDistances has to follow a move before they are read.
 */
#pragma once
#include <cmath>

#include "engine/math/vector.h"

// Three points and what can be measured between them. Angles are degrees from 0 to 180.
struct TrianglePoints {
    Vec3 A{0}, B{0}, C{0};
    float distAB = 0, distBC = 0, distCA = 0;  // as of the last CalculateDistances

    void SetPoints(Vec3 a, Vec3 b, Vec3 c) { A = a, B = b, C = c; }
    void SetA(Vec3 v) { A = v; }
    void SetB(Vec3 v) { B = v; }
    void SetC(Vec3 v) { C = v; }
    void CalculateDistances() { distAB = GetDistAB(), distBC = GetDistBC(), distCA = GetDistAC(); }

    // An angle lies between the two edges that leave its corner, so both differences start from
    // that corner.
    float AngleA() const { return AngleBetween(B - A, C - A); }
    float AngleB() const { return AngleBetween(A - B, C - B); }
    float AngleC() const { return AngleBetween(A - C, B - C); }
    // std::sin takes radians, hence the division: an angle of 90 degrees gives 1.
    float SenA() const { return std::sin(AngleA() / kDegrees); }
    float CosA() const { return std::cos(AngleA() / kDegrees); }
    float SenB() const { return std::sin(AngleB() / kDegrees); }
    float CosB() const { return std::cos(AngleB() / kDegrees); }
    float SenC() const { return std::sin(AngleC() / kDegrees); }
    float CosC() const { return std::cos(AngleC() / kDegrees); }

    float GetDistAB() const { return Distance(A, B); }
    float GetDistAC() const { return Distance(A, C); }
    float GetDistBC() const { return Distance(B, C); }
    Vec3 GetCenter() const { return (A + B + C) / 3.f; }
};
