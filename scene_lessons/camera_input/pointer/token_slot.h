#pragma once
#include "engine/physics/collider.h"
#include "scene_lessons/camera_input/pointer/token_group.h"

// Something in the scene that can take tokens.
class OMSlot : public Component {
public:
    Ref<OMUIGroup> group;  // none: that of the group which lists it

    virtual void Receive(OMUIToken* token) = 0;
    virtual void DoReset() = 0;
    virtual void DoSelect() = 0;  // clicked while no token is selected

    void OnCreate() override;
};

// Takes the token of its own id, or any one where the answer is confirmed later.
class OMSlotQuiz : public OMSlot {
public:
    std::string idToReceive;      // empty: its object's name
    Ref<SceneObject> slotObject;  // where a token's thing goes; none: its own object
    bool needConfirmation = false;

    void Receive(OMUIToken* token) override;
    void DoReset() override;
    void DoSelect() override {}
    bool Confirmed();  // a wrong token goes back
    void Confirm() { Confirmed(); }
    OMUIToken* TokenOn() const { return tokenOn; }

    void OnStart() override { Resolve(); }

private:
    void Resolve();

    Ref<OMUIToken> tokenOn;
    Vec3 startPos{0};  // of the token's thing, before it came here
};

// A thing in the scene that stands for a token of the menu.
class OMWorldToken : public Component {
public:
    Ref<SceneObject> tokenObj;  // what goes onto slots; none: its own object
    Ref<OMUIToken> uiToken;
    Ref<SceneObject> highlight;

    void Highlight() { Show(true); }
    void UnHighlight() { Show(false); }

    void OnCreate() override;

private:
    void Show(bool highlighted);
};

// Clicks and drags of the slot or thing that it is on.
class OMClickSelect : public Component {
public:
    Ref<Collider> targetCollider;
    Ref<OMWorldToken> token;
    Ref<OMSlot> slot;
    Ref<OMUIGroup> group;

    void DoSelect();
    void ReleaseDrag();

    void OnStart() override;

private:
    OMUIGroup* Group();
};
