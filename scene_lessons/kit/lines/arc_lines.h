#pragma once
#include "scene_lessons/kit/lines/scene_line.h"

// A curve from its object to C that leans towards B.
class DrawArcLine : public SceneLine {
public:
    Ref<Transform> B, C;
    int pointCount = 20;  // segments

    void Reload() override;
    void UpdatePoints() override;
};

// A smooth curve through all its guides.
class DrawArcLineSeq : public SceneLine {
public:
    std::vector<Ref<Transform>> guides;
    int sectorPointCount = 10;   // segments of half the way between two guides
    float curvature = 0.25f;     // a share of that way
    bool absoluteCurve = false;  // a length instead

    // The point beside b that the curve through a, b and c leans towards.
    Vec3 CalcTang(Vec3 a, Vec3 b, Vec3 c) const;

    void Reload() override;
    void UpdatePoints() override;

private:
    std::vector<Vec3> Places() const;
};
