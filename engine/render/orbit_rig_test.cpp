/*
 * Runs rigs in a small scene and checks where the main camera ends up after a frame. Both rigs
 * start inactive, so each test switches on what it needs, and most expected places follow by hand
 * from the target at 10 0 0 and orbits 5 away from it. The pointer test drives the axes through
 * simulated mouse and touches.
 */
#include "engine/render/orbit_rig.h"

#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"

// All three rings of the near rig lie on a sphere of radius 5, as 3, 4 and 5 make a right
// triangle. The far rig follows nothing and so circles its own place, at a radius of 50. Damping 0
// shows each change within one frame.
static constexpr char kScene[] = R"(<scene>
  <object name="Camera" tag="MainCamera" position="1 2 3"><Camera/></object>
  <object name="Target" position="10 0 0"/>
  <object name="Near" active="false">
    <OrbitRig id="rig" follow="/Target" damping="0">
      <orbits><top height="4" radius="3"/><middle height="0" radius="5"/><bottom height="-4" radius="3"/></orbits>
    </OrbitRig>
  </object>
  <object name="Far" active="false"><OrbitRig damping="0"><orbits><middle height="0" radius="50"/></orbits></OrbitRig></object>
</scene>)";

class OrbitRigs : public testing::Test {
protected:
    OrbitRigs() {
        stage.Load(kScene);
        near = FindObjectWithInactive("Near")->Get<OrbitRig>();
        far = FindObjectWithInactive("Far")->Get<OrbitRig>();
        camera = Camera::Main()->transform;
    }
    void ExpectCamera(Vec3 place) {
        // The frame comes first, so changes made just before the call are already in the result.
        stage.Frame();
        EXPECT_LT(Distance(camera->Position(), place), 0.001f)
            << camera->Position().x << " " << camera->Position().y << " " << camera->Position().z;
    }

    Stage stage;
    OrbitRig *near, *far;
    Transform* camera;
};

TEST_F(OrbitRigs, TheHighestClaimDrivesTheMainCameraWhichStaysWithoutARig) {
    ExpectCamera({1, 2, 3});
    near->object->SetActive(true);
    ExpectCamera({10, 0, -5});
    far->object->SetActive(true);  // equal claims: the last one enabled
    ExpectCamera({0, 0, -50});
    near->claim = 1;
    ExpectCamera({10, 0, -5});
    // With the higher claim gone, the far rig takes over, though it was enabled earlier and has
    // done nothing since.
    near->object->Destroy();
    ExpectCamera({0, 0, -50});
    far->object->SetActive(false);
    ExpectCamera({0, 0, -50});
}

TEST_F(OrbitRigs, AxesTurnTheCameraOverTheOrbits) {
    near->object->SetActive(true);
    near->horizontal.value = 90;
    // Heading 90 looks along x, so the camera stands 5 before the target: 10 - 5.
    ExpectCamera({5, 0, 0});
    near->vertical.value = 1;
    // The top ring is 3 back and 4 up: 10 - 3 = 7.
    ExpectCamera({7, 4, 0});
    EXPECT_GT(Dot(camera->Forward(), Normalized(Vec3(10, 0, 0) - camera->Position())), 0.9999f);
    near->vertical.value = 0.75f;
    stage.Frame();
    EXPECT_NEAR(Distance(camera->Position(), {10, 0, 0}), 5, 0.001f) << "orbits on a sphere keep the distance";
    near->vertical.value = 0;
    near->orbits = near->orbits * 2;
    // Doubled, the bottom ring has height -8 and radius 6: 10 - 6 = 4.
    ExpectCamera({4, -8, 0});

    near->horizontal.value = 170;
    near->horizontal.speed = 10;
    near->horizontal.input = 2;
    stage.Frame();
    // 170 + 2 * 10 is 190, which wraps to -170.
    EXPECT_FLOAT_EQ(near->horizontal.value, -170) << "goes on at the other end";
    near->horizontal.wrap = false;
    near->horizontal.input = -5;
    stage.Frame();
    // -170 - 5 * 10 is -220, and without wrapping it stops at the lower end.
    EXPECT_FLOAT_EQ(near->horizontal.value, -180);
}

