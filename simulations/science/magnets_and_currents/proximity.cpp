/*
 * Turns the distance between two transforms into an amount from 0 to 1 and hands it to the derived
 * class in each frame.
 */
#include "simulations/science/magnets_and_currents/proximity.h"

void AproxProp::OnStart() {
    if (!target2) return Destroy();
    if (!target1) target1 = transform;
    if (maxDist == minDist) maxDist = Distance(target1->Position(), target2->Position());
}

float AproxProp::Amount() const {
    const float distance = Distance(target1->Position(), target2->Position());
    if (distance > maxDist) return 0;
    // The second condition also keeps the division below from a span of 0.
    if (distance < minDist || maxDist <= minDist) return 1;
    return 1 - (distance - minDist) / (maxDist - minDist);
}

void AproxProp::OnUpdate() {
    if (target1 && target2) SetPosition(Amount());
}
