/*
 * Drives a runner along an animated track and lets his graphs grow with the time. Enabling the
 * component adds up the parts set for it, while Simulate() replaces them with a single part made
 * from the learner's values. Both go through BeginAnew(), which resets the time and holds updates
 * back until a short routine has settled the track. After that each late update finds the part for
 * currTime, derives the speed from it, moves track, runner and graphs, and only then advances the
 * time.
 */
#include "simulations/science/kinematics/run.h"

#include <cmath>

#include "scene_lessons/basics/annotation_editing.h"

REGISTER_RECORD(RunCyclePart, FIELD(initialSpeed), FIELD(acceleration), FIELD(duration));
REGISTER_COMPONENT(CinematicaRunCycleStep, FIELD(myCronometro), FIELD(graphPlotter), FIELD(simulationPanel), FIELD(myGraphBtn),
                   FIELD(canShowMultiple), FIELD(myGraphGO), FIELD(timeScaleFnc), FIELD(s0Fnc), FIELD(v0Fnc), FIELD(aFnc),
                   FIELD(spaceGraphGO), FIELD(speedGraphGO), FIELD(accGraphGO), FIELD(startDomain), FIELD(endDomain),
                   FIELD(runCycleAnimator), FIELD(runnerAnimator), FIELD(runnerFastParticles), FIELD(stepDuration), FIELD(currSpeed),
                   FIELD(initialPosition), FIELD(cycleParts), METHOD(PlayRequested), METHOD(PauseRequested), ORDER(20), OPEN_TO_CONTENT);

static constexpr float kFirstStretch = 0.01f;  // a curve of length 0 would count as one without ends
static constexpr float kSimulationEnd = 7;    // of the graphs' domain, however long a simulated run takes

void CinematicaRunCycleStep::OnStart() {
    // Copied before FindPart() overwrites currSpeed. This speed holds whenever no part covers the
    // current time.
    defaultPart = {currSpeed, 0, stepDuration};
    if (runnerAnimator) runnerTransform = runnerAnimator->transform;
    if (!runCycleAnimator) return LogError("There is no track for the run ", object->Path());
    for (SceneObject* each : runCycleAnimator->object->BelowWithInactive()) {
        if (each->Name() == "PlayerPos") runnerTargetTransform = each->transform;
    }
}

// ---- beginning and end ----

void CinematicaRunCycleStep::OnEnable() {
    if (HasGraphs()) OpenGraphs();
    if (simulationPanel) simulationPanel->SetActive(true);
    ShowFastParticles(false);
    totalTime = 0;
    for (const RunCyclePart& part : cycleParts) totalTime += part.duration;
    // Here the graphs' domain is the length of the run itself; Simulate() later sets it to a fixed
    // 7.
    endDomain = totalTime;
    BeginAnew();
    PutTrackAt(initialPosition);
    // Replaces the place that PutTrackAt() has just chosen.
    if (canShowMultiple && runCycleAnimator) runCycleAnimator->Play("SimulationForwardLoop", 0, 0.5f);
}

void CinematicaRunCycleStep::OpenGraphs() {
    graphPlotter->RequestGraphPanel(object->Name());
    myGraphGO->SetActive(true);
    if (myGraphBtn) myGraphBtn->SetActive(false);
    for (auto* drawer : myGraphGO->GetAllBelow<Fnc_DesenhadorDeFuncao>()) {
        drawer->dominioMin = 0;
        drawer->dominioMax = kFirstStretch;
    }
    graphPlotter->SetShowSpace(true);
    graphPlotter->SetShowSpeed(canShowMultiple);
    // With several graphs allowed, the toggles go on here while the speed and acceleration graphs
    // are still hidden. FollowToggles() shows them at the next update.
    graphPlotter->SetShowAcceleration(canShowMultiple);
    if (spaceGraphGO) spaceGraphGO->SetActive(true);
    if (speedGraphGO) speedGraphGO->SetActive(false);
    if (accGraphGO) accGraphGO->SetActive(false);
}

void CinematicaRunCycleStep::BeginAnew() {
    currTime = 0;
    currPart = -1;
    myTimeScale = 1;
    // The track creeps at this speed until the routine sets it to 0 two frames later.
    if (runCycleAnimator) runCycleAnimator->SetNumber("speed", 0.01f);
    // An older routine still waiting would clear settingUp before the new one is done.
    settling.Stop();  // a learner may start twice within a moment
    settling = StartRoutine(StopAfterAFrame());
}

