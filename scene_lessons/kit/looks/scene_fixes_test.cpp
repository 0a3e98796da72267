/*
 * Loads the same component twice and then a scene, to check that the first instance survives, the
 * second is destroyed, and a canvas in the new scene gets adjusted.
 */
#include "scene_lessons/kit/looks/scene_fixes.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/canvas.h"

TEST(SceneFixes, OneStaysAndSeesToEachNewScene) {
    Stage stage;
    SceneObject* first = stage.Load("<object><MiravothMaterialShaderReset/></object>");
    const Ref<SceneObject> second = stage.Load("<object><MiravothMaterialShaderReset/></object>");
    stage.Frame();
    EXPECT_FALSE(second);
    EXPECT_EQ(MiravothMaterialShaderReset::instance.Get(), first);

    stage.AddResource("scenes/Lab.xml", R"(<scene><object name="SceneObjects"><object name="Screen" rect="fill" active="false">
        <Canvas/><CanvasScaler match="0"/></object></object><object name="Other" rect="fill"><Canvas/><CanvasScaler match="0"/></object></scene>)");
    LoadScene("Lab");
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Lab"; }));
    // Only the scaler under SceneObjects goes from 0 to 1. Screen is loaded inactive, hence the
    // lookup that includes such objects.
    EXPECT_EQ(FindObjectWithInactive("Screen")->Get<CanvasScaler>()->match, 1);
    EXPECT_EQ(FindObjectWithInactive("Other")->Get<CanvasScaler>()->match, 0);
}
