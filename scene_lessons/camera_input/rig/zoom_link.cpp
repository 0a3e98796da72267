/*
 * Carries the camera's distance to the zoom bar and the bar's value back to the camera. Selecting
 * an object with a distance range fills in the limits and the centre and starts listening;
 * unselecting empties them, which makes CheckZoom and SetZoom return at once. In between, each
 * frame compares the positions of camera and centre with the last ones and passes a change on to
 * the bar. A second component copies another camera's viewport.
 */
#include "scene_lessons/camera_input/rig/zoom_link.h"

#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/camera_input/rig/controls/zoom_bar.h"
#include "scene_lessons/camera_input/rig/distance_range.h"

REGISTER_COMPONENT(MCAControlMove, FIELD(mcam), FIELD(minDist), FIELD(maxDist), METHOD(UpdateZoomRangeAsync), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCACopyOtherCameraRect, FIELD(guide), OPEN_TO_CONTENT);

Ref<MCAControlMove> MCAControlMove::instance;

void MCAControlMove::OnStart() {
    if (!mcam) mcam = MCam::GetInstance();
    if (!mcam) return;
    mcam->onSelect.Add(this, &MCAControlMove::Select);
    mcam->onUnselect.Add(this, &MCAControlMove::UnSelect);
    // Something may have been selected before the listeners were added.
    Select();
}

MCTControlDistance* MCAControlMove::Range() const {
    return mcam && mcam->targetObject ? mcam->targetObject->Get<MCTControlDistance>() : nullptr;
}

// The bar is there while it has something to do.
void MCAControlMove::Select() {
    const MCTControlDistance* range = Range();
    if (!range) return;
    minDist = range->MinDistRel();
    maxDist = range->MaxDistRel();
    centre = range->Pivot();
    InterfaceInitializer::Instance()->AddZoomListener({this, &MCAControlMove::SetZoom});
    CheckZoom();
}

void MCAControlMove::UnSelect() {
    minDist = maxDist = 0;
    centre = nullptr;
    if (InterfaceInitializer::HasInstance()) InterfaceInitializer::Instance()->RemoveZoomListener({this, &MCAControlMove::SetZoom});
}

void MCAControlMove::OnUpdate() {
    if (!mcam || !centre) return;
    if (!Near(mcam->transform->Position(), lastCamPos) || !Near(centre->Position(), lastCentre)) CheckZoom();
}

void MCAControlMove::CheckZoom() {
    if (!mcam || !centre) return;
    lastCamPos = mcam->transform->Position();
    lastCentre = centre->Position();
    const float distance = Distance(lastCamPos, lastCentre);
    // Distance doesn't change the size of an orthographic picture, so the size is set to match it.
    if (mcam->targetCamera) mcam->targetCamera->orthographicSize = distance;
    // With limits 2 and 10, a distance of 4 gives 1 - 2/8 = 0.75, which SetZoom turns back into 4.
    // Equal limits would divide by zero.
    if (maxDist > minDist) InterfaceInitializer::Instance()->SetZoom(1 - (distance - minDist) / (maxDist - minDist), false);
}

void MCAControlMove::SetZoom(float prop) {
    if (minDist >= maxDist || !mcam || !centre) return;
    const Vec3 way = Normalized(mcam->transform->Position() - centre->Position());
    const float distance = Blend(maxDist, minDist, prop);
    if (mcam->targetCamera) mcam->targetCamera->orthographicSize = distance;
    mcam->MoveTo(centre->Position() + way * distance, false);
}

void MCAControlMove::UpdateZoomRangeAsync() {
    const MCTControlDistance* range = Range();
    if (!range || !centre) return;
    const float distance = Distance(mcam->transform->Position(), centre->Position());
    // Strictly within the new limits the camera keeps the old ones; only on or beyond them does
    // the update go on.
    if (distance > range->MinDistRel() && distance < range->MaxDistRel()) return;
    // A positive waitTime means that a routine is counting already, so another call only winds it
    // back to 0.5.
    if (std::exchange(waitTime, defaultWaitTime) <= 0) StartRoutine(UpdateZoomRange());
}

Routine MCAControlMove::UpdateZoomRange() {
    while (waitTime >= 0) {
        // Ends on -1 instead of 0, since the loop would go round once more at 0.
        waitTime = waitTime > FrameTime() ? waitTime - FrameTime() : -1;
        co_await NextFrame();
    }
    const MCTControlDistance* range = Range();
    if (!range) co_return;  // left in the meantime
    minDist = range->MinDistRel();
    maxDist = range->MaxDistRel();
    if (ZoomSliderHandler::instance) ZoomSliderHandler::instance->Refresh();
}

void MCACopyOtherCameraRect::OnUpdate() {
    Camera* own = Get<Camera>();
    if (guide && own) own->viewport = guide->viewport;
}
