#pragma once
#include "engine/core/component.h"

struct OrbitRing {
    float height = 0, radius = 1;
    bool operator==(const OrbitRing&) const = default;
};

struct Orbits {
    OrbitRing top{3, 4}, middle{0, 5}, bottom{-3, 4};

    OrbitRing& operator[](int i) { return i == 0 ? top : i == 1 ? middle : bottom; }
    const OrbitRing& operator[](int i) const { return const_cast<Orbits&>(*this)[i]; }
    Orbits operator*(float scale) const;
    bool operator==(const Orbits&) const = default;
};

// One way in which a rig turns. Input is an amount for this frame, such as pixels moved; whoever steers writes it each frame.
struct RigAxis {
    float value = 0, min = 0, max = 1;
    bool wrap = false;      // going on at the other end; otherwise it stops
    float speed = 1;        // change of the value for an input of 1; below 0 it turns against the input
    float input = 0;
    std::string inputName;  // "DragX", "DragY" or "Zoom": the rig follows the pointer by itself; empty: only what is written to `input`

    void Advance();
};

// A place for the main camera that circles a target on three orbits, one above the other. Of all running rigs the one
// with the highest claim drives the camera tagged "MainCamera", among equals the one enabled last. Without a rig the
// camera stays where it is.
class OrbitRig : public Component {
public:
    Orbits orbits;
    RigAxis horizontal{.min = -180, .max = 180, .wrap = true, .speed = 15};  // degrees; 0 looks along z, 90 along x
    RigAxis vertical{.value = 0.5f, .speed = -0.08f};                        // 0 bottom orbit, 1 top orbit
    RigAxis distance{.value = 1, .min = 0.5f, .max = 2, .speed = 0.1f};      // scales the orbits
    Ref<Transform> follow;  // the centre of the orbits; the rig's own place without one
    Ref<Transform> lookAt;  // the centre without one
    float damping = 0.08f;  // seconds in which most of a change is followed; 0 at once
    float arrival = 0;      // seconds in which the camera comes over when the rig takes it
    int claim = 0;

    static OrbitRig* Driving();  // none: the main camera stays

    // Where the rig has the camera now, and where it will be when it has come to rest.
    Vec3 CameraPosition() const { return PositionAt(shown_); }
    Vec3 RestingPosition() const;
    void Settle();  // forgets the way there: the next frame shows the resting place

    void OnEnable() override;
    void OnDisable() override;

    static void MoveMainCamera();  // each frame, before the late updates
    // Who knows when the pointer belongs to something else: a press there turns no rig until its release.
    static void LeavePointerWhen(bool (*isTaken)());

private:
    struct Place {
        Vec3 centre{0}, aim{0};
        float heading = 0, height = 0;
        Orbits orbits;
        bool operator==(const Place&) const = default;
    };
    Place Wanted() const;
    static Vec3 PositionAt(const Place& place);
    void Follow(float share);

    Place shown_;
    bool settled_ = false;
};
