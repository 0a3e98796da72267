/*
 * Opens lesson plans and picks up those left from outside. One instance survives scene changes and
 * looks for plans at its start, after each loaded scene and when the app regains focus. A plan
 * found this way leads to a question, and the answer Ok leads to OpenSD, which names the track to
 * the TrackManager and loads the scene in a routine. blockingClick holds back clicks meanwhile and
 * is cleared by refusal, failure or the next loaded scene.
 */
#include "scene_lessons/framework/sd_loader.h"

#include "engine/platform/device.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/file_helpers.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/screens/message_boxes.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/framework/launch_link.h"
#include "scene_lessons/framework/plan_files.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(SDLoader, ORDER(-600));  // it forgets the former track before the scene's start chooses one

Ref<SDLoader> SDLoader::myInstance;

static std::string Text(const char* id) { return LanguageManager::GetMessage("SDTerms", id, "Translation"); }

SDLoader* SDLoader::Instance() {
    if (!myInstance) myInstance = SceneObject::Create("SDLoader")->Add<SDLoader>();
    return myInstance;
}

void SDLoader::OnStart() {
    // Runs for a duplicate in a new scene too, before it destroys itself.
    TrackManager::ResetLoadScene();
    if (myInstance && myInstance.Get() != this) {
        // BlockClicks reaches the kept instance, not this duplicate.
        BlockClicks(false);
        return object->Destroy();
    }
    myInstance = this;
    object->KeepAcrossScenes();
    OnSceneLoaded().Add(this, &SDLoader::SceneWasLoaded);
    CheckForSDFile();
}

void SDLoader::SceneWasLoaded() {
    blockingClick = false;  // the question went with its scene
    CheckForSDFile();
}

void SDLoader::OnFocus(bool focused) {
    if (!focused || myInstance.Get() != this) return;
    iOS_URLSchemeLoader::ParseURLSchemeArgs(false);
    CheckForSDFile();
}

// ---- loading ----

void SDLoader::OpenSD(const std::string& sceneName, const std::string& sdID) {
    SDLoader* loader = Instance();
    TrackManager::SetToLoad(sdID);
    loader->OpenScene(sceneName);
}

void SDLoader::OpenScene(const std::string& sceneName) {
    // A second choice during the routine's one-second pause stops the first before its scene is
    // requested.
    StopRoutines();  // the last choice counts
    if (loadingPanel) loadingPanel->Destroy();
    if (SceneObject* panel = StyleManager::GetResource("LoadingSD")) loadingPanel = panel->Copy(CanvasManager::GetOverlayCanvasGO());
    StartRoutine(LoadLevelAsync(sceneName));
}

// The name is taken by value, since the routine outlives the caller's string.
Routine SDLoader::LoadLevelAsync(std::string sceneName) {
    co_await RealSeconds(1);
    const auto load = ZorSceneManager::LoadSceneAsync(sceneName);
    const auto isOver = [load] { return load->IsDone() || load->HasFailed(); };
    co_await Until(isOver);
    if (!load->HasFailed()) co_return;
    LogError("SDLoader: the scene ", sceneName, " can't be opened; the lesson goes on where it is");
    // Without this the waiting step would be selected whenever its scene is opened later.
    StartSceneAtParticularStep::GiveUp();
    if (loadingPanel) loadingPanel->Destroy();
    BlockClicks(false);
    UIMessager::ShowMessage(Text("MLoadFailed"), true);
}

// ---- plans from outside ----

static std::string SharedFolder() {
    // Elsewhere it is the folder above the persistent one: "/x/app" gives "/x/".
    return RunningPlatform() == Platform::Android ? "/sdcard/Zorvane/SDs/" : ParentFolder(PersistentFolder()) + "/";
}

void SDLoader::CheckForSDFile() {
    if (ActiveSceneIndex() == 0) return;  // the app is only starting: a question would go with that scene
    // Start, scene load and focus can follow each other closely. After a check at 10.0 seconds one
    // at 10.3 is skipped and one at 10.6 runs; -1 means that there was none yet.
    if (lastCheckTime >= 0 && TheClock().realTime - lastCheckTime < 0.5) return;
    lastCheckTime = TheClock().realTime;
    if (RunningPlatform() == Platform::IPhonePlayer) return iOS_URLSchemeLoader::ParseURLSchemeArgs(true);

    // New lists are stored before the hook is read and its question asked.
    TakeDroppedPlanFiles(SharedFolder());
    const std::string hook = SharedFolder() + "SDHook" + GlobalSettings::rawAppName() + ".txt";
    if (!FileExists(hook)) return;
    const std::string plan(Trim(FileHandler::ReadFile(hook)));
    // Deleted before the question, so that a refused plan isn't offered again at the next check.
    DeleteFile(hook);
    TryToOpenSD(plan);
}

void SDLoader::TryToOpenSD(const std::string& sdId) {
    if (sdId.empty()) return;
    const Track* track = TrackManager::Instance().GetTrackById(sdId);
    if (!track) return LogError("Could not find track ", sdId);
    BlockClicks(true);
    // The answer comes later, so the callback holds copies of scene and id.
    const auto open = [scene = track->GetStartingScene(), sdId] { OpenSD(scene, sdId); };
    // Refusal lifts the block at once; after Ok it stays until the scene is loaded or has failed.
    UIMessager::ShowOkCancel(Text("LoadingSD"), Text("DoYouWannaLoadSD"), Text("LoadSDYes"), Text("LoadSDNo"),
                             Callback<>(App(), open), Callback<>(App(), [] { BlockClicks(false); }), true);
}

void SDLoader::BlockClicks(bool block) {
    // Does nothing without an instance, rather than creating one.
    if (myInstance) myInstance->blockingClick = block;
}

bool SDLoader::ShouldIgnoreClicksOnHtml() { return myInstance && myInstance->blockingClick; }
