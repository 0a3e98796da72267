#pragma once
#include "engine/physics/collider.h"
#include "scene_lessons/camera_input/object_views/highlight_contract.h"
#include "scene_lessons/camera_input/object_views/view_mode.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// What else happens when a camera rig selects an object, and ends when it leaves it.

class MCTHighlightOnSelect : public MCTargetBehaviour {
public:
    Ref<IMOHighlight> highlight;  // none: the one beside it
    Color targetColour{0, 0, 1, 1};

    int Priority() const override { return 1; }
    void Selected(MCam* cam) override;
    void Unselected(MCam* cam) override;
    void OnStart() override;
};

class MCTSelectActivate : public MCTargetBehaviour {
public:
    std::vector<Ref<SceneObject>> toActivate, toDeactivate;

    int Priority() const override { return 0; }
    void Selected(MCam* cam) override;
    void Unselected(MCam* cam) override;
};

class MCTSelectHideCollider : public MCTargetBehaviour {
public:
    Ref<Collider> colliderToHide;
    std::vector<Ref<Collider>> colliders;  // none at all: all on the object and below

    int Priority() const override { return 0; }
    void Selected(MCam*) override { Switch(false); }
    void Unselected(MCam*) override { Switch(true); }
    void OnStart() override { Collect(); }

private:
    void Collect();
    void Switch(bool on);
};

// The camera goes to a viewpoint.
class MCTSelectMoveTo : public MCTargetBehaviour {
public:
    Ref<Transform> targetTransform;
    Ref<Transform> lookAt;
    bool updateToCameraPos = false;  // the next time it goes to where it was left

    void Selected(MCam* rig) override;
    void Selected();  // again, for controls in a scene
    void Unselected(MCam* rig) override;
    void OnUpdate() override;

private:
    Ref<MCam> cam;
    bool updating = false;
};

// Sends messages.
class MCTSelectRelay : public MCTargetBehaviour {
public:
    struct ObjectMessage {
        Ref<SceneObject> obj;  // none: its own
        std::string message;
        bool broadcast = false;  // to everything below, too

        std::string ToString() const;
    };
    std::vector<ObjectMessage> onSelect, onUnselect;

    int Priority() const override { return 4; }
    void Selected(MCam*) override { SendAll(onSelect); }
    void Unselected(MCam*) override { SendAll(onUnselect); }
    void SendMessage(const ObjectMessage& toSend);

private:
    void SendAll(std::vector<ObjectMessage> messages);
};

// Goes to a step of the lesson, maybe in another scene.
class MCTSelectGoToScene : public MCTargetBehaviour {
public:
    std::string StepID;

    int Priority() const override { return 0; }
    void Selected(MCam* cam) override;
};

// Marks its object's view in the menu of views.
class MCTViewModeCallback : public MCTargetBehaviour {
public:
    Ref<IViewModeMenu> targetViewMode;

    int Priority() const override { return 4; }
    void Selected(MCam*) override {
        if (targetViewMode) targetViewMode->SetItem(object);
    }
};
