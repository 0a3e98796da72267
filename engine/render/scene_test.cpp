#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/shapes.h"

class SceneDrawing : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(OpenWindow("test", {1280, 720})); }
    void TearDown() override {
        ResetWorld();
        TheEnvironment() = {};
        CloseWindow();
    }
    static MeshRenderer* Shape(const char* name, Vec3 place, Color color, const char* shader = "Shared Pipeline/Lit") {
        auto* renderer = SceneObject::Create(name)->Add<MeshRenderer>();
        renderer->mesh = FindShape(name);
        renderer->transform->SetPosition(place);
        auto material = std::make_shared<Material>(shader);
        material->SetColor(color);
        renderer->SetMaterial(material);
        return renderer;
    }
};

TEST_F(SceneDrawing, Look) {
    auto* camera = SceneObject::Create("Camera")->Add<Camera>();
    camera->transform->SetPosition({0, 2.5f, -6});
    camera->transform->LookAt({0, 0.3f, 0});
    camera->fieldOfView = 40;
    auto* light = SceneObject::Create("Sun")->Add<Light>();
    light->transform->SetEuler({50, -30, 0});
    TheEnvironment().skybox = std::make_shared<Material>("Skybox/Gradient");
    const char* names[] = {"box", "sphere", "cylinder", "cone", "torus", "capsule"};
    const Color colors[] = {Color::FromBytes(255, 198, 77), Color::FromBytes(122, 219, 214), Color::FromBytes(230, 110, 90),
                            Color::FromBytes(120, 160, 230), Color::FromBytes(240, 240, 240), Color::FromBytes(140, 200, 120)};
    for (int i = 0; i < 6; ++i) {
        auto* r = Shape(names[i], {-2.5f + float(i), i == 5 ? 1.f : 0.5f, float(i % 2) * 0.8f}, colors[i]);
        if (i == 0) r->transform->SetEuler({0, 30, 0});
        if (i == 4) r->OwnMaterial()->SetNumber("_Smoothness", 0.85f), r->transform->SetEuler({-60, 0, 0});
        if (i == 1) r->object->layer = 6;
    }
    auto* floor = Shape("plane", {0, 0, 0}, Color::FromBytes(70, 100, 115));
    floor->transform->SetLocalScale({12, 1, 12});
    RunFrame(0.02f);
    WriteBytes("/tmp/r/look.png", EncodePng(CaptureScreen()));
}
