#pragma once
#include <vector>

#include "lesson_scene/objects/object_contracts.h"

// On a 3D object with several named views: lists them, and keeps one active.
class QelCameraViewSetup : public Component {
public:
    std::vector<Ref<IQel3DViewHandler>> myViewHandlers;
    Ref<IQel3DViewHandler> defaultView;  // the first that was active; chosen once

    void UpdateViewpointList();
};
