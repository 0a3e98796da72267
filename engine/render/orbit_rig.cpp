/*
 * Moves the main camera once a frame on behalf of the rig that drives. The pointer is read first
 * into variables shared by all rigs, then each enabled rig advances its axes and lets its shown
 * place follow the wanted one. Rigs that don't drive do this too, so they are up to date when they
 * take over. Only then is the driver chosen and its shown place turned into a position and a view
 * for the camera.
 */
#include "engine/render/orbit_rig.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"

REGISTER_RECORD(OrbitRing, FIELD(height), FIELD(radius));
REGISTER_RECORD(Orbits, FIELD(top), FIELD(middle), FIELD(bottom));
REGISTER_RECORD(RigAxis, FIELD(value), FIELD(min), FIELD(max), FIELD(wrap), FIELD(speed), FIELD(inputName));
REGISTER_COMPONENT(OrbitRig, FIELD(orbits), FIELD(horizontal), FIELD(vertical), FIELD(distance), FIELD(follow), FIELD(lookAt), FIELD(damping),
                   FIELD(arrival), FIELD(claim), METHOD(Settle), OPEN_TO_CONTENT);

Orbits Orbits::operator*(float scale) const {
    Orbits scaled = *this;
    // Height and radius grow alike, so a ring keeps its angle and only its distance changes.
    for (int i = 0; i < 3; ++i) scaled[i] = {scaled[i].height * scale, scaled[i].radius * scale};
    return scaled;
}

// ---- axes ----

static bool (*isPointerTaken)() = nullptr;
static Vec2 drag{0};  // of this frame
static float zoom = 0;  // above 0: away from what is seen

void OrbitRig::LeavePointerWhen(bool (*isTaken)()) { isPointerTaken = isTaken; }

static void ReadPointer() {
    static constexpr float kUnitsPerScreen = 20;  // the same turn for the same share of the screen
    // Decided at a press and kept until the next one, so a drag that began on something else
    // doesn't turn the camera once it leaves that.
    static bool isFree = true;
    const InputSnapshot& input = Input();
    const bool touched = input.touches.size() == 1;
    if (touched ? input.touches[0].pressed : input.mouse.left.pressed) isFree = !isPointerTaken || !isPointerTaken();
    const bool held = isFree && (touched || (input.touches.empty() && input.mouse.left.held));
    const Vec2 pixels = !held ? Vec2(0) : touched ? input.touches[0].movement : input.mouse.movement;
    // Measured by the shorter side: 100 pixels on a screen of 1000 by 1000 give 2 units.
    const float scale = kUnitsPerScreen / float(std::max(1, std::min(ScreenSize().x, ScreenSize().y)));
    drag = pixels * scale;
    zoom = 0;
    if (input.touches.size() == 2) {
        const Touch &a = input.touches[0], &b = input.touches[1];
        // The fingers' distance before the frame less that of now: from 200 to 150 pixels on that
        // screen gives 1, so closing them moves away.
        zoom = (Distance(a.position - a.movement, b.position - b.movement) - Distance(a.position, b.position)) * scale;
    } else if (input.mouse.wheel.y != 0 && (!isPointerTaken || !isPointerTaken())) {
        // Turning the wheel up comes nearer; one frame counts for 3 steps at most.
        zoom = -Clamp(input.mouse.wheel.y, -3, 3);
    }
}

static float InputOf(const RigAxis& axis) {
    if (axis.inputName == "DragX") return drag.x;
    if (axis.inputName == "DragY") return drag.y;
    return axis.inputName == "Zoom" ? zoom : axis.input;
}

void RigAxis::Advance() {
    const float change = InputOf(*this) * speed;
    // A value that isn't finite would stay so through every sum, so it starts again at the lower
    // end.
    if (!IsFinite(value)) value = min;
    if (IsFinite(change)) value += change;
    const float range = max - min;
    if (wrap && range > 0) {
        // Takes off as many whole ranges as needed: from -180 to 180, a value of 190 becomes -170.
        if (value < min || value > max) value -= range * std::floor((value - min) / range);
    } else {
        // std::clamp demands that the upper end isn't below the lower one, so a range the wrong
        // way round shrinks to `min`.
        value = std::clamp(value, min, std::max(min, max));
    }
}

