#pragma once
#include <string>
#include <vector>

#include "engine/render/line_renderer.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/camera_input/rig/camera_lock.h"

// The panel with the graphs of all runs of a lesson: seen while one of them uses it. The camera keeps still while the
// learner moves it.
class CinematicaGraphPlotter : public Component {
public:
    Ref<SceneObject> graphPlane;  // has "Dragger", "SpaceToggle", "SpeedToggle" and "AccelerationToggle" below it

    void Init();
    void RequestGraphPanel(const std::string& userID);
    void ReleaseGraphPanel(const std::string& userID);

    bool ShowSpace() const { return spaceToggle && spaceToggle->IsOn(); }
    bool ShowSpeed() const { return speedToggle && speedToggle->IsOn(); }
    bool ShowAcceleration() const { return accelerationToggle && accelerationToggle->IsOn(); }
    void SetShowSpace(bool show) { Set(spaceToggle, show); }
    void SetShowSpeed(bool show) { Set(speedToggle, show); }
    void SetShowAcceleration(bool show) { Set(accelerationToggle, show); }
    void ShowSpaceOnly();

    void OnDragStart();
    void OnDragEnd();

private:
    static void Set(const Ref<Toggle>& toggle, bool on) {
        if (toggle) toggle->SetOn(on);
    }

    Ref<MCALockCamera> camLocker;
    std::vector<std::string> currUsers;
    Ref<Toggle> spaceToggle, speedToggle, accelerationToggle;
};

// A straight line from one thing to another, such as the way that a runner has covered.
class CinematicaRunnerTrail : public Component {
public:
    std::shared_ptr<Material> lineMaterial;
    float lineSize = 0.05f;
    Ref<Transform> init, end;
    float maxDist = -1;             // above 0: no longer than that
    bool onlyPositiveDeltaX = true;  // not where it would lead to the left

    void OnStart() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    void Draw(Vec3 from, Vec3 to);

    Ref<LineRenderer> line;
    int cycle = 0;  // frames since it began: what it joins has to find its place first
};
