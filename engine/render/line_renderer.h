#pragma once
#include "engine/render/renderer.h"

// A ribbon through points that always shows its broad side. Widths and colours run from its first point to its last.
class RibbonRenderer : public Renderer, public SelfDrawing {
public:
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    std::vector<float> widths;  // instead of the two: any number of them, evenly from start to end
    std::vector<Color> colors;  // the same

    void SetWidth(float width) { startWidth = endWidth = width; }
    void SetColor(Color color) { startColor = endColor = color; }

    Bounds WorldBounds() const override;
    void AddTo(std::vector<DrawItem>& items) override;
    void DrawSelf(const DrawItem& item, Shader* shader, const Camera& camera) override;
    void Prepare();  // brings the device up to date, as drawing does

protected:
    RibbonRenderer() { castsShadows = receivesShadows = false; }
    virtual bool IsInWorld() const { return true; }  // else its points move with the object
    virtual bool IsClosed() const { return false; }
    void PointsChanged();

    std::vector<Vec3> points_;

private:
    float WidthAt(float share) const;
    Color ColorAt(float share) const;
    uint64_t Look() const;  // what Upload depends on beside the points
    void Upload();

    unsigned changes_ = 0;
    uint64_t uploaded_ = 0;
    int vertices_ = 0;
    Bounds bounds_;
    GpuValues device_;
};

// A line for thousands of points, rewritten every frame if need be. Points that are not finite are refused and leave
// the former ones.
class LineRenderer : public RibbonRenderer {
public:
    bool worldSpace = true;
    bool closed = false;  // back to its first point

    const std::vector<Vec3>& Points() const { return points_; }
    int PointCount() const { return int(points_.size()); }
    void SetPointCount(int count);  // keeps the earlier ones; new ones are the origin
    void SetPoint(int index, Vec3 point);
    void SetPoints(const std::vector<Vec3>& points);

protected:
    bool IsInWorld() const override { return worldSpace; }
    bool IsClosed() const override { return closed; }
};

// What a moving object leaves behind: it begins at the object and fades away after some time.
class TrailRenderer : public RibbonRenderer {
public:
    float time = 2;             // seconds that a point stays; 0 or below removes the trail
    float minDistance = 0.05f;  // between its points
    bool emitting = true;

    void Clear();
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    struct Step {
        Vec3 place;
        double made;
    };
    std::vector<Step> steps_;  // the newest last
};
