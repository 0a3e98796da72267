#pragma once
#include <memory>
#include <vector>

#include "engine/render/line_renderer.h"
#include "simulations/math/polygons/triangulator.h"

// A figure between corners that others move: its sides, its area while the outline is simple, and marks where it
// crosses itself. It lies in a plane parallel to the xy plane, and has the same corners all its life.
class MathPolygonDrawer : public Component {
public:
    std::vector<Ref<SceneObject>> vertexes;  // in the order of the outline
    std::shared_ptr<Material> polyMaterial, lineMaterial;
    Ref<SceneObject> myMesh;  // the area
    std::vector<Vec2> myUvs;
    std::vector<Ref<LineRenderer>> lines;  // each on the corner that it begins at
    float lineWidth = 0.01f;
    Ref<SceneObject> intersectionPrefab;  // none: crossings aren't marked
    std::vector<Ref<SceneObject>> intersections;
    float minIntersectDist = 0.01f;  // nearer to a corner there is no mark

    void CalculatePolygon();
    void ResetAll();
    bool IsConvex() const;
    bool IsStar() const;
    SceneObject* GetMesh() const { return myMesh; }

    std::vector<Vec3> Corners() const;  // in the world; none once a corner has gone

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void MakeMarks();
    void MakeLines();
    void MakeArea();
    void Fill(const std::vector<Vec3>& corners, const PolygonTriangulator::Points& outline);
    void Mark(const std::vector<Vec2>& crossings);

    std::vector<Vec3> drawn;
};

PolygonTriangulator::Points OutlineOf(const std::vector<Vec3>& corners);

// The first side whose line has corners on both of its sides; -1 in a convex outline. The last side need not be asked.
int FirstDividingSide(const std::vector<Vec3>& corners);
bool IsDividingSide(const std::vector<Vec3>& corners, size_t from, size_t to);

// Where sides cross, farther than so from their ends.
std::vector<Vec2> CrossingsOf(const std::vector<Vec3>& corners, float fromEnds = 0.01f);
// Neither an area nor a crossing can be seen: a corner lies right on a side.
bool OnlyTouchesItself(const std::vector<Vec3>& corners);
