/*
 * Steers the camera rig through its on-screen controls with simulated pointer, key and screen
 * changes, and compares the camera, the controls and a saved preference with worked-out values.
 * The fixture sets up a rig, two balls to select and the owner of the controls; a test then
 * switches on the knob or laser, selects a ball to get a zoom bar, or loads a slider or viewport
 * control of its own. Results that come from a component's update need at least one frame between
 * the input and the check.
 */
#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/camera_input/rig/controls/held_slider.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/camera_input/rig/controls/laser_pointer.h"
#include "scene_lessons/camera_input/rig/controls/navigation_knob.h"
#include "scene_lessons/camera_input/rig/controls/viewport_control.h"
#include "scene_lessons/camera_input/rig/default_rig.h"
#include "scene_lessons/camera_input/rig/default_target.h"
#include "scene_lessons/camera_input/rig/moving_centre.h"
#include "scene_lessons/framework/lesson_interface.h"

// The controls in the product's own look, over a ball that can be turned and one that can be moved, too.
class CameraControls : public testing::Test {
protected:
    CameraControls() {
        stage.SetScreen({1920, 1080});
        // Both balls lie at the origin, so the camera starts at distance 6, which the zoom values
        // below build on.
        rig = stage.Load(R"(<object tag="MainCamera" position="0 0 -6"><Camera/><MCSGDefault/></object>)")->Get<MCam>();
        turned = stage.Load(R"(<object name="Turned"><SphereCollider/><MCTGDefault/></object>)");
        moved = stage.Load(R"(<object name="Moved"><PObjectReference IdU="m"/><SphereCollider/><MCTGDefault center="Center">
            <centerMove cameraLimits="Box"/></MCTGDefault>
            <object name="Center"/><object name="Box" layer="2"><BoxCollider size="4 4 4"/></object></object>)");
        controls = InterfaceInitializer::Instance();
        stage.Frame();
    }

    // Finds hidden controls as well; null means that the control was never made.
    template <class T>
    static T* Control() {
        return CanvasManager::GetOverlayCanvasGO()->GetBelowWithInactive<T>();
    }
    // The cast is unchecked, so the part must sit on an object with a RectTransform.
    static Vec2 Middle(const Component* part) { return static_cast<RectTransform*>(part->transform)->WorldRect().Center(); }

    Stage stage;
    MCam* rig;
    SceneObject *turned, *moved;
    InterfaceInitializer* controls;
};

