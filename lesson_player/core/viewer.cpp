/*
 * Opens an experience as soon as the viewer's scene is created. OnCreate finds the config, reads
 * its text, lets the reader build the objects and shows the lesson among them, under a cover with
 * a start button. A failure on that way is logged and leads back to the scene the learner came
 * from. What to open is held in statics, since it has to outlive the change of scene. The other
 * two components start a reader on a text resource once the viewer's scene is loaded, and copy a
 * template or its fallback into the scene.
 */
#include "lesson_player/core/viewer.h"

#include <algorithm>

#include "accounts/progress/achievements.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/platform/files.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"
#include "lesson_player/core/initial_panel.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/reader.h"
#include "lesson_player/core/step.h"

// Last of its scene: the lesson already shows its first step while it is read.
REGISTER_COMPONENT(ExperienceViewerManager, ORDER(900));
REGISTER_COMPONENT(QelMCExperienceLoader, FIELD(contentViewerSceneName), FIELD(experienceDescription));
REGISTER_COMPONENT(LoadFromBundleOrFallback, FIELD(fallback), FIELD(assetName));

Ref<ExperienceViewerManager> ExperienceViewerManager::instance;
ExperienceViewerManager::Draft ExperienceViewerManager::draft;
// References, not copies: what OnCreate writes here, such as the language it falls back to, is
// seen in ViewerSelection too.
std::string& ExperienceViewerManager::experienceToView = ViewerSelection::experience;
std::string& ExperienceViewerManager::experienceToViewLang = ViewerSelection::language;
std::string& ExperienceViewerManager::mainSceneName = ViewerSelection::returnScene;

void ExperienceViewerManager::ReturnToMain() {
    if (QelSceneManager::instance) QelSceneManager::instance->LoadScene(draft.lesson ? draft.returnScene : mainSceneName);
}

void ExperienceViewerManager::ReportErrorAndReturnToMain(const std::string& error) {
    LogError(error);
    ReturnToMain();
}

RemoteObjectSetupConfig* ExperienceViewerManager::GetCurrExperience() { return instance ? instance->currExperience.Get() : nullptr; }

// The card of a lesson that isn't done yet says "Continue": it goes on at the newest step that was seen.
static int StepToContinueAt(const QelMCLesson& lesson, const std::string& experience) {
    // With the steps a, b, c and b as the last entry of stepsSeen this comes to 1. Without a
    // record, or with a completed one, it is 0.
    const QelAchievement* record = QelAchievementsManager::GetAchievementByID(experience, false);
    if (!record || record->stepsSeen.empty() || record->GetCompletion() >= 1) return 0;
    const auto newest = std::ranges::find(lesson.steps, record->stepsSeen.back(), [](const auto& step) { return step->GetID(); });
    return int(newest - lesson.steps.begin());
}

void ExperienceViewerManager::OnCreate() {
    instance = this;
    // Taken and reset before the first early return, so that a step left for this visit can't turn
    // up in a later one.
    const int step = std::exchange(stepToGoOnFrom, -1);
    // The loader has kept itself across the change of scene, which is why it can be found here.
    if (FindComponent<QelMCExperienceLoader>()) return;  // it brings a lesson of its own
    if (experienceToViewLang.empty()) experienceToViewLang = QelTranslator::language;
    // The draft's shared_ptr owns its config; currExperience only refers to it.
    currExperience = draft.lesson ? draft.lesson.get() : RemoteObjectsManager::GetRemoteObjectConfig(experienceToView);
    if (!currExperience) return ReportErrorAndReturnToMain("Could not find config for the desired experience: " + experienceToView);

    const auto text = ReadText(currExperience->GetExperienceFilePath(experienceToViewLang));
    if (!text) {
        return ReportErrorAndReturnToMain("Experience file is corrupted, consider clearing and downloading again. " + experienceToView);
    }
    QelAchievementsManager::RegisterExperienceLoaded(currExperience->packageName);
    myRootObj = MCSetupReader::ReadFile(*text, MCTagSpecs::GetInstance());
    if (!myRootObj || !QelMCManager::instance) return ReportErrorAndReturnToMain("The experience can't be shown: " + experienceToView);
    auto* lesson = myRootObj->Get<QelMCLesson>();
    if (!lesson) {  // nothing else has a way out
        // The reader has already built the objects, so they have to go before the way back.
        myRootObj->Destroy();
        return ReportErrorAndReturnToMain("The experience can't be shown, its first tag has to be a [Lesson]: " + experienceToView);
    }
    if (lesson->GetSteps().empty()) return myRootObj->Destroy();  // it has said so and is on its way back
    QelMCManager::instance->ShowContent(myRootObj);
    // Step 0 is a request as well, only -1 means none. Returning here passes over both the
    // learner's progress and the cover.
    if (step >= 0) return lesson->SelectStepToView(step);
    // A draft doesn't ask for earlier progress.
    if (!draft.lesson) lesson->SelectStepToView(StepToContinueAt(*lesson, currExperience->packageName));
    ShowInitialPanel();
}

void ExperienceViewerManager::ShowInitialPanel() {
    SceneObject* prefab = QelResourceManager::GetResource("InitialLessonPanel");
    if (!prefab) return LogError("ExperienceViewerManager: no InitialLessonPanel");
    // A sibling of the lesson, so that the start button can destroy the panel and leave the lesson
    // standing.
    Ref<SceneObject> panel = prefab->Copy(myRootObj->Parent());
    if (auto* handler = panel->Get<InitialLessonPanelGUIHandler>()) {
        // The first callback starts the lesson, the second leaves it. The first holds a Ref and
        // tests it, as the panel may be gone by then.
        handler->Initialize(currExperience, Callback<>(this, [panel] { if (panel) panel->Destroy(); }),
                            Callback<>(this, [] { ReturnToMain(); }));
        handler->Cover(myRootObj);
    }
    panel->SetName("InitialLessonPanel");
}

// ---- an experience from a text resource ----

void QelMCExperienceLoader::OnStart() {
    LogInfo("Started ", object->Name());
    // The callback below runs after the old scene has been left, and the viewer's OnCreate looks
    // for this component; both need it alive until then.
    object->KeepAcrossScenes();
    if (QelSceneManager::instance) {
        QelSceneManager::instance->LoadScene(contentViewerSceneName, Callback<>(this, &QelMCExperienceLoader::CreateExperienceLoader));
    }
}

void QelMCExperienceLoader::CreateExperienceLoader() {
    SceneObject::Create("ExperienceLoader")->Add<MCSetupReader>()->descriptionFile = experienceDescription;
    // Having been kept across scenes, the loader has to remove itself once the reader is set up.
    object->Destroy();
}

void LoadFromBundleOrFallback::OnStart() {
    if (assetName.empty()) {
        LogError("No asset name specified on the LoadFromBundleOrFallback, will use fallback, but this is not the intended behaviour");
    }
    // An empty name is not looked up and takes the same road as a missing asset, so it logs twice.
    SceneObject* prefab = assetName.empty() ? nullptr : QelResourceManager::GetResource(assetName);
    if (!prefab) {
        LogError("Could not locate asset ", assetName, " in loaded bundles, ", fallback ? "going with fallback" : "and we have no fallback");
        prefab = fallback;
    }
    if (!prefab) return;
    // An interface template needs a parent with a layout and goes beside this object; others are
    // copied without a parent.
    const bool isInterface = prefab->Get<RectTransform>();
    prefab->Copy(isInterface ? object->Parent() : nullptr)->SetName(assetName);
}
