#pragma once
#include "scene_lessons/camera_input/object_views/selectable_object.h"

// A label that is seen as long as the thing that it tells of is there. It keeps watching while it is hidden.
class AnnotationPlaque : public Component {
public:
    Ref<SelectableObject> anchor;
    bool showing = true;

    void Show() { SetShowing(true); }
    void Hide() { SetShowing(false); }

    void OnUpdate() override;

private:
    void SetShowing(bool show);
};
