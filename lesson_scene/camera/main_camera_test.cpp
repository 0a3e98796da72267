/*
 * Runs the camera manager in a staged scene and checks, by the frames that pass, what it does to
 * the camera's viewport, field of view and lock. The fixture loads a camera and a page with two
 * panels; the tests then resize panels, move the pointer or destroy objects, let frames go by and
 * compare. Viewport shares are a panel's pixels divided by the screen's, so tests that change the
 * layout advance frames before they look. The last test leaves the manager aside and checks how a
 * set of views picks its default.
 */
#include "lesson_scene/camera/main_camera.h"

#include <gtest/gtest.h>

#include "engine/core/paths.h"
#include "engine/testing/stage.h"
#include "lesson_scene/camera/camera_views.h"

// A screen of 1000 x 500 with a panel on the left and a bar below.
class MainCamera : public testing::Test {
protected:
    MainCamera() {
        stage.SetScreen({1000, 500});
        camera = stage.Load<Camera>(R"(<object name="Camera" tag="MainCamera"><Camera fieldOfView="60"/><QelMainCameraManager/></object>)");
        // Both images catch the pointer, so the same rectangles serve the viewport tests and the
        // lock tests.
        page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/>
            <object name="Panel" rect="left-fill" size="300 0"><Image catchesPointer="true"/><Qel3DCameraRestrictionSetter/></object>
            <object name="Bar" rect="bottom-fill" size="0 100"><Image catchesPointer="true"/><Qel3DCameraRestrictionSetter/></object></object>)");
        stage.Frame(2);
    }
    // Compares corners by distance, since shares such as 0.3 are not exact in floating point.
    void ExpectView(Vec2 min, Vec2 max) {
        EXPECT_LT(Length(camera->viewport.min - min), 1e-5f) << camera->viewport.min.x << " " << camera->viewport.min.y;
        EXPECT_LT(Length(camera->viewport.max - max), 1e-5f) << camera->viewport.max.x << " " << camera->viewport.max.y;
    }

    Stage stage;
    Ref<Camera> camera;
    Ref<SceneObject> page;
};

TEST_F(MainCamera, KeepsToWhatNoPanelCovers) {
    // The panel takes 300 of 1000 pixels across and the bar 100 of 500 upwards, which gives the
    // lower left corner 0.3, 0.2.
    ExpectView({0.3f, 0.2f}, {1, 1});
    auto* panel = page->Child("Panel")->Get<RectTransform>();
    panel->SetWidth(400);
    stage.Frame(2);
    ExpectView({0.4f, 0.2f}, {1, 1});
    page->Child("Bar")->SetActive(false);
    stage.Frame(2);
    ExpectView({0.4f, 0}, {1, 1});
    // The panel keeps its 400 pixels, so on the wider screen its share falls to 400 / 2000 = 0.2.
    stage.SetScreen({2000, 500});
    stage.Frame(2);
    ExpectView({0.2f, 0}, {1, 1});
    page->Destroy();
    stage.Frame(2);
    ExpectView({0, 0}, {1, 1});
}

TEST_F(MainCamera, MindsNoPanelWithinAnotherOneAndNeverGoesBlackBetweenTwo) {
    stage.AddResource("Inner.xml", R"(<object name="Inner" rect="0.2 0.2 0.8 0.6"><Qel3DCameraRestrictionSetter/></object>)");
    FindTemplate("Inner")->Copy(page->Child("Panel"));
    stage.Frame(2);
    ExpectView({0.3f, 0.2f}, {1, 1});
    auto* other = FindTemplate("Inner")->Copy(page)->Get<RectTransform>();  // leaves most room below, where the bar is
    page->Child("Bar")->Get<RectTransform>()->SetHeight(200);
    // This band leaves 0.42 of the height below and 0.38 above. Taking the part below together
    // with the bar's 0.4 would leave a strip of 0.02, so the expected view disregards the band.
    other->SetAnchors({0, 0.42f}, {1, 0.62f});
    stage.Frame(2);
    ExpectView({0.3f, 0.4f}, {1, 1});
}

