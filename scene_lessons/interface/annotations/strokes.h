#pragma once
#include <memory>
#include <vector>

#include "engine/render/line_renderer.h"

class AnnotationAnchor;

// The freehand strokes of an annotation. Their points are kept as they are without the annotations' zoom, which only
// changes where they are drawn.
class AnnotationLineRendererMk2 {
public:
    struct PointSequenceSS {
        float width = 0;
        std::vector<Vec3> points;
        Color color;
    };
    class PointSequence;

    // Where an eraser meets a stroke: on the segment that begins with this point.
    struct InterPoint {
        const PointSequence* parent = nullptr;
        int idPoint = 0;
        Vec3 point{0};

        float Distance() const;  // from the segment's first point
        bool operator<(const InterPoint& other) const;
    };

    std::vector<std::shared_ptr<PointSequence>> lines;  // the oldest first
    std::shared_ptr<PointSequence> currentLine;
    AnnotationAnchor& anchor;  // owns this

    explicit AnnotationLineRendererMk2(AnnotationAnchor& owner) : anchor(owner) {}
    ~AnnotationLineRendererMk2();
    AnnotationLineRendererMk2(const AnnotationLineRendererMk2&) = delete;
    AnnotationLineRendererMk2& operator=(const AnnotationLineRendererMk2&) = delete;

    void StartLine(float width, std::shared_ptr<Material> material);
    void AddPoint(Vec3 point);  // in the world
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    void SetZoom(float value);
    bool Empty();
    void EraseAll();
    void UpdateLines();

    // Both take away what lies within `range` of the way from start to end. Pieces shorter than that go, too.
    void EraseLinePlaneByPoints(Vec3 start, Vec3 end, Vec3 depth, float range);  // depth: where the learner looks
    void EraseLinePlane(Vec3 start, Vec3 end, Vec3 normal, float range);         // normal: across the way

    std::vector<PointSequenceSS> SaveState() const;
    void Restore(const std::vector<PointSequenceSS>& state, const std::shared_ptr<Material>& material);  // adds to what is there

private:
    using Pieces = std::vector<std::shared_ptr<PointSequence>>;

    void SetShown(bool shown);
    void KeepPieces(const Pieces& pieces, float range);
};

// One stroke. Its line object is made when it is first drawn.
class AnnotationLineRendererMk2::PointSequence {
public:
    using Pieces = AnnotationLineRendererMk2::Pieces;
    using Segments = std::vector<int>;  // each begins with the point of that number

    static constexpr float sensibility = 0.001f;  // nearer points are left out
    inline static int count = 0;                  // of all line objects ever made

    Ref<Transform> anchor;  // of the line object
    Ref<LineRenderer> lineRenderer;
    std::vector<Vec3> points;  // without the zoom
    std::shared_ptr<Material> thisMaterial;
    float width, length = 0, viewZoom;
    AnnotationLineRendererMk2& parent;

    PointSequence(float width, std::shared_ptr<Material> material, AnnotationLineRendererMk2& parent, float zoom);

    int PointCount() const { return int(points.size()); }
    void AddPoint(Vec3 point);   // as it is seen
    void PutPoint(Vec3 stored);  // as it is kept
    void Update();
    void DestroyAnchor();
    PointSequenceSS SaveState() const;
    void Restore(const std::vector<Vec3>& state);

    Vec3 AnchorCentre() const;
    Vec3 RemoveZoom(Vec3 point) const;
    Vec3 CalculateZoom(Vec3 point) const;

    // ---- erasers: the pieces that take the stroke's place, which is then empty. Without a hit it stays as it is. ----
    // They get and compare what is kept, without the zoom.
    Pieces RemoveNearLine(Vec3 p1, Vec3 p2, Vec3 depth, float range);
    Pieces RemoveOnBounds(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4);

private:
    void InitRender();
    std::shared_ptr<PointSequence> NewPiece(Pieces& pieces) const;
    void AddPoints(PointSequence& piece, int first, int last) const;
    Segments LinesAbove(Vec3 planePoint, Vec3 planeNormal, const Segments& subset) const;
    Segments SelectSegmentsBounds(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4) const;
    void NearPoint(Vec3 target, Vec3 depth, float dist, const Segments& subset, std::vector<InterPoint>& hits) const;
    void Intersections(Vec3 start, Vec3 end, Vec3 normal, const Segments& subset, std::vector<InterPoint>& hits) const;
    std::vector<InterPoint> Crossings(const Vec3 (&corners)[4], const Segments& candidates) const;

    bool toUpdate = false;
};
