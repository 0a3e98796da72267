#include "lesson_scene/objects/object_registry.h"

#include <algorithm>

#include "engine/render/orbit_rig.h"
#include "lesson_scene/objects/basic_object.h"
#include "lesson_scene/objects/object_setup.h"

REGISTER_COMPONENT(QelMC3DManager);

Ref<QelMC3DManager> QelMC3DManager::instance;

void QelMC3DManager::Initialize() {
    if (!instance || instance->IsDoomed()) instance = SceneObject::Create("MC3DEnvironment")->Add<QelMC3DManager>();
}

void QelMC3DManager::RegisterLessonObjectSetup(QelMCObjectSetup* setup) {
    Initialize();
    instance->allLessonObjectIDs.try_emplace(setup->GetID(), setup);
}

QelMCObjectSetup* QelMC3DManager::GetDefinitionForObject(const std::string& id) {
    if (!instance) return nullptr;
    const auto found = instance->allLessonObjectIDs.find(id);
    return found == instance->allLessonObjectIDs.end() ? nullptr : found->second.Get();
}

SceneObject* QelMC3DManager::GetObjectByID(const std::string& id) {
    if (!instance) return nullptr;
    const auto found = instance->objectsByID.find(id);
    return found == instance->objectsByID.end() || !found->second ? nullptr : found->second->GetGO();
}

void QelMC3DManager::ContentWasDeleted(const std::vector<IQelMCObjectSetup*>& deletedObjs) {
    if (!instance) return;
    for (IQelMCObjectSetup* setup : deletedObjs) {
        instance->objectsByID.erase(setup->GetID());
        instance->allLessonObjectIDs.erase(setup->GetID());
    }
}

float QelMC3DManager::GetLoadingProgress() {
    if (!instance) return 1;
    float sum = 0;
    int count = 0;
    for (const auto& [id, setup] : instance->allLessonObjectIDs) {
        if (!setup) continue;
        sum += setup->objLoadProgress;
        ++count;
    }
    return count ? sum / float(count) : 1;
}

// ---- the step at hand ----

// The step's objects take their turn in the order in which it declares them, whatever was shown before: the last view
// that is chosen gets the camera, so a step looks alike each time the learner comes back to it.
void QelMC3DManager::ShowNewStep(const std::vector<IQelMCObjectSetup*>& activeObjs) {
    Initialize();
    instance->shownSetups.assign(activeObjs.begin(), activeObjs.end());
    instance->HideAllBut(activeObjs);
    const auto setups = instance->shownSetups;
    for (const auto& setup : setups) {
        if (setup) instance->ShowObject(setup);
    }
    instance->ResetSceneView();
}

// Where no object of the step brings a view, the scene's own one has the camera. It begins anew in each step, too.
void QelMC3DManager::ResetSceneView() {
    const OrbitRig* rig = OrbitRig::Driving();
    auto* view = rig ? rig->object->GetNearest<IQel3DViewHandler>() : nullptr;
    if (view && !view->GetGO()->IsBelow(object)) view->ResetViewToDefault();
}

void QelMC3DManager::HideAllBut(const std::vector<IQelMCObjectSetup*>& activeObjs) {
    const auto objects = objectsByID;
    for (const auto& [id, object] : objects) {
        const bool isWanted = std::ranges::any_of(activeObjs, [&](IQelMCObjectSetup* setup) { return setup->GetID() == id; });
        if (object && !isWanted && object->IsActive()) object->Hide();
    }
}

void QelMC3DManager::ShowObject(IQelMCObjectSetup* setup) {
    IQelMC3DObject* object = Get3DObject(setup);
    if (!object) return ShowOnceItIsThere(setup);
    if (object->IsActive()) {
        object->Refresh(setup);
    } else {
        object->Show(setup);
    }
}

// The learner may have gone on by then.
void QelMC3DManager::ShowOnceItIsThere(IQelMCObjectSetup* setup) {
    setup->AddObjectInitialization([self = Ref<QelMC3DManager>(this), waiting = Ref<IQelMCObjectSetup>(setup)] {
        if (!self || !waiting || std::ranges::find(self->shownSetups, waiting) == self->shownSetups.end()) return;
        if (IQelMC3DObject* object = self->Get3DObject(waiting)) object->Show(waiting);
    });
}

IQelMC3DObject* QelMC3DManager::Get3DObject(IQelMCObjectSetup* setup) {
    const std::string id = setup->GetID();
    if (const auto found = objectsByID.find(id); found != objectsByID.end() && found->second) return found->second;
    SceneObject* made = setup->GetMCObject();
    if (!made) return nullptr;
    auto* object = made->Get<IQelMC3DObject>();
    if (!object) object = made->Add<QelMC3DObjectBasic>();
    objectsByID[id] = object;
    return object;
}
