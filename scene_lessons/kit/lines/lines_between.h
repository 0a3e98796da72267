#pragma once
#include "engine/render/camera.h"
#include "engine/render/line_renderer.h"

// Lines from one thing to another, which they follow.

// A curve that bulges to the side of what is up for its start.
class ArcRenderer : public Component {
public:
    Ref<Transform> start, end;
    float startWidth = 0.1f, endWidth = 0.15f;
    float arcDistPerc = 0.1f;  // bulge, as a share of the distance
    int segments = 10;
    std::shared_ptr<Material> mat;

    void DrawArc();

    void OnStart() override;
    void OnLateUpdate() override { DrawArc(); }

private:
    Ref<LineRenderer> line;
};

// Looks as wide from near as from far. Without its ends or a material the component goes.
class LineConstantSize : public Component {
public:
    Ref<Transform> startAnchor, endAnchor;
    std::shared_ptr<Material> material;
    float width = 1;           // for each unit to the camera
    Ref<Camera> targetCamera;  // none: the main camera
    bool autoUpdate = true;

    void InitLine();
    void SetWidths();
    void UpdatePositions();
    float StartWidth() const { return RelativeWidth(width, startAnchor); }
    float EndWidth() const { return RelativeWidth(width, endAnchor); }
    float RelativeWidth(float width, const Transform* at) const;

    void OnStart() override;
    void OnLateUpdate() override;

private:
    Ref<LineRenderer> line;
};
