#pragma once
#include <map>

#include "simulations/math/polygons/construction.h"

// Makes the live polygon beside it regular, around the object "Center" below it, and shows what belongs to such a
// figure: its angles, a diagonal, and the circles inside and around it with their radii.
class PolygonRegular : public PolygonConstruction {
public:
    std::vector<Ref<LineRenderer>> lines;  // the longer side, a diagonal, the inner radius, the outer one
    float lineWidth = 0.01f;
    float lineLength = 0.4f;  // of the longer side
    std::shared_ptr<Material> lineMaterial, diagonalMaterial;
    Ref<SceneObject> center;
    std::shared_ptr<Material> internalAngleMaterial, externalAngleMaterial;
    float angleDistFromVertex = 0.2f;
    Ref<SceneObject> polyAngles;
    Ref<LineRenderer> circle, outCircle;
    std::shared_ptr<Material> circleMaterial, circleMaterialExternal;
    Color innerRadiusColor{0, 0, 1, 1}, outerRadiusColor{0, 1, 0, 1};
    bool showDiag = true, showCircExt = true, showCircInt = true, showAngleExt = true, showAngleInt = true;
    Ref<SceneObject> a, r, l;  // letters of the two radii and of a side; the radii are seen with all of them only
    float letterDist = 0.05f;

    void ToggleDiagonal() { Toggle(showDiag); }
    void ToggleCircExt() { Toggle(showCircExt); }
    void ToggleCircInt() { Toggle(showCircInt); }
    void ToggleAngleExt() { Toggle(showAngleExt); }
    void ToggleAngleInt() { Toggle(showAngleInt); }

    void OnCreate() override;

protected:
    void Draw(const std::vector<Vec3>& corners) override;

private:
    enum Line { LongerSide, Diagonal, InnerRadius, OuterRadius };

    void Toggle(bool& shown);
    void PlaceCorners();
    void ShowLine(Line line, bool shown, Vec3 from = {}, Vec3 to = {});
    void DrawRadii(const std::vector<Vec3>& corners, Vec3 foot);
};

// Shows one of several live polygons below it, each with another number of corners.
class PolygonSideCountController : public Component {
public:
    int minN = 3, maxN = 360;                  // the way up and down ends there
    std::map<int, Ref<SceneObject>> polygons;  // by their number of corners
    int activePoly = 0;
    bool makePolygonsSimilar = false;  // the next one begins at the same corner

    void ShowPolygonWithSides(int numberOfSides);
    void IncreaseSideCount();
    void DecreaseSideCount();

    void OnCreate() override { FindPolygons(); }

private:
    void FindPolygons();
};
