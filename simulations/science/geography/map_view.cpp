#include "simulations/science/geography/map_view.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/events.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/camera_input/rig/distance_range.h"

REGISTER_COMPONENT(MapView, FIELD(focus), FIELD(corner), FIELD(oppositeCorner), FIELD(nearest), METHOD(ShowAll));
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
    const auto way = Plane{transform->Position(), -kForward}.Hit(ray);
    if (!way) return {};
    return Vec2(ray.At(*way));
}

static Vec2 HalfView(const Camera& camera, float distance) {
    const Mat4 projection = camera.ProjectionMatrix();
    return Vec2(distance / projection[0][0], distance / projection[1][1]);
}

float MapView::Farthest() const {
    const MCam* cam = MCam::GetInstance();
    if (!cam || !cam->targetCamera) return 20;
    const Vec2 needed = (oppositeCorner - corner) / 2.f / HalfView(*cam->targetCamera, 1);
    return std::max(needed.x, needed.y);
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
    const Vec2 middle = (corner + oppositeCorner) / 2.f;
    FlyTo(middle, Farthest());
    showsAll = true;
}

void MapView::FlyTo(Vec2 place, float distance) {
    if (!rig) rig = MCam::GetInstance();
    if (!rig) return;
    flightStart = rig->transform->Position();
    flightEnd = Vec3(place, -distance);
    rig->RegisterIterator({this, &MapView::Fly}, 0.7f, 5, true);
    showsAll = false;
}

bool MapView::ComeNearer(Vec2 place) {
    const float distance = rig ? -rig->transform->Position().z : nearest;
    if (distance < nearest * 1.01f) return false;
    FlyTo(place, std::max(distance / 3, nearest));
    return true;
}

void MapView::Fly(float share) {
    if (!rig) return;
    const float soft = share * share * (3 - 2 * share);
    // Near the map the way goes on more slowly, so that the picture changes evenly.
    const float distance = flightStart.z * std::pow(flightEnd.z / flightStart.z, soft);
    const float gone = std::abs(flightEnd.z - flightStart.z) < 0.01f ? soft : (distance - flightStart.z) / (flightEnd.z - flightStart.z);
    rig->transform->SetPosition(Vec3(glm::mix(Vec2(flightStart), Vec2(flightEnd), gone), distance));
}

// The places below two fingers stay below them.
void MapView::Pinch() {
    std::vector<Vec2> fingers;
    for (const Touch& touch : Input().touches) {
        if (!touch.released && HitInterface(touch.start).empty()) fingers.push_back(touch.position);
    }
    if (fingers.size() != 2 || !IsFree()) return void(pinched = 0);
    const float apart = std::max(Distance(fingers[0], fingers[1]), 1.f);
    Vec3 place = rig->transform->Position();
    if (pinched == 0) pinched = -place.z * apart;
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
        if (kept && now) MoveBy(*kept - *now);
    }
    if (!isFlying && !wasFlying && lastDistance > 0 && distance < lastDistance) showsAll = false;  // the learner came nearer
    wasFlying = isFlying;
    isHeld = false;
}

// Bars lie over the picture, most of them below: the map's edges can be moved out from under them.
Vec3 MapView::InReach(Vec3 place) const {
    static constexpr float kAbove = 0.26f, kBelow = 0.6f;  // of half the picture
    const float farthest = Farthest();
    place.z = showsAll && !wasFlying ? -farthest : -std::clamp(-place.z, std::min(nearest, farthest), farthest);
    const Vec2 seen = HalfView(*rig->targetCamera, -place.z);
    const float aside = std::max((oppositeCorner.x - corner.x) / 2 - seen.x, 0.f), middle = (corner.x + oppositeCorner.x) / 2;
    const float lowest = corner.y + seen.y * (1 - kBelow), highest = oppositeCorner.y - seen.y * (1 - kAbove);
    return {std::clamp(place.x, middle - aside, middle + aside), std::clamp(place.y, std::min(lowest, highest), highest), place.z};
}

void MapView::OnLateUpdate() {
    if (!rig || !rig->targetCamera) return;
    Pinch();
    FollowPointer();
    const Vec3 place = InReach(rig->transform->Position());
    rig->transform->SetPosition(place);
    lastDistance = -place.z;
    hovered = PlaceAt(ScreenInput::LastPos());
    if (focus) focus->SetPosition(Vec3(Vec2(place), 0));
    auto* range = rig->targetObject ? rig->targetObject->Get<MCTControlDistance>() : nullptr;
    if (range) range->maxDistance = Farthest();
}

void MapPan::RotateBy(Vec3 delta, MCam* cam) {
    static constexpr float kShareADegree = 0.01f;  // of the distance
    if (view) view->MoveBy(Vec2(-delta.x, delta.y) * (kShareADegree * std::abs(cam->transform->Position().z)));
}
