/*
 * On one Android tablet model, keeps a camera switched off and renders it by hand at intervals.
 * OnStart sets up the repeated RenderCamera, which looks at panels and blockers and starts
 * DoTheRender. Other devices are left as they are.
 */
#include "scene_lessons/camera_input/rig/controls/tablet_workaround.h"

#include <algorithm>

#include "engine/platform/device.h"
#include "foundation/core/app_identity.h"

REGISTER_COMPONENT(T110Hacker, FIELD(problemCamera), FIELD(renderPanels), FIELD(blockers), FIELD(mainCam), METHOD(RenderCamera));

bool T110Hacker::ShouldUseBackgroundCameraHack() {
    return RunningPlatform() == Platform::Android && DeviceModel().find("T110") != std::string::npos;
}

bool T110Hacker::ShouldBlockCameraRect() {
    return ShouldUseBackgroundCameraHack() &&
           std::ranges::find(rectBlockedAppNames, GlobalSettings::rawAppName()) != rectBlockedAppNames.end();
}

void T110Hacker::OnStart() {
    if (!ShouldUseBackgroundCameraHack()) return;
    if (problemCamera) problemCamera->SetEnabled(false);
    CallRepeatedly("RenderCamera", 0.2f, repeatTime);
}

void T110Hacker::RenderCamera() {
    const auto isThere = [](const Ref<SceneObject>& each) { return each && each->IsActive(); };
    if (!ShouldUseBackgroundCameraHack() || !IsRunning()) return;
    if (std::ranges::any_of(renderPanels, isThere) && std::ranges::none_of(blockers, isThere)) StartRoutine(DoTheRender());
}

Routine T110Hacker::DoTheRender() {
    co_await NextFrame();
    const Ref<Camera> background = mainCam ? mainCam->GetBackgroundCamera() : nullptr;
    if (!background || !problemCamera) co_return;
    // Clearing depth alone leaves colours in place, so the background camera doesn't wipe what
    // problemCamera draws in this frame.
    const ClearMode usual = std::exchange(background->clear, ClearMode::Depth);
    problemCamera->Render();
    problemCamera->SetEnabled(false);
    co_await EndOfFrame();
    // The background camera may have been destroyed during the wait, hence the second check.
    if (background) background->clear = usual;
}
