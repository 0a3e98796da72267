/*
 * Puts a tween on a lamp below a device, jumps the timeline to chosen frames and reads what the
 * tween left on the object. Lamp builds the pair and must come before GoTo, which uses the device
 * made last. The first stage.Frame lets the tween start, so marks and settings are filled in
 * before it. The mesh test needs no timeline and calls the morpher directly.
 */
#include "engine/render/mesh_renderer.h"
#include "scene_lessons/framework/timeline/look_tweens.h"
#include "scene_lessons/framework/timeline/shape_tweens.h"
#include "scene_lessons/framework/timeline/timeline_fixture.h"

class Tweens : public Timeline {
protected:
    // A lamp below a device of so many frames that only moves by jumps.
    template <class Tween>
    Tween* Lamp(float frames) {
        device = Make({{"Run", frames / 10}});
        // At speed 0 the timeline stands still between jumps, so the expected values are exact for
        // the chosen frame.
        device->defaultAnimationSpeed = 0;
        SceneObject* lamp = SceneObject::Create("Lamp", device->object);
        lamp->Add<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
        return lamp->Add<Tween>();
    }
    void GoTo(float frame) {
        device->PlayAnimationAtNormalizedTime(frame / float(device->GetTotalAnimationFrames()));
        stage.Frame();
    }

    AnimatorControl* device = nullptr;
};

TEST_F(Tweens, ChangeTheirValueInsideTheirMarks) {
    auto* opacity = Lamp<VisibilityControl>(100);
    opacity->marks = {{{"", 10, 20}, 0.2f, 0.4f}, {{"", 20, 40}, 0.4f, 0.8f}};
    const auto shown = [&] { return opacity->Get<Renderer>()->SharedMaterial()->GetColor().a; };
    stage.Frame();

    // Frame 15 is half of the first mark, 0.2 + 0.2 * 0.5 = 0.3. Frame 5 comes twice: first with
    // no mark in force, so the material keeps its 1, then after 15, when the first mark holds its
    // start of 0.2.
    struct Case {
        float frame, alpha;
    };
    // At first nothing is in force; later the last mark holds its nearer end.
    for (const Case& each : {Case{5, 1}, {15, 0.3f}, {30, 0.6f}, {90, 0.8f}, {15, 0.3f}, {5, 0.2f}}) {
        GoTo(each.frame);
        EXPECT_NEAR(shown(), each.alpha, 1e-4f) << each.frame;
    }
}

TEST_F(Tweens, BeginWithTheirOwnTimeline) {
    auto* busy = Lamp<VisibilityControl>(100);
    busy->marks = {{{"", 0, 100}, 0, 1}};
    GoTo(90);
    // This makes a second device, still at its beginning, so the 90 frames of the first must not
    // show. The mark begins at frame 0 and is shown at the start.
    auto* fresh = Lamp<VisibilityControl>(100);
    fresh->marks = {{{"", 0, 100}, 0.25f, 1}};
    stage.Frame();
    EXPECT_NEAR(fresh->Get<Renderer>()->SharedMaterial()->GetColor().a, 0.25f, 1e-4f);
}

TEST_F(Tweens, RepeatTheirMarksInALoop) {
    auto* opacity = Lamp<VisibilityControl>(300);
    opacity->marks = {{{"", 0, 30}, 0, 1}};
    opacity->loopFrom = 50;
    opacity->loopTo = 200;
    stage.Frame();
    struct Case {
        float frame, alpha;
    };
    // The first round runs from 50 to 80, so 40 is held at its start and 65 is half-way. 86 lies 6
    // frames into the next round of 30, which gives 0.2. 250 is past loopTo and keeps the 0.5 from
    // 95.
    for (const Case& each : {Case{40, 0}, {65, 0.5f}, {86, 0.2f}, {95, 0.5f}, {250, 0.5f}}) {
        GoTo(each.frame);
        stage.Frame();  // the marks follow into a new round
        EXPECT_NEAR(opacity->Get<Renderer>()->SharedMaterial()->GetColor().a, each.alpha, 1e-3f) << each.frame;
    }
}

