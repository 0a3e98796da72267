/*
 * Builds the page of scene cards and takes the learner from it into a scene. At the start it
 * copies the page from a style, finds its parts by name and fills in a card per scene; the scroll
 * position is put back later. A card's button loads its scene directly, while a line of an index
 * first records the step to start at. Both ways end in one loading routine, and the loading screen
 * doubles as the lock that turns further requests away. The scroll position is static, so it
 * outlives the page.
 */
#include "scene_lessons/interface/picker/scene_picker.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/platform/device.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/deferred_calls.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/language_manager.h"
#include "foundation/widgets/grid_helpers.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/markup/content_from_markup.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

REGISTER_COMPONENT(MainSceneSelectorGUI, FIELD(scenes), FIELD(styleToUse), FIELD(backgroundColors), METHOD(LoadSceneRequested), METHOD(QuitRequested));

static constexpr const char* kTutorial = "SceneLessonTutorial";

// Of several objects with one name the last one counts.
static SceneObject* Named(SceneObject* root, std::string_view name) {
    const auto all = root->BelowWithInactive();
    const auto found = std::ranges::find(all.rbegin(), all.rend(), name, &SceneObject::Name);
    return found == all.rend() ? nullptr : *found;
}

template <class T>
static T* Part(SceneObject* root, std::string_view name) {
    SceneObject* found = Named(root, name);
    // Null stands for a missing object as well as a missing component, so callers test the result
    // once.
    return found ? found->Get<T>() : nullptr;
}

// ---- the page ----

SceneObject* MainSceneSelectorGUI::CopyOfPage() const {
    SceneObject* canvas = CanvasManager::GetOverlayCanvasGO();
    // With a style of its own the page comes from that style's folder: Dark would give
    // Style-Dark/MainSceneSelector. Without a page OnStart builds nothing.
    if (styleToUse.empty()) return CopyOfStyleTemplate("MainSceneSelector", canvas);
    const SceneObject* page = ZorResources::Load(Concat("Style-", styleToUse, "/MainSceneSelector"));
    return page ? page->Copy(canvas) : nullptr;
}

void MainSceneSelectorGUI::OnStart() {
    myUI = CopyOfPage();
    if (!myUI) return;
    myUI->SetName("MainSceneSelector");
    myUI->MoveToFirst();
    FindParts();
    SetUpButtons();
    ChooseCardSize();
    for (size_t i = 0; i < scenes.size(); ++i) AddScene(i);
    // Put off because the position is a share of the scrollable size, which the cards just added
    // change.
    CoroutineHelper::CallMethodLater(5, {this, &MainSceneSelectorGUI::ReturnToLastPosition});
}

void MainSceneSelectorGUI::FindParts() {
    // A page may lack parts, which leaves these empty: AddScene then does nothing without
    // ScenePrefab or Content, and OpenIndex nothing without IndexPrefab.
    scenePrefab = Named(myUI, "ScenePrefab");
    indexPrefab = Named(myUI, "IndexPrefab");
    sectionsHolder = Named(myUI, "SectionsHolder");
    scenesHolder = Named(myUI, "Content");
    singleSceneSizeRef = Part<RectTransform>(myUI, "SinglePanelRefSize");
    twoSceneSizeRef = Part<RectTransform>(myUI, "TwoPanelRefSize");
    threeSceneSizeRef = Part<RectTransform>(myUI, "ThreePanelRefSize");
    manySceneSizeRef = Part<RectTransform>(myUI, "ManyPanelRefSize");
    if (auto* title = Part<TextGraphic>(myUI, "AppTitle")) {
        title->SetText(LanguageManager::GetMessage("AppNames", "DISPLAY_" + GlobalSettings::rawAppName(), "Translation"));
    }
}

void MainSceneSelectorGUI::SetUpButtons() {
    if (auto* tutorial = Part<Button>(myUI, "TutorialBtn")) {
        // The button shows only if the tutorial scene's file is among the resources.
        tutorial->object->SetActive(FindResource(Concat("scenes/", kTutorial), ".xml").has_value());
        tutorial->onClick.Add(this, [this] { LoadSceneRequested(kTutorial); });
    }
    if (auto* quit = Part<Button>(myUI, "QuitBtn")) {
        quit->object->SetActive(RunningPlatform() != Platform::IPhonePlayer);
        quit->onClick.Add(this, &MainSceneSelectorGUI::QuitRequested);
    }
}

void MainSceneSelectorGUI::ChooseCardSize() {
    auto* sizes = scenesHolder ? scenesHolder->Get<UIGridCellSizeController>() : nullptr;
    if (!sizes || scenes.empty()) return;
    const Ref<RectTransform> bySceneCount[] = {singleSceneSizeRef, twoSceneSizeRef, threeSceneSizeRef, manySceneSizeRef};
    // One scene takes entry 0, three take entry 2, and four or more share entry 3. The check for
    // an empty list matters here: 0 - 1 would wrap round to a huge index.
    sizes->gridElementRef = bySceneCount[std::min(scenes.size(), std::size(bySceneCount)) - 1];
}

static std::string NameOf(const std::string& scene) { return LanguageManager::GetMessage("SceneNames", scene, "Translation"); }

