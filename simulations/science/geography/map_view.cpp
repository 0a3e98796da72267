/*
 * Moves the camera over a flat map that it faces from negative z. Drags, the wheel, two fingers
 * and flights may change its position during a frame; OnLateUpdate then keeps the pointer's place,
 * brings the result within the map's limits and remembers it for the next frame. The limits follow
 * from the room that panels and bars leave free. While showsAll is set, the camera keeps to the
 * first view even when that room changes.
 */
#include "simulations/science/geography/map_view.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/events.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/camera_input/rig/distance_range.h"
#include "scene_lessons/interface/chrome/free_room.h"

REGISTER_COMPONENT(MapView, FIELD(focus), FIELD(corner), FIELD(oppositeCorner), FIELD(panels), FIELD(nearest), METHOD(ShowAll));
REGISTER_COMPONENT(MapPan, FIELD(view));

void MapView::OnStart() {
    rig = MCam::GetInstance();
    for (int button : {0, 1}) {  // one finger and two
        ScreenInput::DragStart({this, &MapView::Grab}, nullptr, button);
        ScreenInput::Drag({this, &MapView::Hold}, nullptr, button);
    }
}

void MapView::MakeSelectable(SceneObject* object) {
    auto* range = object->GetOrAdd<MCTControlDistance>();
    range->center = focus;
    range->minDistance = nearest;
    // Holds for the present room; OnLateUpdate renews it for the selected object.
    range->maxDistance = Farthest();
    range->transformScale = range->lookAt = false;
    range->totalMoveTime = 3;
    range->moveProp = 1;  // each step of the wheel brings the map nearer by the same share
    object->GetOrAdd<MapPan>()->view = this;
}

// ---- places ----

std::optional<Vec2> MapView::PlaceAt(Vec2 pixel) const {
    const Camera* camera = rig ? rig->targetCamera.Get() : nullptr;
    if (!camera) return {};
    const Ray ray = camera->ScreenRay(pixel);
    // There is no place when the ray misses the map's plane, so callers have to check.
    const auto way = Plane{transform->Position(), -kForward}.Hit(ray);
    if (!way) return {};
    return Vec2(ray.At(*way));
}

// Half the width and height that a perspective camera sees at a distance. With a vertical field of
// 60 degrees, projection[1][1] is about 1.73, so a distance of 10 gives a half height of about
// 5.8.
static Vec2 HalfView(const Camera& camera, float distance) {
    const Mat4 projection = camera.ProjectionMatrix();
    return Vec2(distance / projection[0][0], distance / projection[1][1]);
}

Rect MapView::Room() const {
    static constexpr float kMargin = 0.012f, kBelowBar = 0.036f;  // of the screen's height; the bar's handle hangs there
    Rect room = FreeRoom();
    for (const auto& panel : panels) {
        // Panels take room from below: the highest upper edge among the active ones becomes the
        // lower limit.
        if (panel && panel->object->IsActive()) room.min.y = std::max(room.min.y, panel->WorldRect().max.y);
    }
    const SceneObject* zoomBar = InterfaceInitializer::HasInstance() ? InterfaceInitializer::Instance()->GetZoomBar() : nullptr;
    if (zoomBar && zoomBar->IsActive()) room.max.x = std::min(room.max.x, zoomBar->Get<RectTransform>()->WorldRect().min.x);
    const auto height = float(ScreenSize().y);
    room.min += kMargin * height;
    // At least one pixel remains, because Distances divides by the size of what is seen here.
    room.max = glm::max(room.max - Vec2(kMargin, InterfaceInitializer::IsVertical() ? 0 : kBelowBar) * height, room.min + 1.f);
    return room;
}

// The part of the map that shows in the free room, measured from the camera's own x and y. If 1000
// pixels show 20 units and the room spans pixels 0 to 800, it reaches from -10 to 6; its centre,
// -2, is what FlyTo and FirstView subtract to put a place in the middle of the room.
Rect MapView::Seen(float distance) const {
    const Camera& camera = *rig->targetCamera;
    const Rect picture = camera.PixelRect(), room = Room();
    const Vec2 unit = HalfView(camera, distance) * 2.f / glm::max(picture.Size(), Vec2(1));
    return {(room.min - picture.Center()) * unit, (room.max - picture.Center()) * unit};
}