TEST_F(Tweens, ALightFallsBackWhilePaused) {
    auto* tween = Lamp<LightIntensityControl>(100);
    tween->lights = {tween->object->Add<Light>()};
    tween->marks = {{{"", 10, 20}, 1, 3}};
    tween->onlyWhenPlaying = true;
    stage.Frame();
    GoTo(50);
    EXPECT_EQ(tween->lights[0]->intensity, 1);  // no mark was met yet
    GoTo(15);
    EXPECT_NEAR(tween->lights[0]->intensity, 2, 1e-3f);
    GoTo(50);
    // Idle sets 1 here, but the device counts as playing, so Calculate follows and sets the end
    // value 3. After the pause below just Idle is left.
    EXPECT_EQ(tween->lights[0]->intensity, 3);
    device->Pause();
    stage.Frame();
    EXPECT_EQ(tween->lights[0]->intensity, 1);
}

TEST_F(Tweens, HaveTheLastWordOverClips) {
    auto* tween = Lamp<CenterAnimationControl>(100);
    tween->marks = {{{"", 10, 20}, {0, 0, 0}, {10, 0, 0}}};
    auto clip = std::const_pointer_cast<AnimationClip>(device->Get<Animation>()->State("Run")->clip);
    // The clip holds the lamp at 5 5 5 throughout, so the 5 0 0 below can come only from a tween
    // that writes later.
    clip->curves = {{"Lamp", "Transform.position", "0: 5 5 5; 10: 5 5 5"}};
    clip->Prepare([](const std::string& fault) { ADD_FAILURE() << fault; });
    stage.Frame();
    GoTo(15);
    EXPECT_TRUE(Near(tween->transform->Position(), Vec3(5, 0, 0)));
}

TEST_F(Tweens, KeepTheirEndsWhereTheyWere) {
    auto* tween = Lamp<TransformControl>(100);
    SceneObject *from = SceneObject::Create("From"), *to = SceneObject::Create("To");
    to->transform->SetPosition({4, 0, 0});
    to->transform->SetEuler({0, 90, 0});
    tween->marks = {{{"", 10, 20}, from->transform, to->transform}};
    tween->scale = false;
    // The markers are made in this frame, so the object may be destroyed after it, but not before.
    stage.Frame();
    to->Destroy();
    GoTo(15);
    EXPECT_TRUE(Near(tween->transform->Position(), Vec3(2, 0, 0)));
    EXPECT_NEAR(tween->transform->Euler().y, 45, 1e-3f);
}

TEST_F(Tweens, SwitchObjectsOncePerChange) {
    auto* tween = Lamp<ActiveObjectsControl>(100);
    SceneObject* spark = SceneObject::Create("Spark");
    tween->childrenToControl = {spark};
    tween->marks = {{{"", 10, 20}, false}, {{"", 20, 30}, true}};
    stage.Frame();
    GoTo(15);
    EXPECT_FALSE(spark->IsActive());
    spark->SetActive(true);  // somebody else's business until the next mark
    // Still the same mark with the same value, so the tween leaves the spark alone. It takes the
    // visit to frame 25 to make false a change again.
    GoTo(16);
    EXPECT_TRUE(spark->IsActive());
    GoTo(25);
    GoTo(15);
    EXPECT_FALSE(spark->IsActive());
}

TEST_F(Tweens, MorphBetweenMeshes) {
    SceneObject* cell = SceneObject::Create("Cell");
    // Kept inactive while the meshes are filled in, because the morpher checks and copies them
    // when it is created.
    cell->SetActive(false);
    cell->Add<MeshRenderer>();
    auto* morpher = cell->Add<MeshMorpher>();
    for (float x : {0.f, 1.f, 5.f}) {
        morpher->m_Meshes.push_back(std::make_shared<Mesh>());
        morpher->m_Meshes.back()->SetPositions({{x, 0, 0}});
    }
    cell->SetActive(true);
    struct Case {
        float morph, x;
    };
    // The vertex lies at 0, 1 and 5 in the three meshes, so 1.5 gives 1 + 4 * 0.5 = 3. 9 and -3
    // stop at the last and the first mesh.
    for (const Case& each : {Case{0.5f, 0.5f}, {1.5f, 3}, {2, 5}, {9, 5}, {-3, 0}}) {
        morpher->SetMorph(each.morph);
        EXPECT_EQ(cell->Get<MeshRenderer>()->mesh->Positions()[0].x, each.x) << each.morph;
    }
    // The morphing went into a copy, so the source mesh is unchanged.
    EXPECT_EQ(morpher->m_Meshes[0]->Positions()[0].x, 0);
}
