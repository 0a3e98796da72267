#pragma once
#include "engine/physics/simple_colliders.h"
#include "engine/render/orbit_rig.h"
#include "lesson_scene/objects/object_contracts.h"

// A named view of a lesson's 3D object: it turns what the learner does into input of the orbit rig beside or below it.
// Dragging orbits, the wheel and two fingers zoom by scaling the orbits, and where the view has a drag domain the right
// button or two fingers move its centre there. While the interface has the pointer it rests.
class FreelookCameraZoomPanAndInputMap : public Component, public IQel3DViewHandler {
public:
    enum DragDomainType { NONE, LINE, PLANE, BOX };

    Ref<OrbitRig> myFreelook;
    float xSpeedMultiplier = 0.02f, ySpeedMultiplier = 0.02f;  // input for each pixel on a screen of 1000
    float minScale = 0.5f, maxScale = 1.5f;                    // nearest and farthest
    float wheelSensibility = 0.1f;                             // change of the scale for a notch
    float pinchSensibility = 0.1f;                             // for a pixel, in a second
    float mobileExtraSensibility = 0.25f;                      // on turning and moving by touch
    float dragSensibility = 1;
    Ref<SceneObject> dragLimits;                               // with a box collider
    float minYRot = 0, maxYRot = 1;
    bool blockRefresh = false;                                 // keeps its framing from step to step
    Event<> onClickEvent;

    Orbits originalOrbits;
    float currScale = 1;
    DragDomainType dragType = NONE;
    Vec3 lineDragA{0}, lineDragB{0};
    float lineDragSize = 0;
    Ref<BoxCollider> volumeDragBox;

    void Initialize();  // once: at its start, or when it is first asked for something

    void ResetViewToDefault() override;
    SceneObject* GetGO() override { return object; }
    void SetViewFocusPosition(Vec3 focusPosition) override;
    SceneObject* GetFocusPointGO() override;
    void SetViewIdealDistance(float dist) override;
    void SetViewMinZoomMultiplier(float mult) override;
    void SetViewMaxZoomMultiplier(float mult) override;
    void SetVerticalSpread(float spread) override;
    void SetInitialAngleX(float initAngleX) override;
    void SetInitialAngleY(float initAngleY) override;
    void SetAngleLimitX(float angleLimitX) override;
    void SetAngleMinY(float angleMinY) override;
    void SetAngleMaxY(float angleMaxY) override;
    void SetOnClickEvent(Event<> event) override { onClickEvent = std::move(event); }
    Event<>* GetOnClickEvent() override { return &onClickEvent; }

    void OnStart() override { Initialize(); }
    void OnUpdate() override;
    void OnDisable() override;

private:
    bool IsReady();  // initialised, with a rig and a centre
    void ComputeDragZone(const BoxCollider& box);
    void SetScale(float scale);
    void Turn(Vec2 pixels);
    void ReadTouches();
    void ReadMouse();
    void Pan(Vec2 pixels, float sensibility);
    Vec3 InDragDomain(Vec3 position);
    void TakeMainCamera();

    float origXRot = 0, origYRot = 0;
    Vec3 origDragPos{0};  // from the centre's parent, so that it goes where the object goes
    bool initialized = false;
};
