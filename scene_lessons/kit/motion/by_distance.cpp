/*
 * Turns the distance between two objects into something visible. The base class measures it in
 * each update and calls Apply only when it has changed; the derived classes then set activity, an
 * animation's point, light, opacity or tiling, all but the first by way of Share. SizeByDistance
 * stands apart: it compares with the distance at its start and works late in the frame.
 */
#include "scene_lessons/kit/motion/by_distance.h"

#include <algorithm>

REGISTER_COMPONENT(ReactionToDistance, FIELD(obj1), FIELD(obj2), FIELD(maxDist), FIELD(minDist), FIELD(inverted), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlActiveBasedOnDistace, BASE(ReactionToDistance), FIELD(objects), FIELD(waitResetToChangeIfWentOutside),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlAnimationPointBasedOnDistance, BASE(ReactionToDistance), FIELD(animator), FIELD(animationName), FIELD(layer),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlLightIntensityBasedOnDistance, BASE(ReactionToDistance), FIELD(lights), FIELD(minIntensity),
                   FIELD(maxIntensity), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlOpacityBasedOnDistance, BASE(ReactionToDistance), FIELD(renderers), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlTexTillingBasedOnDistance, BASE(ReactionToDistance), FIELD(materialAnimators), FIELD(minXTile),
                   FIELD(maxXTile), FIELD(minYTile), FIELD(maxYTile), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SizeByDistance, FIELD(objectToResize), FIELD(toCompare), FIELD(active), FIELD(influenceFactor), OPEN_TO_CONTENT);

void ReactionToDistance::OnUpdate() {
    if (!obj1 || !obj2) return;
    const float distance = Distance(obj1->Position(), obj2->Position());
    // While the distance stays exactly the same nothing is applied, so a value that other code
    // sets meanwhile remains.
    if (std::exchange(lastDist, distance) != distance) Apply(distance);
}

// Scenes are tuned to what it gives between the two: it grows with the distance, and jumps at both ends.
float ReactionToDistance::Share(float distance, float whenNear) const {
    // With limits 2 and 10, a distance of 6 gives 6 / 8 = 0.75. Just above 2 it is about 0.25 and
    // just below 10 about 1.25, so callers can't count on a range of 0 to 1. Equal limits never
    // reach the division, as one of the two comparisons is met first.
    const float share = distance >= maxDist ? 0 : distance <= minDist ? whenNear : distance / (maxDist - minDist);
    return inverted ? 1 - share : share;
}

void ControlActiveBasedOnDistace::OnEnable() {
    ReactionToDistance::OnEnable();
    escapedLimits = false;
}

void ControlActiveBasedOnDistace::Apply(float distance) {
    const bool isBetween = IsBetween(distance);
    if (!isBetween) escapedLimits = true;
    // Once the distance has been outside, coming back changes nothing until the next enabling
    // clears escapedLimits. Being outside is still applied each time.
    if (isBetween && waitResetToChangeIfWentOutside && escapedLimits) return;
    for (const auto& each : std::vector(objects)) {
        // Active between the limits, or outside them when inverted.
        if (each) each->SetActive(isBetween != inverted);
    }
}

void ControlAnimationPointBasedOnDistance::OnEnable() {
    ReactionToDistance::OnEnable();
    if (!animator) animator = Get<Animator>();
}

void ControlAnimationPointBasedOnDistance::Apply(float distance) {
    // The share serves as the point in the animation, so moving the objects runs it forwards and
    // backwards.
    if (animator) animator->Play(animationName, layer, Share(distance, 1));
}

void ControlLightIntensityBasedOnDistance::Apply(float distance) {
    // With intensities 1 and 3 the light has 3 when near and 1 when far; inverted it has 0 when
    // near and 2 when far.
    const float least = inverted ? 0 : minIntensity;
    for (const auto& light : lights) {
        if (light) light->intensity = least + Share(distance, 1) * (maxIntensity - minIntensity);
    }
}

void ControlOpacityBasedOnDistance::Apply(float distance) {
    for (const auto& renderer : renderers) {
        Material* material = renderer ? renderer->OwnMaterial() : nullptr;
        if (material) material->SetColor(material->GetColor().WithAlpha(Share(distance, 1)));
    }
}

void ControlTexTillingBasedOnDistance::Apply(float distance) {
    // With 0 for near, both ends give the smallest tiling, or the largest when inverted.
    const float share = Share(distance, 0);
    for (const auto& each : materialAnimators) {
        if (!each) continue;
        each->xTiling = minXTile + share * (maxXTile - minXTile);
        each->yTiling = minYTile + share * (maxYTile - minYTile);
    }
}

// ---- size ----

float SizeByDistance::CalculateDistance() const {
    return objectToResize && toCompare ? Distance(objectToResize->Position(), toCompare->Position()) : 0;
}

void SizeByDistance::OnStart() {
    // The reference for all later sizes; it is taken once, so both objects should be in place by
    // now.
    startingDistance = CalculateDistance();
    if (objectToResize) startingSize = objectToResize->LocalScale();
}

void SizeByDistance::OnLateUpdate() {
    if (!active || !objectToResize || !toCompare) return;
    // Counted from the starting size, so nothing adds up over the frames. From a start at 10 with
    // a factor of 0.25, a distance of 8 gives 1.5 times the size, and one of 15 gives -0.25, which
    // is held at 0.
    const float growth = (startingDistance - CalculateDistance()) * influenceFactor;
    objectToResize->SetLocalScale(startingSize * std::max(1 + growth, 0.f));  // below 0 it would be turned inside out
}
