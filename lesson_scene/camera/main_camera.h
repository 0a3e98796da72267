#pragma once
#include <vector>

#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"

class QelCameraInteractionManager;

// The camera that shows a scene beside its interface. It keeps to the part of the screen that no panel covers, says
// whether the pointer is busy with the interface, and steps back for a 3D object's own camera.
class QelMainCameraManager : public Component {
public:
    struct CameraRectRestriction {
        Ref<Component> restrictor;
        Rect rect;  // where the 3D view may be drawn, in shares of the screen
    };

    static Ref<QelMainCameraManager> instance;

    // ---- without a manager in the scene these answer neutrally ----
    static Camera* GetMainCamera() { return instance ? instance->myCam.Get() : nullptr; }
    static QelCameraInteractionManager* GetCameraInteractionManager();  // made when first asked for
    static void SetCameraHandlerToExternal(bool dealExternally);
    static bool IsCameraLocked();  // the pointer works on the interface: camera controls leave it alone
    static void LockCameraForAMoment();
    static void AddViewportRestriction(Component* restrictor, Rect restriction);

    bool IsPositionOverLockingGUI(Vec2 pos) const;

    void OnCreate() override;
    void OnUpdate() override;

private:
    void ForgetIdleRestrictions();
    void RestrictViewport();
    void FitNarrowView();
    void UpdateLock();
    void LockByTouches();

    Ref<Camera> myCam;
    Ref<QelCameraInteractionManager> myInteractionManager;
    std::vector<CameraRectRestriction> viewPortRestrictions;
    bool refreshRestrictionsRequired = false;
    bool bigLock = false;  // a press that began over the interface
    int tempLockFrames = -1;
    float usualFieldOfView = 60;
    float shownAspect = 0;
};

// On a panel: keeps the 3D view to the larger free side of it.
class Qel3DCameraRestrictionSetter : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> blockedArea;  // none: its own rectangle

    void CalculateLimits();
    static Rect RectTransformInScreenSpace(const RectTransform& blocker);

    void OnEnable() override;
    void OnUpdate() override { CalculateLimits(); }

private:
    Rect lastBlock;
    Vec2 lastScreen{0};
};
