#pragma once
#include "engine/ui/rect_transform.h"

// On a layout with texts on two sides: where there is no room for both, on upright screens and in steps without 3D, the
// second side's texts follow those of the first.
class SecondColumn : public Component {
public:
    Ref<SceneObject> side;          // what goes away then
    Ref<RectTransform> texts, first;  // its column, and the one that takes it

    void OnEnable() override;
    void OnUpdate() override { Follow(); }

private:
    void Follow();

    struct Home {
        Ref<SceneObject> parent;
        Vec2 anchorMin, anchorMax, pivot, position, size;
        Vec4 padding;
    };
    std::optional<Home> home;  // while the texts are away from it
};
