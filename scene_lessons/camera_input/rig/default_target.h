#pragma once
#include "engine/physics/collider.h"
#include "scene_lessons/basics/interactive_tip.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Makes an object one that a click selects: the camera goes to its viewpoint, keeps its distance, and turns around it.
class MCTGDefault : public Component, public IInteractiveTip {
public:
    // The learner may move the centre inside a box.
    struct CenterMoveParam {
        Ref<Collider> cameraLimits;         // none: the centre stays
        Ref<SceneObject> cameraLimitRoot;   // whose size the box gets in SetupBounds; none: the own object
        float sensitivity = 1;
        float scale = 1;
        int targetButton = 1;
        bool planar = false, linear = false;
        bool IgnoreRaycasts = false;        // clicks go through the box
    };

    float minDist = 2, maxDist = 10;
    bool lookScale = false;               // the range grows with the object's size
    bool normalizeScaleTransforms = false;
    float moveTime = 1;
    float lookProportion = 1;             // above 1: it begins to look there slowly
    float minY = -75, maxY = 75;          // degrees of the way around it
    float minX = -180, maxX = 180;        // -180 and 180: all the way round
    Ref<Transform> cameraPosition;        // none: the camera stays where it is
    Ref<Transform> center;                // none: the object itself
    Ref<Collider> targetCollider;         // none: the object's
    Ref<SceneObject> parentSelectable;    // selected by a click on what is selected already
    bool shouldShowBlinker = false;       // is a tip that blinks
    Ref<SceneObject> blinker;
    float blinkSize = 1;
    float blinkTime = 2;
    CenterMoveParam centerMove;

    void Setup();
    float MinDist() const { return minDist * SizeFactor(); }
    float MaxDist() const { return maxDist * SizeFactor(); }
    void SelectSelf();
    void RegisterBlinker();
    Routine Blink();

    // ---- for authors ----
    void CreateAnchor();
    void SetupBounds();

    // ---- tip ----
    TipType GetTipType() const override { return TipType::SELECTABLE; }
    void Show() override;
    void Hide() override;
    bool IsShowable() const override { return object->IsActive() && (!targetCollider || targetCollider->IsEnabled()); }

    void OnCreate() override { Setup(); }

private:
    float SizeFactor() const;
    void SetUpBehaviours();
    void SetUpCentre();
    SceneObject* MakeBlinker();

    Ref<Transform> usedCameraPosition, usedCenter;  // by the configuration before
};
