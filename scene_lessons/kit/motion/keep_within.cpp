/*
 * Late in the frame the object is first pulled back to within maxDist of centre, then put into the
 * box of each running collider in turn. The boxes therefore have the last word, and may leave it
 * farther from centre than maxDist.
 */
#include "scene_lessons/kit/motion/keep_within.h"

#include "scene_lessons/kit/motion/placing.h"

REGISTER_COMPONENT(KeepWithinBounds, FIELD(bounds), FIELD(useBoundsOnly), FIELD(centre), FIELD(maxDist), ORDER(50), OPEN_TO_CONTENT);
REGISTER_COMPONENT(KeepWithinDistance, FIELD(origin), FIELD(target), OPEN_TO_CONTENT);

void KeepWithinBounds::OnLateUpdate() {
    CheckDistance();
    CheckPosition();
}

void KeepWithinBounds::CheckDistance() {
    if (!centre) return;
    const Vec3 middle = centre->Position(), away = transform->Position() - middle;
    if (Length(away) > maxDist) PutAt(*transform, middle + Normalized(away) * maxDist);
}

void KeepWithinBounds::CheckPosition() {
    if (!useBoundsOnly) return;
    for (const auto& each : bounds) {
        if (each && each->IsRunning()) PutOnBounds(each);
    }
}

void KeepWithinBounds::PutOnBounds(Collider* collider) {
    const Vec3 place = transform->Position();
    const Bounds& box = collider->WorldBounds();
    // Each box corrects the place that the one before it left, so with boxes that don't overlap
    // the object ends in the last.
    if (!box.Contains(place)) transform->SetPosition(box.ClosestPoint(place));
}

void KeepWithinDistance::OnStart() {
    if (!target) target = transform;
    if (!origin) Destroy();
}
