/*
 * Hides a caption when the camera is behind its anchor, and mirrors its parts when they would pass
 * the right edge of the screen. It hides by alpha and leaves the object active, so the update can
 * bring it back.
 */
#include "scene_lessons/interface/object_menus/caption.h"

#include <cmath>

#include "engine/render/camera.h"
#include "engine/ui/label.h"

REGISTER_COMPONENT(MOCaption, BASE(AnchorWorldScreen), FIELD(thing));

void MOCaption::OnStart() {
    AnchorWorldScreen::OnStart();
    group = object->GetOrAdd<CanvasGroup>();
    group->SetBlocksPointer(false);
    auto* label = object->GetBelowWithInactive<TextGraphic>();
    if (label && thing) label->SetText(thing->GetDisplayName());
    if (const SceneObject* part = object->Child("Name")) words = part->Get<RectTransform>();
    OnLateUpdate();  // it isn't seen elsewhere first
}

void MOCaption::OnLateUpdate() {
    if (!targetAnchor || !targetCamera || !group) return;
    const Vec3 way = targetCamera->transform->Position() - targetAnchor->transform->Position();
    group->SetAlpha(targetAnchor->IsActive() && Dot(way, targetAnchor->transform->Forward()) > 0 ? 1 : 0);
    AnchorWorldScreen::OnLateUpdate();
    if (!words) return;
    // With words at x 20, 180 wide and a scale of 1.5, the reach is 300 pixels, so a point at 1700
    // on a screen of 1920 turns left. The absolute value gives the same reach at x -20, which
    // keeps it from flipping back.
    const float reach = (std::abs(words->AnchoredPosition().x) + words->Width()) * CanvasScaleOf(*object);
    TurnTo(transform->Position().x + reach > float(ScreenSize().x));
}

void MOCaption::TurnTo(bool left) {
    if (std::exchange(isLeft, left) == left) return;
    for (SceneObject* part : object->Children()) {
        auto* box = part->Get<RectTransform>();
        const Vec2 place = box->AnchoredPosition();
        // Centred parts have no side to change; the others go from pivot 0 at x 20 to pivot 1 at x
        // -20.
        if (box->Pivot().x == 0.5f) continue;
        box->SetPivot({left ? 1 : 0, 0.5f});
        box->SetAnchoredPosition({-place.x, place.y});
    }
}
