#pragma once
#include "engine/render/line_renderer.h"

// A line that is built point by point, and can be cut. Init comes first.
class AnnotationLineRenderer : public Component {
public:
    using Points = std::vector<Vec3>;

    float width = 0;  // in use: where the main camera shows no perspective, lines are as wide as its picture needs
    float _width = 0;  // as asked for
    std::shared_ptr<Material> material;
    float minLenghtAtSplit = 0.02f;  // shorter pieces are left out

    void Init(float width, std::shared_ptr<Material> material);
    void Init(float startWidth, float endWidth, std::shared_ptr<Material> material);  // whatever the camera
    void Init(float width, std::shared_ptr<Material> material, const Points& points);

    const Points& GetPositions() const;  // the oldest first
    void SetPosition(int index, Vec3 point);  // the index behind the last one adds it
    void SetPositions(const Points& points);
    void RemoveAllPointsBefore(int index);
    void Reset() { SetPositions({}); }

    void SetWidth(float width);
    void SetMaterial(std::shared_ptr<Material> material);
    void Show() { SetShow(true); }
    void Hide() { SetShow(false); }
    void SetShow(bool show);

    // Two new lines take its place, which leave out what is nearer than `size` to that point.
    void SplitAt(int index, float size);

private:
    void AddPiece(const Points& points);

    Ref<LineRenderer> line;
};
