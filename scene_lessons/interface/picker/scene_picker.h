#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/world.h"
#include "engine/ui/label.h"

// The page that scene lessons are chosen from: a card for each scene. The card starts the scene, a line of its index the
// scene at that step. The index stands on the card, or opens over the page.
class MainSceneSelectorGUI : public Component {
public:
    std::vector<std::string> scenes;
    std::string styleToUse;  // none: the current style's template
    std::vector<Color> backgroundColors{Color::FromBytes(0, 128, 180).WithAlpha(0.7f), Color::FromBytes(0, 129, 77).WithAlpha(0.7f),
                                        Color::FromBytes(109, 9, 197).WithAlpha(0.7f), Color::FromBytes(201, 0, 66).WithAlpha(0.7f),
                                        Color::FromBytes(234, 42, 0).WithAlpha(0.7f)};
    static inline float horizontalSliderNormalizedPosition = 0, verticalSliderNormalizedPosition = 1;  // where the learner left the page

    void WriteSceneIndexInRT(const std::string& sceneName, RectTransform* holder);
    void OpenIndex(const std::string& sceneName);
    void LoadSceneThroughIndex(const std::string& sceneName, const std::string& pointerName);
    void LoadSceneRequested(const std::string& scene);
    void storeSliderPosition();
    void QuitRequested();

    void OnStart() override;
    void OnUpdate() override;

private:
    SceneObject* CopyOfPage() const;
    void FindParts();
    void SetUpButtons();
    void ChooseCardSize();
    void AddScene(size_t number);
    void ReturnToLastPosition();
    Routine AsyncLoadingLevel(std::string scene);

    Ref<SceneObject> myUI, scenePrefab, indexPrefab, sectionsHolder, scenesHolder, loadingScreen;
    Ref<RectTransform> singleSceneSizeRef, twoSceneSizeRef, threeSceneSizeRef, manySceneSizeRef;
    Ref<TextGraphic> loadingPerc;
    std::shared_ptr<SceneLoad> async;
};
