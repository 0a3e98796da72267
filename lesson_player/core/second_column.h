#pragma once
#include "engine/ui/rect_transform.h"

// On a layout with texts in several places: where there is no room for them, on upright screens and in steps without 3D,
// the texts of one place follow those of the layout's panel.
class SecondColumn : public Component {
public:
    Ref<SceneObject> side;          // what goes away then; may be left out
    Ref<RectTransform> texts, first;  // what holds them, and the column that takes it

    bool HasJoined() const { return !homes.empty(); }

    void OnEnable() override;
    void OnUpdate() override { Follow(); }

private:
    // Where something stood before a layout placed it.
    struct Home {
        Ref<RectTransform> rectangle;
        Vec2 anchorMin, anchorMax, pivot, position, size;
    };

    void Follow();
    void Join();
    void Part();
    void Remember(RectTransform& rectangle);

    std::vector<Home> homes;  // while they are away: of the holder, then of what had a place of its own in it
    Ref<SceneObject> parent;
    Vec4 padding{0};
    bool wasColumn = false;
};
