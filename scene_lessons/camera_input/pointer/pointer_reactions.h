#pragma once
#include <string>
#include <vector>

#include "foundation/scene/pointer_messages.h"
#include "foundation/scene/pointer_notices.h"
#include "scene_lessons/basics/color_fade.h"
#include "scene_lessons/framework/lesson_manager.h"

// Small components that react to the messages of a DragByCollider, or to the pointer above their object.

// Sends one message for several of the pointer's, to those that draw something anew.
class DragByColliderForceUpdate : public Component {
public:
    std::string updateMessage = "ForceUpdate";
    std::vector<Ref<SceneObject>> objetos;
    bool wasClicked = true, wasDragged = true, holding = false, mouseUp = false, singleClick = true, dragEnd = true, alongPlane = false;

    void WasClicked() { SendIf(wasClicked); }
    void WasDragged() { SendIf(wasDragged); }
    void Holding() { SendIf(holding); }
    void MouseUp() { SendIf(mouseUp); }
    void SingleClick() { SendIf(singleClick); }
    void DragEnd() { SendIf(dragEnd); }
    void WasDraggedAlongPlane() { SendIf(alongPlane); }

private:
    void SendIf(bool wanted);
};

class ActivateWhileDragging : public Component {
public:
    std::vector<Ref<SceneObject>> toActivate, toDeactivate;

    void WasDragged() { Show(true); }
    void DragEnd() { Show(false); }

private:
    void Show(bool dragging);
};

class DeactivateWhenClicked : public Component {
public:
    std::vector<Ref<SceneObject>> objectList;
    bool enableOnEnable = true;

    void WasClicked();
    void OnEnable() override;
};

// A click is an action of the lesson's manager.
class OnClickCallUniqueManager : public Component {
public:
    std::string uniqueActionParameter;
    Ref<UniqueLessonManager> manager;  // the scene's own

    void SingleClick();
    void OnStart() override;
};

// Plays a colour fade while the pointer is above its object.
class MouseHighlight : public Component, public IHearsPointer {
public:
    Ref<ColorFade> toFade;  // none: the one beside it
    bool enabledHighlight = true;
    float disabledTime = 0;  // seconds until it works again

    void EnableHighlight() { enabledHighlight = true; }
    void DisableHighlight() { enabledHighlight = false; }
    void DisableFor(float seconds);

    void PointerOver(const ScenePointer&) override;
    void OnStart() override;
    void OnUpdate() override;
};
