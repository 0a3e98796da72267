#pragma once
#include "engine/physics/collider.h"
#include "engine/ui/rect_transform.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// The camera above a flat map that stands across the z axis. The place under the pointer or the fingers stays there while
// the map is dragged or comes nearer.
class MapView : public Component {
public:
    Ref<Transform> focus;  // the place in the middle of the picture
    Vec2 corner{-10, -5};  // the lower left of the map; the upper right one lies opposite
    Vec2 oppositeCorner{10, 5};
    std::vector<Ref<RectTransform>> panels;  // over its lower edge: the map stays above those that are seen
    float nearest = 0.5f;  // distance of the camera

    void MakeSelectable(SceneObject* object);  // the camera keeps its place when it selects the object
    void ShowAll();  // on upright screens only as much as fills the room
    void FlyTo(Vec2 place, float distance);  // the place comes to the middle of the free room
    bool ComeNearer(Vec2 place);  // false: it can't
    void MoveBy(Vec2 way);
    std::optional<Vec2> PlaceAt(Vec2 pixel) const;
    float Farthest() const;  // from there the whole map is seen
    float UnitsAPixel() const;

    void OnStart() override;
    void OnLateUpdate() override;

private:
    void Grab();
    void Hold() { isHeld = true; }
    void Fly(float share);
    void Pinch();
    void FollowPointer();
    Rect Room() const;                 // pixels of the screen that nothing covers
    Rect Seen(float distance) const;   // what is in the room, as places around the one below the camera
    Vec2 Distances() const;            // from which the map is as wide as the room, and as high
    Vec3 FirstView() const;
    Vec3 InReach(Vec3 place) const;
    bool IsFree() const;  // nobody else has the camera

    Ref<MCam> rig;
    std::optional<Vec2> grabbed, hovered;  // places on the map
    bool isHeld = false;                   // in this frame
    float pinched = 0;                     // the camera's distance times that between two fingers
    bool showsAll = true;                  // also when the room changes
    bool wasFlying = false;
    float lastDistance = 0;
    Vec3 flightStart{0}, flightEnd{0};
};

// On what a map shows: where others turn around an object, the map moves.
class MapPan : public MCTRotate {
public:
    Ref<MapView> view;

    void RotateBy(Vec3 delta, MCam* cam) override;
};
