/*
 * Fits the camera's picture beside the side panel and lifts it over wide panels.
 * MCamViewportControl works out both late in the frame and hands size and position, as fractions
 * of the screen, to MCSViewPort, which sets them on up to two rigs' cameras. LookAtMCam just takes
 * a rig as its target.
 */
#include "scene_lessons/camera_input/rig/controls/viewport_control.h"

#include <algorithm>
#include <cmath>

#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/camera_input/rig/controls/tablet_workaround.h"
#include "scene_lessons/framework/lesson_interface.h"

REGISTER_COMPONENT(MCSViewPort, FIELD(targetCam), FIELD(subCamera), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCamViewportControl, FIELD(targetCamera), FIELD(panels), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LookAtMCam, BASE(LookAtTarget), FIELD(camId), OPEN_TO_CONTENT);

void MCSViewPort::OnStart() {
    if (!targetCam) targetCam = Get<MCam>();
}

void MCSViewPort::SetProp(Vec2 size, Vec2 position) {
    // SetProp may be called before OnStart has found the rig.
    if (!targetCam) targetCam = Get<MCam>();
    if (!targetCam || T110Hacker::ShouldBlockCameraRect()) return;
    for (MCam* rig : {targetCam.Get(), subCamera.Get()}) {
        if (rig && rig->targetCamera) rig->targetCamera->viewport = Rect::FromSize(position, size);
    }
}

void MCamViewportControl::OnStart() {
    MCam* rig = MCam::GetInstance();
    if (!targetCamera && rig) targetCamera = rig->object->GetOrAdd<MCSViewPort>();
}

float MCamViewportControl::HeightOfPanels() const {
    const Vec2 screen(ScreenSize());
    float low = screen.y, high = 0;
    for (const auto& panel : panels) {
        const Rect rect = panel && panel->object->IsActive() ? panel->WorldRect() : Rect();
        // Also drops missing and inactive panels, whose empty rectangle has no width.
        if (rect.Size().x < screen.x / 2) continue;
        low = std::min(low, rect.min.y);
        high = std::max(high, rect.max.y);
    }
    return low < high ? (high - low) / screen.y : 0;
}

void MCamViewportControl::OnLateUpdate() {
    // Half the height centres the picture in what is left: over a panel of 0.2 the free part's
    // middle is 0.6, that of a picture lifted by 0.1.
    const float covered = Clamp01(LessonInterface::Get().SidePanelShare()), wantedLift = HeightOfPanels() / 2;
    const bool isVertical = InterfaceInitializer::IsVertical();
    if (!targetCamera || (covered == lastProp && isVertical == wasVertical && lift == wantedLift)) return;
    // The last step jumps to the exact value, so that the comparison above can end the updates.
    lift = std::abs(wantedLift - lift) < 0.002f ? wantedLift : Blend(lift, wantedLift, FrameTime() * 8);
    lastProp = covered;
    wasVertical = isVertical;
    const Vec2 along = isVertical ? Vec2(0, 1) : Vec2(1, 0);
    // The lift shifts the picture without shrinking it.
    targetCamera->SetProp(Vec2(1) - along * covered, along * covered + Vec2(0, lift));
}

void LookAtMCam::OnCreate() {
    const MCam* rig = MCam::GetInstance(camId);
    if (!rig) rig = MCam::GetInstance();
    if (rig) target = rig->object;
}
