/*
 * Registers both components and ties WasClicked to a short click when the second is created.
 */
#include "scene_lessons/camera_input/pointer/interactivity_handler.h"

REGISTER_COMPONENT(QelInteractivityHandler, ORDER(-100));
REGISTER_COMPONENT(HandleClickExecuteSceneAction, FIELD(onClickEvent), FIELD(targetCollider));

void HandleClickExecuteSceneAction::OnCreate() {
    if (!targetCollider) targetCollider = Get<Collider>();
    // An empty collider would mean anywhere in the view, so without one nothing is registered.
    if (targetCollider) QelInteractivityHandler::ShortClick({this, &HandleClickExecuteSceneAction::WasClicked}, targetCollider);
}
