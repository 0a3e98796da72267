/*
 * Centres the box across its parent on the main camera's viewport, held the margin away from both
 * sides.
 */
#include "lesson_scene/camera/free_view.h"

#include <algorithm>

#include "lesson_scene/camera/main_camera.h"

REGISTER_COMPONENT(InTheMiddleOfTheView, FIELD(margin));

void InTheMiddleOfTheView::OnUpdate() {
    auto& box = *static_cast<RectTransform*>(transform);
    const RectTransform* screen = box.ParentRect();
    if (!screen) return;
    const Camera* camera = QelMainCameraManager::GetMainCamera();
    const float middle = (camera ? camera->viewport.Center().x : 0.5f) * screen->Width();
    const float half = box.Width() / 2 + margin;
    // On a parent too narrow for box and margins, the upper bound would fall below the lower one,
    // which std::clamp does not allow.
    const float most = std::max(half, screen->Width() - half);
    box.SetAnchoredPosition({std::clamp(middle, half, most) - screen->Width() / 2, box.AnchoredPosition().y});
}
