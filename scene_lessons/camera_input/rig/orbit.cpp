/*
 * Takes a camera around a pivot at a constant distance and holds it between limits to the side and
 * in height. A drag is scaled to degrees, cut down by the limits, then applied first about the up
 * axis and after that about the rig's own right. If lookAt is set, the rig is aimed at the pivot
 * again at the end.
 */
#include "scene_lessons/camera_input/rig/orbit.h"

#include <cmath>

REGISTER_COMPONENT(MCTRotateAround, FIELD(lookAt), FIELD(scale), FIELD(maxYAngle), FIELD(minYAngle), FIELD(maxXAngle), FIELD(minXAngle),
                   FIELD(center), FIELD(plusAngle), FIELD(finalAngle), OPEN_TO_CONTENT);

static Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }

// 0 in front of the object, positive on its right.
float MCTRotateAround::AngleOf(Vec3 way) const {
    const Transform& pivot = center ? *center : *transform;
    const float angle = AngleBetween(Flat(pivot.Forward()), Flat(way));
    return AngleBetween(Flat(pivot.Right()), Flat(way)) > 90 ? -angle : angle;
}

// Where only one side is limited, nobody gets to the other side of that limit from behind.
float MCTRotateAround::AllowedTurn(float angle, float turn) const {
    // With limits of -30 and 30, a turn of 10 at 25 is cut to 30 - 25 = 5. With -180 and 30, a
    // turn of -20 at -170 gives 0, as it would come out beyond the right limit.
    const bool leftIsOpen = minXAngle <= -180, rightIsOpen = maxXAngle >= 180;
    if (angle + turn < minXAngle) return !leftIsOpen ? minXAngle - angle : rightIsOpen ? turn : 0;
    if (angle + turn > maxXAngle) return !rightIsOpen ? maxXAngle - angle : leftIsOpen ? turn : 0;
    return turn;
}

void MCTRotateAround::Rotate(Vec3 delta, MCam* cam, bool snap) {
    if (!IsEnabled()) return;
    Transform* pivot = center ? center.Get() : transform;
    Transform& rig = *cam->transform;
    const Vec3 middle = pivot->Position(), way = rig.Position() - middle;
    const float angle = AngleOf(way), away = Length(Flat(way));

    plusAngle = AllowedTurn(angle, delta.x * scale);
    finalAngle = angle + delta.x * scale;
    rig.TurnAround(middle, kUp, plusAngle);

    float rise = delta.y * scale;
    if (away > 0) {
        // The sideways turn above changes neither way.y nor away, so the values taken before it
        // still hold.
        const float height = std::atan(way.y / away) * kDegrees;
        if (height + rise > maxYAngle) {
            rise = maxYAngle - height;
        } else if (height + rise < minYAngle) {
            rise = minYAngle - height;
        }
    }
    rig.TurnAround(middle, rig.Right(), rise);
    if (lookAt) cam->LookAt(pivot->object, !snap);
}
