/*
 * Checks clips, the clip player and the animator on a small scene: a lamp with an arm that curves
 * move, and an Ear on the lamp that events call. The fixture resets the world around every test.
 * Run drives whole frames, so the players' frame tasks do the work, while SampleAt and Evaluate
 * pose the object inside the call. MakeClip prepares its clips and fails the test on a complaint,
 * so tests of faulty curves call Prepare themselves.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/core/world.h"

// Writes down the calls of events in one string, so that a comparison checks their order and
// number together. Again and Leave act back on the player from within an event, by restarting its
// clip or destroying its object.
struct Ear : Component {
    std::string heard;
    int number = 0;
    Vec2 place{0};
    std::string label = "own";
    void Hear(std::string word) { heard += word + " "; }
    void Done() { heard += "done "; }
    void Again() { Get<Animation>()->Play("swing"); }
    void Leave() { object->DestroyNow(); }
};
REGISTER_COMPONENT(Ear, FIELD(number), FIELD(place), FIELD(label), METHOD(Hear), METHOD(Done), METHOD(Again),
                   METHOD(Leave));

static std::shared_ptr<AnimationClip> MakeClip(std::string name, std::vector<AnimationCurve> curves,
                                               WrapMode wrap = WrapMode::Once, std::vector<ClipEvent> events = {}) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = std::move(name);
    clip->wrap = wrap;
    clip->curves = std::move(curves);
    clip->events = std::move(events);
    clip->Prepare([](const std::string& error) { ADD_FAILURE() << error; });
    return clip;
}

static AnimationCurve Line(const char* object, const char* field, const char* keys) {
    // Straight lines let the expected values be worked out by simple proportion.
    return {object, field, keys, CurveShape::Linear};
}

class Motion : public testing::Test {
protected:
    Motion() {
        ResetWorld();
        lamp = SceneObject::Create("Lamp");
        arm = SceneObject::Create("Arm", lamp);
        ear = lamp->Add<Ear>();
    }
    ~Motion() override { ResetWorld(); }
    // Small fixed steps place events and ends between or on frames as a test needs.
    static void Run(int frames = 1, float seconds = 0.1f) {
        for (int i = 0; i < frames; ++i) RunFrame(seconds);
    }
    float ArmX() const { return arm->transform->LocalPosition().x; }

    SceneObject *lamp, *arm;
    Ear* ear;
};

// ---- clips ----

TEST_F(Motion, CurvesReachEveryKindOfField) {
    auto* player = lamp->Add<Animation>();
    player->AddClip(MakeClip("all", {
                                        Line("Arm", "Transform.position", "0: 0 0 0; 1: 2 4 6"),
                                        Line("Arm", "Transform.rotation", "0: 0 0 0; 1: 0 180 0"),
                                        Line("", "Ear.place.y", "0: 1; 1: 3"),
                                        Line("", "Ear.number", "0: 0; 1: 10"),
                                        Line("", "Ear.label", "0: first; 0.4: second"),
                                        Line("", "Ear.enabled", "0: true; 0.5: false"),
                                        Line("Arm", "active", "0: true; 0.9: false"),
                                        Line("Missing", "active", "0: false; 1: false"),
                                    }));
    // Posed without playing. Half-way, the position is half of 2 4 6, the turn is 90 degrees so
    // that forward points right, and place.y lies between 1 and 3 while x keeps its 0. Text and
    // switches don't blend: the label holds its key from 0.4, and the switch its key at exactly
    // 0.5. The curve for a missing object disturbs none of the others.
    player->SampleAt("all", 0.5f);
    EXPECT_TRUE(Near(arm->transform->LocalPosition(), {1, 2, 3}));
    EXPECT_TRUE(Near(arm->transform->Forward(), kRight));
    EXPECT_EQ(ear->place, Vec2(0, 2));
    EXPECT_EQ(ear->number, 5);
    EXPECT_EQ(ear->label, "second");
    EXPECT_FALSE(ear->IsEnabled());
    EXPECT_TRUE(arm->IsActive());
    // The arm's switch turned at 0.9, so it is off by now.
    player->SampleAt("all", 1);
    EXPECT_FALSE(arm->IsActive());
}

TEST_F(Motion, AFaultyCurveIsToldAndLeftOut) {
    // The cases fail at different steps: finding the field, reading a value, splitting time from
    // value, checking the order, and having a key at all.
    const struct {
        const char *field, *keys, *told;
    } cases[] = {
        {"Nothing.x", "0: 1", "no class Nothing"},
        {"Ear.colour", "0: 1", "no field colour"},
        {"Ear.place.z", "0: 1", "no part z"},
        {"Ear.place", "0: a b", "\"a b\" is no value"},
        {"Ear.number", "0: 1; 0.5", "time: value"},
        {"Ear.number", "1: 1; 0: 2", "in order of time"},
        {"Ear.number", "", "no keys"},
    };
    for (const auto& c : cases) {
        AnimationClip clip;
        clip.curves = {Line("", c.field, c.keys)};
        std::string told;
        clip.Prepare([&](const std::string& error) { told = error; });
        EXPECT_NE(told.find(c.told), told.npos) << told;
        EXPECT_TRUE(clip.curves.empty());
    }
}

// ---- the clip player ----

TEST_F(Motion, AClipPlayedOnceEndsExactly) {
    auto* player = lamp->Add<Animation>();
    // No length is given, so the last key makes it 1 second.
    ClipState* swing = player->AddClip(MakeClip("swing", {Line("Arm", "Transform.position.x", "0: 0; 1: 5")},
                                                WrapMode::Once, {{0, "Hear", "begin"}, {0.5f, "Hear", "half"}}));
    // The second, equal event is dropped, so "done" is heard once.
    for (int twice = 0; twice < 2; ++twice) swing->AddEvent({1, "Done"});
    player->Play("swing");
    // 0.35 seconds give 5 * 0.35 = 1.75. The event at 0 has been raised, the one at 0.5 is not yet
    // due.
    Run(5, 0.07f);
    EXPECT_EQ(ear->heard, "begin ");
    EXPECT_NEAR(ArmX(), 1.75f, 1e-4f);
    Run(20, 0.07f);
    EXPECT_EQ(ear->heard, "begin half done ");
    // Exact, although steps of 0.07 don't meet the end: the time is clamped to the length before
    // the last pose.
    EXPECT_EQ(ArmX(), 5);
    EXPECT_EQ(swing->time, 0);
    EXPECT_FALSE(player->IsPlaying());

    swing->speed = -1;  // backwards, from its end
    // Play doesn't rewind a clip that runs backwards, so it starts from here and is half-way after
    // 0.5 seconds.
    swing->SetNormalizedTime(1);
    player->Play("swing");
    Run(5);
    EXPECT_NEAR(ArmX(), 2.5f, 1e-4f);
    Run(8);
    EXPECT_EQ(ArmX(), 0);
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(Motion, AnEndEventMayStartTheNextRoundOrEndEverything) {
    auto* player = lamp->Add<Animation>();
    ClipState* swing = player->AddClip(MakeClip("swing", {Line("Arm", "Transform.position.x", "0: 0; 0.5: 5")}));
    // Raised in the same Evaluate that would end the clip; the restart has to win.
    swing->AddEvent({0.5f, "Again"});
    player->Play();
    // 1.2 seconds are more than two rounds of 0.5, so it has started over more than once.
    Run(12);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_LT(swing->time, 0.5f);
    // Destroys the lamp, and the player with it, while its events are being passed.
    swing->AddEvent({0.3f, "Leave"});
    const Ref<Animation> alive = player;
    Run(8);
    EXPECT_EQ(alive, nullptr);
}

TEST_F(Motion, TimeRunsPastTheLengthWhereAClipRepeats) {
    const struct {
        WrapMode wrap;
        // The length is 1, so x is 5 times the place in the clip. PingPong at 1.25 is on its way
        // back at 0.75, which gives 3.75; Loop at -0.25 wraps to the same 0.75.
        float time, x;
    } cases[] = {
        {WrapMode::Loop, 1.25f, 1.25f}, {WrapMode::PingPong, 1.25f, 3.75f}, {WrapMode::PingPong, 2.25f, 1.25f},
        {WrapMode::Hold, 1.25f, 5},     {WrapMode::Loop, -0.25f, 3.75f},
    };
    for (const auto& c : cases) {
        auto* player = SceneObject::Create("x")->Add<Animation>();
        ClipState* state = player->AddClip(MakeClip("a", {Line("", "Transform.position.x", "0: 0; 1: 5")}, c.wrap));
        player->Play("a");
        state->time = c.time;
        // Holds the time set by hand, so the frame only shows its pose.
        state->speed = 0;
        Run();
        EXPECT_NEAR(player->transform->Position().x, c.x, 1e-4f) << int(c.wrap) << " at " << c.time;
        EXPECT_EQ(state->time, c.time);
    }
}

TEST_F(Motion, ClipsFadeQueueAndLieOnTop) {
    auto* player = lamp->Add<Animation>();
    player->AddClip(MakeClip("low", {Line("Arm", "Transform.position.x", "0: 0; 1: 0")}, WrapMode::Loop));
    player->AddClip(MakeClip("high", {Line("Arm", "Transform.position.x", "0: 10; 1: 10")}));
    player->AddClip(MakeClip("up", {Line("Arm", "Transform.position.y", "0: 7; 1: 7")}, WrapMode::Loop));
    player->Play("low");
    Run();
    player->CrossFade("high", 0.4f);
    // Half of the 0.4 seconds: equal weights of 0 and 10 give 5.
    Run(2);
    EXPECT_NEAR(ArmX(), 5, 1e-3f);
    // The fade is complete, and the clip that reached weight 0 has ended.
    Run(2);
    EXPECT_NEAR(ArmX(), 10, 1e-3f);
    EXPECT_FALSE(player->IsPlaying("low"));
    player->CrossFadeQueued("low", 0.1f);
    // At full weight at once. It moves y, which the other clips don't, so x stays as it was.
    player->Blend("up", 1, 0);
    Run();
    EXPECT_TRUE(Near(arm->transform->LocalPosition(), {10, 7, 0}));
    // A looping clip has no end and would hold the queue back. With it gone, "low" starts when
    // "high" has no more than 0.1 seconds left.
    player->Stop("up");
    Run(8);
    EXPECT_TRUE(player->IsPlaying("low"));
    EXPECT_NEAR(ArmX(), 0, 1e-3f);
    EXPECT_FALSE(player->Play("unknown"));
}

// ---- the animator ----

static std::shared_ptr<AnimatorController> Machine() {
    // The body layer goes between Idle and Rise by "on", and from elsewhere to Rise by the trigger
    // "go"; "pace" multiplies the speed of Rise. The head layer moves only z and begins in a state
    // without a clip, so it leaves the body's values alone. Idle doesn't move y, which shows
    // whether a value returns after Rise.
    const auto still = MakeClip("idle", {Line("Arm", "Transform.position.x", "0: 1; 1: 1")}, WrapMode::Loop);
    const auto rise = MakeClip(
        "rise", {Line("Arm", "Transform.position.x", "0: 0; 2: 4"), Line("Arm", "Transform.position.y", "0: 3; 2: 3")},
        WrapMode::Once, {{1, "Hear", "middle"}});
    const auto nod = MakeClip("nod", {Line("Arm", "Transform.position.z", "0: 0; 1: 2")}, WrapMode::Loop);
    auto machine = std::make_shared<AnimatorController>();
    machine->parameters = {
        {"on", ParameterKind::Truth}, {"go", ParameterKind::Trigger}, {"pace", ParameterKind::Number, 1}};
    machine->layers = {
        {"body",
         1,
         {{"Idle", still, 1, "", {{"Rise", "on"}}},
          {"Rise", rise, 1, "pace", {{"Idle", "!on and pace < 2", -1, 0.4f}}}},
         {{"Rise", "go"}}},
        {"head", 1, {{"Rest"}, {"Nod", nod}}},
    };
    machine->Prepare([](const std::string& error) { ADD_FAILURE() << error; });
    return machine;
}

TEST_F(Motion, AtSpeedZeroAJumpStillPosesTheModel) {
    auto* animator = lamp->Add<Animator>();
    animator->controller = Machine();
    animator->speed = 0;
    Run();
    EXPECT_EQ(ArmX(), 1);
    // Idle is left by this, and Rise is kept from falling back, since its way out needs "on" to be
    // off.
    animator->SetBool("on", true);
    for (float share : {0.25f, 0.75f, 0.5f}) {
        // Giving a time jumps even within the state that already plays. Rise ends at x 4, so x is
        // the share times 4.
        animator->Play("Rise", 0, share);
        Run(3);
        EXPECT_NEAR(ArmX(), share * 4, 1e-4f);
        EXPECT_EQ(animator->NormalizedTime(), share);
    }
    animator->Play("Nod", 1, 0.5f);
    // Poses inside the call, without a frame: x 2 and y 3 from Rise, z 1 from Nod.
    animator->Evaluate();
    EXPECT_TRUE(Near(arm->transform->LocalPosition(), {2, 3, 1}));
    EXPECT_EQ(animator->StateName(1), "Nod");
    EXPECT_EQ(animator->ClipName(0), "rise");
    // The jump to 0.5 lands on the event at 1 second, but standing still passes no events.
    EXPECT_EQ(ear->heard, "");

    animator->Play("Unknown", 0, 0.1f);
    // Parameters return to their first values too; with "on" still set, the next Evaluate would
    // leave Idle again.
    animator->Rebind();
    animator->Evaluate();
    EXPECT_EQ(animator->StateName(), "Idle");
    EXPECT_TRUE(Near(arm->transform->LocalPosition(), {1, 0, 0})) << "what no state moves any more returns";
}

TEST_F(Motion, ParametersSteerStatesAndTheirSpeed) {
    auto* animator = lamp->Add<Animator>();
    animator->controller = Machine();
    animator->SetBool("on", true);
    animator->SetBool("unknown", true);
    EXPECT_FALSE(animator->GetBool("unknown"));
    // The change of state comes before the first step, so all 1.1 seconds count: 1.1 / 2 = 0.55,
    // just past the event at 1.
    Run(11);
    EXPECT_EQ(animator->StateName(), "Rise");
    EXPECT_EQ(ear->heard, "middle ");
    EXPECT_NEAR(animator->NormalizedTime(), 0.55f, 1e-4f);
    animator->SetNumber("pace", -1);  // backwards past the event
    // Back to 0.9 seconds, where x is 1.8; the event is passed a second time.
    Run(2);
    EXPECT_NEAR(ArmX(), 1.8f, 1e-4f);
    EXPECT_EQ(ear->heard, "middle middle ");

    animator->SetNumber("pace", 1);
    Run(20);
    // An animator's time isn't clamped, not even for a clip that plays once; the pose stays at the
    // end.
    EXPECT_GT(animator->NormalizedTime(), 1);
    EXPECT_EQ(ArmX(), 4);
    animator->SetBool("on", false);
    // Half of the 0.4 second fade from 4 to 1 gives 2.5.
    Run(2);
    EXPECT_NEAR(ArmX(), 2.5f, 1e-3f) << "half-way back to 1";
    Run(3);
    EXPECT_EQ(ArmX(), 1);
    animator->SetTrigger("go");
    Run();
    EXPECT_EQ(animator->StateName(), "Rise");
    // Taking the transition used the trigger up.
    EXPECT_FALSE(animator->GetBool("go"));
}

TEST_F(Motion, AnAnimatorBeginsAnewUnlessItKeepsItsState) {
    for (bool keeps : {false, true}) {
        auto* animator = SceneObject::Create("a")->Add<Animator>();
        animator->controller = Machine();
        animator->keepStateWhileOff = keeps;
        animator->SetBool("on", true);
        animator->Play("Rise", 0, 0.5f);
        Run();
        animator->object->SetActive(false);
        animator->object->SetActive(true);
        // No frame has run since the object came back: asking for the name is enough to begin
        // anew.
        EXPECT_EQ(animator->StateName(), keeps ? "Rise" : "Idle");
    }
}
