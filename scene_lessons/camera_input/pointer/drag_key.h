#pragma once
#include <string>

#include "scene_lessons/camera_input/pointer/drag_before_camera.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"
#include "scene_lessons/camera_input/pointer/layer_changer.h"
#include "scene_lessons/camera_input/pointer/mover.h"

class Exp_DragReceiver;

// What a piece of a laboratory says of itself.
class Exp_Component {
public:
    virtual ~Exp_Component() = default;
    virtual std::string Id() const = 0;
    virtual void SetId(const std::string& id) = 0;
    virtual std::string SubId() const = 0;
    virtual void SetSubId(const std::string& subId) = 0;
    virtual float Value() const = 0;
    virtual void SetValue(float value) = 0;
    virtual float SubValue() const = 0;
    virtual void SetSubValue(float subValue) = 0;
    virtual bool IsConnected() const = 0;
    virtual void SetConnected(bool connected) = 0;
};

// A piece that is dragged to receivers. Let go over one that takes it, it glides there; elsewhere it glides home. Its object
// hears "WasPickedUp", "KeyRemoved", "WasReleased", "ConnectedToReceiver", "ReturningToLastReceiver" and "ReturningKey".
class Exp_DragKey : public Component, public Exp_Component {
public:
    std::string keytag = "Key";  // what receivers ask for
    Ref<Mover> pickupMover;      // there and back with the piece
    std::string keyId, keyDetails;
    float keyValue = 0, keySubValue = 0;
    bool persistReceiver = false;  // let go anywhere else, it returns to the last one
    bool resetKeyPosition = true;  // sits under the pointer while it is dragged
    inline static float moveTime = 0.25f;  // seconds that every piece glides

    void Initialize();
    void SetInitialPositionNow();  // its home is here
    void SetLastReceiver(Exp_DragReceiver* receiver) { lastReceiver = receiver; }
    Exp_DragReceiver* GetLastReceiver() const { return lastReceiver; }
    Exp_DragReceiver* ThisReceiver() const { return currReceiver; }
    void SetReceiver(Exp_DragReceiver* receiver);
    bool Connected() const;

    void WasDragged();
    void DragEnd(Vec2 pos);
    void Pickup();
    void Pop();     // home, from wherever it is
    void Return();
    void MoveTo(Vec3 targetPos, bool returnParent);
    Exp_DragReceiver* CheckHit(Vec2 pos);
    void GoToReceiver(Exp_DragReceiver* receiver);
    void EnableInterface() { SwitchCollider(true); }
    void DisableInterface() { SwitchCollider(false); }
    void SetValue(const std::string& number);  // one that can't be read changes nothing

    std::string Id() const override { return keyId; }
    void SetId(const std::string& id) override { keyId = id; }
    std::string SubId() const override { return keyDetails; }
    void SetSubId(const std::string& subId) override { keyDetails = subId; }
    float Value() const override { return keyValue; }
    void SetValue(float value) override { keyValue = value; }
    float SubValue() const override { return keySubValue; }
    void SetSubValue(float subValue) override { keySubValue = subValue; }
    bool IsConnected() const override { return Connected(); }
    void SetConnected(bool) override {}

    virtual void PickedUp() { PlayPickup(false); }
    virtual void WasRemoved() { PlayPickup(true); }
    virtual void WasConnected() { PlayPickup(true); }

    void OnStart() override { Initialize(); }
    void OnDestroy() override;

private:
    void PlayPickup(bool backwards);
    void SwitchCollider(bool on);
    bool Offer(Exp_DragReceiver* receiver);

    Ref<SceneObject> originalParent;
    Vec3 originalPosition{0}, originalScale{1};
    Quat originalRotation = kNoRotation;
    Ref<Mover> mover;
    Ref<Transform> startMoverPos, endMoverPos;
    Ref<DragByCollider> dbc;
    Ref<Exp_DragReceiver> currReceiver, lastReceiver;
    bool dragging = false, initialized = false;
};