// ---- the way between the orbits ----

// Through the three values without a bend at the middle one, and never beyond them.
static float Between(float top, float middle, float bottom, float height) {
    const float below = middle - bottom, above = top - middle;
    // The slope at the middle is the harmonic mean of both steps, or 0 if they go opposite ways or
    // one is flat. For 0, 1 and 4 from the bottom up it is 2 * 1 * 3 / 4 = 1.5; at height 0.25 the
    // way is -0.5, the bend 0.5 and the result 1 - 0.75 + 0.125 = 0.375.
    const float slope = below * above > 0 ? 2 * below * above / (below + above) : 0;
    const float way = Clamp01(height) * 2 - 1;
    const float bend = way < 0 ? bottom - middle + slope : above - slope;
    return middle + slope * way + bend * way * way;
}

// Distance and angle are blended, so that orbits on a sphere make the camera travel over that sphere.
Vec3 OrbitRig::PositionAt(const Place& place) {
    float distances[3], angles[3];
    for (int i = 0; i < 3; ++i) {
        const OrbitRing& orbit = place.orbits[i];
        // A ring at height 4 with radius 3 is 5 away at about 53 degrees.
        distances[i] = std::hypot(orbit.height, orbit.radius);
        angles[i] = std::atan2(orbit.height, std::max(orbit.radius, 0.f)) * kDegrees;
    }
    const float distance = Between(distances[0], distances[1], distances[2], place.height);
    const float angle = Between(angles[0], angles[1], angles[2], place.height);
    // Back from the centre against the view: heading 0 looks along z, so the camera stands on the
    // side of negative z.
    return place.centre - FromEuler({angle, place.heading, 0}) * kForward * distance;
}

OrbitRig::Place OrbitRig::Wanted() const {
    const Vec3 centre = follow ? follow->Position() : transform->Position();
    return {centre, lookAt ? lookAt->Position() : centre, horizontal.value, vertical.value, orbits * distance.value};
}

Vec3 OrbitRig::RestingPosition() const { return PositionAt(Wanted()); }

void OrbitRig::Settle() { settled_ = false; }

void OrbitRig::Follow(float share) {
    const Place wanted = Wanted();
    // The shorter way round: from 170 to -170 it is 20, not -340.
    const float way = std::remainder(wanted.heading - shown_.heading, 360.f);
    Place next = wanted;
    next.centre = Blend(shown_.centre, wanted.centre, share);
    next.aim = Blend(shown_.aim, wanted.aim, share);
    // Counted back from the wanted heading, so it comes out right where that has wrapped: halfway
    // from 170 to -170 gives -180.
    next.heading = wanted.heading - way * (1 - share);
    next.height = Blend(shown_.height, wanted.height, share);
    for (int i = 0; i < 3; ++i) {
        next.orbits[i].height = Blend(shown_.orbits[i].height, wanted.orbits[i].height, share);
        next.orbits[i].radius = Blend(shown_.orbits[i].radius, wanted.orbits[i].radius, share);
    }
    // Ends the way where nobody sees the rest of it: a picture that stands still costs nothing.
    const float rest = Distance(PositionAt(next), PositionAt(wanted)) + Distance(next.aim, wanted.aim);
    // What counts as near grows with the distance: 0.005 for a camera 50 away. The heading is
    // checked by itself, because straight above the centre it turns the picture without moving the
    // camera.
    const bool arrived = rest <= 1e-4f * Distance(PositionAt(wanted), wanted.aim) && std::abs(way) < 0.01f;
    shown_ = !settled_ || share >= 1 || arrived ? wanted : next;
    settled_ = true;
}

// ---- who drives ----

static std::vector<OrbitRig*>& Rigs() {
    static auto& rigs = *new std::vector<OrbitRig*>;  // in the order of enabling
    return rigs;
}

