/*
 * Checks the animation starters and some particle and trail helpers on a small stage whose time
 * the tests move on by hand. Each test builds its objects, lets a frame pass so that they start,
 * then changes something and compares the state after further frames.
 */
#include "scene_lessons/kit/looks/animation_starts.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/kit/looks/particles.h"
#include "scene_lessons/kit/looks/players.h"

static std::shared_ptr<AnimationClip> Clip(const std::string& name, float length) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = name;
    clip->length = length;
    // Ten frames a second make a frame a tenth of a second, so the expected times can be worked
    // out by hand.
    clip->frameRate = 10;
    clip->wrap = WrapMode::Loop;
    return clip;
}

TEST(AnimationStarts, ClicksPlayAndStopAState) {
    auto controller = std::make_shared<AnimatorController>();
    controller->layers = {{.name = "Base", .states = {{.name = "Open", .clip = Clip("open", 1)}}}};
    controller->layers[0].states[0].clip->wrap = WrapMode::Once;
    controller->Prepare([](const std::string& fault) { ADD_FAILURE() << fault; });

    using onSecond = ClickPlayAnim::onSecond;
    struct Case {
        onSecond second;
        const char* states;  // time and speed 0.5 s after the first, second and third click
    };
    // With a clip of 1 s, restart shows 0.5 after each click because each begins at 0. After a
    // pause the third click also gives 0.5, not 1, as it starts anew. With none the clicks change
    // nothing, and the time runs on to 1.5.
    const Case cases[] = {
        {onSecond::restart, "0.5*1 0.5*1 0.5*1 "},
        {onSecond::rewind, "0.5*1 0*0 0.5*1 "},
        {onSecond::pausePlay, "0.5*1 0.5*0 0.5*1 "},
        {onSecond::none, "0.5*1 1*1 1.5*1 "},
    };
    for (const Case& each : cases) {
        Stage stage;
        SceneObject* door = stage.Load("<object><Animator/><BoxCollider/><ClickPlayAnim stateName='Open'/></object>");
        auto* animator = door->Get<Animator>();
        animator->controller = controller;
        door->Get<ClickPlayAnim>()->toDoOnSecondClick = each.second;
        // This frame runs OnStart, which sets the speed to 0; DoClick needs that to take the first
        // click as a first one.
        stage.Frame();
        EXPECT_EQ(animator->speed, 0);
        std::string states;
        for (int click = 0; click < 3; ++click) {
            door->Get<ClickPlayAnim>()->DoClick();
            stage.Run(0.5f);
            // Rounding to tenths absorbs small differences from the length of the frames.
            states += Concat(std::round(animator->NormalizedTime() * 10) / 10, "*", animator->speed, " ");
        }
        EXPECT_EQ(states, each.states);
    }
}

TEST(AnimationStarts, AClipFollowsAnotherOneSomeFramesLater) {
    Stage stage;
    auto* leader = SceneObject::Create("Leader")->Add<Animation>();
    leader->AddClip(Clip("walk", 2));
    SceneObject* object = SceneObject::Create("Follower");
    ClipState* state = object->Add<Animation>()->AddClip(Clip("swing", 2));
    auto* look = object->Add<LookToParentAnimation>();
    look->parentAnimation = leader;
    look->delay = 5;
    stage.Frame();
    // Two of the times lie between frames, to test the rounding down: 0.55 is frame 5, and 5 more
    // give 1.0 s. 1.75 is frame 17, and 22 wraps round to 0.2 s.
    for (float time : {0.f, 0.55f, 1.75f}) {
        leader->DefaultState()->time = time;
        stage.Frame();
        EXPECT_NEAR(state->time, std::fmod(std::floor(time * 10) / 10 + 0.5f, 2.f), 1e-4f) << time;
    }
}

TEST(AnimationStarts, ATrailComesBackAfterAJump) {
    Stage stage;
    auto* trail = stage.Load<TrailRenderer>("<object><TrailRenderer time='3'/><ResetTrailRenderer/></object>");
    trail->object->SetActive(false);
    // A second reset must not take the -1 of the first for the time to bring back, or the trail
    // would never return to 3.
    trail->object->SetActive(true);  // twice in one frame
    EXPECT_EQ(trail->time, -1);
    stage.Frame(3);
    EXPECT_EQ(trail->time, 3);
}

TEST(Particles, FollowDistanceAndSize) {
    Stage stage;
    SceneObject* object = stage.Load(R"(<object><ParticleSystem size="0.5" rate="8"/>
        <ParticleParameterByDistance toCompare="Far"><parameters><item Atribute="Emission" Influence="2"/></parameters></ParticleParameterByDistance>
        <ParticleResize Object="Far" particle="." referencia="byX"/><object name="Far" position="0 0 3" scale="2 1 1"/></object>)");
    const auto* particles = object->Get<ParticleSystem>();
    stage.Frame();
    // The rate of 8, times the distance of 3, times the influence of 2.
    EXPECT_FLOAT_EQ(particles->rate, 48);
    object->Child("Far")->transform->SetLocalScale({-6, 1, 1});
    object->Child("Far")->transform->SetLocalPosition({0, 0, 0});
    stage.Frame();
    EXPECT_FLOAT_EQ(particles->rate, 0);
    // The width went from 2 to -6, three times as much without the sign, so 0.5 becomes 1.5.
    EXPECT_FLOAT_EQ(particles->size, 1.5f);
}
