/*
 * Measures how long the same rays from the origin take through a random but repeatable crowd of
 * turned and scaled boxes and spheres.
 */
#include <benchmark/benchmark.h>

#include "engine/core/world.h"
#include "engine/math/random.h"
#include "engine/physics/simple_colliders.h"

// 1,000 rays through 500 colliders: 1 ms.
static void RaysThroughManyColliders(benchmark::State& state) {
    ResetWorld();
    SeedRandom(1);
    for (int i = 0; i < 500; ++i) {
        SceneObject* object = SceneObject::Create("x");
        object->transform->SetPosition({RandomFloat(-50, 50), RandomFloat(-50, 50), RandomFloat(-50, 50)});
        object->transform->SetEuler({RandomFloat(0, 90), RandomFloat(0, 90), 0});
        object->transform->SetLocalScale(Vec3(RandomFloat(1, 6)));
        // Every third one, starting with the first, is a sphere: 167 spheres and 333 boxes.
        if (i % 3)
            object->Add<BoxCollider>();
        else
            object->Add<SphereCollider>();
    }
    std::vector<Ray> rays;
    for (int i = 0; i < 1000; ++i) rays.push_back({{0, 0, 0}, RandomDirection()});
    int hits = 0;
    for (auto _ : state) {
        for (const Ray& ray : rays) hits += CastRay(ray).has_value();
    }
    state.counters["target"] = 1;
    // The sum runs over all iterations, so this gives the hits of one pass, which should stay
    // equal while only speed changes.
    state.counters["hits"] = hits / double(state.iterations());
    ResetWorld();
}
BENCHMARK(RaysThroughManyColliders)->Unit(benchmark::kMillisecond);
