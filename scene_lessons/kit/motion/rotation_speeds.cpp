/*
 * Before each step the speed is chosen anew from the current angle: the starting one, or that of
 * the last interval in the list that holds the angle.
 */
#include "scene_lessons/kit/motion/rotation_speeds.h"

REGISTER_RECORD(RotateConstantlyControl::AngleInterval, FIELD(minAngle), FIELD(maxAngle), FIELD(speed), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RotateConstantlyControl, BASE(RotateConstantly), FIELD(intervals), OPEN_TO_CONTENT);

void RotateConstantlyControl::OnUpdate() {
    degreesPerSecond = startSpeed;
    for (const AngleInterval& each : intervals) {
        if (currAngle >= each.minAngle && currAngle <= each.maxAngle) degreesPerSecond = each.speed;
    }
    AdvanceRotation();
}
