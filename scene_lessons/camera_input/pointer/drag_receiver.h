#pragma once
#include <string>
#include <vector>

#include "scene_lessons/camera_input/pointer/drag_key.h"

// A place for pieces with certain tags. A piece glides to its first anchor, then to the second one. Its listeners hear
// "OnReceive", "OnReceiveEnd" and "BelongCheckFailed" with the piece, and "OnRemove".
class Exp_DragReceiver : public Component {
public:
    std::vector<std::string> targetTags;
    Ref<Transform> anchorStart, anchorEnd;  // none: itself
    float connectTime = 1;
    Ref<Mover> connectionMover;             // none: its own, from one anchor to the other
    Ref<Component> selfComponent;           // an Exp_Component that answers for the receiver instead of its piece
    bool canRemoveKey = true;               // once it has settled
    std::vector<Ref<Exp_DragReceiver>> linkReceivers;  // hold one piece together
    Ref<Exp_DragKey> currKey;

    void Initialize();
    void AddListener(SceneObject* listener);
    void RemoveListener(SceneObject* listener);
    void SendMessage(const MethodName& message, Exp_DragKey* key = nullptr);

    bool IsFree() const;
    virtual bool Belong(Exp_DragKey* key);
    bool GetKey(Exp_DragKey* key);  // false where it isn't taken
    void SetKey(Exp_DragKey* key);
    void RemoveKey() { RemoveKey(false); }
    void PopKey() { RemoveKey(true); }
    void RemoveKey(bool popKey);    // popped, it goes home
    void RemoveAllKeys();
    void SetCanReceive() { isEnabled = true; }
    void SetCannotReceive() { isEnabled = false; }
    void ActivateCollider();
    void DeactivateCollider();
    void OnMoverEnd(Mover* sender);
    bool AnimationEnded() const { return animationEnded; }
    virtual Exp_Component* GetExpComponent(const std::string& id);

    void OnStart() override { Initialize(); }

private:
    void Connect(Exp_DragKey* key);

    std::vector<Ref<SceneObject>> messageReceivers;
    bool initialized = false, animationEnded = false, isEnabled = true;
};
