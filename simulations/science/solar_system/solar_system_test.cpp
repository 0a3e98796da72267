/*
 * Checks orbits, their drawn lines, the system's control and the finished lesson, from single
 * formulas up to clicks on a loaded scene. The first two tests build small objects from markup.
 * The System fixture makes one star system and drives it by broadcast messages, as controls in a
 * text would. The YourSolarSystem fixture loads the whole lesson and works through pointer and
 * screen alone wherever a learner would. Simulated time passes in Stage's Run and Frame, so each
 * check holds for the moment to which the test has advanced it.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/data/template.h"
#include "engine/math/random.h"
#include "engine/render/camera.h"
#include "engine/render/orbit_rig.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "lesson_scene/objects/hook_messages.h"
#include "scene_lessons/framework/lesson_manager.h"
#include "scene_lessons/framework/track_manager.h"
#include "simulations/science/solar_system/planet_choice.h"
#include "simulations/science/solar_system/properties.h"

// Wraps the given attributes in an object with this one component and returns the component, so a
// test names just the fields that matter to it.
static Solar_Orbitor* MakeBody(Stage& stage, const std::string& fields) {
    return stage.Load<Solar_Orbitor>(Concat("<object><Solar_Orbitor ", fields, "/></object>"));
}

TEST(SolarSystem, DaysBecomeAnglesAndPlaces) {
    Stage stage;
    auto* round = MakeBody(stage, "eixoMaior=\"3\"");
    // The angle lies above 0 and up to 360: whole turns come out as 360, not 0, on both sides of
    // day 0. Day 725 is two turns and 5 degrees, and day -90 is 270.
    const struct { float day, angle; } cases[] = {{90, 90}, {-90, 270}, {360, 360}, {725, 5}, {-360, 360}};
    for (const auto& [day, angle] : cases) EXPECT_FLOAT_EQ(round->AnomaliaMedia(day), angle) << day;
    // A quarter of a turn puts the body on the z axis, at the full length of its axis.
    EXPECT_TRUE(Near(round->Posicao(90), Vec3(0, 0, 3)));

    // Mars: nearest on the day of its periapsis, farthest half a year later, and at the distance that its area law asks.
    auto* mars = MakeBody(stage, "eixoMaior=\"1.5237\" excentricidade=\"0.0934\" movimentoDiario=\"0.524\" inclinacao=\"1.85\"");
    // The nearest distance is 1.5237 * (1 - 0.0934) = 1.3814, the farthest 1.5237 * (1 + 0.0934) =
    // 1.6660.
    EXPECT_NEAR(mars->Raio(0), mars->Periastro(), 1e-5f);
    EXPECT_NEAR(mars->Raio(mars->TempoOrbital() / 2), mars->Apoastro(), 1e-4f);
    // After 90 / 0.524 = 171.8 days the mean angle is 90, but the true one is 10.66 degrees ahead,
    // because the body is faster near its periapsis.
    EXPECT_NEAR(mars->AnomaliaReal(90 / 0.524f), 100.66f, 0.02f);
    // Without an axis there is no orbit, and the body stays at its centre.
    EXPECT_EQ(MakeBody(stage, "eixoMaior=\"0\" centro=\"1 2 3\"")->PosicaoGlobal(50), Vec3(1, 2, 3));
}

// The planet needs 360 / 0.0001 = 3.6 million days for a turn, in which the moon makes 130000 of
// its own. A line with enough points for all of them would be huge, so the count has to stop at
// 20000.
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
    // The closing point is among the 50, so the ring has 49 different places. First and last must
    // be exactly equal, or a gap would show.
    ASSERT_EQ(ring.size(), 50u);
    EXPECT_EQ(ring.front(), ring.back());

    // A planet that stands still has a period without end. The moon's line must then be empty, and
    // not as long as the limit allows.
    FindObject("Planet")->Get<Solar_Orbitor>()->movimentoDiario = 0;
    stage.Frame();
    EXPECT_EQ(FindObject("Moon")->Get<LineRenderer>()->PointCount(), 0);
}

namespace {
// Members are made in the order in which they stand here: the stage first, then the system loaded
// into it, then the search for Earth, which finds nothing before that. The two frames run last.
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
    // The first setup gives the values to compare with, as the second one must lead to the same
    // day and size.
    control->ApplySetup({});
    const float day = control->movedor->diaAtual;
    const Vec3 place = earth->transform->Position(), size = earth->transform->LocalScale();
    control->transform->SetPosition({10, 0, 0});
    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "PlanetSize", 1);
    QelMCHookMessageManager::BroadcastBoolMessage("SolarSystemControl", "ShowOrbits", false);
    stage.Run(1);
    control->Parar();
    control->ApplySetup({});
    // Day, size and place are compared before another frame runs, so ApplySetup itself has to
    // restore them. Only the line's points get a frame first.
    EXPECT_EQ(control->movedor->diaAtual, day);
    EXPECT_TRUE(control->movedor->rodando);
    EXPECT_EQ(earth->transform->LocalScale(), size);
    EXPECT_TRUE(Near(earth->transform->Position(), place + Vec3(10, 0, 0)));
    auto* line = earth->Get<LineRenderer>();
    EXPECT_TRUE(line->IsEnabled());
    stage.Frame();
    // Measured from the new centre, the line's first point is as far out as Earth was from the old
    // one, so the line has moved along with the system.
    EXPECT_NEAR(Length(line->Points()[0] - Vec3(10, 0, 0)), Length(place), 0.05f);
}

TEST_F(System, AnAnimatorSetsThePaceEvenWhenItIsSlow) {
    control->Add<Animator>()->speed = 0.01f;
    // Near 42149 neighbouring floats are 1/256 apart, about 0.004. At 0.1 * 0.01 = 0.001 days a
    // second even a whole second adds less than half of that, so a sum kept in one float would
    // stand still. After 50 seconds 0.05 days must have passed.
    control->movedor->diaAtual = 42149;  // far larger than what a frame adds
    control->Velocidade(0);
    stage.Run(50);
    EXPECT_NEAR(control->movedor->diaAtual, 42149 + 50 * 0.1f * 0.01f, 0.005f);
}

TEST_F(System, ControlsInTheTextSetSizesDistancesAndSpeed) {
    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "PlanetSize", 1);
    // The true size is 1000 * 0.001 = 1, the logarithmic one ln(1000) * 0.1 = 0.691. The message's
    // 1 goes 47 percent of the way between them, to 0.855. Sizes change at once, while distances
    // are read a frame later.
    EXPECT_NEAR(earth->transform->LocalScale().x, 1 + (std::log(1000.f) * 0.1f - 1) * 0.47f, 1e-5f);
    stage.Frame();
    // At 1 the axis of 4 is stretched by the whole escalaImg of 2. At 0 it is still 8.5 percent
    // longer than the axis.
    EXPECT_NEAR(Length(earth->transform->Position()), 8, 1e-4f);
    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "PlanetSize", 0);
    stage.Frame();
    EXPECT_NEAR(Length(earth->transform->Position()), 4 * 1.085f, 1e-4f);

    QelMCHookMessageManager::BroadcastFloatMessage("SolarSystemControl", "OrbitSpeed", 0.5f);
    EXPECT_FLOAT_EQ(control->movedor->diaPorSegundo, 1.3375f);
    const float day = control->movedor->diaAtual;
    stage.Run(1);
    // One second at 1.3375 days a second; the tolerance leaves room for about a frame more or
    // less.
    EXPECT_NEAR(control->movedor->diaAtual - day, 1.3375f, 0.03f);
    control->Parar();
    const Vec3 place = earth->transform->Position();
    stage.Run(1);
    EXPECT_EQ(earth->transform->Position(), place);

    QelMCHookMessageManager::BroadcastBoolMessage("SolarSystemControl", "ShowOrbits", false);
    EXPECT_FALSE(earth->Get<LineRenderer>()->IsEnabled());
    // Messages go to whoever listens, not to an object, so a destroyed control must have left the
    // listeners. Earth goes with it, and its pointer is not to be used after this.
    control->object->DestroyNow();
    QelMCHookMessageManager::BroadcastBoolMessage("SolarSystemControl", "ShowOrbits", true);  // nobody is there any more
}

// ---- the lesson in which learners set all that themselves ----

namespace {
// The screen's size and the translator are set before the scene loads. The load is checked with
// EXPECT, since ASSERT can't be used in a constructor. The translator outlives a single test, so
// the destructor clears it for the next one.
struct YourSolarSystem : testing::Test {
    Stage stage;

    YourSolarSystem() {
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        const auto load = LoadScene("YourSolarSystem");
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(2.5f);
    }
    ~YourSolarSystem() override { QelTranslator::ForgetForTests(); }

    static SceneObject* Button(const char* planet) { return FindObject("Panel")->Find(planet); }
    static Slider& Setting(const char* name) { return *FindObject("Settings")->Find(name)->GetBelow<Slider>(); }
    static Vec2 MiddleOf(const SceneObject* control) { return control->Get<RectTransform>()->WorldRect().Center(); }
    // The name of the object whose rig drives the camera now, which tells what is in view.
    static std::string Shown() { return OrbitRig::Driving() ? OrbitRig::Driving()->object->Name() : "nothing"; }
    void Click(Vec2 place) {
        stage.MovePointer(place);
        stage.Click(place);
        stage.Run(1.5f);
    }
    // Clicks the slider at a share of its width, 2 units inside either end so that 0 and 1 still
    // hit it. On a slider 204 wide, a share of 0.5 is 2 + 200 * 0.5 = 102, its middle.
    void Set(const char* name, float share) {
        const Rect way = Setting(name).Get<RectTransform>()->WorldRect();
        Click({way.min.x + 2 + (way.Size().x - 4) * share, way.Center().y});
    }
};
}  // namespace

TEST_F(YourSolarSystem, PlanetsAreChosenByTheirButtonsInTheTextAndInThePicture) {
    EXPECT_EQ(Shown(), "overview");
    // The second round begins where the first one ended, so each way of choosing is also tried
    // after the others were used.
    for (int time = 0; time < 2; ++time) {
        const SceneObject* uranus = FindObject("Uranus")->Find("Globe");
        Click(Vec2(Camera::Main()->WorldToScreen(uranus->transform->Position())));
        EXPECT_EQ(Shown(), "uranus");
        EXPECT_TRUE(Button("uranus")->Get<Toggle>()->IsOn());
        UniqueLessonManager::Instance()->ExecuteUniqueAction("Visit:saturn");
        EXPECT_EQ(Shown(), "saturn");
        EXPECT_TRUE(Button("saturn")->Get<Toggle>()->IsOn());
        Click(MiddleOf(Button("overview")));
        EXPECT_EQ(Shown(), "overview");
    }
}

TEST_F(YourSolarSystem, SizesNeverGetAheadOfDistances) {
    const auto sizeOf = [](const char* planet) { return FindObject(planet)->GetBelow<Solar_Escalador>()->transform->LocalScale().x; };
    const auto wayOf = [](const char* planet) { return Length(FindObject(planet)->transform->Position()); };
    Set("Distances", 0);
    // Sizes may not be further along than distances, so pulling distances down to 0 takes sizes
    // with it.
    EXPECT_EQ(Setting("Sizes").Value(), 0);
    EXPECT_NEAR(sizeOf("Jupiter") / sizeOf("Earth"), 69911 / 6371.f, 0.01f) << "true sizes";
    EXPECT_NEAR(wayOf("Neptune") / wayOf("Earth"), 30, 1) << "and true distances";
    Set("Sizes", 0.5f);
    // Now it goes the other way: raising sizes pushes distances up to the same share.
    EXPECT_NEAR(Setting("Distances").NormalizedValue(), Setting("Sizes").NormalizedValue(), 1e-4f);
    EXPECT_NEAR(Setting("Sizes").NormalizedValue(), 0.5f, 0.03f);

    const auto* control = FindComponent<Solar_ControleSistema>();
    Set("Speed", 1);
    EXPECT_NEAR(control->movedor->diaPorSegundo, 18.24f, 0.01f);
    const float day = control->movedor->diaAtual;
    Set("Speed", 0);
    // Set lets 1.5 seconds pass after its click. At the old pace that would be about 27 days, so
    // fewer than 3 shows that the clock has slowed down.
    EXPECT_LT(control->movedor->diaAtual - day, 3);
}

TEST_F(YourSolarSystem, OnlyADragInThePictureTurnsIt) {
    const auto heading = [] { return OrbitRig::Driving()->horizontal.value; };
    // Both drags go the same 60 units sideways and differ only in where they begin: on a slider,
    // or in the open picture.
    const Vec2 knob = MiddleOf(Setting("Speed").object), sky(800, 500);
    stage.MovePointer(knob);
    const float before = heading();
    stage.Drag(knob, knob + Vec2(60, 0), 10);
    EXPECT_EQ(heading(), before);
    stage.MovePointer(sky);
    stage.Frame(5);
    stage.Drag(sky, sky + Vec2(60, 0), 10);
    EXPECT_NE(heading(), before);
}

TEST_F(YourSolarSystem, StepsBeginWithAllPlanets) {
    Click(MiddleOf(Button("saturn")));
    TrackManager::SelectStepById("SizesAndDistances");
    stage.Run(1);
    EXPECT_EQ(Shown(), "overview");
    EXPECT_TRUE(Button("overview")->Get<Toggle>()->IsOn());
}

TEST_F(YourSolarSystem, SurvivesAMinuteOfClicksAndDragsAnywhere) {
    // A fixed seed gives the same clicks in each run, so a failure can be repeated.
    SeedRandom(3);
    const auto anywhere = [] { return Vec2(RandomFloat(360, 1270), RandomFloat(80, 640)); };
    for (int i = 0; i < 240; ++i) {
        stage.Drag(anywhere(), anywhere(), RandomInt(1, 5));
        stage.Click(anywhere());
        stage.Frame(RandomInt(1, 12));
        // Six times on the way a step is chosen, the two in turn: at 0, 80 and 160 one, at 40, 120
        // and 200 the other.
        if (i % 40 == 0) TrackManager::SelectStepById(i % 80 ? "RaceAroundTheSun" : "SizesAndDistances");
    }
    EXPECT_LE(Setting("Sizes").NormalizedValue(), Setting("Distances").NormalizedValue() + 1e-4f);
}

TEST_F(YourSolarSystem, GivesItsMemoryBackWhenItIsLeft) {
    const std::weak_ptr<Texture> picture = FindAsset<Texture>("Planets/jupiter");
    const std::weak_ptr<Asset> model = FindAsset<Template>("SolarSystemModel"), button = FindAsset<Template>("YourSolarSystem/PlanetButton");
    // Weak pointers watch the assets without keeping them. An empty one counts as expired too, so
    // without this check the last line would pass even if nothing had been loaded.
    ASSERT_FALSE(picture.expired() || model.expired() || button.expired());
    const auto load = LoadScene("SceneLessons");
    ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    stage.Frame(3);
    EXPECT_TRUE(picture.expired() && model.expired() && button.expired());
}
