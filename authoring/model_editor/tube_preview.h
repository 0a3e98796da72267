#pragma once
#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/math/vector.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

// Smooth curves through a few control points.
struct PathHandler {
    // Two points give themselves. Three to six give curves that begin at the first point and end at the last, are drawn
    // towards those between them, and have `segments` straight pieces for each of these. Other numbers give none.
    static std::vector<Vec3> GetBezier(const std::vector<Vec3>& points, int segments);
};

// For whoever builds a scene: a tube along the path through the object's children, such as a wire or a vessel. The tube
// follows them while they are moved; the key C makes it at once.
class PreviewTubeMeshFromPoints : public Component {
public:
    bool liveRefresh = true;
    int numberOfSides = 6;
    float radius = 0.003f;
    int segmentsPerPart = 7;         // between every second point and the next
    int segmentsWithDoubleSide = 2;  // at open ends, where one looks into the tube
    bool capEnds = false;
    std::shared_ptr<Material> tubeMaterial;  // none: a plain one
    Ref<SceneObject> oldTube;

    void CreatePreview();
    std::shared_ptr<Mesh> CreateMesh() const;
    Routine TimedPreviews(float seconds);

    void OnUpdate() override;

private:
    struct Shape {
        std::vector<Vec3> points;
        int sides, segments, doubled;
        float radius;
        bool capped;
        std::shared_ptr<Material> material;
        bool operator==(const Shape&) const = default;
    };
    Shape WantedShape() const;

    std::optional<Shape> shown_;
    RoutineHandle refreshing_;
};
