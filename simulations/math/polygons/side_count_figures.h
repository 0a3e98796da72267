#pragma once
#include "engine/ui/label.h"
#include "simulations/math/polygons/regular_polygon.h"

// Writes what follows from the number of corners that the PolygonSideCountController beside it shows.
class SideCountFigures : public Component {
public:
    Ref<TextGraphic> cornerCount, diagonalCount;
    Ref<TextGraphic> eachAngle, circleShare;  // of a regular figure, and its share of the circle around it

    static float AngleOf(int corners) { return 180 - 360 / float(corners); }
    static float CircleShareOf(int corners);  // percent

    void OnEnable() override { shown = 0; }
    void OnUpdate() override;

private:
    int shown = 0;
};
