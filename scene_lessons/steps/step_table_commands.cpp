/*
 * Edits the step table of the StepSetupManager in place: reorders the objects of a step, adds
 * records and holders, and removes what is empty. A record's setupObjs are scene objects whose
 * components are the actions of that step. The commands that add or drop whole records call Init
 * on the manager afterwards.
 */
#include "scene_lessons/steps/step_table_commands.h"

#include <algorithm>

#include "scene_lessons/camera_input/object_views/selectable_object.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/steps/activation.h"
#include "scene_lessons/steps/camera_target.h"

REGISTER_COMPONENT(StepTableCommands, METHOD(CheckCameraOrder), METHOD(FillSteps), METHOD(MakeObjects), METHOD(PurgeEmptyCameraTarget));

void StepTableCommands::CheckCameraOrder() {
    for (StepSetupObjs& record : StepSetupManager::Instance()->sceneSetup) {
        auto& holders = record.setupObjs;
        int last = -1;
        // A camera holder in the last place needs no move, so the loop ends before it. The swap
        // below shifts nothing else: a, b, c with the camera on a becomes c, b, a.
        for (int i = 0; i + 1 < int(holders.size()); ++i) {
            if (!holders[i] || !holders[i]->Get<SSSetCameraTarget>()) continue;
            if (last >= 0) LogWarning("Warnning! Multiple Camera Targets on ", holders[i]->Name());
            last = i;
        }
        if (last >= 0) std::swap(holders[last], holders.back());
    }
}

void StepTableCommands::FillSteps() {
    StepSetupManager* manager = StepSetupManager::Instance();
    for (const std::string& step : TrackManager::GetAllSteps()) {
        if (std::ranges::find(manager->sceneSetup, step, &StepSetupObjs::stepID) != manager->sceneSetup.end()) continue;
        manager->sceneSetup.emplace_back().stepID = step;
    }
    manager->Init();
}

// The object that the lesson manager selects in a step is shown there, and looked at.
static void TakeOver(const StepSetup& former, SceneObject& holder) {
    if (!former.toSelect) return;
    SceneObject* selected = former.toSelect->object;
    // Relies on MakeObjects having added the SSActivateGOs already.
    holder.Get<SSActivateGOs>()->objectsToActivate = {selected};
    auto* camera = holder.Add<SSSetCameraTarget>();
    camera->target = selected;
    camera->ReadObject();
}

void StepTableCommands::MakeObjects() {
    StepSetupManager* manager = StepSetupManager::Instance();
    const UniqueLessonManager* lesson = UniqueLessonManager::Instance();
    for (StepSetupObjs& record : manager->sceneSetup) {
        // Each run adds another holder to each record, even where one exists.
        SceneObject* holder = SceneObject::Create(record.stepID, manager->object);
        holder->Add<SSActivateGOs>();
        record.setupObjs.push_back(holder);
        if (!lesson) continue;
        for (const StepSetup& former : lesson->stepsSetup) {
            if (former.stepID == record.stepID) TakeOver(former, *holder);
        }
    }
}

void StepTableCommands::PurgeEmptyCameraTarget() {
    StepSetupManager* manager = StepSetupManager::Instance();
    std::erase_if(manager->sceneSetup, [](StepSetupObjs& record) {
        const size_t before = record.setupObjs.size();
        std::erase_if(record.setupObjs, [](const Ref<SceneObject>& holder) {
            const auto* camera = holder ? holder->Get<SSSetCameraTarget>() : nullptr;
            // Worked out before DestroyNow, which takes the component away with its whole object.
            const bool isEmpty = camera && !camera->target;
            if (isEmpty) holder->DestroyNow();
            return !holder || isEmpty;
        });
        // Records that had no objects to begin with, such as those from FillSteps, stay.
        return before > 0 && record.setupObjs.empty();
    });
    manager->Init();
}
