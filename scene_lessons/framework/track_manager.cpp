/*
 * Keeps one list of tracks and the current one among them, and leads each choice of a step to
 * those who show it. Next, Previous and direct choices meet in SelectStepById, which either tells
 * the interface, the lesson's manager and the set-ups in a fixed order, or starts a change of
 * scene and leaves the cursor where it was. SetupTrack has to run once a new scene is loaded,
 * since it picks the track by the scene's name. The exit and enter events follow through
 * CheckStepChange and a delayed call.
 */
#include "scene_lessons/framework/track_manager.h"

#include <algorithm>

#include "accounts/analytics/usage_tracker.h"
#include "engine/core/world.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/deferred_calls.h"
#include "foundation/core/file_helpers.h"
#include "foundation/core/package_resources.h"
#include "foundation/screens/message_boxes.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/framework/lesson_manager.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/sd_loader.h"
#include "scene_lessons/framework/step_setup.h"

std::string TrackManager::sceneTracksPath() { return "SDs/SDs_" + GlobalSettings::rawAppName(); }

TrackManager& TrackManager::Instance() {
    static TrackManager* manager = nullptr;
    if (!manager) {
        // The pointer is set before AddTracks() runs, because that calls Instance() itself: with
        // the pointer still null it would create managers without end.
        manager = new TrackManager;
        AddTracks(defaultTracksPath);
    }
    return *manager;
}

// ---- tracks ----

Track* TrackManager::GetTrackById(const std::string& id) const {
    const auto found = std::ranges::find(tracks, id, [](const auto& track) { return track->id; });
    return found == tracks.end() ? nullptr : found->get();
}

std::vector<Track*> TrackManager::GetAllTracks() const {
    std::vector<Track*> all;
    for (const auto& track : tracks) all.push_back(track.get());
    return all;
}

std::vector<std::shared_ptr<Track>> TrackManager::AddTracks(const std::string& trackFile, bool external) {
    std::string text;
    if (external) {
        text = FileHandler::ReadExtFile(trackFile + ".txt");
    } else if (const auto file = ZorResources::Load<TextAsset>(trackFile)) {
        text = file->text;
    } else {
        LogWarning("File not found [", trackFile, "]");
        return {};
    }
    const TracksFile file = ReadTracksFile(text);
    // A file with a negative version adds nothing and replaces nothing.
    if (file.version < 0) return {};

    auto& tracks = Instance().tracks;
    for (const auto& track : file.tracks) {
        track->version = file.version;
        // A held track of version 3 stays when another of version 3 comes, and gives way to
        // version 4. Replacing changes just the list: currentTrack shares ownership, so the old
        // track lives on there until UseTrack() runs again.
        const auto held = std::ranges::find(tracks, track->id, [](const auto& each) { return each->id; });
        if (held == tracks.end()) {
            tracks.push_back(track);
        } else if ((*held)->version < track->version) {
            *held = track;
        }
    }
    // These are the tracks as the file has them, including those that lost to a held one, so a
    // track returned here need not be the one GetTrackById() finds.
    return file.tracks;
}

// Reads the text into tracks of its own that end with the call, so the held tracks and their
// cursors stay untouched. An empty step id asks for the scene of the first step; an unknown track
// or step gives "".
std::string TrackManager::FindScene(const std::string& tracksText, const std::string& trackName, const std::string& stepId) {
    const TracksFile file = ReadTracksFile(tracksText);
    Track* track = file.Find(trackName);
    if (!track) return "";
    if (stepId.empty()) return track->GetStartingScene();
    const TrackStep* step = track->SelectStep(stepId, false);
    return step ? step->sceneId : "";
}

void TrackManager::ClearLoadedTracks() {
    for (Track* track : Instance().GetAllTracks()) track->ResetCurrent();
}

// ---- the current one ----

void TrackManager::SetToLoad(const std::string& track) {
    if (!Instance().HasTrackId(track)) return LogError("Track not found! ", track);
    trackToUse = track;
}

void TrackManager::UseTrack() {
    const auto found = std::ranges::find(tracks, trackToUse, [](const auto& track) { return track->id; });
    currentTrack = found == tracks.end() ? nullptr : *found;
}

// The track of the lesson before is still chosen when the learner came here by way of the home.
static bool LeadsThrough(const Track* track, const std::string& scene) {
    return track && std::ranges::find(track->stepsList, scene, [](const TrackStep* step) { return step->sceneId; }) != track->stepsList.end();
}

// Takes the first that fits: the track chosen before if it has a step in this scene, then
// "default_" with the scene's name, then the first held track with a step here. If none fits,
// trackToUse keeps the "default_" name and there is no current track.
void TrackManager::SetupTrack() {
    TrackManager& manager = Instance();
    const std::string& scene = ZorSceneManager::loadedLevelName();
    if (!LeadsThrough(manager.GetTrackById(trackToUse), scene)) trackToUse = "default_" + scene;
    if (!manager.HasTrackId(trackToUse)) {  // it only serves a step of another scene's lesson
        const auto found = std::ranges::find_if(manager.tracks, [&](const auto& track) { return LeadsThrough(track.get(), scene); });
        if (found != manager.tracks.end()) trackToUse = (*found)->id;
    }
    manager.UseTrack();
}

