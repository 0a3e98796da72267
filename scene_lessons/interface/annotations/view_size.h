#pragma once
#include "engine/ui/rect_transform.h"

// In the scene, units that look as large as those of the interface can be read and hit on every screen.

// Makes a part as large as the camera's picture is so far in front of it, with such units.
void CoverView(RectTransform& part, float depth);

// Keeps such units wherever the camera goes.
class LargeAsInterface : public Component {
public:
    using Place = RectTransform;

    void OnLateUpdate() override;
};
