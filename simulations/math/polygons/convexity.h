#pragma once
#include <string>

#include "simulations/math/polygons/construction.h"

class PoligonosUniqueManager;

// Says whether the live polygon beside it is convex, hollow or a star, by its colour and the lesson's label. In a
// hollow one it shows two points inside whose straight connection leaves the figure.
class PolygonConvex : public PolygonConstruction {
public:
    Ref<LineRenderer> pq;
    float lineWidth = 0.01f;
    std::shared_ptr<Material> lineMaterial;
    std::vector<int> lineSegments;  // the corners of two sides that lead into a hollow
    Ref<SceneObject> pPoint, qPoint, pLetter, qLetter;
    Color convexColor{0, 0, 1, 1}, otherColor{0, 1, 0, 1};
    Ref<PoligonosUniqueManager> manager;

    void OnCreate() override;
    void OnLateUpdate() override;

protected:
    void Draw(const std::vector<Vec3>& corners) override;

private:
    bool IsConvex(const std::vector<Vec3>& corners);
    std::vector<Vec3> CrossingsOf(Vec3 begin, Vec3 towards, const std::vector<Vec3>& corners) const;
    bool ConnectInside(const std::vector<Vec3>& corners);

    std::string kind;  // names the label's text
};

// Shows one of three figures, each time a fresh copy.
class PolygonClassificaiton : public Component {
public:
    Ref<SceneObject> convex, nonConvex, star;
    Ref<SceneObject> current;

    void ShowConvex() { Show(convex, object, "Convex polygon"); }
    void ShowNonConvex() { Show(nonConvex, convex ? convex->Parent() : nullptr, "NonConvex polygon"); }
    void ShowStar() { Show(star, convex ? convex->Parent() : nullptr, "Star polygon"); }

    void OnCreate() override { ShowConvex(); }

private:
    void Show(const SceneObject* figure, SceneObject* parent, const char* name);
};
