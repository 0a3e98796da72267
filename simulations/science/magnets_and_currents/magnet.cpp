/*
 * Moves a magnet towards its pair or away from it, in each frame by an amount that grows as they
 * come nearer. OnUpdate first advances a running turn, then the base class works out the amount
 * and hands it to SetPosition, which takes the step and lets CheckBounds correct it. A magnet in
 * the hand skips all that; its drag asks Pushing for the place instead, and Pushing may shift the
 * pair.
 */
#include "simulations/science/magnets_and_currents/magnet.h"

#include "scene_lessons/camera_input/pointer/drag_along_plane.h"

REGISTER_COMPONENT(AproxIma, FIELD(target1), FIELD(target2), FIELD(maxDist), FIELD(minDist), FIELD(positive), FIELD(flipMover), FIELD(totalTime),
                   FIELD(pair), FIELD(moveLimit), FIELD(speed), FIELD(minMagDist), FIELD(lockAxis), METHOD(Flip), METHOD(SingleClick),
                   METHOD(WasClicked), METHOD(WasDragged), METHOD(DragEnd), OPEN_TO_CONTENT);

static constexpr float kPushShare = 0.95f;  // pushing is a little weaker than pulling

void AproxIma::OnStart() {
    // The poles change half way through the mover's run: an endTime of 3 at a speed of 2 gives
    // 0.75 seconds.
    if (flipMover && flipMover->speed != 0) totalTime = flipMover->endTime / flipMover->speed * 0.5f;
    if (!pair) return Destroy();
    pair->speed = speed;
    if (auto* drag = Get<DragObjectAlongPlane>()) drag->modifier = {this, [this](Vec3 place) { return Pushing(place); }};
}

void AproxIma::OnEnable() {
    positive = true;
    rotating = dragging = false;  // of a step that was left in the middle
    time = 0;
    if (flipMover) flipMover->Reset();
}

void AproxIma::OnUpdate() {
    if (rotating) Turn();
    AproxProp::OnUpdate();
}

// ---- turned round ----

void AproxIma::SingleClick() {
    dragging = false;
    Flip();
}

void AproxIma::Flip() {
    if (flipMover) flipMover->Play(true, !positive);
    // The time runs up to totalTime when positive and down to 0 otherwise, so a new click during a
    // turn starts the full count again.
    time = positive ? 0 : totalTime;
    rotating = true;
}

void AproxIma::Turn() {
    time += positive ? FrameTime() : -FrameTime();
    if (positive ? time <= totalTime : time >= 0) return;
    positive = !positive;
    rotating = false;
}

// ---- pulled and pushed ----

Vec3 AproxIma::GetDirection(Vec3 way) const {
    if (lockAxis == lockDirection::None) return way;
    const int axis = int(lockAxis);
    Vec3 direction(0);
    if (std::abs(way[axis]) > 1e-5f) direction[axis] = way[axis] > 0 ? 1 : -1;
    return direction;
}

void AproxIma::SetPosition(float amount) {
    if (dragging || !pair) return;
    const float share = positive == pair->positive ? 1 : -kPushShare;
    if (amount > 0) {
        const Vec3 way = GetDirection(pair->transform->Position() - transform->Position());
        transform->Move(way * (FrameTime() * speed * amount * share));
    }
    CheckBounds();
}

Vec3 AproxIma::Inside(Vec3 place) const { return moveLimit ? moveLimit->WorldBounds().ClosestPoint(place) : place; }

void AproxIma::CheckBounds() {
    transform->SetPosition(Inside(transform->Position()));
    const Vec3 its = pair->transform->Position(), way = its - transform->Position();
    // Comes after the limit, so the distance between the two has the last word.
    if (Length(way) < minMagDist) transform->SetPosition(its - GetDirection(way) * minMagDist);
}

// In the learner's hand it pushes the other one along, as far as that can go, and never passes through it.
Vec3 AproxIma::Pushing(Vec3 place) {
    if (!pair || lockAxis == lockDirection::None) return place;
    const Vec3 its = pair->transform->Position(), way = GetDirection(its - transform->Position());
    // With the pair at 3, a distance of 0.4 and a wanted place of 2.8, 0.2 is missing and the pair
    // goes to 3.2. If its limit is 3.1, the held one gets 2.7 instead. The way comes from where
    // this magnet is now, so a jump to 5 still counts as too near.
    const float missing = minMagDist - Dot(its - place, way);
    if (missing <= 0) return place;
    const Vec3 pushed = pair->dragging ? its : pair->Inside(its + way * missing);
    pair->transform->SetPosition(pushed);
    return place - way * std::max(minMagDist - Dot(pushed - place, way), 0.0f);
}

bool AproxIma::HasSucceeded() const {
    if (!pair || dragging || !pair->dragging) return false;
    // Tries a place 0.01 farther from the pair: if the limit pulls it back, this magnet stands at
    // its end. Without a limit it never succeeds.
    const Vec3 place = transform->Position(), beyond = place - GetDirection(pair->transform->Position() - place) * 0.01f;
    return !Near(Inside(beyond), beyond);
}
