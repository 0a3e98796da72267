#pragma once
#include <optional>

#include "engine/core/component.h"

class PeriodicTable;

// A place that the camera looks at from the front. Upright screens see it from its upper edge on. Phones see a part of it, as
// large as fingers need it, and dragging to the side goes along it.
class TableView : public Component {
public:
    Ref<Transform> eye;                     // where the camera stands
    Vec2 size{19.7f, 16};                   // what wide screens show at least; the same in all views of a scene
    float phoneWidth = 9.6f;                // what phones show
    float uprightTop = 2.6f;                // what the upper edge of the screen shows
    float uprightMiddle = 0, length = 19;   // of what there is to go along
    Ref<PeriodicTable> table;               // on phones it goes to the elements that stand out

    static bool IsUpright();
    inline static bool goesAlong = false;  // the table is too wide for the screen
    void Pan();
    float LowerEdge() const { return transform->Position().y - height / 2; }

    void OnStart() override;
    void OnLateUpdate() override;

private:
    void Arrange(float aspect);
    void LookAt(Vec3 place);
    float WithinReach(float x) const;
    void FindRaised();
    bool IsSeen() const;

    Vec3 place{0};                 // on wide screens
    float height = 0, seen = 0;    // of the picture, and its width
    std::optional<float> goal;     // goes there by itself
    int raised = 0;                // tells apart which elements stand out
    Vec2 arrangedFor{0};           // the shape of the picture, below 0 where it is upright, and its upper edge
};