TEST_F(MainCamera, WidensItsViewWhereItIsNarrow) {
    EXPECT_FLOAT_EQ(camera->fieldOfView, 60);
    // The free part is now 200 x 400 pixels, an aspect of 0.5. To see 60 degrees across, the
    // vertical angle must grow to about 98: tan(30) / 0.5 = 1.155, whose arc tangent is 49.1,
    // doubled.
    page->Child("Panel")->Get<RectTransform>()->SetWidth(800);
    stage.Frame(3);
    const float across = 2 * std::atan(std::tan(camera->fieldOfView / 2 / kDegrees) * camera->Aspect()) * kDegrees;
    EXPECT_LT(camera->Aspect(), 1);
    EXPECT_NEAR(across, 60, 0.01f);
}

TEST_F(MainCamera, IsLockedWhileTheInterfaceHasThePointer) {
    stage.MovePointer({600, 300});
    stage.Frame(4);
    EXPECT_FALSE(QelMainCameraManager::IsCameraLocked());
    stage.MovePointer({100, 300});
    EXPECT_TRUE(QelMainCameraManager::IsCameraLocked());
    stage.MovePointer({600, 300});
    EXPECT_TRUE(QelMainCameraManager::IsCameraLocked());  // for one frame more
    stage.Frame();
    EXPECT_FALSE(QelMainCameraManager::IsCameraLocked());

    // The press begins on the panel and is dragged off it; the lock must last until the release,
    // however many frames that takes.
    stage.Press({100, 300});
    stage.MovePointer({600, 300});
    stage.Frame(5);
    EXPECT_TRUE(QelMainCameraManager::IsCameraLocked());
    stage.Release();
    stage.Frame(2);
    EXPECT_FALSE(QelMainCameraManager::IsCameraLocked());
    stage.Press({600, 300});
    stage.MovePointer({700, 300});
    EXPECT_FALSE(QelMainCameraManager::IsCameraLocked());
    stage.Release();

    stage.MovePointer({100, 300});
    // Press and release arrive in one snapshot, so no later release comes to end a lock that this
    // press began.
    InputSnapshot quickClick = Input();
    quickClick.mouse.left = {.pressed = true, .released = true};
    SetInput(quickClick);
    stage.Frame();
    stage.MovePointer({600, 300});
    stage.Frame(5);
    EXPECT_FALSE(QelMainCameraManager::IsCameraLocked());
}

TEST_F(MainCamera, AnswersNeutrallyOnceItHasGone) {
    QelMainCameraManager::SetCameraHandlerToExternal(true);
    EXPECT_FALSE(camera->IsRunning());
    QelMainCameraManager::SetCameraHandlerToExternal(false);
    EXPECT_TRUE(camera->IsRunning());

    // A second manager logs an error and the first one's camera stays the main one.
    stage.Load(R"(<object><Camera/><QelMainCameraManager/></object>)");
    EXPECT_TRUE(stage.Logged("More than one camera manager on this scene"));
    EXPECT_EQ(QelMainCameraManager::GetMainCamera(), camera);

    camera->object->Destroy();
    stage.Frame();
    QelMainCameraManager::SetCameraHandlerToExternal(true);
    QelMainCameraManager::LockCameraForAMoment();
    EXPECT_EQ(QelMainCameraManager::GetMainCamera(), nullptr);
    EXPECT_EQ(QelMainCameraManager::GetCameraInteractionManager(), nullptr);
    EXPECT_FALSE(QelMainCameraManager::IsCameraLocked());
}

TEST_F(MainCamera, KeepsOneOfSeveralViewsActive) {
    auto* views = stage.Load<QelCameraViewSetup>(R"(<object><QelCameraViewSetup/>
        <object name="Off" active="false"><OrbitRig/><FreelookCameraZoomPanAndInputMap/></object>
        <object name="First"><OrbitRig/><FreelookCameraZoomPanAndInputMap/></object>
        <object name="Second"><OrbitRig/><FreelookCameraZoomPanAndInputMap/></object></object>)");
    views->UpdateViewpointList();
    // The inactive view is listed as well, yet the default is the first view that was active.
    EXPECT_EQ(views->myViewHandlers.size(), 3u);
    EXPECT_EQ(views->defaultView->GetGO()->Name(), "First");
    EXPECT_TRUE(views->object->Child("First")->IsActive());
    EXPECT_FALSE(views->object->Child("Second")->IsActive());
    views->UpdateViewpointList();  // now whoever calls chooses
    EXPECT_FALSE(views->object->Child("First")->IsActive());
}
