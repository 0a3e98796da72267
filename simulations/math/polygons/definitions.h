#pragma once
#include "simulations/math/polygons/construction.h"

// What the parts of a polygon are called: a longer side, a diagonal, an angle inside and one outside with their
// letters.
class PolygonDefinitions : public PolygonConstruction {
public:
    std::vector<Ref<LineRenderer>> lines;  // the longer side, the diagonal
    float lineWidth = 0.01f;
    float lineLength = 0.4f;  // of the longer side
    std::shared_ptr<Material> lineMaterial, diagonalMaterial, internalAngleMaterial, externalAngleMaterial;
    float angleDistFromVertex = 0.2f;
    Ref<SceneObject> polyAngles;
    Ref<SceneObject> alfa, beta;  // the letters
    float letterDist = 0.05f;

    void OnCreate() override;

protected:
    int LeastCorners() const override { return 4; }
    void Draw(const std::vector<Vec3>& corners) override;
};

// All diagonals of a polygon.
class PolygonDiagonals : public PolygonConstruction {
public:
    std::vector<Ref<LineRenderer>> lines;
    float lineWidth = 0.01f;
    std::shared_ptr<Material> lineMaterial;

    void OnCreate() override;

protected:
    virtual std::vector<std::pair<size_t, size_t>> Ends(size_t corners) const;
    void Draw(const std::vector<Vec3>& corners) override;
};

// The three of a hexagon that lead to the opposite corner.
class PolygonHexDiagonals : public PolygonDiagonals {
protected:
    std::vector<std::pair<size_t, size_t>> Ends(size_t corners) const override;
};
