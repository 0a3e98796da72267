#pragma once
#include "engine/physics/collider.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/framework/persistence.h"

// Dragging moves what the camera turns around, and the camera with it: the scene follows the finger, inside a box.
class MCAMoveCentre : public MCTargetBehaviour, public ZorSerial {
public:
    struct MCAMoveCentreSS {
        Vec3 originalCentre{0};  // local
        Vec3 currentCentre{0};   // in the world
    };

    Ref<Collider> limitBox;  // none: anywhere
    Ref<Transform> targetCentre;
    float scale = 1;
    int targetButton = 1;
    float timeout = 0;  // seconds after a selection that it waits
    bool resetOnSelect = true;
    Vec3 originalCentre{0};

    int Priority() const override { return 0; }
    void Selected(MCam* cam) override;
    void Unselected(MCam* cam) override;

    void Initialize();
    Vec3 OriginalCentre() const { return originalCentre; }
    void Restore();
    void RestoreIfNeeded();
    void MoveCentre();
    Vec3 CheckBounds(Vec3 position) const;
    void MoveBy(Vec3 delta);
    void MoveTo(Vec3 point);
    void SnapTo(Vec3 point);  // without the camera, and without limits

    std::string Serialize() override;
    void Restore(const std::string& serial) override;
    bool KeepOnSceneChange() override { return true; }

    void OnEnable() override;
    void OnStart() override { Initialize(); }

private:
    bool MayMove() const;
    Vec3 SlideAlongWalls(Vec3 position) const;

    static constexpr float scaleMult = -0.01f;
    static constexpr int maxIterations = 10;
    Ref<MCam> mcam;
    float startTime = 0;
    bool initialized = false;
};
