/*
 * Makes a camera rig select a step's target, jumping to a start position first if asked. Where
 * neither centre nor snapTo is set, the target's own viewpoint supplies them.
 */
#include "scene_lessons/steps/camera_target.h"

#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/camera_input/rig/default_target.h"
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/interface/object_menus/object_menu.h"

REGISTER_COMPONENT(SSSetCameraTarget, BASE(StepSetupObj), FIELD(target), FIELD(targetCam), FIELD(snapTo), FIELD(centre),
                   FIELD(instantMove), FIELD(snapEvenIfAlreadySelected), METHOD(ReadObject), OPEN_TO_CONTENT);

void SSSetCameraTarget::ReadObject() {
    const auto* viewpoint = target ? target->Get<MCTGDefault>() : nullptr;
    if (!viewpoint) return;
    if (viewpoint->center) centre = viewpoint->center->object;
    snapTo = viewpoint->cameraPosition;
}

static void Jump(MCam& rig, Transform* place, SceneObject* centre) {
    // A locked rig is unlocked for the move and locked again afterwards; one that was free stays
    // free.
    const bool wasLocked = rig.IsLocked();
    rig.ForceUnlock();
    rig.MoveTo(place, false);
    rig.LookAt(centre, false);
    if (wasLocked) rig.LockInteraction();
}

void SSSetCameraTarget::EnterStep() {
    LessonInterface::Get().EndAnnotationEditing();
    // What is found stays in the fields, so the next entry does not look again.
    if (!centre && !snapTo) ReadObject();
    MCam* rig = MCam::GetInstance(targetCam);
    if (!rig || !target) return;
    if (rig->GetSelectedTargetObject() == target.Get() && !snapEvenIfAlreadySelected) {
        if (auto* menus = target->Get<MOMenuManager>()) menus->Selected(rig);  // the learner may have closed them
        return;
    }
    rig->UnSelect();
    if (!centre) centre = target;
    // Without snapTo there is no place to jump to, and instantMove has no effect.
    if (instantMove && snapTo) Jump(*rig, snapTo, centre);
    rig->Select(target);
}
