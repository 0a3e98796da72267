#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/component.h"

// What a step does to its scene: the base of all step actions.
class StepSetupObj : public Component {
public:
    virtual void EnterStep() = 0;
    virtual void ExitStep() = 0;
    virtual void InterruptStep() {}  // after all exits: ends what still moves or waits
    virtual void RefreshStep() {     // the next step has this action, too
        ExitStep();
        EnterStep();
    }
};

// The objects that carry a step's actions.
struct StepSetupObjs {
    std::string stepID;
    std::vector<Ref<SceneObject>> setupObjs;

    StepSetupObjs() = default;
    StepSetupObjs(std::string stepID, SceneObject* go) : stepID(std::move(stepID)), setupObjs{go} {}
};

// The scene's table of steps, on its object "StepSetupManager". It leaves, enters and refreshes actions as steps change.
class StepSetupManager : public Component {
public:
    std::string initialStepID;  // selected soon after the scene's start; who selects steps itself empties it
    std::vector<StepSetupObjs> sceneSetup;
    std::string lastSelected;

    static StepSetupManager* Instance();  // made where the scene has none
    static StepSetupManager* Existing();  // none where the scene has none

    // Before anybody asked for the manager the id waits for the scene's first selection; it is forgotten with the scene.
    static void SelectStep(const std::string& stepID);
    static void ForgetWaitingStep() { stepSelectedBeforeInstance.clear(); }
    void DoSelectStep(const std::string& stepID);
    static void ExecuteSSEnterOutsideCycle(const std::string& stepID);  // enters only
    static std::string GetLastSetupDone() { return Instance()->lastSelected; }  // while entering: the step before

    void AddFreeStepSetup(const StepSetupObjs& sso);
    void Init();

    void OnStart() override;

private:
    using Holders = std::vector<Ref<SceneObject>>;

    Holders HoldersOf(const std::string& stepID) const;  // those that still exist
    void ChangeStep(const std::string& stepID);
    Routine DelayedInitialSetup();

    std::unordered_map<std::string, size_t> holdersByID;  // the record's place in sceneSetup
    bool isChanging = false;
    std::vector<std::string> selectedMeanwhile;

    static Ref<StepSetupManager> instance;
    static std::string stepSelectedBeforeInstance;
};
