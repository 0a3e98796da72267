/*
 * Checks the light components on a test stage. Each test loads a small scene from markup or builds
 * it in code, steps it by frames or seconds and compares intensities, ambient colour or textures
 * with values worked out from the components' defaults. The first frame matters in several of
 * them, because the components record their starting values in it.
 */
#include <gtest/gtest.h>

#include "engine/render/environment.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/kit/looks/light_changes.h"
#include "scene_lessons/kit/looks/light_stances.h"
#include "scene_lessons/kit/looks/marked_lights.h"

TEST(Lights, FadeTogetherWhereverTheyStand) {
    Stage stage;
    stage.Load(R"(<scene><object name="A"><Light intensity="2"/><LightMarker/></object>
        <object name="B" active="false"><Light/><LightMarker/></object><object name="Switch"><LightSwitch/></object></scene>)");
    const auto* light = FindObject("A")->Get<Light>();
    auto* all = FindComponent<LightSwitch>();
    stage.Frame();
    all->TurnOff();
    stage.Frame(10);
    // The share falls by 0.05 in each frame, so ten frames take it from 1 to 0.5 and the intensity
    // from 2 to 1.
    EXPECT_NEAR(light->intensity, 1, 1e-4f);
    all->TurnOn();
    stage.Frame(5);
    // Five frames have brought the share back to 0.75. The marker keeps its share and its goal
    // while hidden, so the five steps that are left fit into the last ten frames.
    FindObject("A")->SetActive(false);  // in the middle of it
    stage.Frame(3);
    FindObjectWithInactive("A")->SetActive(true);
    stage.Frame(10);
    EXPECT_EQ(light->intensity, 2);
    EXPECT_NEAR(TheEnvironment().ambientColor.r, 0.23f, 1e-4f);
    EXPECT_EQ(FindObjectWithInactive("B")->Get<Light>()->intensity, 1);
}

TEST(Lights, AreHeldAgainstWhatMovesThem) {
    using Operation = LightTransition::Operation;
    struct Case {
        Operation operation;
        float factor, result;
    };
    // Results are based on the recorded 2 and not on the later 1.5: Multiply by 3 gives 6. Divide
    // by 0 returns the 2, and OneMinus uses the factor alone.
    for (const Case& each : {Case{Operation::SetTo, 5, 5}, {Operation::Multiply, 3, 6}, {Operation::Add, 1, 3}, {Operation::Subtract, 0.5f, 1.5f},
                             {Operation::Divide, 4, 0.5f}, {Operation::Divide, 0, 2}, {Operation::OneMinus, 0.25f, 0.75f}}) {
        Stage stage;
        auto* light = stage.Load<Light>("<object><Light intensity='2'/><LightTransition lights='.'/></object>");
        auto* transition = light->Get<LightTransition>();
        transition->operation = each.operation;
        transition->factor = each.factor;
        // This frame lets the transition record 2. An intensity changed before it would become the
        // record itself.
        stage.Frame();
        EXPECT_EQ(light->intensity, 2);
        light->intensity = 1.5f;
        stage.Frame();
        EXPECT_EQ(light->intensity, each.result);
    }
}

TEST(Lights, FlickerOnAfterTheyWereHidden) {
    Stage stage;
    auto* light = stage.Load<Light>("<object><Light intensity='1'/><LightInstability/></object>");
    stage.Run(0.3f);
    light->object->SetActive(false);
    stage.Frame();
    light->object->SetActive(true);
    const float before = light->intensity;
    stage.Run(0.3f);
    EXPECT_NE(light->intensity, before);
    EXPECT_NEAR(light->intensity, 1, 0.6f);
}

TEST(Lights, RiseFromDarkness) {
    Stage stage;
    auto* light = stage.Load<Light>("<object><Light intensity='3'/><LightFade speed='0.5'/></object>");
    stage.Run(1);
    // Half a unit each second gives about 0.5 after one second; the tolerance leaves room for the
    // length of a frame.
    EXPECT_NEAR(light->intensity, 0.5f, 0.02f);
    stage.Run(2);
    // Three seconds would be enough for 1.5, but the rise stops exactly at the default goal of 1.
    // The 3 from the markup has no part in it.
    EXPECT_EQ(light->intensity, 1);
    light->object->SetActive(false);
    light->object->SetActive(true);
    // No frame runs in between: switching the object on darkens the light at once.
    EXPECT_EQ(light->intensity, 0);
}

TEST(Lights, TakeTheStateThatIsNamed) {
    Stage stage;
    SceneObject* room = SceneObject::Create("Room");
    std::vector<Ref<Light>> lights;
    for (int i = 0; i < 3; ++i) lights.push_back(SceneObject::Create("Lamp", room)->Add<Light>());
    const auto wall = std::make_shared<Material>("Diffuse");
    const auto day = std::make_shared<Texture>(), night = std::make_shared<Texture>();
    wall->SetTexture(day);

    LightStance evening, dark;
    evening.state = "Evening";
    evening.changeLights = evening.changeTexturesInMaterial = true;
    evening.targetLights = lights;
    // Two values for three lights bring about the message and the use of the first value, so 0.25
    // reaches no light.
    evening.targetIntensity = {0.5f, 0.25f};
    evening.targetGeneralMaterials = {wall};
    evening.targetTextures = {night};
    auto* stances = room->Add<AmbientLightStances>();
    stances->stances = {evening, dark};
    // The start records the day texture here, before the evening state replaces it.
    stage.Frame();
    EXPECT_TRUE(stage.Log().find("using the first for all values") != std::string::npos);

    stances->ActivateStance("Noon");
    // No state is called Noon, so the lamps keep their brightness.
    EXPECT_EQ(lights[2]->intensity, 1);
    stances->ActivateStance("Evening");
    for (const auto& light : lights) EXPECT_EQ(light->intensity, 0.5f);
    EXPECT_EQ(wall->GetTexture(), night);
    room->DestroyNow();  // other scenes use the material, too
    EXPECT_EQ(wall->GetTexture(), day);
}