void OrbitRig::OnEnable() {
    Rigs().push_back(this);
    // A rig switched on again must not glide from where it was when it went off.
    settled_ = false;
}
void OrbitRig::OnDisable() { std::erase(Rigs(), this); }

OrbitRig* OrbitRig::Driving() {
    OrbitRig* highest = nullptr;
    for (OrbitRig* rig : Rigs()) {
        // The list is in the order of enabling, so `>=` lets the later of two equals win. A doomed
        // rig is passed over even while it is still listed.
        if (!rig->IsDoomed() && (!highest || rig->claim >= highest->claim)) highest = rig;
    }
    return highest;
}

// Around the centre, at a height and distance that change evenly: the way never leads through what stands there.
static Vec3 OnTheWay(Vec3 from, Vec3 to, Vec3 centre, float share) {
    const Vec3 a = from - centre, b = to - centre;
    const float near = Length(a), far = Length(b);
    // This close to the centre there is no direction to turn from, so the way is a straight line.
    if (near < 1e-4f || far < 1e-4f) return Blend(from, to, share);
    const float heading = std::atan2(a.x, a.z), turn = std::remainder(std::atan2(b.x, b.z) - heading, 2 * kPi);
    // Rounding can push the quotient slightly past 1, where asin has no result.
    const float height = Blend(std::asin(Clamp(a.y / near, -1, 1)), std::asin(Clamp(b.y / far, -1, 1)), share);
    const float angle = heading + turn * share;
    return centre + Vec3(std::sin(angle) * std::cos(height), std::sin(height), std::cos(angle) * std::cos(height)) * Blend(near, far, share);
}

// Who drives, where the camera was when that rig took it, and the seconds since.
struct Arrival {
    Ref<OrbitRig> driver;
    Vec3 position{0};
    Quat rotation = kNoRotation;
    float time = 0;
};

void OrbitRig::MoveMainCamera() {
    static auto& arrival = *new Arrival;
    const float time = TheClock().frameTime;
    ReadPointer();
    for (OrbitRig* rig : Rigs()) {
        rig->horizontal.Advance();
        rig->vertical.Advance();
        rig->distance.Advance();
        // The share depends on the time passed, so the glide is equally fast at any frame rate:
        // with damping 0.08, a frame of 1/60 second covers about 19 percent of what is left.
        rig->Follow(rig->damping > 0 ? 1 - std::exp(-time / rig->damping) : 1);
    }
    OrbitRig* rig = Driving();
    Camera* camera = Camera::Main();
    if (!rig || !camera) {
        // Forgotten, so that the next driver starts its arrival from wherever the camera is then,
        // even if it is the same rig.
        arrival.driver = nullptr;
        return;
    }
    Transform& place = *camera->transform;
    if (arrival.driver.Get() != rig) arrival = {rig, place.Position(), place.Rotation(), 0};

    const Vec3 position = PositionAt(rig->shown_);
    const Vec3 view = rig->shown_.aim - position;
    if (!IsFinite(position) || !IsFinite(view)) return;
    // A camera right at its aim has no direction to look in and keeps its rotation.
    const Quat rotation = Length(view) > 1e-5f ? LookAlong(view) : place.Rotation();
    if (arrival.time < rig->arrival) {
        arrival.time += time;
        // Starts and ends gently: a quarter of the time covers about 16 percent of the way.
        const float share = Clamp01(arrival.time / rig->arrival), soft = share * share * (3 - 2 * share);
        place.SetPosition(OnTheWay(arrival.position, position, rig->shown_.aim, soft));
        const Vec3 ahead = rig->shown_.aim - place.Position();  // soon it looks at what it flies to
        // The turn is complete after a sixth of the way; from there on the camera faces the aim
        // while it flies.
        place.SetRotation(Slerp(arrival.rotation, Length(ahead) > 1e-5f ? LookAlong(ahead) : rotation, Clamp01(soft * 6)));
    } else if (place.Position() != position || place.Rotation() != rotation) {
        place.SetPosition(position);
        place.SetRotation(rotation);
    }
}

static const FrameTask rigs(FrameStep::LateUpdates, &OrbitRig::MoveMainCamera, -1);
