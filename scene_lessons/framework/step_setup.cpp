/*
 * Moves a scene from step to step by calling the actions on the objects listed for each step. A
 * selection is queued by DoSelectStep, and ChangeStep then compares the objects of the last step
 * with those of the new one to decide what is left, entered or refreshed. The manager is looked up
 * or created on demand and kept in a static reference; an id selected before that waits in a
 * static string for the delayed first selection.
 */
#include "scene_lessons/framework/step_setup.h"

#include <algorithm>

#include "engine/core/world.h"

REGISTER_RECORD(StepSetupObjs, FIELD(stepID), FIELD(setupObjs), OPEN_TO_CONTENT);
REGISTER_COMPONENT(StepSetupObj, OPEN_TO_CONTENT);
REGISTER_COMPONENT(StepSetupManager, FIELD(initialStepID), FIELD(sceneSetup), METHOD(DoSelectStep), OPEN_TO_CONTENT);

static constexpr const char* kName = "StepSetupManager";
static constexpr int kLongestChain = 20;  // of actions that select further steps

Ref<StepSetupManager> StepSetupManager::instance;
std::string StepSetupManager::stepSelectedBeforeInstance;
// The variable exists so that the handler is added during static initialization; the comma
// expression gives it its value.
[[maybe_unused]] static const bool forgets = (OnSceneCleared().Add(App(), &StepSetupManager::ForgetWaitingStep), true);

// ---- the scene's manager ----

StepSetupManager* StepSetupManager::Existing() {
    if (instance) return instance;
    const SceneObject* holder = FindObject(kName);
    instance = holder ? holder->Get<StepSetupManager>() : nullptr;
    // Lookups go through holdersByID, so the index must be built before the manager is handed out;
    // otherwise no step of the scene would be found.
    if (instance) instance->Init();
    return instance;
}

StepSetupManager* StepSetupManager::Instance() {
    if (Existing()) return instance;
    SceneObject* holder = FindObject(kName);
    LogWarning(holder ? "No StepSetupManager script in object StepSetupManager, created empty"
                      : "No StepSetupManager object in scene, created empty");
    if (!holder) holder = SceneObject::Create(kName);
    // A new manager has an empty table, which its empty index already matches, so Init isn't
    // called.
    instance = holder->Add<StepSetupManager>();
    return instance;
}

void StepSetupManager::Init() {
    holdersByID.clear();
    for (size_t i = 0; i < sceneSetup.size(); ++i) {
        // With "two" at places 1 and 2, the index keeps 1. The second record stays in sceneSetup
        // but is never looked up.
        if (!holdersByID.try_emplace(sceneSetup[i].stepID, i).second) {
            LogWarning("Step setup defined twice for ID: ", sceneSetup[i].stepID, ". Ignoring all but first");
        }
    }
}

void StepSetupManager::AddFreeStepSetup(const StepSetupObjs& sso) {
    // The size before push_back is the place the new record will get: with seven records it is 7.
    // A refused id leaves both table and index unchanged.
    if (!holdersByID.try_emplace(sso.stepID, sceneSetup.size()).second) {
        return LogWarning("Free Step already contained on list ", sso.stepID);
    }
    sceneSetup.push_back(sso);
}

// ---- the first step ----

void StepSetupManager::SelectStep(const std::string& stepID) {
    if (instance) return instance->DoSelectStep(stepID);
    stepSelectedBeforeInstance = stepID;
}

void StepSetupManager::OnStart() {
    if (!initialStepID.empty()) StartRoutine(DelayedInitialSetup());
}

Routine StepSetupManager::DelayedInitialSetup() {
    // Both ids are read after this frame, which gives other scripts time to select a step or to
    // empty initialStepID.
    co_await NextFrame();
    if (!stepSelectedBeforeInstance.empty()) initialStepID = std::exchange(stepSelectedBeforeInstance, {});
    if (!initialStepID.empty()) Instance()->DoSelectStep(initialStepID);
}

// ---- from step to step ----

StepSetupManager::Holders StepSetupManager::HoldersOf(const std::string& stepID) const {
    const auto found = holdersByID.find(stepID);
    // An unknown step has no objects, so selecting it leaves the last step and enters nothing. The
    // size check covers a public table that was shortened after Init.
    if (found == holdersByID.end() || found->second >= sceneSetup.size()) return {};
    // Works on a copy, so dropping destroyed objects doesn't alter the table, and actions that add
    // records can't disturb a change under way.
    Holders holders = sceneSetup[found->second].setupObjs;
    if (std::erase_if(holders, [](const auto& holder) { return !holder; })) {
        LogOnce(LogLevel::Warning, Concat("StepSetupManager: a set-up object of step ", stepID, " is missing"));
    }
    return holders;
}

// An action may destroy holders, also those whose turn is still to come.
static void ForEachAction(const std::vector<Ref<SceneObject>>& holders, void (StepSetupObj::*operation)()) {
    for (const auto& holder : holders) {
        if (!holder) continue;
        for (StepSetupObj* action : holder->GetAll<StepSetupObj>()) (action->*operation)();
    }
}

// An action may select a step in its turn: that one comes when this one is complete, or its actions would never be left.
void StepSetupManager::DoSelectStep(const std::string& stepID) {
    selectedMeanwhile.push_back(stepID);
    // A nested call ends here with its id queued, and the outer loop takes it up. If "jump"
    // selects "one" while entering, "jump" is entered completely, then left, and then "one" is
    // entered.
    if (std::exchange(isChanging, true)) return;
    for (int i = 0; i < int(selectedMeanwhile.size()); ++i) {
        if (i == kLongestChain) {
            LogError("StepSetupManager: the actions of step ", lastSelected, " select one step after the other without end");
            break;
        }
        // The id is copied because an action may append to selectedMeanwhile, which can move its
        // strings while ChangeStep still uses the reference.
        ChangeStep(std::string(selectedMeanwhile[i]));
    }
    selectedMeanwhile.clear();
    isChanging = false;
}

void StepSetupManager::ChangeStep(const std::string& stepID) {
    Holders leaving = lastSelected.empty() ? Holders() : HoldersOf(lastSelected);
    Holders arriving, staying;
    for (const auto& holder : HoldersOf(stepID)) {
        const auto kept = std::ranges::find(leaving, holder);
        (kept == leaving.end() ? arriving : staying).push_back(holder);
        // What is found in both steps is taken out, so leaving ends up with what the new step
        // lacks. From {A, Both} to {Both, B}, A is left, B is entered and Both is refreshed.
        if (kept != leaving.end()) leaving.erase(kept);
    }
    ForEachAction(leaving, &StepSetupObj::ExitStep);
    ForEachAction(leaving, &StepSetupObj::InterruptStep);
    ForEachAction(arriving, &StepSetupObj::EnterStep);
    ForEachAction(staying, &StepSetupObj::RefreshStep);
    lastSelected = stepID;
}

void StepSetupManager::ExecuteSSEnterOutsideCycle(const std::string& stepID) {
    // lastSelected stays as it was, so the next change doesn't leave these objects unless the last
    // selected step lists them too.
    ForEachAction(Instance()->HoldersOf(stepID), &StepSetupObj::EnterStep);
}
