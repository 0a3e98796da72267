/*
 * Loads scenes by name or number behind a loading screen, with an optional delay. The public calls
 * all end in the routine Load, which waits, puts up a screen, starts the engine's load and follows
 * it to its end. LoadScene first drops the loads still waiting here, while LoadSceneAfterSeconds
 * adds to them. The first manager created is the shared instance, and later ones only pass it
 * their screens.
 */
#include "foundation/screens/scene_loader.h"

#include "foundation/screens/content_root.h"

REGISTER_RECORD(QelSceneManager::LoadingScreenSceneOverride, FIELD(sceneName), FIELD(sceneIndex), FIELD(overrideLoadingScreen));
REGISTER_COMPONENT(QelSceneManager, FIELD(loadingScreen), FIELD(loadingScreenWarmup), FIELD(overrideLoadingScreens),
                   METHOD(OpenScene), ORDER(-700));

Ref<QelSceneManager> QelSceneManager::instance;

// Stands in place of a scene number when the name counts, so no real scene may have this number.
static constexpr int kByName = -1;

void QelSceneManager::OnCreate() {
    if (!instance) instance = this;
    // A scene's own manager may bring other screens; one without any changes nothing.
    if (loadingScreen) instance->loadingScreen = loadingScreen;
    // A screen that is not part of the world doesn't go with a scene, so it is kept for when
    // loadingScreen has become empty.
    if (loadingScreen && !loadingScreen->IsInWorld()) instance->lastingScreen = loadingScreen;
    // Replaces the whole list; entries of an earlier manager are not kept.
    if (!overrideLoadingScreens.empty()) instance->overrideLoadingScreens = overrideLoadingScreens;
}

void QelSceneManager::GiveUpWaitingLoads() {
    // Stopped before the screens go, so no routine can go on with a screen that was just removed.
    // Delayed loads are dropped as well.
    StopRoutines();
    for (const auto& screen : std::exchange(shownScreens, {})) {
        if (screen) screen->Destroy();
    }
}

void QelSceneManager::LoadScene(std::string sceneName, Callback<> doneListener) {
    GiveUpWaitingLoads();
    LoadSceneAfterSeconds(std::move(sceneName), 0, std::move(doneListener));
}

void QelSceneManager::LoadScene(int sceneNumber, Callback<> doneListener) {
    GiveUpWaitingLoads();
    LoadSceneAfterSeconds(sceneNumber, 0, std::move(doneListener));
}

void QelSceneManager::LoadSceneAfterSeconds(std::string sceneName, float seconds, Callback<> doneListener) {
    StartRoutine(Load(std::move(sceneName), kByName, seconds, std::move(doneListener)));
}

void QelSceneManager::LoadSceneAfterSeconds(int sceneNumber, float seconds, Callback<> doneListener) {
    StartRoutine(Load("", sceneNumber, seconds, std::move(doneListener)));
}

void QelSceneManager::OpenScene(std::string sceneName) {
    if (!instance) return LogError("QelSceneManager: nothing is there yet to open ", sceneName);
    instance->LoadScene(std::move(sceneName));
}

SceneObject* QelSceneManager::GetLoadingScreen(const std::string& sceneName) const {
    SceneObject* screen = loadingScreen ? loadingScreen : lastingScreen;
    for (const auto& choice : overrideLoadingScreens) {
        // The last match wins, and a match without a screen means that none is shown for this
        // scene.
        if (choice.sceneName == sceneName) screen = choice.overrideLoadingScreen;
    }
    return screen;
}

SceneObject* QelSceneManager::GetLoadingScreen(int sceneIndex) const {
    SceneObject* screen = loadingScreen ? loadingScreen : lastingScreen;
    for (const auto& choice : overrideLoadingScreens) {
        if (choice.sceneIndex == sceneIndex) screen = choice.overrideLoadingScreen;
    }
    return screen;
}

SceneObject* QelSceneManager::EnableLoadingScreen(SceneObject* loadingScreenGO) {
    SceneObject* root = QelMCManager::ContentObject();
    if (root) return loadingScreenGO->Copy(root);
    LogWarning("QelSceneManager: no content root to show a loading screen on");
    return nullptr;
}

// The name is taken by value because the routine outlives the call that started it.
Routine QelSceneManager::Load(std::string name, int index, float delay, Callback<> doneListener) {
    if (delay > 0) co_await Seconds(delay);
    const bool byName = index == kByName;
    // Chosen after the delay, so screens brought by another manager in the meantime count.
    Ref<SceneObject> screen = byName ? GetLoadingScreen(name) : GetLoadingScreen(index);
    // The variable changes from the template to its copy here, and is empty if there was no
    // content root.
    if (screen) shownScreens.push_back(screen = EnableLoadingScreen(screen));
    // Gives the screen time to appear before the load starts. The wait is the same without a
    // screen.
    co_await Frames(2);
    co_await Seconds(loadingScreenWarmup);

    const auto load = byName ? ::LoadScene(name) : ::LoadScene(index);
    load->onDone.Add(std::move(doneListener));
    const auto isOver = [load] { return load->IsDone() || load->HasFailed(); };
    co_await Until(isOver);
    if (load->HasFailed() && screen) screen->Destroy();  // or the learner would never get past it
    // Takes out this load's own screen and references that have become empty; screens of other
    // loads stay listed.
    std::erase_if(shownScreens, [&](const auto& shown) { return !shown || shown == screen; });
}