void TrackManager::DoLoadTrack(const std::string& track, bool forceSetup) {
    // Choosing the current track again keeps lastStep, unless the set-up is forced.
    if (GetCurrentTrack() && GetCurrentTrack()->id == track && !forceSetup) return;
    SetToLoad(track);
    Instance().UseTrack();
    // The former track's last step is forgotten, so that the next selection doesn't raise an exit
    // for it.
    Instance().lastStep = nullptr;
}

Track* TrackManager::GetCurrentTrack() { return Instance().currentTrack.get(); }

std::vector<TrackStep*> TrackManager::GetSteps() {
    const Track* track = GetCurrentTrack();
    return track ? track->stepsList : std::vector<TrackStep*>();
}

std::vector<std::string> TrackManager::GetStepIds() {
    const Track* track = GetCurrentTrack();
    return track ? track->GetAllStepIds() : std::vector<std::string>();
}

TrackStep* TrackManager::GetSelectedStep() {
    Track* track = GetCurrentTrack();
    return track ? track->Current() : nullptr;
}

TrackPart* TrackManager::GetSelectedPart() {
    const TrackStep* step = GetSelectedStep();
    return step ? step->parent : nullptr;
}

TrackLesson* TrackManager::GetSelectedLesson() {
    const TrackPart* part = GetSelectedPart();
    return part ? part->parent : nullptr;
}

template <class T>
static T* At(const std::vector<T*>& list, int index) {
    // The operator [] of a vector doesn't check its index, so a negative or too large one is
    // caught here.
    return index >= 0 && index < int(list.size()) ? list[index] : nullptr;
}

// The indices count from 0 within each level, not along the whole track: where the first part
// holds a and b and the second begins with c, (0, 1, 0) gives c.
std::string TrackManager::GetStepId(int lesson, int part, int step) {
    const Track* track = GetCurrentTrack();
    const TrackLesson* chosenLesson = track ? At(track->lessons(), lesson) : nullptr;
    const TrackPart* chosenPart = chosenLesson ? At(chosenLesson->parts(), part) : nullptr;
    const TrackStep* chosenStep = chosenPart ? At(chosenPart->steps(), step) : nullptr;
    return chosenStep ? chosenStep->id : "";
}

// For the last step this is its own id, since the place after it is clamped back.
std::string TrackManager::PeekNextStep(const std::string& stepID) {
    Track* track = GetCurrentTrack();
    const TrackStep* next = track ? track->PeekNext(stepID) : nullptr;
    return next ? next->id : "";
}

// ---- from step to step ----

void TrackManager::SelectStepById(const std::string& ID, bool forceLoad) {
    LogInfo("TRACK MANAGER = SELECTING STEP BY ID: ", ID);
    TrackManager& manager = Instance();
    // A listener may change the current track or read a newer one. This copy keeps the track
    // alive, and with it `step`, until the method ends.
    const std::shared_ptr<Track> track = manager.currentTrack;
    if (!track) return;
    // Read before the cursor moves. It is "init" while nothing is selected, so even choosing the
    // first step counts as a change below.
    const std::string former = track->CurrentStepIDIncludingInit();
    const TrackStep* step = track->SelectStep(ID, false);
    if (!step) return LogWarning("No step found on track: ", ID);

    // Whoever hears of the step may select another one: the rest then has heard of that one, and not of this.
    const int selection = ++manager.selections;
    manager.nextStepIsSameStep = false;  // the learner chose from the index
    // Suppose this is selection 1 and StepWasSelected() selects another step: that makes it 2 and
    // runs to its end first. Back here 1 differs from 2, and the remaining calls are skipped.
    const auto isOver = [&] { return selection != manager.selections; };
    LessonInterface& around = LessonInterface::Get();
    const std::string id = step->id;
    around.ShowAnnotations(id);
    if (isOver()) return;
    // The cursor hasn't moved yet, so if the learner declines the change of scene, the former step
    // is still the selected one.
    if (step->sceneId != ZorSceneManager::loadedLevelName()) return LoadScene(step->sceneId, id, forceLoad);
    track->SelectStep(id, true);
    if (id != former) around.RemoveKnowMoreContent();
    around.ShowStepText(id);
    if (isOver()) return;
    if (UniqueLessonManager* lesson = UniqueLessonManager::Instance()) lesson->StepWasSelected(id);
    if (isOver()) return;
    StepSetupManager::SelectStep(id);
    if (isOver()) return;
    around.SetUpPopUps(id);
    around.SetUpExam(id);
    if (!isOver()) manager.CheckStepChange();
}

