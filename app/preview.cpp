/*
 * Sets up what a template or a scene needs when it is opened without the app's usual start.
 * ShowTemplate starts the services, copies the template, and gives the copy a light and a camera
 * where none is running. BeginAtStep leaves an object behind that names the step at which the
 * scene, loaded afterwards, is to begin.
 */
#include "app/preview.h"

#include "engine/core/paths.h"
#include "engine/core/world.h"
#include "engine/data/theme.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/track_manager.h"

void StartServices() {
    if (const SceneObject* services = FindTemplate("App")) GoLive({services->CopyOutside()});
}

static void LightUp() {
    // A light that came with the template or the services is kept, and then the sky is left alone
    // too.
    if (!RunningLights().empty()) return;
    SceneObject::Create("Light")->Add<Light>()->transform->SetEuler({50, -30, 0});
    if (!TheEnvironment().skybox) TheEnvironment().skybox = std::make_shared<Material>("Skybox/Gradient");
}

static void LookAtAll(const std::vector<Renderer*>& renderers) {
    // The list must not be empty; ShowTemplate returns before this if it is.
    Bounds all = renderers[0]->WorldBounds();
    for (const Renderer* renderer : renderers) all.Include(renderer->WorldBounds());
    auto* camera = SceneObject::Create("Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    camera->fieldOfView = 35;
    // Half the diagonal is the radius of a ball around everything. With an opening of 35 degrees
    // it fits from 0.5 / sin(17.5°), about 1.66 diagonals, so 1.7 leaves a small margin. A cube
    // with sides of 2 has a diagonal of 3.46 and is seen from 5.9 away. The lower limit keeps the
    // camera off the center when the size is zero.
    const float away = std::max(Length(all.Size()), 0.01f) * 1.7f;
    // Both planes follow the distance, so tiny and huge templates are equally well inside them.
    camera->nearPlane = away / 100;
    camera->farPlane = away * 10;
    camera->transform->SetPosition(all.Center() + Normalized(Vec3(0.5f, 0.4f, -1)) * away);
    camera->transform->LookAt(all.Center());
}

// What belongs on a canvas gets the one of the app's screens.
static SceneObject* MakePage() {
    const SceneObject* canvas = FindTemplate("Style-Default/OverlayCanvas");
    SceneObject* page = canvas ? canvas->Copy() : nullptr;
    if (page) page->Add<Image>()->SetColor(ThemeColor("page"));
    return page;
}

bool ShowTemplate(const std::string& name) {
    const SceneObject* original = FindTemplate(name);
    if (!original) {
        LogError("There is no template \"", name, "\".");
        return false;
    }
    StartServices();
    // Only a rectangle that brings no canvas of its own needs a page to stand on.
    const bool needsCanvas = original->transform->As<RectTransform>() && !original->GetBelowWithInactive<Canvas>();
    const auto renderers = original->Copy(needsCanvas ? MakePage() : nullptr)->GetAllBelow<Renderer>();
    // Without renderers there is nothing to light or to frame, which is no error.
    if (renderers.empty()) return true;
    LightUp();
    if (!Camera::Main() && RunningCameras().empty()) LookAtAll(renderers);
    return true;
}

void BeginAtStep(const std::string& scene, int step) {
    for (const Track* track : TrackManager::Instance().GetAllTracks()) {
        // The length is compared first, since the index after it would be out of range on a
        // shorter track. Step 3 looks at stepsList[2]; the first track with that step in this
        // scene wins.
        if (step > int(track->stepsList.size()) || track->stepsList[size_t(step) - 1]->sceneId != scene) continue;
        StartSceneAtParticularStep::Create(scene, track->stepsList[size_t(step) - 1]->id);
        return;
    }
    LogWarning("Step ", step, " of no track is in the scene ", scene);
}
