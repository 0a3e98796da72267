#pragma once
#include "engine/core/component.h"
#include "scene_lessons/camera_input/rig/controls/zoom_bar.h"

// The controls over a lesson's scene that the learner can wish for: zoom bar, laser pointer and navigation knob. Each is
// made when it is first needed. Upright screens have none.
class InterfaceInitializer : public Component {
public:
    bool userWantsZoom = true, userWantsLaser = false, userWantsController = false;

    static InterfaceInitializer* Instance();  // one per scene, made on first use
    static bool HasInstance() { return _instance; }
    static bool IsVertical();  // an upright screen

    void UserWantsZoom(bool wantsIt);
    void UserWantsLaser(bool wantsIt);
    void UserWantsController(bool wantsIt);
    bool UserWantsZoom() const { return userWantsZoom && !IsVertical(); }
    bool UserWantsLaser() const { return userWantsLaser && HasRoom(); }
    bool UserWantsController() const { return userWantsController && HasRoom(); }

    // ---- the zoom bar ----
    void AddZoomListener(const ZoomSliderHandler::ZoomCallback& callback);
    void RemoveZoomListener(const ZoomSliderHandler::ZoomCallback& callback);
    SceneObject* GetZoomBar() const { return zoomMenu; }
    float GetZoom() const { return zoomHandler ? zoomHandler->GetValue() : 1; }
    void SetZoom(float value, bool callback);
    void SetDeltaZoom(float value, bool callback);

    // ---- for scenes that build their own interface ----
    SceneObject* InitializeNavigationPanel();
    void CreateAnnotationMenu();
    Routine OpenHtmlPanel();

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    static bool HasRoom();
    void ShowControls();

    Ref<SceneObject> controllerMenu, laserMenu, zoomMenu;
    Ref<ZoomSliderHandler> zoomHandler;
    bool hadRoom = true;

    static Ref<InterfaceInitializer> _instance;
};
