#pragma once
#include "scene_lessons/kit/lines/scene_line.h"

// A line through those of its references that are there, with an arrow head and a place for a label if wanted. With less
// than two of them it hides until it is told to look again.
class LineDrawer : public SceneLine {
public:
    enum class TextAnchor { Middle, Start, End, Free };

    std::vector<Ref<SceneObject>> references;
    float growthFactor = 0;   // how much wider it is at its end
    bool isLocal = false;     // it moves with its object
    Ref<SceneObject> textAnchor;
    TextAnchor textPosition = TextAnchor::Free;  // between or at the first two references
    bool makeArrowHead = false;
    std::shared_ptr<Material> arrowHeadMaterial;  // none: as the line, with a point
    float arrowHeadLength = 0.05f;
    float arrowHeadWidthMultiplier = 2;

    LineDrawer() { animate = true, stretch = false; }
    static Vec3 CreateMiddlePoint(Vec3 p1, Vec3 p2) { return (p1 + p2) * 0.5f; }
    int ReferenceCount() const { return int(Active().size()); }
    SceneObject* Reference(int index) const;  // of those that are there; the first of all where there are less

    void Reload() override;
    void UpdatePoints() override;
    void DoUpdate() { UpdatePoints(); }
    void WasDragged() { UpdatePoints(); }

private:
    std::vector<SceneObject*> Active() const;
    void PrepareArrow();
    Vec3 PointArrow(Vec3 from, Vec3 to);
    void PlaceLabel(Vec3 first, Vec3 second);

    Ref<LineRenderer> arrowLR;
};
ENUM_NAMES(LineDrawer::TextAnchor, Middle, Start, End, Free)
