/*
 * Places and widens an object between two others by their local x, which fits only where all three
 * share a parent's space.
 */
#include "lesson_scene/objects/stretched_between.h"

#include <cmath>

REGISTER_COMPONENT(StretchedBetween, FIELD(from), FIELD(to), OPEN_TO_CONTENT);

void StretchedBetween::Stretch() {
    if (!from || !to) return;
    // Neighbours at 2 and 6 give x 4 and a scale of 4, in either order.
    const float left = from->LocalPosition().x, right = to->LocalPosition().x;
    const Vec3 place = transform->LocalPosition(), scale = transform->LocalScale();
    transform->SetLocalPosition({(left + right) / 2, place.y, place.z});
    transform->SetLocalScale({std::abs(right - left), scale.y, scale.z});
}
