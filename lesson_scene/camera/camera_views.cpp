/*
 * Lists the view handlers below the object, inactive ones too. While no default is chosen, the
 * first active one becomes it, and later active ones are switched off.
 */
#include "lesson_scene/camera/camera_views.h"

REGISTER_COMPONENT(QelCameraViewSetup, OPEN_TO_CONTENT);

void QelCameraViewSetup::UpdateViewpointList() {
    myViewHandlers.clear();
    for (IQel3DViewHandler* view : object->GetAllBelowWithInactive<IQel3DViewHandler>()) myViewHandlers.push_back(view);
    for (const auto& view : myViewHandlers) {
        if (!view->GetGO()->IsActive()) continue;
        if (defaultView) {
            view->GetGO()->SetActive(false);
        } else {
            defaultView = view;
        }
    }
}
