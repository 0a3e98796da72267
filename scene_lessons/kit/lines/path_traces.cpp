/*
 * Draws two kinds of trace on a line that sits on a child object: one grows behind a moving thing,
 * the other joins a list of points. Clear makes the line on first use, then calls the kind's own
 * Begin, which sets widths and material and lays the first positions. From then on the updates
 * copy the colour and change the points; they do nothing before the line exists.
 */
#include "scene_lessons/kit/lines/path_traces.h"

#include <cmath>

#include "scene_lessons/basics/drawing_order.h"

REGISTER_COMPONENT(TraceLine, FIELD(traceMaterial), FIELD(lookAtParentColor), METHOD(Clear), OPEN_TO_CONTENT);
REGISTER_COMPONENT(PathTracer, BASE(TraceLine), FIELD(traceSize), FIELD(traceWidthAtBase), FIELD(traceWidthAtTail), FIELD(vanishTime),
                   FIELD(minDist), FIELD(useObjectRenderer), FIELD(maxContinuousDistance), FIELD(animationControl), OPEN_TO_CONTENT);
REGISTER_COMPONENT(PathTracerByPoints, BASE(TraceLine), FIELD(points), FIELD(startWidth), FIELD(endWidth), FIELD(autoUpdate),
                   METHOD(RenderLine), METHOD(Disable), ORDER(100), OPEN_TO_CONTENT);

// ---- the line ----

void TraceLine::Clear() {
    if (!line) line = SceneObject::Create("PathTracer", object)->Add<AnnotationLineRenderer>();
    Begin();
}

void TraceLine::MakeLine(float startWidth, float endWidth) {
    line->Init(startWidth, endWidth, nullptr);
    ShowMaterial();
}

void TraceLine::SetTraceMaterial(std::shared_ptr<Material> material) {
    if (material == traceMaterial) return;
    traceMaterial = std::move(material);
    if (line) ShowMaterial();
}

// Others may show the same material: the trace has a copy with its own colour and place in the drawing order.
void TraceLine::ShowMaterial() {
    const auto shown = traceMaterial ? traceMaterial->Copy() : nullptr;
    const auto* order = Get<AlterMaterialRenderQueue>();
    if (shown && order) shown->SetOrder(std::max(shown->Order() + order->pushBackInQueueBy, 0));
    line->SetMaterial(shown);
}

void TraceLine::CopyColor() {
    const auto* renderer = lookAtParentColor ? Get<Renderer>() : nullptr;
    const auto material = renderer ? renderer->SharedMaterial() : nullptr;
    if (material && line->material) line->material->SetColor(material->GetColor());
}

// ---- the way of one thing ----

void PathTracer::Begin() {
    // The points run from oldest to newest, so the start of the line is the tail and takes the
    // tail's width.
    MakeLine(traceWidthAtTail, traceWidthAtBase);
    // Follow measures from the last point and OnUpdate leaves when there is none, so the line
    // needs this one to grow at all.
    line->SetPosition(0, transform->Position());
    lastUpdateTime = TheClock().time;
    vanishTimeCounter = 0;
}

void PathTracer::KeepNewest() { line->RemoveAllPointsBefore(int(line->GetPositions().size()) - 1); }

PathTracer::Way PathTracer::Follow(Vec3 here) {
    // Measured from the last point kept, not from the last frame, so slow steps add up: at 0.004 a
    // frame and minDist 0.01, the third frame in a straight line adds a point.
    const float way = Distance(here, line->GetPositions().back());
    if (way <= minDist) return Way::Continues;
    const float speed = animationControl ? std::abs(animationControl->GetAnimationVelocity()) : 1;
    // With a distance of 2 and a velocity of -0.5, a way of 1 or more is a jump.
    if (maxContinuousDistance > 0 && way >= maxContinuousDistance * speed) {
        line->SetPositions({here});
        return Way::Jumped;
    }
    line->SetPosition(int(line->GetPositions().size()), here);
    return Way::Continues;
}

void PathTracer::OnUpdate() {
    if (!line || line->GetPositions().empty()) return;
    CopyColor();
    if (Follow(transform->Position()) == Way::Jumped) return;
    const auto* renderer = useObjectRenderer ? Get<Renderer>() : nullptr;
    const double now = TheClock().time;
    // A gap of over half a second between updates, as after the object was inactive, drops the old
    // trail. Follow has already run, so the point that stays is at most minDist from here.
    if (now - lastUpdateTime > 0.5) {
        KeepNewest();
    } else if (renderer && !renderer->IsEnabled()) {
        return KeepNewest();
    } else {
        Vanish();
        Trim();
    }
    lastUpdateTime = now;
}

void PathTracer::Vanish() {
    if (vanishTime <= 0 || line->GetPositions().size() < 2) return;
    if (vanishTimeCounter > vanishTime) {
        vanishTimeCounter = 0;
        line->RemoveAllPointsBefore(1);
    }
    vanishTimeCounter += FrameTime();
}

void PathTracer::Trim() {
    const auto& points = line->GetPositions();
    float length = 0;
    // Adds up the way from the newest point back and cuts behind the point where it first exceeds
    // traceSize. With 6 and steps of 2.5 that is at 7.5, so four points stay. An empty list would
    // make size() - 1 wrap round; OnUpdate rules that out.
    for (size_t i = points.size() - 1; i > 0; --i) {
        if (length > traceSize) return line->RemoveAllPointsBefore(int(i));
        length += Distance(points[i], points[i - 1]);
    }
}

// ---- through several ----

void PathTracerByPoints::Begin() {
    MakeLine(startWidth, endWidth);
    RenderLine();
}

void PathTracerByPoints::RenderLine() {
    if (!line) return;
    std::vector<Vec3> places;
    for (const auto& point : points) {
        // Empty entries are skipped, and the line then joins their neighbours directly.
        if (point) places.push_back(point->Position());
    }
    line->SetPositions(places);
}

void PathTracerByPoints::OnLateUpdate() {
    if (!line) return;
    CopyColor();
    if (autoUpdate) RenderLine();
}