TEST_F(OrbitRigs, DampingGlidesToARest) {
    near->object->SetActive(true);
    near->damping = 0.1f;
    ExpectCamera({10, 0, -5});  // a rig that takes the camera starts in place
    near->horizontal.value = 90;
    stage.Frame();
    const Vec3 first = camera->Position();
    // One frame later the camera has left its old place but not yet reached the new one.
    EXPECT_GT(Distance(first, {10, 0, -5}), 0.1f);
    EXPECT_GT(Distance(first, {5, 0, 0}), 0.1f);
    stage.Run(3);
    // Counted after the glide, so that one more frame must add nothing.
    const unsigned moves = Transform::AllChanges();
    ExpectCamera({5, 0, 0});
    EXPECT_EQ(Transform::AllChanges(), moves) << "a camera at rest isn't moved";
}

TEST_F(OrbitRigs, ArrivesAroundWhatItLooksAt) {
    near->object->SetActive(true);
    stage.Frame();
    // The copy has the same claim and is enabled later, so it drives. Its heading of 180 puts its
    // place opposite the camera, where a straight way would lead through the target.
    auto* other = near->object->Copy()->Get<OrbitRig>();
    other->horizontal.value = 180;
    other->arrival = 1;
    for (int frame = 0; frame < 55; ++frame) {
        stage.Frame();
        EXPECT_NEAR(Distance(camera->Position(), {10, 0, 0}), 5, 0.01f) << "never through it";
        EXPECT_LT(AngleBetween(camera->Forward(), Vec3(10, 0, 0) - camera->Position()), 10) << "always in the picture";
    }
    stage.Frame(10);
    ExpectCamera({10, 0, 5});
}

TEST_F(OrbitRigs, ReadsThePointerItselfWhenToldTo) {
    near->object->SetActive(true);
    stage.SetScreen({1000, 1000});
    near->horizontal.inputName = "DragX";
    stage.MovePointer({500, 500});
    stage.Drag({500, 500}, {600, 500});
    // 100 of 1000 pixels are 2 units, times a speed of 15.
    EXPECT_NEAR(near->horizontal.value, 30, 0.01f);
    near->distance.inputName = "Zoom";
    stage.Wheel({500, 500}, 2);
    // Two steps of the wheel give -2, times a speed of 0.1, off a distance of 1.
    EXPECT_NEAR(near->distance.value, 0.8f, 1e-4f);
    stage.Frame();
    EXPECT_NEAR(Distance(camera->Position(), {10, 0, 0}), 4, 1e-3f);
    const int left = stage.StartTouch({400, 500}), right = stage.StartTouch({600, 500});
    stage.MoveTouch(left, {450, 500});
    // The fingers close from 200 to 150 pixels: 50 * 20 / 1000 = 1 unit, which adds 0.1.
    EXPECT_NEAR(near->distance.value, 0.9f, 1e-4f);
    stage.EndTouch(left);
    stage.EndTouch(right);
    near->distance.value = 1;

    // Static, because only a lambda that captures nothing turns into a plain function pointer.
    static bool taken = false;
    OrbitRig::LeavePointerWhen([] { return taken; });
    taken = true;
    stage.Press({600, 500});
    // Given free while the button is still down: what counts is who had the pointer at the press.
    // Otherwise the next move of 100 pixels would add 30.
    taken = false;
    stage.MovePointer({700, 500});
    stage.Release();
    // The function is kept outside any rig and would stay in force for later tests.
    OrbitRig::LeavePointerWhen(nullptr);
    EXPECT_NEAR(near->horizontal.value, 30, 0.01f) << "the press belonged to something else";
    // Without a name the axis listens to `input` alone, which is 0 here, so the same drag as above
    // changes nothing.
    near->horizontal.inputName.clear();
    stage.MovePointer({500, 500});
    stage.Drag({500, 500}, {600, 500});
    EXPECT_NEAR(near->horizontal.value, 30, 0.01f);
}
