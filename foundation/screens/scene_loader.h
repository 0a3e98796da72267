#pragma once
#include <string>
#include <vector>

#include "engine/core/world.h"

// Loads the scenes of the newer screens behind a loading screen.
class QelSceneManager : public Component {
public:
    struct LoadingScreenSceneOverride {
        std::string sceneName;
        int sceneIndex = -1;
        Ref<SceneObject> overrideLoadingScreen;
    };

    static Ref<QelSceneManager> instance;

    Ref<SceneObject> loadingScreen;
    float loadingScreenWarmup = 0.5f;
    std::vector<LoadingScreenSceneOverride> overrideLoadingScreens;

    // A load that still waits is given up; one that has begun runs to its end.
    void LoadScene(std::string sceneName, Callback<> doneListener = {});
    void LoadScene(int sceneNumber, Callback<> doneListener = {});
    void LoadSceneAfterSeconds(std::string sceneName, float seconds, Callback<> doneListener = {});
    void LoadSceneAfterSeconds(int sceneNumber, float seconds, Callback<> doneListener = {});
    static void OpenScene(std::string sceneName);  // for buttons in data

    SceneObject* GetLoadingScreen(const std::string& sceneName) const;
    SceneObject* GetLoadingScreen(int sceneIndex) const;
    SceneObject* EnableLoadingScreen(SceneObject* loadingScreenGO);

    static const std::string& GetLoadedSceneName() { return ActiveSceneName(); }
    static int GetLoadedSceneBuildIndex() { return ActiveSceneIndex(); }

    void OnCreate() override;

private:
    void GiveUpWaitingLoads();
    Routine Load(std::string name, int index, float delay, Callback<> doneListener);

    Ref<SceneObject> lastingScreen;  // takes over again when a screen has gone with its scene
    std::vector<Ref<SceneObject>> shownScreens;
};