Vec2 MapView::Distances() const {
    if (!rig || !rig->targetCamera) return Vec2(20);
    // What is seen grows evenly with the distance, so the size at 1 suffices. A map 40 wide, of
    // which 1.6 show at 1, fills the width from 25.
    return (oppositeCorner - corner) / Seen(1).Size();
}

float MapView::Farthest() const {
    const Vec2 distances = Distances();
    return std::max(distances.x, distances.y);
}

Vec3 MapView::FirstView() const {
    static constexpr float kMost = 1.8f;  // times as wide as the room
    const Vec2 distances = Distances();
    const bool fills = InterfaceInitializer::IsVertical() && distances.x > distances.y;
    // On upright screens a wide map may run over the sides. Distances of 36 and 10 give 20, where
    // it is 1.8 times as wide as the room; 15 and 10 give 10, where it fills the height.
    const float distance = fills ? std::max(distances.y, distances.x / kMost) : Farthest();
    return Vec3((corner + oppositeCorner) / 2.f - Seen(distance).Center(), -distance);
}

float MapView::UnitsAPixel() const {
    const Camera* camera = rig ? rig->targetCamera.Get() : nullptr;
    if (!camera) return 0;
    return 2 * HalfView(*camera, std::abs(camera->transform->Position().z)).y / std::max(camera->PixelRect().Size().y, 1.f);
}

// ---- moving ----

bool MapView::IsFree() const { return rig && rig->targetCamera && !rig->IsLocked() && !AnnotationEditing::editing; }

void MapView::Grab() { grabbed = PlaceAt(ScreenInput::LastPos()); }

void MapView::MoveBy(Vec2 way) {
    if (IsFree()) rig->transform->Move(Vec3(way, 0));
}

void MapView::ShowAll() {
    FlyTo((corner + oppositeCorner) / 2.f, Farthest());
    // Has to follow FlyTo, which clears it.
    showsAll = true;
}

void MapView::FlyTo(Vec2 place, float distance) {
    if (!rig) rig = MCam::GetInstance();
    if (!rig || !rig->targetCamera) return;
    flightStart = rig->transform->Position();
    flightEnd = Vec3(place - Seen(distance).Center(), -distance);
    rig->RegisterIterator({this, &MapView::Fly}, 0.7f, 5, true);
    showsAll = false;
}

bool MapView::ComeNearer(Vec2 place) {
    const float distance = rig ? -rig->transform->Position().z : nearest;
    // The small tolerance stops flights that would hardly move. If nearest is 2, a camera at 12
    // goes to 4, then to 2, and then the answer is false.
    if (distance < nearest * 1.01f) return false;
    FlyTo(place, std::max(distance / 3, nearest));
    return true;
}

void MapView::Fly(float share) {
    if (!rig) return;
    if (showsAll) flightEnd = FirstView();  // panels come and go meanwhile
    const float soft = share * share * (3 - 2 * share);
    // Near the map the way goes on more slowly, so that the picture changes evenly.
    const float distance = flightStart.z * std::pow(flightEnd.z / flightStart.z, soft);
    // Ties the way sideways to the distance covered, which makes the path straight. From -16 to
    // -4, the middle of the flight is at -8, and two thirds of the way are gone. With hardly any
    // change of distance the division would fail, so the softened time is taken.
    const float gone = std::abs(flightEnd.z - flightStart.z) < 0.01f ? soft : (distance - flightStart.z) / (flightEnd.z - flightStart.z);
    rig->transform->SetPosition(Vec3(glm::mix(Vec2(flightStart), Vec2(flightEnd), gone), distance));
}

