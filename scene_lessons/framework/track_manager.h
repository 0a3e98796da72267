#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "scene_lessons/framework/track.h"

// Holds all tracks that were read, and is the way to every step of a scene lesson: it loads the step's scene where that
// is another one, and tells the interface, the lesson's manager and the set-ups of the scene.
class TrackManager {
public:
    static constexpr const char* defaultTrack = "__DEFAULT__";  // takes what a file names outside of any track
    static constexpr const char* defaultTracksPath = "Tracks/DefaultSDs";
    static std::string sceneTracksPath();  // the file of the teacher's own tracks

    static inline std::string toLoadStep, toLoadScene;  // where a change of scene leads
    static inline std::string trackToUse;               // by the next scene

    Event<TrackStep*> onEnterStep;  // a frame after the selection, and only for the last one of a frame
    Event<TrackStep*> onExitStep;
    int enterTime = 1;  // frames

    static TrackManager& Instance();

    // ---- tracks ----
    bool HasTrackId(const std::string& id) const { return GetTrackById(id); }
    Track* GetTrackById(const std::string& id) const;
    std::vector<Track*> GetAllTracks() const;
    // Of the same track the newer version counts, of the same version the one that came first.
    static std::vector<std::shared_ptr<Track>> AddTracks(const std::string& trackFile, bool external = false);
    static std::string FindScene(const std::string& tracksText, const std::string& trackName, const std::string& stepId);
    static void ClearLoadedTracks();  // no step is selected in any of them

    // A lesson's scene calls SetupTrack() when it starts: the track chosen before, or the scene's own "default_" one.
    static void SetToLoad(const std::string& track);
    static void SetupTrack();
    static void DoLoadTrack(const std::string& track, bool forceSetup);

    // ---- the current one; all of it answers emptily where there is none ----
    static Track* GetCurrentTrack();
    static std::vector<TrackStep*> GetSteps();
    static std::vector<std::string> GetStepIds();
    static std::vector<std::string> GetAllSteps() { return GetStepIds(); }
    static TrackStep* GetSelectedStep();  // the first one while nothing is selected
    static TrackPart* GetSelectedPart();
    static TrackLesson* GetSelectedLesson();
    static std::string GetStepId(int lesson, int part, int step);
    static std::string PeekNextStep(const std::string& stepID);

    // ---- from step to step ----
    static void SelectStepById(const std::string& ID, bool forceLoad = false);  // forced: without asking before another scene
    static void SelectNextStep();
    static void SelectPreviousStep();  // before the first one comes the index
    static void ShowIndex();
    static void HideIndex();
    static SceneObject* CreateStepSelectionGO(const std::string& scene, const std::string& stepId);
    static void ResetLoadScene();
    static void DebugLogSteps();

private:
    TrackManager() = default;
    void UseTrack();
    static void LoadScene(const std::string& scene, const std::string& step, bool forceLoad);
    static void DoLoadScene();
    static void StayInScene();
    void CheckStepChange();
    void CheckEntreStep();

    std::vector<std::shared_ptr<Track>> tracks;
    std::shared_ptr<Track> currentTrack;
    Ref<TrackStep> lastStep, enteringStep;
    bool nextStepIsSameStep = false;  // after the index page
    int selections = 0;
};
