/*
 * Draws a line through the active references, in their order. Reload prepares the line first and
 * the arrow head second, since the head may borrow the line's material, and then calls
 * UpdatePoints. That gathers the active references anew, hides line and head when there are fewer
 * than two, and otherwise places the label, sets the look and lets PointArrow shorten the last
 * stretch before the points are handed over.
 */
#include "scene_lessons/kit/lines/line_drawer.h"

#include <algorithm>

REGISTER_COMPONENT(LineDrawer, BASE(SceneLine), FIELD(references), FIELD(growthFactor), FIELD(isLocal), FIELD(textAnchor),
                   FIELD(textPosition), FIELD(makeArrowHead), FIELD(arrowHeadMaterial), FIELD(arrowHeadLength),
                   FIELD(arrowHeadWidthMultiplier), METHOD(DoUpdate), METHOD(WasDragged), ORDER(100), OPEN_TO_CONTENT);

// ---- references ----

std::vector<SceneObject*> LineDrawer::Active() const {
    std::vector<SceneObject*> active;
    for (const auto& each : references) {
        if (each && each->IsActive()) active.push_back(each);
    }
    return active;
}

// The index counts active references only: if the first of three is inactive, 0 answers the
// second. The fallback is the first entry whatever its state, so it can be inactive or null.
SceneObject* LineDrawer::Reference(int index) const {
    const auto active = Active();
    if (index >= 0 && index < int(active.size())) return active[size_t(index)];
    return references.empty() ? nullptr : references[0].Get();
}

// ---- the line ----

void LineDrawer::Reload() {
    PrepareLine();
    if (makeArrowHead) PrepareArrow();
    UpdatePoints();
}

void LineDrawer::UpdatePoints() {
    if (!lineDraw) return;
    const auto active = Active();
    const bool isShown = active.size() >= 2;
    // Set both ways, so the call that hides the line also brings it back once two references are
    // active.
    lineDraw->SetEnabled(isShown);
    if (arrowLR) arrowLR->SetEnabled(isShown);
    if (!isShown) return;

    std::vector<Vec3> points;
    for (const SceneObject* each : active) points.push_back(each->transform->Position());
    // Comes before the arrow head changes the last point, so a label at the end sits on the
    // reference itself.
    PlaceLabel(points[0], points[1]);
    ShowLook(Distance(points[0], points[1]), growthFactor);
    lineDraw->worldSpace = !isLocal;
    if (arrowLR) points.back() = PointArrow(points[points.size() - 2], points.back());
    lineDraw->SetPoints(points);
}

void LineDrawer::PlaceLabel(Vec3 first, Vec3 second) {
    if (!textAnchor || textPosition == TextAnchor::Free) return;
    const Vec3 middle = CreateMiddlePoint(first, second);
    textAnchor->transform->SetPosition(textPosition == TextAnchor::Middle ? middle : textPosition == TextAnchor::Start ? first : second);
}

// ---- its arrow head ----

void LineDrawer::PrepareArrow() {
    if (!arrowLR) {
        // A head that is already among the content is used again, even an inactive one, before a
        // new one is made.
        SceneObject* head = object->FindWithInactive("ArrowHead");
        if (!head) head = SceneObject::Create("ArrowHead", object);
        arrowLR = head->GetOrAdd<LineRenderer>();
    }
    arrowLR->SetSharedMaterial(arrowHeadMaterial ? arrowHeadMaterial : lineDraw->SharedMaterial());
}

// Answers where the line ends: at the head, or right at its beginning where there is only room for the head.
Vec3 LineDrawer::PointArrow(Vec3 from, Vec3 to) {
    const float length = Distance(from, to);
    const Vec3 along = Normalized(to - from);
    // With a stretch of 0.5, a head of 0.05 fits and the line ends 0.05 early. A head of 1 does
    // not, so it fills the whole stretch.
    const bool fits = arrowHeadLength < length;
    const Vec3 base = fits ? to - along * arrowHeadLength : from;
    arrowLR->worldSpace = !isLocal;
    // The head grows with the line's end: 2 * 0.1 * (1 + 1) = 0.4 for a lineSize of 0.1 and a
    // growthFactor of 1.
    arrowLR->startWidth = arrowHeadWidthMultiplier * lineSize * (1 + growthFactor);
    arrowLR->endWidth = arrowHeadMaterial ? arrowLR->startWidth : 0;  // a material has a picture of its own
    arrowLR->SetColor(endColor);
    arrowLR->SetPoints({base, to});
    // The small remainder, 0.01 for a lineSize of 0.1, keeps the line's last point apart from the
    // one before it.
    return fits ? base : from + along * lineSize * 0.1f;
}
