#pragma once
#include "simulations/math/polygons/corner_drags.h"

// A corner that goes anywhere but onto another one, and likes to stop where the lines of squared paper cross.
class CornerOnPaper : public CornerDrag {
public:
    float squareSize = 0.1f;
    float reach = 0.04f;  // of a crossing
    float apart = 0.08f;  // from other corners, or one would hide the other

    CornerOnPaper() { truncate = true; }

protected:
    Vec3 Allowed(Vec3 target) override;

private:
    Vec3 OnPaper(Vec3 target) const;
};

// Builds a live polygon of which the learner chooses the number of corners. They stay in the box beside it.
class PolygonBuilder : public Component {
public:
    Ref<SceneObject> polygon;  // a template: a live polygon that lacks its corners
    Ref<SceneObject> corner;   // a template
    int corners = 5, minCorners = 3, maxCorners = 10;
    float radius = 0.58f;  // at the beginning

    void AddCorner();
    void RemoveCorner();
    void StartAgain();
    MathPolygonDrawer* Current() const { return current; }

    void OnCreate() override { StartAgain(); }

private:
    void Build(const std::vector<Vec3>& places);

    Ref<MathPolygonDrawer> current;
};