Routine CinematicaRunCycleStep::StopAfterAFrame() {
    settingUp = true;
    co_await NextFrame();
    co_await NextFrame();
    if (runCycleAnimator) runCycleAnimator->SetNumber("speed", 0);
    if (myCronometro) {
        myCronometro->object->SetActive(true);
        myCronometro->SetTimeOnClock(0);
        myCronometro->SetPlaying();
        myCronometro->RegisterPlayListener({this, &CinematicaRunCycleStep::PlayRequested});
        myCronometro->RegisterPauseListener({this, &CinematicaRunCycleStep::PauseRequested});
    }
    settingUp = false;
}

// Numbers that belong to the lengths of the track's clips.
void CinematicaRunCycleStep::PutTrackAt(float position) {
    if (!runCycleAnimator) return;
    if (position <= 0) return runCycleAnimator->Play("ForwardInitial", 0, 0);
    const bool isFar = position >= 36;
    // 15 m gives 15 / 37.5 + 0.017 = 0.417 of the first clip. 73 m gives 35.5 / 365 + 0.0017,
    // about 0.099 of the loop. At exactly 36 m the result is slightly negative, and the clamp
    // makes it 0.
    const float time = isFar ? (position - 37.5f) / 365 + 0.0017f : position / 37.5f + 0.017f;
    runCycleAnimator->Play(isFar ? "CycleLoop" : "ForwardInitial", 0, Clamp(time, 0, 0.98f));
}

void CinematicaRunCycleStep::Simulate(float s0, float v0, float a, float t) {
    endDomain = kSimulationEnd;
    totalTime = t;
    BeginAnew();
    const float start = Clamp(s0, 0, 80);
    // 0 to 80 m are spread over 0.503 to about 0.723 of the clip, so 40 m lies near 0.613. The
    // graphs get the same clamped start, which keeps curve and runner together.
    if (runCycleAnimator) runCycleAnimator->Play("SimulationForwardLoop", 0, Clamp(0.503f + start * 0.21999997f / 80, 0, 0.98f));
    ShowInGraphs(start, v0, a, t);
    cycleParts = {{v0, a, t}};
}

void CinematicaRunCycleStep::ShowInGraphs(float s0, float v0, float a, float t) {
    if (s0Fnc) s0Fnc->valor = s0;
    if (v0Fnc) v0Fnc->valor = v0;
    if (aFnc) aFnc->valor = a;
    // Turns graph units into seconds: a run of 3.5 s gives 0.5, and one of 14 s gives 2.
    if (timeScaleFnc) timeScaleFnc->coeficiente = t / kSimulationEnd;
}

void CinematicaRunCycleStep::OnDisable() {
    if (HasGraphs()) {
        graphPlotter->ReleaseGraphPanel(object->Name());
        myGraphGO->SetActive(false);
    }
    if (myCronometro) myCronometro->object->SetActive(false);
    if (canShowMultiple) {
        // Without parts the next OnEnable() adds up a totalTime of 0, which a challenge takes for
        // no run at all.
        cycleParts.clear();
        ShowInGraphs(0, 0, 0, 0);  // nobody finds the curve of a run that is gone
        if (simulationPanel) ClosePanel();
    }
    ShowFastParticles(false);
    settingUp = false;
}

// As the learner will find it at the next visit.
void CinematicaRunCycleStep::ClosePanel() {
    for (SceneObject* each : simulationPanel->BelowWithInactive()) {
        const std::string& name = each->Name();
        if (name == "TopBarFormula" || name == "BottomHolder") each->SetActive(true);
        if (name == "CloseBtn" || name == "Values") each->SetActive(false);
    }
    simulationPanel->SetActive(false);
}

// ---- while it runs ----

void CinematicaRunCycleStep::OnLateUpdate() {
    // Until the track has settled, neither the time nor the graphs move on.
    if (settingUp) return;
    annotationTimeScale = AnnotationEditing::editing ? 0.0f : 1.0f;
    // Has to come first: track, runner and particles all use the currSpeed it sets.
    FindPart();
    if (runCycleAnimator) runCycleAnimator->SetNumber("speed", currSpeed * myTimeScale * annotationTimeScale);
    MoveRunner();
    if (HasGraphs()) GrowGraphs();
    currTime += FrameTime() * myTimeScale * annotationTimeScale;
    if (myCronometro) myCronometro->SetTimeOnClock(ShownTime());

    // Running backwards, the track reaches the beginning of its clip and goes on from just before
    // the end.
    const bool isAtEdge = canShowMultiple && runCycleAnimator && runCycleAnimator->GetNumber("speed") < 0 && runCycleAnimator->NormalizedTime() < 0.002f;
    if (isAtEdge) runCycleAnimator->Play("SimulationForwardLoop", 0, 0.999f);
}

