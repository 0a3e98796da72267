/*
 * Hands the picture over to the author's free view and back. TakeOver first turns the present
 * camera position into orbit settings and then switches the view on, so that it starts from the
 * same place.
 */
#include "authoring/lesson_editor/editor_camera.h"

#include <cmath>

#include "engine/render/camera.h"
#include "lesson_scene/objects/object_contracts.h"

REGISTER_COMPONENT(EditorCamera);

Ref<EditorCamera> EditorCamera::instance;

static void LookLike(IQel3DViewHandler& view, const OrbitRig& shown, const Camera& camera) {
    const Vec3 centre = (shown.follow ? shown.follow.Get() : shown.transform)->Position();
    const Vec3 way = centre - camera.transform->Position();
    // The lower bound keeps the division below from dividing by zero when the camera sits on its
    // focus.
    const float distance = std::max(Length(way), 0.01f);
    constexpr float kSpread = 1.9f, kDegreesAcross = 144;  // from the lowest to the highest orbit
    view.SetViewFocusPosition(centre);
    view.SetViewIdealDistance(distance);
    view.SetVerticalSpread(kSpread * distance);
    view.SetInitialAngleX(std::atan2(way.x, way.z) * kDegrees);
    // A level camera gives 0.5. One 36 degrees above the focus looks down, so the result is 0.5 +
    // 36 / 144 = 0.75.
    view.SetInitialAngleY(Clamp01(0.5f - std::asin(Clamp(way.y / distance, -1, 1)) * kDegrees / kDegreesAcross));
}

void EditorCamera::TakeOver() {
    auto* view = object->GetBelowWithInactive<IQel3DViewHandler>();
    // A view that is already on keeps the angle the author has turned it to.
    if (!view || view->GetGO()->IsActive()) return;
    const OrbitRig* shown = OrbitRig::Driving();
    if (shown && Camera::Main()) LookLike(*view, *shown, *Camera::Main());
    view->GetGO()->SetActive(true);
}

void EditorCamera::Rest() {
    if (auto* view = object->GetBelowWithInactive<IQel3DViewHandler>()) view->GetGO()->SetActive(false);
}
