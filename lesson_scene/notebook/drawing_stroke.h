#pragma once
#include <vector>

#include "engine/ui/custom_graphic.h"

// One line of the learner's drawing. Its points are pixels from the middle of the screen, its
// thickness is pixels, too.
class QelAnnotationStrokeHandler : public CustomGraphic {
public:
    std::vector<Vec2> points;
    float thickness = 10;
    bool center = true;  // its rectangle starts at the lower left, not in the middle

    // Takes the trembling out of a line drawn by hand; a very short one becomes a dot.
    void SmoothStroke(int iterations, float decimationTolerance);

    static std::vector<Vec2> RamerDouglasPeucker(const std::vector<Vec2>& points, float epsilon);
    static float PerpendicularDistance(Vec2 point, Vec2 lineStart, Vec2 lineEnd);
    static float TotalStrokeLength(const std::vector<Vec2>& points);
    static float RotatePointTowards(Vec2 vertex, Vec2 target);

protected:
    void Build(CustomMesh& mesh) override;
};