void CinematicaRunCycleStep::FindPart() {
    float begin = 0;
    currPart = -1;
    for (size_t i = 0; i < cycleParts.size() && currPart < 0; ++i) {
        // With parts of 3 s and 2 s, time 4 skips the first and lies 1 s into the second. Time 3
        // already belongs to the second.
        if (currTime < begin + cycleParts[i].duration) {
            currPart = int(i);
        } else {
            begin += cycleParts[i].duration;
        }
    }
    const RunCyclePart& part = currPart < 0 ? defaultPart : cycleParts[size_t(currPart)];
    // A second part with first speed 1 and acceleration 2 gives 1 + 1 * 2 = 3 here. The default
    // part has acceleration 0, so its speed stays the same however late it is.
    currSpeed = part.initialSpeed + (currTime - begin) * part.acceleration;
}

void CinematicaRunCycleStep::MoveRunner() {
    if (!runnerAnimator) return;
    if (runnerTransform && runnerTargetTransform) {
        const Vec3 place = runnerTargetTransform->Position();
        runnerTransform->SetPosition(place);
        runnerTransform->LookAt(place + runnerTargetTransform->Forward());
    }
    runnerAnimator->SetNumber("MovementZ", currSpeed);
    runnerAnimator->speed = annotationTimeScale * myTimeScale;
    // Beyond 5 m/s forwards or 2 backwards his legs move faster in proportion: 10 gives 2, and so
    // does -4. From 15 and -6 on it stays at 3.
    if (IsPlaying() && currSpeed > 5) runnerAnimator->speed = std::min(currSpeed / 5, 3.0f);
    if (IsPlaying() && currSpeed < -2) runnerAnimator->speed = std::min(-currSpeed / 2, 3.0f);
    ShowFastParticles(IsPlaying() && std::abs(currSpeed) > 15);
}

void CinematicaRunCycleStep::ShowFastParticles(bool show) {
    for (const auto& particles : runnerFastParticles) {
        if (particles) particles->SetActive(show);
    }
}

void CinematicaRunCycleStep::GrowGraphs() {
    myGraphGO->SetActive(true);
    const float share = totalTime > 0 ? std::min(currTime / totalTime, 1.0f) : 1.0f;
    for (auto* drawer : myGraphGO->GetAllBelow<Fnc_DesenhadorDeFuncao>()) {
        // A quarter of the time on a domain from 0 to 7 draws up to 1.75. The smallest stretch
        // keeps the curve's two ends apart at the start.
        drawer->dominioMax = startDomain + std::max(share * (endDomain - startDomain), kFirstStretch);
    }
    FollowToggles();
}

// A toggle that was just switched on has a graph that is still hidden. Unless all may be seen, the others then go off.
void CinematicaRunCycleStep::FollowToggles() {
    CinematicaGraphPlotter& panel = *graphPlotter;
    const auto isNew = [](bool isOn, const Ref<SceneObject>& graph) { return isOn && graph && !graph->IsActiveSelf(); };
    const auto showOnly = [&panel](bool space, bool speed, bool acceleration) {
        panel.SetShowSpace(space);
        panel.SetShowSpeed(speed);
        panel.SetShowAcceleration(acceleration);
    };
    // The toggles are read again after each change, so if two are new at once the first in this
    // order wins and the other is already off.
    if (!canShowMultiple) {
        if (isNew(panel.ShowSpace(), spaceGraphGO)) showOnly(true, false, false);
        if (isNew(panel.ShowSpeed(), speedGraphGO)) showOnly(false, true, false);
        if (isNew(panel.ShowAcceleration(), accGraphGO)) showOnly(false, false, true);
    }
    // Comes last, since a graph that is still hidden is what marks its toggle as new.
    if (spaceGraphGO) spaceGraphGO->SetActive(panel.ShowSpace());
    if (speedGraphGO) speedGraphGO->SetActive(panel.ShowSpeed());
    if (accGraphGO) accGraphGO->SetActive(panel.ShowAcceleration());
}

// ---- what it has come to ----

float CinematicaRunCycleStep::GetCurrentSpace() const {
    // Reckoned from the graphs' values and not from the track, so the number agrees with the
    // curve: 0, 2 and 1 after 4 s make 8 + 8 = 16.
    const float t = ShownTime();
    return Value(s0Fnc) + Value(v0Fnc) * t + Value(aFnc) * t * t / 2;
}

float CinematicaRunCycleStep::GetCurrentSpeed() const { return Value(v0Fnc) + Value(aFnc) * ShownTime(); }
