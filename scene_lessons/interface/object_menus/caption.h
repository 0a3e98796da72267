#pragma once
#include "engine/ui/canvas.h"
#include "foundation/widgets/rect_followers.h"
#include "scene_lessons/camera_input/object_views/display_name.h"

// The name of a thing, over the scene. It stays where the camera sees its anchor, and is seen from the side only that the
// anchor faces. What stands beside its point changes sides where the screen ends.
class MOCaption : public AnchorWorldScreen {
public:
    Ref<MODisplayName> thing;

    void OnStart() override;
    void OnLateUpdate() override;

private:
    void TurnTo(bool left);

    Ref<CanvasGroup> group;
    Ref<RectTransform> words;  // the part that reaches farthest
    bool isLeft = false;
};