TEST_F(CameraControls, TheKnobTurnsAndMovesWhatAllowsIt) {
    controls->UserWantsController(true);
    auto* knob = Control<NavigationControlKnob>();
    stage.Frame();
    EXPECT_EQ(knob->canvasGroup->alpha, 0);  // nothing is selected

    rig->Select(turned);
    stage.Run(1.1f);
    EXPECT_EQ(knob->canvasGroup->alpha, 1);
    EXPECT_FALSE(knob->buttonsParent->IsActive());
    // Taken at rest, because the knob itself moves under a press; the later press reuses it.
    const Vec2 middle = Middle(knob);
    // Degrees around the vertical axis: 0 at the start, where the camera is on the negative z
    // side.
    const auto bearing = [&] { return std::atan2(rig->transform->Position().x, -rig->transform->Position().z) * kDegrees; };
    stage.Press(middle);
    stage.MovePointer(middle + Vec2(500, 0));  // it stays in its ring
    // With a limit of 0.45 the rim is 176 * 0.45 = 79.2 from the middle. A pointer 500 away would
    // be a pull of 6.3, which Pull cuts to 1.
    EXPECT_NEAR(Middle(knob).x - middle.x, 176 * knob->limit, 1);
    const float before = bearing();
    stage.Frame(10);
    // A full pull turns rotateScale degrees in a sixtieth of a second, so ten such frames make 10.
    // The absolute value leaves the direction open.
    EXPECT_NEAR(std::abs(bearing() - before), 10, 0.1f);
    stage.Release();
    stage.Frame();
    EXPECT_LT(Distance(Middle(knob), middle), 0.1f);

    // Pull reads the arrow keys only while the knob has the focus.
    SetFocus(knob->object, true);
    stage.HoldKey(Key::Left);
    const float there = bearing();
    stage.Frame(10);
    // At one degree a frame, this tolerance lets the key take effect a frame early or late.
    EXPECT_NEAR(std::abs(bearing() - there), 10, 1.1f);
    stage.ReleaseKey(Key::Left);

    rig->Select(moved);
    stage.Run(1.1f);
    EXPECT_TRUE(knob->buttonsParent->IsActive());
    stage.Click(Middle(knob->dragBtnIcon));
    EXPECT_TRUE(knob->dragBtnIcon->IsOn());
    EXPECT_FALSE(knob->rotateBtnIcon->IsOn());
    // Clicking the current mode again must leave its toggle on, or neither button would show a
    // mode.
    stage.Click(Middle(knob->dragBtnIcon));
    EXPECT_TRUE(knob->dragBtnIcon->IsOn());
    stage.Press(middle);
    // 50 of 79.2 is a pull of about 0.63. Times moveScale 0.1 and 0.5 that is some 0.03 units a
    // frame, so about 0.3 after ten, well over the 0.1 asked for below.
    stage.MovePointer(middle + Vec2(0, 50));
    stage.Frame(10);
    stage.Release();
    EXPECT_GT(moved->Get<MCAMoveCentre>()->targetCentre->LocalPosition().y, 0.1f);

    rig->LockInteraction();
    stage.Frame(2);
    EXPECT_EQ(knob->canvasGroup->alpha, 0);
}

TEST_F(CameraControls, TheZoomBarIsThereWhileItZoomsSomething) {
    // Before a zoom listener has made the bar there is no handler, and GetZoom falls back on 1.
    EXPECT_EQ(controls->GetZoom(), 1);
    rig->Select(turned);
    stage.Frame(2);
    auto* slider = Control<Slider>();
    ASSERT_TRUE(slider && slider->IsRunning());
    EXPECT_NEAR(controls->GetZoom(), 0.5f, 0.001f);  // 6 of 2 to 10
    controls->SetZoom(0.25f, true);
    stage.Frame();
    // The value grows as the camera comes closer: 10 - 0.25 * (10 - 2) = 8.
    EXPECT_NEAR(Length(rig->transform->Position()), 8, 0.001f);
    rig->MoveBy({0, 0, 100});
    stage.Frame();
    // Going far too close ends at the nearest distance, which is zoom 1.
    EXPECT_NEAR(controls->GetZoom(), 1, 0.001f);

    controls->UserWantsZoom(false);
    EXPECT_FALSE(slider->IsRunning());
    // The fallback of -1 tells a saved 0 from a preference that was never written.
    EXPECT_EQ(GetIntPreference("ShowZoomBar", -1), 0);
    controls->UserWantsZoom(true);
    // Turning the screen upright hides the bar but keeps the wish, so it returns below without
    // another call.
    stage.SetScreen({1080, 1920});
    stage.Frame();
    EXPECT_FALSE(slider->IsRunning());
    stage.SetScreen({1920, 1080});
    stage.Frame();
    EXPECT_TRUE(slider->IsRunning());
    rig->UnSelect();
    stage.Frame();
    EXPECT_FALSE(slider->IsRunning());
}

