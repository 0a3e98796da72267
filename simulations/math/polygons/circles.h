#pragma once
#include <memory>
#include <vector>

#include "engine/render/line_renderer.h"
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"

// A circle of radius 1 around the object "Center" below it, with one radius.
class PolygonCircleInitDefs : public Component {
public:
    Ref<LineRenderer> circle;
    std::shared_ptr<Material> circleMaterial;
    float circleLineWidth = 0.03f, lineWidth = 0.01f;
    std::shared_ptr<Material> lineMaterial;
    Ref<SceneObject> center;
    std::vector<Ref<LineRenderer>> lines;
    std::vector<Color> lineColors{{0, 1, 1, 1}};
    Color circleColor{1, 0, 0, 1};

    void OnCreate() override;
    void OnUpdate() override;

protected:
    Vec3 Middle() const { return center->transform->Position(); }
};

// The same with a diameter, a chord and an arc.
class PolygonCircleDefinitions : public PolygonCircleInitDefs {
public:
    Ref<LineRenderer> arco;
    Color arcColor{0, 1, 0, 1};

    PolygonCircleDefinitions();
    void OnCreate() override;
    void OnUpdate() override {}
    void OnLateUpdate() override;
};

// Turns the object above it by being dragged around it.
class HandleAroundCenter : public DragObjectAlongPlane {
public:
    HandleAroundCenter() { planeNormal = kForward; }
    void OnCreate() override;

private:
    Vec3 TurnTowards(Vec3 target) const;
};

// Shows one of several pictures of how a circle's area is found, and plays how it comes about.
class PolygonCircleArea : public Component {
public:
    std::vector<Ref<SceneObject>> levels;

    void ShowLevelOfDetail(int lvl);
};
