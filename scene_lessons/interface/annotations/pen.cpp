/*
 * Turns pointer drags into strokes and eraser sweeps. Register hooks up the events: a drag start
 * opens a stroke in `lines` and each further drag may add a point, while drags with the other
 * button erase from `lastErase` to the pointer. CameraPoint puts both on a plane before the
 * camera, and CameraWidth gives both their width.
 */
#include "scene_lessons/interface/annotations/pen.h"

#include "scene_lessons/interface/annotations/annotation_anchor.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"

REGISTER_RECORD(MouseLineDraw::MouseLineDrawSS, FIELD(depth), FIELD(width), FIELD(points));

// ---- listening ----

void MouseLineDraw::Register(int drawButton, int eraseButton) {
    // Handlers of an earlier call must go first: they would stay attached with no member left to
    // remove them by.
    Unregister();
    if (drawButton >= 0) {
        drawInputA = ScreenInput::DragStart({this, &MouseLineDraw::StartLine}, nullptr, drawButton);
        drawInputB = ScreenInput::Drag({this, &MouseLineDraw::AddPoint}, nullptr, drawButton);
    }
    if (eraseButton >= 0) {
        eraseInputA = ScreenInput::Drag({this, &MouseLineDraw::Erase}, nullptr, eraseButton);
        eraseInputB = ScreenInput::DragEnd({this, &MouseLineDraw::EndErase}, nullptr, eraseButton);
    }
}

void MouseLineDraw::Unregister() {
    for (ScreenInput::Handler* handler : {&drawInputA, &drawInputB, &eraseInputA, &eraseInputB}) {
        ScreenInput::RemoveEvent(*handler);
        *handler = nullptr;
    }
    // With the handlers gone no DragEnd closes a running sweep, and the next one would start from
    // its last position.
    EndErase();
}

// ---- from the screen into the scene ----

Vec3 MouseLineDraw::CameraPoint(Vec2 position) const {
    // At distance 10 and depth 3 the plane lies at 9.99997, in front of that of depth 2.
    return targetCamera ? targetCamera->ScreenToWorld(Vec3(position, distance - deltaDist * float(depth))) : Vec3(0);
}

float MouseLineDraw::CameraWidth() const {
    if (!targetCamera || !targetCamera->orthographic) return width;
    return width * (targetCamera->orthographicSize / standardCameraSize) * AnnotationManagerMk2::orthoCamMod;
}

// ---- drawing ----

void MouseLineDraw::StartLine() {
    lines.StartLine(CameraWidth(), targetMaterial);
    // Counted before the stroke's points come, so the first stroke lies at depth 1. From the
    // hundredth on they share one plane.
    if (depth < maxDepth) ++depth;
}

void MouseLineDraw::AddPoint() {
    const float now = GameTime();
    const Vec2 position = ScreenInput::LastPos();
    // Left out only if both too soon and too near: within 1/30 s of the last point and less than
    // 10 pixels from it.
    if (now - lastPointTime < 1 / maxPPS && Distance(lastPoint, position) < deltaBreak) return;
    lastPoint = position;
    lastPointTime = now;
    lines.AddPoint(CameraPoint(position));
    AnnotationManagerMk2::SomethingChanged();
}

// ---- erasing ----

// The very first piece of a way has no length yet, but needs a direction.
MouseLineDraw::Sweep MouseLineDraw::SweepTo(Vec2 position) {
    if (lastErase.x < 0) lastErase = Vec3(position, 0);
    const Vec2 from(lastErase);
    Sweep sweep{CameraPoint(from), CameraPoint(position)};
    if (Distance(sweep.start, sweep.end) <= 0.00001f) sweep.end = CameraPoint(from + Vec2(0.0001f, 0));
    return sweep;
}

void MouseLineDraw::Erase() {
    if (!targetCamera) return;
    const Vec2 position = ScreenInput::LastPos();
    const auto [start, end] = SweepTo(position);
    const Transform& eye = *targetCamera->transform;
    const Vec3 view = targetCamera->orthographic ? eye.Forward() : Normalized((start + end) * 0.5f - eye.Position());
    lines.EraseLinePlaneByPoints(start, end, view, CameraWidth());
    lastErase = Vec3(position, 0);
    AnnotationManagerMk2::SomethingChanged();
}

void MouseLineDraw::ErasePlanes() {
    if (!targetCamera) return;
    const Vec2 position = ScreenInput::LastPos();
    const auto [start, end] = SweepTo(position);
    const Transform& eye = *targetCamera->transform;
    const Vec3 normal = targetCamera->orthographic ? eye.Right() : Normalized(Cross(start - end, start - eye.Position()));
    lines.EraseLinePlane(start, end, normal, CameraWidth());
    // Shorter moves keep the old start, so the way adds up: with width 1 and moves of 0.4 the
    // start moves on at the third, at 1.2.
    if (Distance(start, end) >= CameraWidth()) lastErase = Vec3(position, 0);
    AnnotationManagerMk2::SomethingChanged();
}

// ---- saved state ----

void MouseLineDraw::Restore(const MouseLineDrawSS& state) {
    lines.Restore(state.points, targetMaterial);
    depth = std::clamp(state.depth, 0, maxDepth);
    width = state.width;
}
