#pragma once
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/label.h"
#include "simulations/math/polygons/construction.h"

// The figures of an outline that doesn't cross itself.
float AreaOf(const std::vector<Vec3>& corners);
std::vector<float> InnerAngles(const std::vector<Vec3>& corners);  // degrees, above 180 in a hollow
// Whole degrees as people read them: they add up to what the angles do.
std::vector<int> WholeDegrees(const std::vector<float>& angles);

// Writes the angles beside the corners of the live polygon beside it, and their sum and the area elsewhere. An outline
// that crosses itself has neither.
class PolygonMeasures : public PolygonConstruction {
public:
    Ref<RectTransform> angleLabel;  // a template beside which its copies stand
    Vec2 labelDistance{62, 44};     // from the corner, to its sides and up or down, in the canvas's units
    std::shared_ptr<Material> angleMaterial;
    float angleRadius = 0.13f;
    Ref<TextGraphic> cornerCount, angleSum, area;
    float squareSize = 0.1f;  // areas are counted in squares

    void OnStart() override;
    void OnLateUpdate() override;
    void OnEnable() override { ShowLabels(true); }
    void OnDisable() override { ShowLabels(false); }
    void OnDestroy() override;

protected:
    void Draw(const std::vector<Vec3>& corners) override;

private:
    void ShowLabels(bool shown);
    void ShowAngles(const std::vector<Vec3>& corners, const std::vector<float>& angles);
    void PlaceLabels(const std::vector<Vec3>& corners);

    std::vector<Ref<RectTransform>> labels;
    Ref<MeshRenderer> sectors;
    bool isSimple = false;
};
