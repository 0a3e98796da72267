#pragma once
#include <vector>

#include "simulations/math/polygons/live_polygon.h"

// What is drawn on the live polygon beside it, and drawn anew when a corner has moved. It never moves a corner.
class PolygonConstruction : public Component {
public:
    Ref<MathPolygonDrawer> mesh;

    void OnCreate() override { mesh = Get<MathPolygonDrawer>(); }
    void OnLateUpdate() override;

protected:
    virtual int LeastCorners() const { return 3; }
    virtual void Draw(const std::vector<Vec3>& corners) = 0;
    void DrawAnew() { drawn.clear(); }  // in this frame: something else has changed

private:
    std::vector<Vec3> drawn;
};