// The places below two fingers stay below them.
void MapView::Pinch() {
    std::vector<Vec2> fingers;
    for (const Touch& touch : Input().touches) {
        // Fingers that began on the interface belong to it and do not count.
        if (!touch.released && HitInterface(touch.start).empty()) fingers.push_back(touch.position);
    }
    if (fingers.size() != 2 || !IsFree()) return void(pinched = 0);
    const float apart = std::max(Distance(fingers[0], fingers[1]), 1.f);
    Vec3 place = rig->transform->Position();
    if (pinched == 0) {
        // Distance times finger gap stays the same during a pinch: 10 units at 100 pixels give
        // 1000, so a gap of 200 leads to a distance of 5.
        pinched = -place.z * apart;
        // Without this, FollowPointer would take the pointer's jump for a movement of the map.
        hovered = PlaceAt(ScreenInput::LastPos());  // the second finger has moved the pointer between them
    }
    place.z = -pinched / apart;
    rig->transform->SetPosition(place);
}

// What was grabbed stays under the pointer, and so does what the wheel brings nearer.
void MapView::FollowPointer() {
    const float distance = -rig->transform->Position().z;
    const bool isFlying = rig->HasIterator({this, &MapView::Fly});
    const Vec2 pointer = ScreenInput::LastPos();
    if (IsFree() && !isFlying && (isHeld || distance != lastDistance) && HitInterface(pointer).empty()) {
        const auto kept = isHeld ? grabbed : hovered, now = PlaceAt(pointer);
        // If 3 was grabbed and 5 is now below the pointer, the camera moves by -2, and 3 is below
        // it again.
        if (kept && now) MoveBy(*kept - *now);
    }
    const bool cameNearer = lastDistance > 0 && distance < lastDistance, leavesMiddle = isHeld && distance < Farthest() * 0.99f;
    // A learner who comes nearer or drags a magnified map gives up the whole view. Changes made by
    // a flight, its last step included, do not count.
    if (!isFlying && !wasFlying && (cameNearer || leavesMiddle)) showsAll = false;
    wasFlying = isFlying;
    // A drag has to set this anew for the next frame.
    isHeld = false;
}

// Each edge of the map can be moved into the free room, but not beyond it.
Vec3 MapView::InReach(Vec3 place) const {
    if (showsAll && !wasFlying) {
        const Vec3 wanted = FirstView();  // softly: panels grow while learners look
        // At 60 frames a second, about 13 percent of the remaining way goes in each frame, and the
        // last hundredth at once.
        return Distance(place, wanted) < 0.01f ? wanted : Blend(place, wanted, std::min(FrameTime() * 8, 1.f));
    }
    // The lower limit gives way when a small map has its farthest distance below nearest, so the
    // limits stay in order.
    const float farthest = Farthest(), distance = std::clamp(-place.z, std::min(nearest, farthest), farthest);
    const Rect seen = Seen(distance);
    const Vec2 lowest = corner - seen.min, highest = oppositeCorner - seen.max, middle = (lowest + highest) / 2.f;
    // A map from 0 to 10, seen from -3 to 3, lets the camera go from 3 to 7. Seen from -8 to 8,
    // the limits cross at 8 and 2, and the middle, 5, holds it in place.
    return Vec3(glm::clamp(Vec2(place), glm::min(lowest, middle), glm::max(highest, middle)), -distance);
}

void MapView::OnLateUpdate() {
    if (!rig || !rig->targetCamera) return;
    Pinch();
    FollowPointer();
    const Vec3 place = InReach(rig->transform->Position());
    rig->transform->SetPosition(place);
    // Taken after the limits were applied, so that a step they undid is not mistaken for a change
    // in the next frame.
    lastDistance = -place.z;
    hovered = PlaceAt(ScreenInput::LastPos());
    if (focus) focus->SetPosition(Vec3(Vec2(place), 0));
    auto* range = rig->targetObject ? rig->targetObject->Get<MCTControlDistance>() : nullptr;
    if (range) range->maxDistance = Farthest();
}

// Takes the turning that the rig asks for as a shift of the map: at a distance of 20, 5 degrees in
// x move the camera by -1. The share of the distance keeps the shift alike on the screen, near or
// far.
void MapPan::RotateBy(Vec3 delta, MCam* cam) {
    static constexpr float kShareADegree = 0.01f;  // of the distance
    if (view) view->MoveBy(Vec2(-delta.x, delta.y) * (kShareADegree * std::abs(cam->transform->Position().z)));
}