TEST_F(CameraControls, TheLaserPointerHoldsTheCamera) {
    controls->UserWantsLaser(false);
    EXPECT_FALSE(Control<LaserPointerDock>());
    controls->UserWantsLaser(true);
    // Wishing twice must reuse the first dock, not copy the resource again.
    controls->UserWantsLaser(true);
    EXPECT_EQ(CanvasManager::GetOverlayCanvasGO()->GetAllBelow<LaserPointerDock>().size(), 1u);
    auto* dock = Control<LaserPointerDock>();
    stage.Frame();
    EXPECT_FALSE(dock->laser->object->IsActive());
    stage.Click(Middle(dock->object->GetBelow<Button>()));
    EXPECT_TRUE(dock->laser->object->IsActive());
    stage.Press({400, 700});
    stage.Frame();
    EXPECT_LT(Distance(Middle(dock->laser), {400, 700}), 1);
    EXPECT_TRUE(rig->IsLocked());
    stage.Release();
    // No call unlocks the rig: the lock lapses once the dock stops renewing it.
    stage.Frame(3);
    EXPECT_FALSE(rig->IsLocked());
}

TEST_F(CameraControls, AHeldSliderHoldsTheCamera) {
    auto* canvas = stage.Load("<object rect=\"fill\"><Canvas/><object use=\"Controls/Slider\" name=\"Slider\"/></object>");
    auto* slider = canvas->GetBelow<Slider>();
    auto* holder = slider->Add<SliderClickHoldAndDragListener>();
    int heard = 0;
    holder->RegisterListener({stage.Owner(), [&](float) { ++heard; }}, false);
    stage.Frame();
    slider->SetValue(0.3f);
    // The listener was registered for held changes only, so a value set by code goes unheard.
    EXPECT_EQ(heard, 0);
    stage.Press(Middle(slider));
    stage.MovePointer(Middle(slider) + Vec2(50, 0));
    EXPECT_GT(heard, 0);
    EXPECT_TRUE(holder->IsHeldDown());
    EXPECT_TRUE(rig->IsLocked());
    // Destroyed while held, the slider gets no pointer up; the lock has to end all the same.
    slider->object->Destroy();
    stage.Frame(4);
    EXPECT_FALSE(rig->IsLocked());
}

struct HalfPanel : LessonInterface {
    float share = 0;
    float SidePanelShare() override { return share; }
};

TEST_F(CameraControls, TheSceneKeepsBesideThePanel) {
    HalfPanel panel;
    LessonInterface::Set(&panel);
    stage.Load("<object><MCamViewportControl/></object>");
    // A share is taken from the left on a wide screen and from the bottom on an upright one.
    const struct { Int2 screen; float share; Rect expected; } cases[] = {
        {{1920, 1080}, 0, {{0, 0}, {1, 1}}}, {{1920, 1080}, 0.3f, {{0.3f, 0}, {1, 1}}}, {{1080, 1920}, 0.5f, {{0, 0.5f}, {1, 1}}}};
    for (const auto& c : cases) {
        stage.SetScreen(c.screen);
        panel.share = c.share;
        stage.Frame();
        EXPECT_TRUE(Near(rig->targetCamera->viewport.min, c.expected.min) && Near(rig->targetCamera->viewport.max, c.expected.max)) << c.share;
    }
    // The panel lives on this test's stack, so the interface must let go of it before the test
    // returns.
    LessonInterface::Set(nullptr);
}

TEST_F(CameraControls, WhatTheCameraLooksAtStaysAboveWidePanels) {
    stage.SetScreen({1000, 1000});
    const auto* screen = stage.Load("<object rect='fill'><Canvas/><object name='Wide' rect='bottom' size='800 200'/><object name='Narrow' rect='bottom' size='300 600'/></object>");
    auto* control = stage.Load<MCamViewportControl>("<object><MCamViewportControl/></object>");
    control->panels = {screen->Child("Wide")->Get<RectTransform>(), screen->Child("Narrow")->Get<RectTransform>()};
    // The lift is eased in over many frames, hence the long run before reading it.
    const auto lift = [&] {
        stage.Run(1.5f);
        return rig->targetCamera->viewport.min.y;
    };
    // Only the wide panel reaches half the screen's width: 200 of 1000 is 0.2, and half of that is
    // the lift. The narrow one, though higher, doesn't count.
    EXPECT_FLOAT_EQ(lift(), 0.1f);
    screen->Child("Wide")->SetActive(false);
    EXPECT_FLOAT_EQ(lift(), 0);
}
