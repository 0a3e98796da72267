/*
 * Shifts its object by the marker's negated position in each late update.
 */
#include "simulations/science/kinematics/running_track.h"

REGISTER_COMPONENT(RunningTrack, FIELD(marker), ORDER(10), OPEN_TO_CONTENT);

void RunningTrack::OnLateUpdate() {
    if (marker) transform->Move(-marker->Position());
}
