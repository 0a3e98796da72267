/*
 * Drives the camera's input code through a Stage with simulated mouse, wheel and touches. The
 * first fixture registers listeners on two balls and compares the exact order of the calls they
 * get. The second builds orbit views from markup, with or without a drag domain, and reads the
 * resulting scale, angles and centre. Both use a square screen of 1000 pixels, which makes the
 * pointer positions easy to work out.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "lesson_scene/camera/main_camera.h"
#include "lesson_scene/camera/orbit_input.h"
#include "lesson_scene/camera/pointer_interaction.h"

// ---- pointer and colliders ----

// Two balls side by side, and a listener that writes down what it is told.
class PointerInteraction : public testing::Test {
protected:
    // The camera stands 10 in front of the balls with a field of view of 90 degrees, so it sees 10
    // to each side in their plane. The ball at x = -5 thus appears at pixel 250 and the one at 5
    // at pixel 750; "nowhere" hits neither.
    PointerInteraction() {
        stage.SetScreen({1000, 1000});
        auto* camera =
            stage.Load<Camera>(R"(<object name="Camera" tag="MainCamera" position="0 0 -10"><Camera fieldOfView="90"/></object>)");
        manager = camera->object->Add<QelCameraInteractionManager>();
        manager->Init(camera);
        a = stage.Load<Collider>(R"(<object name="A" position="-5 0 0"><SphereCollider radius="2"/></object>)");
        b = stage.Load<Collider>(R"(<object name="B" position="5 0 0"><SphereCollider radius="2"/></object>)");
        Listen(a, "A");
        Listen(b, "B");
        stage.MovePointer(nowhere);
        // Throws away whatever the setup has caused, so that each test begins with an empty
        // record.
        Told();
    }

    void Listen(Collider* collider, const std::string& name) {
        const auto note = [&](const std::string& what) {
            return QelCameraInteractionManager::Reaction(manager, [this, text = what + name](const RayHit&) { told += text + " "; });
        };
        // Each ball is its own owner, so unregistering the ball also removes this listener.
        manager->Register(collider, collider,
                          {.onHoverEnter = note("enter"),
                           .onHoverExit = note("exit"),
                           .onClick = note("click"),
                           .onPressDown = note("down"),
                           .onPressUp = note("up"),
                           .onPressHold = note("hold")});
    }
    std::string Told() { return std::exchange(told, {}); }

    Stage stage;
    QelCameraInteractionManager* manager;
    Ref<Collider> a, b;
    std::string told;
    static constexpr Vec2 onA{250, 500}, onB{750, 500}, nowhere{500, 100};
};

TEST_F(PointerInteraction, TellsOfHoveringPressingAndClickingInOrder) {
    stage.MovePointer(onA);
    EXPECT_EQ(Told(), "enterA ");
    stage.MovePointer(onB);
    EXPECT_EQ(Told(), "exitA enterB ");
    stage.Press(onB);
    EXPECT_EQ(Told(), "downB holdB ");
    stage.MovePointer(nowhere);
    // A hold belongs to the collider where the press began and goes on after the pointer has left
    // it.
    EXPECT_EQ(Told(), "exitB holdB ");
    stage.MovePointer(onB);
    stage.Release();
    EXPECT_EQ(Told(), "enterB holdB upB clickB ");

    stage.Press(onB);
    stage.MovePointer(onA);
    Told();
    stage.Release();
    // The release is told to B, where the press began, but there is no click because the pointer
    // is over A.
    EXPECT_EQ(Told(), "upB ");

    stage.Press(nowhere);
    stage.MovePointer(onA);
    stage.Release();
    EXPECT_EQ(Told(), "exitA enterA ");  // no press that began elsewhere
}

TEST_F(PointerInteraction, NeverThroughTheInterfaceOrAnotherCollider) {
    // The panel covers the left half of the screen and with it ball A at pixel 250.
    auto* panel = stage.Load(R"(<object rect="fill"><Canvas/><object rect="0 0 0.5 1" size="0 0"><Image/></object></object>)");
    stage.Click(onA);
    EXPECT_EQ(Told(), "");
    panel->SetActive(false);
    // The line from the camera to A passes x = -3 at z = -4, right through this wall. Nothing
    // listens to the wall, yet it must hide the ball.
    auto* wall = stage.Load(R"(<object position="-3 0 -4"><BoxCollider size="2 2 2"/></object>)");
    stage.Click(onA);
    EXPECT_EQ(Told(), "");
    wall->DestroyNow();
    stage.Click(onA);
    EXPECT_EQ(Told(), "enterA downA holdA upA clickA ");
}

TEST_F(PointerInteraction, TouchesCountAlsoWhereTheyEndAtOnce) {
    const int finger = stage.StartTouch(onA);
    EXPECT_EQ(Told(), "enterA downA holdA ");
    stage.EndTouch(finger);
    EXPECT_EQ(Told(), "upA clickA ");

    InputSnapshot tap = Input();
    // This touch begins and ends within a single snapshot, so there is no frame in which it is
    // merely held.
    tap.touches = {{.id = 9, .start = onB, .position = onB, .pressed = true, .released = true}};
    SetInput(tap);
    stage.Frame();
    tap.touches.clear();
    SetInput(tap);
    stage.Frame();
    EXPECT_NE(Told().find("upB clickB"), std::string::npos);
}

TEST_F(PointerInteraction, ListenersMayGoWhileTheyAreCalled) {
    int later = 0;
    // Third and First lie far above the camera's view, so they act only as owners of reactions to
    // A.
    auto* owner = stage.Load<Collider>(R"(<object name="Third"><SphereCollider center="0 50 0"/></object>)");
    for (int i = 0; i < 3; ++i) manager->Register(owner, a, {.onHoverEnter = {owner, [&](const RayHit&) { ++later; }}});
    auto* first = stage.Load<Collider>(R"(<object name="First" position="0 90 0"><SphereCollider/></object>)");
    // Removes Third's three reactions and A's own while the hover is being told. The expectations
    // below need these removals to take effect at once: none of the removed reactions may still
    // run, although they were registered earlier.
    manager->Register(first, a, {.onHoverEnter = {first, [&](const RayHit&) {
                                                      manager->Unregister(owner);
                                                      manager->Unregister(a);
                                                  }}});
    // An exception in one reaction is logged with its owner's name and must not stop the pointer
    // handling.
    manager->Register(first, a, {.onHoverEnter = {first, [](const RayHit&) { throw std::runtime_error("no luck"); }}});
    stage.MovePointer(onA);
    EXPECT_TRUE(stage.Logged("Error invoking callback on First: no luck"));
    EXPECT_EQ(later, 0);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(manager->GetRegisteredOwnerCount(), 2);  // B and First
    b->object->DestroyNow();
    stage.MovePointer(onB);
    EXPECT_EQ(manager->GetCurrentHovered(), nullptr);
}

TEST_F(PointerInteraction, RefusesWhatIsMissing) {
    manager->Register(nullptr, a, {});
    EXPECT_TRUE(stage.Logged("Cannot register with null owner"));
    manager->Register(a, static_cast<Collider*>(nullptr), {});
    EXPECT_TRUE(stage.Logged("Cannot register null collider (owner: A)"));
}

// ---- orbit views ----

class OrbitInput : public testing::Test {
protected:
    OrbitInput() {
        stage.SetScreen({1000, 1000});
        stage.Load(R"(<object name="Camera" tag="MainCamera"><Camera/><QelMainCameraManager/></object>)");
    }
    // The domain is a box of that size, turned upright about z.
    FreelookCameraZoomPanAndInputMap* Make(const std::string& attributes = "", const std::string& domain = "") {
        std::string limits;
        if (!domain.empty()) {
            // The quarter turn about z makes the box's x side point up, so a size of "10 0.5 0.5"
            // gives a line from y = -5 to 5. This shows that the domain's rotation is respected.
            limits = R"(<object name="Limits" rotation="0 0 90"><BoxCollider enabled="false" size=")" + domain + R"("/></object>)";
        }
        auto* found = stage.Load<FreelookCameraZoomPanAndInputMap>(
            "<object>" + limits + "<object name=\"View\"><OrbitRig damping=\"0\"/><FreelookCameraZoomPanAndInputMap " + attributes +
            (domain.empty() ? "" : " dragLimits=\"../Limits\"") + "/></object></object>");
        // One frame runs before myFreelook is read.
        stage.Frame();
        view = found;
        rig = found->myFreelook;
        return found;
    }

    Stage stage;
    Ref<FreelookCameraZoomPanAndInputMap> view;
    Ref<OrbitRig> rig;
};

TEST_F(OrbitInput, KeepsTheZoomWithinItsRange) {
    // The limits are corrected so that the starting scale of 1 stays strictly between them: a
    // minimum of 1.2 becomes 0.99 and a maximum of 1 becomes 1.01.
    struct {
        const char* attributes;
        float min, max;
    } cases[] = {{R"(minScale="0.01" maxScale="1")", 0.05f, 1.01f}, {R"(minScale="1.2" maxScale="7")", 0.99f, 5}};
    for (const auto& each : cases) {
        Make(each.attributes);
        EXPECT_FLOAT_EQ(view->minScale, each.min);
        EXPECT_FLOAT_EQ(view->maxScale, each.max);
    }
    Make();
    stage.Wheel({500, 500}, 120);  // however fast the wheel
    // One frame's wheel movement changes the scale by no more than 0.1 here, even for 120 notches.
    EXPECT_FLOAT_EQ(view->currScale, 0.9f);
    for (int i = 0; i < 20; ++i) stage.Wheel({500, 500}, 1);
    EXPECT_FLOAT_EQ(view->currScale, 0.5f);
    EXPECT_FLOAT_EQ(rig->orbits.middle.radius, view->originalOrbits.middle.radius * 0.5f);
    view->ResetViewToDefault();
    EXPECT_EQ(rig->orbits, view->originalOrbits);
}

TEST_F(OrbitInput, TurnsWithTheMouseAndSlowerWithOneFinger) {
    Make();
    stage.MovePointer({300, 500});
    stage.Drag({300, 500}, {400, 500});
    const float byMouse = rig->horizontal.value;
    // Without this check, the comparison with a quarter of it would also pass if neither input
    // turned anything.
    EXPECT_NE(byMouse, 0);
    rig->horizontal.value = 0;
    const int finger = stage.StartTouch({300, 500});
    stage.MoveTouch(finger, {400, 500});
    stage.EndTouch(finger);
    EXPECT_NEAR(rig->horizontal.value, byMouse / 4, 1e-3f);
    const float rest = rig->horizontal.value;
    // The view must not drift on once the finger is gone.
    stage.Frame(5);
    EXPECT_EQ(rig->horizontal.value, rest);
}

TEST_F(OrbitInput, TwoFingersZoomHoweverTheyTurn) {
    Make();
    const int a = stage.StartTouch({400, 500}), b = stage.StartTouch({600, 500});
    // A quarter turn about their middle, then apart along the new line.
    for (int i = 1; i <= 30; ++i) {
        // Thirty steps of 3 degrees make the quarter turn, with the fingers 200 pixels apart
        // throughout. As they move one after the other, their distance wavers slightly, hence the
        // tolerance on the scale.
        const float angle = float(i) * 3 / kDegrees;
        const Vec2 way = Vec2(std::cos(angle), std::sin(angle)) * 100.f;
        stage.MoveTouch(a, Vec2(500) - way);
        stage.MoveTouch(b, Vec2(500) + way);
    }
    EXPECT_NEAR(view->currScale, 1, 0.03f);
    stage.MoveTouch(a, {500, 300});
    stage.MoveTouch(b, {500, 700});
    // The fingers went from 200 to 400 pixels apart, and spreading them lowers the scale, which
    // brings the camera nearer.
    EXPECT_LT(view->currScale, 0.8f);
    EXPECT_EQ(rig->horizontal.value, 0);
}

TEST_F(OrbitInput, MovesItsCentreOnlyInItsDomain) {
    using View = FreelookCameraZoomPanAndInputMap;
    // The number of sides that are long enough decides the type: 0.5 counts as flat, while 1.2
    // already counts as a direction to move in.
    struct {
        const char* size;
        View::DragDomainType type;
    } cases[] = {
        {"", View::NONE}, {"10 0.5 0.5", View::LINE}, {"10 10 0.5", View::PLANE}, {"10 1.2 0.5", View::PLANE}, {"10 10 10", View::BOX}};
    for (const auto& each : cases) {
        EXPECT_EQ(Make("", each.size)->dragType, each.type) << each.size;
        // The parent holds both the view and its limits, so nothing is left over for the next
        // case.
        view->object->Parent()->DestroyNow();
    }
    // With such a high sensibility each movement overshoots, and the centre has to stop at an end
    // of the line. The sideways part of the movement must have no effect.
    Make(R"(dragSensibility="100")", "10 0.5 0.5");
    EXPECT_TRUE(Near(view->lineDragA, {0, 5, 0}));
    InputSnapshot input = Input();
    input.mouse.right.held = true;
    for (float way : {100.f, -200.f, -3000.f}) {
        input.mouse.movement = {way, way};
        SetInput(input);
        stage.Frame();
        EXPECT_NEAR(rig->follow->Position().y, way > 0 ? -5 : 5, 1e-3f) << way;  // the scene follows the pointer
        EXPECT_NEAR(rig->follow->Position().x, 0, 1e-3f);
    }
}

TEST_F(OrbitInput, RestsWhileTheInterfaceHasThePointer) {
    Make();
    stage.Load(R"(<object rect="fill"><Canvas/><object rect="0 0 0.5 1" size="0 0"><Image/></object></object>)");
    stage.Frame();
    stage.Wheel({250, 500}, 1);
    stage.Drag({250, 300}, {250, 500});
    EXPECT_EQ(view->currScale, 1);
    // 0.5 is the vertical value the rig rests at, so the drag over the panel has changed nothing.
    EXPECT_EQ(rig->vertical.value, 0.5f);
}

TEST_F(OrbitInput, SetsLimitsAndOrbits) {
    Make();
    rig->orbits = {};
    view->SetInitialAngleX(30);
    EXPECT_TRUE(rig->horizontal.wrap);
    view->SetAngleLimitX(90);
    // The limit of 90 is the whole range, laid evenly around the initial angle: 30 - 45 = -15 and
    // 30 + 45 = 75.
    EXPECT_EQ(rig->horizontal.min, -15);
    EXPECT_EQ(rig->horizontal.max, 75);
    EXPECT_FALSE(rig->horizontal.wrap);

    view->SetViewIdealDistance(5);
    view->SetVerticalSpread(4);
    // The spread of 4 puts the rings 2 above and below the middle. To stay 5 away from the centre,
    // their radius is the root of 25 - 4.
    EXPECT_EQ(rig->orbits.top, (OrbitRing{2, std::sqrt(21.f)}));
    EXPECT_EQ(rig->orbits.bottom, (OrbitRing{-2, std::sqrt(21.f)}));
    view->SetViewIdealDistance(1);  // nearer than the orbits are high
    // Here the root would be of 1 - 4, which is negative, so the radius stops at 0.
    EXPECT_EQ(rig->orbits.top.radius, 0);

    view->SetViewFocusPosition({0, 3, 0});
    view->GetFocusPointGO()->transform->SetLocalPosition({9, 9, 9});
    view->ResetViewToDefault();
    // The reset returns to the position set last, not to the origin.
    EXPECT_EQ(view->GetFocusPointGO()->transform->LocalPosition(), Vec3(0, 3, 0));
}

TEST_F(OrbitInput, SaysWhatIsMissing) {
    stage.Load(R"(<object><FreelookCameraZoomPanAndInputMap/></object>)");
    stage.Frame(3);
    EXPECT_TRUE(stage.Logged("Badly setup View controller for FreelookCamera"));
}