void TrackManager::SelectNextStep() {
    Track* track = GetCurrentTrack();
    TrackStep* next = track ? track->NextStep(false) : nullptr;
    if (!next) return;
    // After the index page Next leads back to the current step instead of past it, once, as the
    // flag is cleared in reading it. Otherwise the place is checked: on the last of three steps 2
    // + 1 isn't below 3 and nothing happens, whereas the clamped `next` would announce the last
    // step again.
    if (std::exchange(Instance().nextStepIsSameStep, false)) {
        SelectStepById(track->Current()->id);
    } else if (track->currentStep + 1 < int(track->stepsList.size())) {
        SelectStepById(next->id);
    }
}

void TrackManager::SelectPreviousStep() {
    TrackManager& manager = Instance();
    Track* track = GetCurrentTrack();
    TrackStep* previous = track ? track->PrevStep(false) : nullptr;
    if (!previous) return;
    // A copy, because the listeners called below may let go of the track, and the id is needed
    // after them.
    const std::string id = previous->id;
    // On the first step, or after lastStep was cleared, the index comes instead. The cursor stays,
    // and the flag tells the next move so.
    if (manager.lastStep && track->currentStep > 0) {
        SelectStepById(std::exchange(manager.nextStepIsSameStep, false) ? track->Current()->id : id);
    } else {
        ShowIndex();
        manager.nextStepIsSameStep = true;
    }
    AnalyticsManager::OnSelectStep(id, AnalyticsManager::Navigation);
}

void TrackManager::ShowIndex() { LessonInterface::Get().ShowStepText("index"); }

void TrackManager::HideIndex() {
    if (const TrackStep* step = GetSelectedStep()) LessonInterface::Get().ShowStepText(step->id);
}

// Raises the exit at once and the enter a little later, so that steps which are only passed don't count as entered.
void TrackManager::CheckStepChange() {
    TrackStep* current = GetSelectedStep();
    // While a step still waits to be entered, nobody has heard of it, so no exit is raised for it.
    // With a entered, then b and c chosen within one frame, the events are the exit of a and the
    // enter of c.
    if (!enteringStep) {
        if (TrackStep* left = std::exchange(lastStep, current)) onExitStep(left);
    }
    enteringStep = current;
    CoroutineHelper::CallMethodLater(enterTime, Callback<>(App(), [this] { CheckEntreStep(); }));
}

void TrackManager::CheckEntreStep() {
    // Each selection schedules a call. The first to find the selected step waiting raises the
    // event, and the later ones find nothing.
    if (!enteringStep || GetSelectedStep() != enteringStep) return;
    // Emptied before the listeners run, so that a selection made by one of them counts as leaving
    // this step.
    onEnterStep(std::exchange(enteringStep, nullptr));
}

// ---- to another scene ----

void TrackManager::LoadScene(const std::string& scene, const std::string& step, bool forceLoad) {
    // The answer to the question comes later and without arguments, so the target waits in these
    // statics.
    toLoadStep = step;
    toLoadScene = scene;
    if (forceLoad) return DoLoadScene();
    const auto text = [](const char* id) { return LanguageManager::GetMessage("SDTerms", id, "Translation"); };
    UIMessager::ShowOkCancel(text("MLoadTitle"), text("MLoadMessage"), text("MLoadYes"), text("MLoadNo"),
                             Callback<>(App(), &TrackManager::DoLoadScene), Callback<>(App(), &TrackManager::StayInScene), true);
}

void TrackManager::DoLoadScene() {
    // The answer may come long after the question, so the current track is looked up anew.
    if (!GetCurrentTrack()) return;
    CreateStepSelectionGO(toLoadScene, toLoadStep);
    SDLoader::OpenSD(toLoadScene, GetCurrentTrack()->id);
    Instance().CheckStepChange();
}

// The learner goes on from the step that is still shown.
void TrackManager::StayInScene() {
    toLoadStep.clear();
    toLoadScene.clear();
    // SelectStepById() has already shown the annotations of the declined step, so those of the
    // selected one are put back.
    if (const TrackStep* step = GetSelectedStep()) LessonInterface::Get().ShowAnnotations(step->id);
}

SceneObject* TrackManager::CreateStepSelectionGO(const std::string& scene, const std::string& stepId) {
    return StartSceneAtParticularStep::Create(scene, stepId)->object;
}

// The current track stays, but its cursor goes back to the start. With trackToUse empty, the next
// SetupTrack() turns to the scene's own track first.
void TrackManager::ResetLoadScene() {
    toLoadStep.clear();
    toLoadScene.clear();
    trackToUse.clear();
    Instance().lastStep = nullptr;
    if (Track* track = GetCurrentTrack()) track->ResetCurrent();
}

void TrackManager::DebugLogSteps() {
    const auto idOf = [](const TrackStep* step) { return step ? step->id : "null"; };
    LogInfo("Id-current: ", idOf(GetSelectedStep()));
    LogInfo("Id-entering: ", idOf(Instance().enteringStep));
    LogInfo("Id-last: ", idOf(Instance().lastStep));
}
