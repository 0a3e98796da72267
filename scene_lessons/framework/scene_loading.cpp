/*
 * Leads from one scene to another and can carry a step along. The loading methods first let the
 * PersistenceManager take the state of the scene that is left, except the one for the button. A
 * StartSceneAtParticularStep lives on an object that survives the change, watches for its scene to
 * become the active one, and then selects its step through the TrackManager.
 */
#include "scene_lessons/framework/scene_loading.h"

#include "foundation/screens/scene_loader.h"
#include "scene_lessons/framework/persistence.h"
#include "scene_lessons/framework/step_setup.h"
#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(ZorSceneManager, METHOD(LoadMainScene), METHOD(LoadMainSceneOnButtonClick));
REGISTER_COMPONENT(StartSceneAtParticularStep, FIELD(stepName), FIELD(scene));
REGISTER_COMPONENT(LoadMainScene, METHOD(OnClick), OPEN_TO_CONTENT);

Ref<StartSceneAtParticularStep> StartSceneAtParticularStep::latest;

// ---- loading ----

void ZorSceneManager::PrepareToLoad() { PersistenceManager::Instance().UnloadedScene(); }

// Serves both an index and a name; a QelSceneManager takes over the loading if there is one.
template <class Scene>
static void Load(const Scene& scene) {
    if (QelSceneManager::instance) {
        QelSceneManager::instance->LoadScene(scene);
    } else {
        ::LoadScene(scene);
    }
}

void ZorSceneManager::LoadScene(int index) {
    PrepareToLoad();
    Load(index);
}

void ZorSceneManager::LoadScene(const std::string& name) {
    PrepareToLoad();
    Load(name);
}

std::shared_ptr<SceneLoad> ZorSceneManager::LoadSceneAsync(const std::string& name) {
    PrepareToLoad();
    // Goes straight to the engine, whose handle tells the caller about progress and failure.
    return ::LoadScene(name);
}

void ZorSceneManager::LoadMainSceneOnButtonClick() { Load(1); }

// ---- starting at a step ----

StartSceneAtParticularStep* StartSceneAtParticularStep::Create(const std::string& scene, const std::string& stepName) {
    // A former request is dropped first, so that two holders can't compete for the selection.
    GiveUp();
    SceneObject* holder = SceneObject::Create("StepSetter");
    holder->KeepAcrossScenes();
    latest = holder->Add<StartSceneAtParticularStep>();
    latest->stepName = stepName;
    latest->scene = scene;
    return latest;
}

void StartSceneAtParticularStep::GiveUp() {
    if (latest) latest->object->Destroy();
    latest = nullptr;
}

bool StartSceneAtParticularStep::IsForThisScene() { return latest && latest->scene == ZorSceneManager::loadedLevelName(); }

void StartSceneAtParticularStep::OnUpdate() {
    // Runs each frame until the wanted scene is active; isSelecting keeps the routine from being
    // started twice.
    if (isSelecting || scene != ZorSceneManager::loadedLevelName()) return;
    isSelecting = true;
    StartRoutine(SelectStep());
}

Routine StartSceneAtParticularStep::SelectStep() {
    StepSetupManager::Instance()->initialStepID.clear();
    for (int i = 0; i < 3; ++i) co_await Seconds(0.1f);
    object->Destroy();
    // The scene may have changed during the 0.3 seconds of waiting, and the step would not belong
    // there.
    if (scene == ZorSceneManager::loadedLevelName()) TrackManager::SelectStepById(stepName);
}
