#pragma once
#include "engine/animation/animator.h"
#include "scene_lessons/kit/activities/stopwatch.h"
#include "simulations/math/function_graph/composite_functions.h"
#include "simulations/math/function_graph/curve_drawer.h"
#include "simulations/math/function_graph/elementary_functions.h"
#include "simulations/science/kinematics/graph_panel.h"

// A stretch of a run with one acceleration.
struct RunCyclePart {
    float initialSpeed = 3;  // m/s
    float acceleration = 0;  // m/s2
    float duration = 60;     // seconds
};

// A run along the track: it begins whenever its object is switched on. Marker and runner move, the stopwatch counts, and
// the graphs grow with the time. Simulators let it run with the learner's values.
class CinematicaRunCycleStep : public Component {
public:
    Ref<UICronometro> myCronometro;
    Ref<CinematicaGraphPlotter> graphPlotter;
    Ref<SceneObject> simulationPanel;  // seen with the run
    Ref<SceneObject> myGraphBtn;       // hidden by it
    bool canShowMultiple = false;      // a simulator: all graphs at once, and a track without an end
    Ref<SceneObject> myGraphGO;        // holds the run's graphs
    Ref<Fnc_FCProduto> timeScaleFnc;   // from the graphs' places to seconds
    Ref<Fnc_FConstante> s0Fnc, v0Fnc, aFnc;
    Ref<SceneObject> spaceGraphGO, speedGraphGO, accGraphGO;
    float startDomain = 0, endDomain = 5;  // of the graphs, from the run's beginning to its end
    Ref<Animator> runCycleAnimator;  // moves the marker "PlayerPos" along the track
    Ref<Animator> runnerAnimator;
    std::vector<Ref<SceneObject>> runnerFastParticles;
    float stepDuration = 60;
    float currTime = 0, currSpeed = 0;  // the speed at the start is that before and after all parts
    float totalTime = 0;
    float initialPosition = 0;  // metres
    std::vector<RunCyclePart> cycleParts;

    void Simulate(float s0, float v0, float a, float t);
    bool IsOver() const { return !settingUp && currPart < 0; }  // or has not begun

    float GetCurrentSpace() const;
    float GetCurrentSpeed() const;
    float GetCurrentAcceleration() const { return Value(aFnc); }

    void PlayRequested() { myTimeScale = 1; }
    void PauseRequested() { myTimeScale = 0; }

    void OnStart() override;
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    static float Value(const Ref<Fnc_FConstante>& constant) { return constant ? constant->valor : 0; }
    bool HasGraphs() const { return graphPlotter && myGraphGO; }
    bool IsPlaying() const { return myTimeScale > 0.99f && annotationTimeScale > 0.99f; }
    float ShownTime() const { return currPart < 0 ? totalTime : currTime; }

    void BeginAnew();
    Routine StopAfterAFrame();
    void PutTrackAt(float position);
    void ShowFastParticles(bool show);
    void OpenGraphs();
    void ShowInGraphs(float s0, float v0, float a, float t);
    void GrowGraphs();
    void FollowToggles();
    void FindPart();
    void MoveRunner();
    void ClosePanel();

    Ref<Transform> runnerTransform, runnerTargetTransform;
    RunCyclePart defaultPart;
    int currPart = -1;  // of cycleParts; below 0: the default part
    bool settingUp = false;
    float myTimeScale = 1, annotationTimeScale = 1;
    RoutineHandle settling;
};
