/*
 * Takes one try per call and, when none is left, enables the review's collider and plays its fade.
 */
#include "scene_lessons/kit/activities/review.h"

#include "engine/physics/collider.h"
#include "scene_lessons/basics/color_fade.h"

void UseTry(int& tries, Ref<Transform>& review) {
    if (--tries > 0 || !review) return;
    if (auto* collider = review->Get<Collider>()) collider->SetEnabled(true);
    if (auto* fade = review->Get<ColorFade>()) fade->Play();
    // Clears the caller's own reference, so later calls stop at the test above.
    review = nullptr;
}
