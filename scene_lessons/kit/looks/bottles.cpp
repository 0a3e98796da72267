/*
 * Passes a liquid from the full bottle to a clicked one by playing their timelines. A click starts
 * the full bottle's timeline and makes the other the target; OnUpdate then watches the pouring
 * bottle, starts the target when the liquid arrives and swaps the roles at the end. While there is
 * a target, further clicks are ignored.
 */
#include "scene_lessons/kit/looks/bottles.h"

REGISTER_COMPONENT(Bottle, FIELD(animatorControl), FIELD(manager), FIELD(centre), FIELD(offset), FIELD(waterTop), METHOD(WasClicked),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(BottleManager, FIELD(bottles), FIELD(startFilledBottle), FIELD(targetTransform), FIELD(waterTop),
                   FIELD(arrivalTime), FIELD(endTime), FIELD(emptyTime), FIELD(fullTime), METHOD(Initialize), METHOD(Reset),
                   OPEN_TO_CONTENT);

void Bottle::OnStart() {
    if (!manager) Destroy();
}

AnimatorControl* Bottle::Timeline() {
    if (!animatorControl) animatorControl = AnimatorControl::FindControler(transform);
    return animatorControl;
}

void Bottle::WasClicked(Vec2) {
    if (manager) manager->BottleClicked(this);
}

static void PlayFrom(Bottle* bottle, float share, bool rests = false) {
    AnimatorControl* timeline = bottle ? bottle->Timeline() : nullptr;
    if (!timeline) return;
    timeline->PlayAnimationAtNormalizedTime(share);
    if (rests) timeline->DelayedPause();
}

void BottleManager::Initialize() {
    filling = false;
    targetBottle = nullptr;
    filledBottle = startFilledBottle;
    for (const auto& bottle : bottles) {
        if (bottle != filledBottle) PlayFrom(bottle, emptyTime, true);
    }
    PlayFrom(filledBottle, fullTime, true);
}

void BottleManager::BottleClicked(Bottle* bottle) {
    if (!bottle || !filledBottle || targetBottle || filledBottle.Get() == bottle) return;
    PlayFrom(filledBottle, 0);
    targetBottle = bottle;
    if (targetTransform && bottle->centre && filledBottle->centre) {
        const SceneObject* place = bottle->object->Parent();
        // With centres at x 5 (clicked) and 2 (full), the clicked bottle's parent at 1 and an
        // offset of 0.5, the target stands at 5 - 2 + 1 + 0.5 = 4.5.
        targetTransform->SetPosition(bottle->centre->Position() - filledBottle->centre->Position() +
                                     (place ? place->transform->Position() : Vec3(0)) + filledBottle->offset);
    }
    if (waterTop) waterTop->target = bottle->waterTop;
}

void BottleManager::OnUpdate() {
    if (!targetBottle || !filledBottle || !filledBottle->Timeline()) return;
    const float share = filledBottle->Timeline()->GetNormalizedTime();
    if (!filling && share >= arrivalTime) {
        PlayFrom(targetBottle, emptyTime);
        // Without this flag the target would be sent back to emptyTime in every frame.
        filling = true;
    } else if (filling && share >= endTime) {
        // By default endTime lies just below emptyTime, so a pour that stops where the bottle
        // looks empty still gets here.
        filledBottle = targetBottle;
        targetBottle = nullptr;
        filling = false;
    }
}
