#include "authoring/lesson_editor/editor_camera.h"

#include <cmath>

#include "engine/render/camera.h"
#include "lesson_scene/objects/object_contracts.h"

REGISTER_COMPONENT(EditorCamera);

Ref<EditorCamera> EditorCamera::instance;

static constexpr int kAboveAll = 100, kBelowAll = -1;

void EditorCamera::TakeOver() {
    auto* own = object->GetBelow<OrbitRig>();
    if (!own || std::exchange(isOn_, true)) return;
    const OrbitRig* shown = OrbitRig::Driving();
    if (shown && shown != own) LookLike(*shown);
    own->claim = kAboveAll;
}

void EditorCamera::Rest() {
    auto* own = object->GetBelow<OrbitRig>();
    if (!own || !std::exchange(isOn_, false)) return;
    own->claim = kBelowAll;
    if (auto* view = Get<IQel3DViewHandler>()) view->ResetViewToDefault();
}

void EditorCamera::LookLike(const OrbitRig& rig) {
    auto* view = Get<IQel3DViewHandler>();
    const Camera* camera = Camera::Main();
    if (!view || !camera) return;
    const Vec3 centre = (rig.follow ? rig.follow.Get() : rig.transform)->Position();
    const Vec3 way = centre - camera->transform->Position();
    const float distance = std::max(Length(way), 0.01f);
    constexpr float kSpread = 1.9f, kDegreesAcross = 144;  // from the lowest to the highest orbit
    view->SetViewFocusPosition(centre);
    view->SetViewIdealDistance(distance);
    view->SetVerticalSpread(kSpread * distance);
    view->SetInitialAngleX(std::atan2(way.x, way.z) * kDegrees);
    view->SetInitialAngleY(Clamp01(0.5f - std::asin(Clamp(way.y / distance, -1, 1)) * kDegrees / kDegreesAcross));
}
