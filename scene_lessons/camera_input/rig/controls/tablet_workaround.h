#pragma once
#include "scene_lessons/camera_input/rig/default_rig.h"

// One tablet model draws wrongly where several cameras share the screen: there one of them draws now and then only.
class T110Hacker : public Component {
public:
    Ref<Camera> problemCamera;
    std::vector<Ref<SceneObject>> renderPanels;  // it draws while one of them is there
    std::vector<Ref<SceneObject>> blockers;      // and none of these
    Ref<MCSGDefault> mainCam;

    // Raw names of the apps that leave the cameras' rectangles alone on that tablet.
    static inline std::vector<std::string> rectBlockedAppNames;

    static bool ShouldUseBackgroundCameraHack();
    static bool ShouldBlockCameraRect();

    void RenderCamera();
    Routine DoTheRender();
    void OnStart() override;

private:
    static constexpr float repeatTime = 0.3f;
};
