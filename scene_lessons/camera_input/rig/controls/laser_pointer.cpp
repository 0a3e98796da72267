/*
 * Moves a mark to wherever the learner presses and switches it on and off. While it is on, each
 * update with a press locks the rig anew, so the camera is free again soon after the release.
 */
#include "scene_lessons/camera_input/rig/controls/laser_pointer.h"

#include "engine/platform/input.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_COMPONENT(LaserPointerDock, FIELD(laser), FIELD(laserIndicator), METHOD(ToggleActive), OPEN_TO_CONTENT);

void LaserPointerDock::OnStart() {
    myAnimator = Get<Animator>();
    ShowState();
}

void LaserPointerDock::ToggleActive() {
    isActive = !isActive;
    ShowState();
}

void LaserPointerDock::ShowState() {
    if (laser) laser->object->SetActive(isActive);
    if (laserIndicator) laserIndicator->SetColor(isActive ? Color{0.5f, 0.5f, 0.5f, 1} : Color{1, 0, 0, 1});
    if (myAnimator) myAnimator->SetBool("active", isActive);
}

void LaserPointerDock::OnUpdate() {
    for (const Touch& touch : Input().touches) {
        // The first finger still down decides; the mouse is asked only when there is none.
        if (!touch.released) return Follow(touch.position);
    }
    if (Input().mouse.left.held) Follow(Input().mouse.position);
    if (myAnimator && myAnimator->GetBool("annotation") != AnnotationEditing::editing) {
        myAnimator->SetBool("annotation", AnnotationEditing::editing);
    }
}

void LaserPointerDock::Follow(Vec2 pointer) {
    // The mark follows while hidden, too, so it is already at the latest press when it is switched
    // on.
    if (laser) laser->SetPosition(Vec3(pointer, 0));
    MCam* rig = MCam::GetInstance();
    if (isActive && rig) rig->LockInteraction();
}
