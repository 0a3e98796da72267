/*
 * Each frame these components work out a point from other transforms and move a marker there.
 * Without a result the marker keeps its last place.
 */
#include "scene_lessons/kit/motion/markers.h"

#include "foundation/scene/math3d.h"

REGISTER_COMPONENT(CastContactPoint, FIELD(initialCast), FIELD(contactMarker), FIELD(maxDistance), OPEN_TO_CONTENT);
REGISTER_COMPONENT(GetIntersectionOf, FIELD(pointA1), FIELD(pointA2), FIELD(pointB1), FIELD(pointB2), FIELD(IntersectPoint),
                   OPEN_TO_CONTENT);

void CastContactPoint::OnUpdate() {
    auto* collider = Get<Collider>();
    if (!collider || !initialCast || !contactMarker) return;
    if (const auto hit = collider->Cast({initialCast->Position(), initialCast->Forward()}, maxDistance)) {
        contactMarker->SetPosition(hit->point);
    }
}

void GetIntersectionOf::OnUpdate() {
    if (!pointA1 || !pointA2 || !pointB1 || !pointB2 || !IntersectPoint) return;
    const Vec3 a = pointA1->Position(), b = pointB1->Position();
    Vec3 onA, onB;
    // The directions are differences between points, so moving either end turns its line. For
    // parallel lines the call returns false, as no single point is nearest.
    if (Math3d::ClosestPointsOnTwoLines(onA, onB, a, pointA2->Position() - a, b, pointB2->Position() - b)) {
        IntersectPoint->SetPosition(onA);
    }
}
