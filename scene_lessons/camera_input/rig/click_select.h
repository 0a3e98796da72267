#pragma once
#include "engine/physics/collider.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

class MCTGDefault;

// A click on its collider makes a camera rig select the object.
class MCAClickSelect : public Component {
public:
    std::string targetCam;          // the rig's id; empty: the first one
    Ref<Collider> targetCollider;   // none: the object's
    Ref<Transform> center;          // what to look at; none: the object
    bool lookAt = false;
    int button = 0;
    Ref<SceneObject> parentSelectable;  // selected by a click on what is selected already

    void DoSelect();
    void GetColliderInChildren();
    void ListenTo(Collider* collider);  // instead of the former one

    void OnStart() override;

private:
    static constexpr float doubleClickTime = 0.5f;
    double lastClickTime = -doubleClickTime;
    ScreenInput::Handler clicks;
};

// The same for several colliders.
class MCAClickSelectWithMultiple : public Component {
public:
    std::string targetCam;
    std::vector<Ref<Collider>> targetColliders;  // none: all on the object and below
    Ref<Transform> center;
    bool lookAt = false;
    int button = 0;

    void DoSelect();
    void GetColliderInChildren();
    void OnStart() override;
};

// A click on its collider counts as one on another object.
class MCAClickSelectAnotherObject : public Component {
public:
    Ref<Collider> targetCollider;
    Ref<MCTGDefault> objectMCTGDefault;
    Ref<MCAClickSelect> objectMCAClickSelect;

    void DoSelectTheOtherObject();
    void GetColliderInChildren();
    void OnStart() override;
};

class MCAClickActivateAnotherObject : public Component {
public:
    Ref<Collider> targetCollider;
    Ref<SceneObject> targetSceneObject;

    void DoActivateTheOtherObject();
    void GetColliderInChildren();
    void OnStart() override;
};
