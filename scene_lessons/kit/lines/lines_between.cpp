/*
 * Keeps a curved or a straight line on two moving ends. OnStart adds the renderer, without which
 * the drawing methods do nothing, and the late update then moves the points. The curve takes its
 * widths and material once at the start, whereas the straight line works out its widths again at
 * each automatic update.
 */
#include "scene_lessons/kit/lines/lines_between.h"

#include "scene_lessons/basics/bezier.h"

REGISTER_COMPONENT(ArcRenderer, FIELD(start), FIELD(end), FIELD(startWidth), FIELD(endWidth), FIELD(arcDistPerc), FIELD(segments),
                   FIELD(mat), METHOD(DrawArc), ORDER(100), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LineConstantSize, FIELD(startAnchor), FIELD(endAnchor), FIELD(material), FIELD(width), FIELD(targetCamera),
                   FIELD(autoUpdate), METHOD(InitLine), METHOD(SetWidths), METHOD(UpdatePositions), ORDER(100), OPEN_TO_CONTENT);

// ---- curved ----

void ArcRenderer::OnStart() {
    line = Add<LineRenderer>();
    line->startWidth = startWidth;
    line->endWidth = endWidth;
    line->SetSharedMaterial(mat);
    DrawArc();
}

void ArcRenderer::DrawArc() {
    if (!line || !start || !end || segments < 1) return;
    const Vec3 from = start->Position(), to = end->Position();
    // The cross product shrinks as the line turns towards the start's up direction. Along it the
    // side is zero and the arc becomes straight.
    const Vec3 side = Cross(Normalized(to - from), start->Up()) * Distance(from, to);
    const Vec3 control = (from + to) * 0.5f + side * arcDistPerc;
    std::vector<Vec3> points;
    // The curve reaches half as far out as its control point: over a distance of 2 with
    // arcDistPerc 0.5 the control lies 1 aside and the middle 0.5.
    for (int i = 0; i <= segments; ++i) points.push_back(Bezier::Calculate(from, control, to, float(i) / float(segments)));
    line->SetPoints(points);
}

// ---- straight ----

void LineConstantSize::OnStart() {
    if (!startAnchor || !endAnchor || !material) return Destroy();
    if (!targetCamera) targetCamera = Camera::Main();
    InitLine();
}

void LineConstantSize::InitLine() {
    // A further call would otherwise add another renderer.
    if (line) return;
    line = Add<LineRenderer>();
    // Both points have to exist before UpdatePositions sets them by index.
    line->SetPointCount(2);
    line->SetSharedMaterial(material);
    SetWidths();
    UpdatePositions();
}

float LineConstantSize::RelativeWidth(float forEachUnit, const Transform* at) const {
    // A width of 0.01 seen from 10 units away gives 0.1. Without a camera or an anchor the factor
    // itself is the width.
    return targetCamera && at ? Distance(targetCamera->transform->Position(), at->Position()) * forEachUnit : forEachUnit;
}

void LineConstantSize::SetWidths() {
    if (!line) return;
    line->startWidth = StartWidth();
    line->endWidth = EndWidth();
}

void LineConstantSize::UpdatePositions() {
    if (!line || !startAnchor || !endAnchor) return;
    line->SetPoint(0, startAnchor->Position());
    line->SetPoint(1, endAnchor->Position());
}

void LineConstantSize::OnLateUpdate() {
    if (!autoUpdate) return;
    SetWidths();
    UpdatePositions();
}