void MainSceneSelectorGUI::AddScene(size_t number) {
    if (!scenePrefab || !scenesHolder) return;
    const std::string scene = scenes[number];
    SceneObject* panel = scenePrefab->Copy(scenesHolder);
    panel->SetName(scene + "Panel");
    panel->SetActive(true);
    auto* background = Part<Image>(panel, "Background");
    // The colors repeat when there are more cards than colors: with five, the sixth card has the
    // first one's again. An empty list must be caught, as the remainder by zero is undefined.
    if (background && !backgroundColors.empty()) background->SetColor(backgroundColors[number % backgroundColors.size()]);
    if (auto* icon = Part<Image>(panel, "Icon")) {
        icon->SetSprite(ZorResources::Load<Sprite>("MainIcons/" + scene));
        icon->SetEnabled(icon->GetSprite() != nullptr);  // else the background is seen
    }
    if (auto* title = Part<TextGraphic>(panel, "Title")) title->SetText(NameOf(scene));
    if (auto* steps = Part<Button>(panel, "Steps")) steps->onClick.Add(this, [this, scene] { OpenIndex(scene); });
    WriteSceneIndexInRT(scene, Part<RectTransform>(panel, "IndexContentHolder"));
    // The first button that the search finds starts the scene, so the order of buttons in the
    // prefab matters.
    if (auto* button = panel->GetBelowWithInactive<Button>()) button->onClick.Add(this, [this, scene] { LoadSceneRequested(scene); });
}

void MainSceneSelectorGUI::WriteSceneIndexInRT(const std::string& sceneName, RectTransform* holder) {
    const Track* track = TrackManager::Instance().GetTrackById("default_" + sceneName);
    if (!holder || !track) return;
    // An object named FontSizeRef beside the holder, if there is one, is handed on as the
    // reference for the letters.
    RectTransform* letters = holder->ParentRect() ? Part<RectTransform>(holder->object->Parent(), "FontSizeRef") : nullptr;
    const std::string index = SideHtmlContentManager::CreateIndexStep(track, true, "");
    const auto open = [this, sceneName](const std::string& link) { LoadSceneThroughIndex(sceneName, link); };
    std::string title;
    // The title is an output that the call requires; it isn't used here. A click on a piece's link
    // arrives in LoadSceneThroughIndex.
    for (RectTransform* piece : ContentCreatorFromText::GetContentFromText(index, letters, title, false, {this, open})) {
        piece->object->SetParent(holder->object);
    }
}

void MainSceneSelectorGUI::OpenIndex(const std::string& sceneName) {
    if (!indexPrefab) return;
    Ref<SceneObject> index = indexPrefab->Copy(myUI);
    if (auto* title = Part<TextGraphic>(index, "SceneTitle")) title->SetText(NameOf(sceneName));
    // The handler holds its own reference to this copy, so it closes the right index after
    // OpenIndex has returned.
    if (auto* close = Part<Button>(index, "Close")) close->onClick.Add(this, [index] { index->Destroy(); });
    WriteSceneIndexInRT(sceneName, Part<RectTransform>(index, "IndexContentHolder"));
    index->SetActive(true);
}

// ---- where the learner left the page ----

void MainSceneSelectorGUI::storeSliderPosition() {
    const auto* scroll = sectionsHolder ? sectionsHolder->Get<ScrollView>() : nullptr;
    if (!scroll) return LogError("There is no scroll view on ", sectionsHolder ? sectionsHolder->Name() : "SectionsHolder");
    horizontalSliderNormalizedPosition = scroll->HorizontalPosition();
    verticalSliderNormalizedPosition = scroll->VerticalPosition();
}

void MainSceneSelectorGUI::ReturnToLastPosition() {
    auto* scroll = sectionsHolder ? sectionsHolder->Get<ScrollView>() : nullptr;
    if (!scroll) return LogError("There is no scroll view on ", sectionsHolder ? sectionsHolder->Name() : "SectionsHolder");
    scroll->SetPosition({horizontalSliderNormalizedPosition, verticalSliderNormalizedPosition});
}

// ---- into a scene ----

void MainSceneSelectorGUI::LoadSceneThroughIndex(const std::string& sceneName, const std::string& pointerName) {
    // The lock is tested before the step is recorded; otherwise a late click would leave a step
    // behind for a scene that isn't loading. From selectStep:Fire the step Fire is passed on.
    if (!pointerName.starts_with("selectStep") || loadingScreen) return;
    TrackManager::CreateStepSelectionGO(sceneName, Without(pointerName, "selectStep:"));
    LoadSceneRequested(sceneName);
}

void MainSceneSelectorGUI::LoadSceneRequested(const std::string& scene) {
    if (loadingScreen) return;  // a second click while the first one is on its way
    storeSliderPosition();
    TrackManager::trackToUse.clear();  // one of a lesson plan may still be chosen
    StartRoutine(AsyncLoadingLevel(scene));
}

// The name is taken by value because the routine runs on after the caller's string may be gone.
Routine MainSceneSelectorGUI::AsyncLoadingLevel(std::string scene) {
    loadingScreen = CopyOfStyleTemplate("LoadingScenePanel", CanvasManager::GetOverlayCanvasGO());
    if (loadingScreen) {
        loadingScreen->SetName("LoadingScreen");
        loadingPerc = Part<TextGraphic>(loadingScreen, "LoadingPerc");
    }
    co_await Frames(2);
    async = ZorSceneManager::LoadSceneAsync(scene);
    while (async && !async->IsDone() && !async->HasFailed()) co_await NextFrame();
    async = nullptr;
    // The step chosen for the failed scene must not carry over to the next one. Emptying
    // loadingScreen below lets requests through again.
    StartSceneAtParticularStep::GiveUp();  // still here: there is no such scene
    if (loadingScreen) loadingScreen->Destroy();
    loadingScreen = nullptr;
}

void MainSceneSelectorGUI::OnUpdate() {
    // The fraction is cut, not rounded: 0.437 shows as 43%.
    if (async && loadingPerc) loadingPerc->SetText(Concat(int(async->Progress() * 100), '%'));
}

void MainSceneSelectorGUI::QuitRequested() {
    LogInfo("Quitting app");
    QuitApp();
}
