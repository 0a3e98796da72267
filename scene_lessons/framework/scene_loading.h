#pragma once
#include <memory>
#include <string>

#include "engine/core/world.h"

// Changes the scene of scene lessons: what the learner did in the one that is left is kept for the next visit.
class ZorSceneManager : public Component {
public:
    static const std::string& loadedLevelName() { return ActiveSceneName(); }  // the old one until the new one is there

    static void LoadScene(int index);
    static void LoadScene(const std::string& name);
    static std::shared_ptr<SceneLoad> LoadSceneAsync(const std::string& name);  // for who shows the progress
    static void LoadMainScene() { LoadScene(1); }
    static void LoadMainSceneOnButtonClick();  // keeps nothing
    static void PrepareToLoad();
};

// Carries a step into the scene that is being loaded, and selects it there.
class StartSceneAtParticularStep : public Component {
public:
    std::string stepName, scene;

    static StartSceneAtParticularStep* Create(const std::string& scene, const std::string& stepName);  // in place of a former one
    static void GiveUp();          // the scene can't be loaded
    static bool IsForThisScene();  // then nobody else needs to select its first step

    void OnUpdate() override;

private:
    Routine SelectStep();

    bool isSelecting = false;
    static Ref<StartSceneAtParticularStep> latest;
};

// For a button that leads home.
class LoadMainScene : public Component {
public:
    void OnClick() { ZorSceneManager::LoadMainScene(); }
};
