#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/testing/stage.h"
#include "lesson_scene/objects/hook_messages.h"
#include "simulations/science/solar_system/controller.h"

static Solar_Orbitor* MakeBody(Stage& stage, const std::string& fields) {
    return stage.Load<Solar_Orbitor>(Concat("<object><Solar_Orbitor ", fields, "/></object>"));
}

TEST(SolarSystem, DaysBecomeAnglesAndPlaces) {
    Stage stage;
    auto* round = MakeBody(stage, "eixoMaior=\"3\"");
    const struct { float day, angle; } cases[] = {{90, 90}, {-90, 270}, {360, 360}, {725, 5}, {-360, 360}};
    for (const auto& [day, angle] : cases) EXPECT_FLOAT_EQ(round->AnomaliaMedia(day), angle) << day;
    EXPECT_TRUE(Near(round->Posicao(90), Vec3(0, 0, 3)));

    // Mars: nearest on the day of its periapsis, farthest half a year later, and at the distance that its area law asks.
    auto* mars = MakeBody(stage, "eixoMaior=\"1.5237\" excentricidade=\"0.0934\" movimentoDiario=\"0.524\" inclinacao=\"1.85\"");
    EXPECT_NEAR(mars->Raio(0), mars->Periastro(), 1e-5f);
    EXPECT_NEAR(mars->Raio(mars->TempoOrbital() / 2), mars->Apoastro(), 1e-4f);
    EXPECT_NEAR(mars->AnomaliaReal(90 / 0.524f), 100.66f, 0.02f);
    EXPECT_EQ(MakeBody(stage, "eixoMaior=\"0\" centro=\"1 2 3\"")->PosicaoGlobal(50), Vec3(1, 2, 3));
}

TEST(SolarSystem, RingsCloseAndMoonsNeverAskForEndlessPoints) {
    Stage stage;
    SceneObject* scene = stage.Load(R"(<scene>
        <object name="Planet"><Solar_Orbitor eixoMaior="10" movimentoDiario="0.0001"/></object>
        <object name="Moon"><Solar_Orbitor corpoPai="/Planet" movimentoDiario="13"/><Solar_OrbitorDesenho staticOrbit="false"/></object>
        <object name="Ring"><Solar_Orbitor/><Solar_OrbitorDesenho resolution="50"/></object>
      </scene>)");
    ASSERT_TRUE(scene);
    stage.Frame(2);
    EXPECT_EQ(FindObject("Moon")->Get<LineRenderer>()->PointCount(), 20000);
    const auto& ring = FindObject("Ring")->Get<LineRenderer>()->Points();
    ASSERT_EQ(ring.size(), 50u);
    EXPECT_EQ(ring.front(), ring.back());

    FindObject("Planet")->Get<Solar_Orbitor>()->movimentoDiario = 0;
    stage.Frame();
    EXPECT_EQ(FindObject("Moon")->Get<LineRenderer>()->PointCount(), 0);
}

namespace {
struct System : testing::Test {
    Stage stage;
    Solar_ControleSistema* control = stage.Load<Solar_ControleSistema>(R"(<object name="System">
        <Solar_OrbitorObjeto/><Solar_ControleEscala escala="0.001" escalaLog="0.1"/>
        <Solar_ControleSistema><planetas><Planeta nome="earth" elemento="Earth"/></planetas></Solar_ControleSistema>
        <object name="Earth"><Solar_Orbitor eixoMaior="4" escalaImg="2"/><Solar_Escalador tamanho="1000"/></object>
      </object>)");
    SceneObject* earth = FindObject("Earth");

    System() { stage.Frame(2); }
};
}  // namespace

// What the learner changed is gone when a step begins, and a place that the step gives moves all of it.
TEST_F(System, EachStepBeginsAlike) {
    control->ApplySetup({});
    const float day = control->movedor->diaAtual;
    const Vec3 place = earth->transform->Position(), size = earth->transform->LocalScale();
    control->transform->SetPosition({10, 0, 0});
    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "PlanetSize", 1);
    QelMCHookMessageManager::BroadcastBoolMessage("SolarSystemControl", "ShowOrbits", false);
    stage.Run(1);
    control->Parar();
    control->ApplySetup({});
    EXPECT_EQ(control->movedor->diaAtual, day);
    EXPECT_TRUE(control->movedor->rodando);
    EXPECT_EQ(earth->transform->LocalScale(), size);
    EXPECT_TRUE(Near(earth->transform->Position(), place + Vec3(10, 0, 0)));
    auto* line = earth->Get<LineRenderer>();
    EXPECT_TRUE(line->IsEnabled());
    stage.Frame();
    EXPECT_NEAR(Length(line->Points()[0] - Vec3(10, 0, 0)), Length(place), 0.05f);
}

TEST_F(System, AnAnimatorSetsThePaceEvenWhenItIsSlow) {
    control->Add<Animator>()->speed = 0.01f;
    control->movedor->diaAtual = 42149;  // far larger than what a frame adds
    control->Velocidade(0);
    stage.Run(50);
    EXPECT_NEAR(control->movedor->diaAtual, 42149 + 50 * 0.1f * 0.01f, 0.005f);
}

TEST_F(System, ControlsInTheTextSetSizesDistancesAndSpeed) {
    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "PlanetSize", 1);
    EXPECT_NEAR(earth->transform->LocalScale().x, 1 + (std::log(1000.f) * 0.1f - 1) * 0.47f, 1e-5f);
    stage.Frame();
    EXPECT_NEAR(Length(earth->transform->Position()), 8, 1e-4f);
    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "PlanetSize", 0);
    stage.Frame();
    EXPECT_NEAR(Length(earth->transform->Position()), 4 * 1.085f, 1e-4f);

    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "OrbitSpeed", 0.5f);
    EXPECT_FLOAT_EQ(control->movedor->diaPorSegundo, 1.3375f);
    const float day = control->movedor->diaAtual;
    stage.Run(1);
    EXPECT_NEAR(control->movedor->diaAtual - day, 1.3375f, 0.03f);
    control->Parar();
    const Vec3 place = earth->transform->Position();
    stage.Run(1);
    EXPECT_EQ(earth->transform->Position(), place);

    QelMCHookMessageManager::BroadcastBoolMessage("SolarSystemControl", "ShowOrbits", false);
    EXPECT_FALSE(earth->Get<LineRenderer>()->IsEnabled());
    control->object->DestroyNow();
    QelMCHookMessageManager::BroadcastBoolMessage("SolarSystemControl", "ShowOrbits", true);  // nobody is there any more
}
