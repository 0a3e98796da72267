/*
 * Keeps one live object for each declared id and brings the objects in line with the step that is
 * shown. Setups register under their id; ShowNewStep then hides what the step doesn't want, shows
 * or refreshes its own objects in order, and puts off those that can't be made yet. The
 * declarations and the live objects stand in two maps of the one instance, both keyed by id.
 * Initialize replaces a doomed instance, and the new one starts with both maps empty.
 */
#include "lesson_scene/objects/object_registry.h"

#include <algorithm>

#include "engine/render/orbit_rig.h"
#include "lesson_scene/objects/basic_object.h"

REGISTER_COMPONENT(QelMC3DManager);

Ref<QelMC3DManager> QelMC3DManager::instance;

void QelMC3DManager::Initialize() {
    if (!instance || instance->IsDoomed()) instance = SceneObject::Create("MC3DEnvironment")->Add<QelMC3DManager>();
}

// ---- declarations ----

void QelMC3DManager::RegisterLessonObjectSetup(IQelMCObjectSetup* setup) {
    Initialize();
    auto& declarations = instance->allLessonObjectIDs[setup->GetID()];
    // Registering a setup twice leaves one entry. The order of the list matters, as its first live
    // entry is the definition of the object.
    if (std::ranges::find(declarations, Ref(setup)) == declarations.end()) declarations.push_back(setup);
}

IQelMCObjectSetup* QelMC3DManager::GetDefinitionForObject(const std::string& id) {
    if (!instance) return nullptr;
    const auto found = instance->allLessonObjectIDs.find(id);
    if (found == instance->allLessonObjectIDs.end()) return nullptr;
    // Entries whose setup is gone are passed over, so a later declaration can move up to be the
    // first.
    const auto first = std::ranges::find_if(found->second, [](const auto& each) { return each.Get() != nullptr; });
    return first == found->second.end() ? nullptr : first->Get();
}

void QelMC3DManager::ContentWasDeleted(const std::vector<IQelMCObjectSetup*>& deletedObjs) {
    if (!instance) return;
    for (IQelMCObjectSetup* setup : deletedObjs) {
        const std::string id = setup->GetID();
        // For an unknown id this makes an empty entry, which the last line of the loop takes away
        // again.
        std::erase(instance->allLessonObjectIDs[id], Ref(setup));
        // Another step still declares this id, so the live object stays.
        if (GetDefinitionForObject(id)) continue;
        if (SceneObject* object = GetObjectByID(id)) object->Destroy();
        instance->objectsByID.erase(id);
        instance->allLessonObjectIDs.erase(id);
    }
}

float QelMC3DManager::GetLoadingProgress() {
    if (!instance) return 1;
    float sum = 0;
    int count = 0;
    for (const auto& [id, declarations] : instance->allLessonObjectIDs) {
        // Only the first declaration of an id counts, however many steps repeat it. Two objects at
        // 1 and 0.5 give 0.75.
        IQelMCObjectSetup* setup = GetDefinitionForObject(id);
        if (!setup) continue;
        sum += setup->GetLoadingProgress();
        ++count;
    }
    return count ? sum / float(count) : 1;
}

// ---- live objects ----

SceneObject* QelMC3DManager::GetObjectByID(const std::string& id) {
    if (!instance) return nullptr;
    const auto found = instance->objectsByID.find(id);
    SceneObject* object = found == instance->objectsByID.end() || !found->second ? nullptr : found->second->GetGO();
    return object && !object->IsDoomed() ? object : nullptr;
}

SceneObject* QelMC3DManager::MakeObject(const std::string& id, const SceneObject* prefab, bool switchedOff) {
    if (SceneObject* live = GetObjectByID(id)) return live;
    Initialize();
    auto* original = const_cast<SceneObject*>(prefab);
    const bool wasActive = prefab->IsActiveSelf();
    // The template is switched off before it is copied, so that the copy is inactive from the
    // start; switching off the copy afterwards would let its components begin. The template gets
    // its own state back, since other copies may be made from it.
    if (switchedOff) original->SetActive(false);
    SceneObject* object = prefab->Copy(instance->object);
    if (switchedOff) original->SetActive(wasActive);
    object->SetName(id);
    instance->Keep(id, object);
    return object;
}

IQelMC3DObject* QelMC3DManager::Keep(const std::string& id, SceneObject* object) {
    auto* behaviour = object->Get<IQelMC3DObject>();
    if (!behaviour) {
        // An id with "legacy" in it is expected to lack the behaviour and gets the basic one
        // without an error.
        if (id.find("legacy") == id.npos) {
            LogError("Cannot get an IQelMC3DObject from the object ", id, ". Adding one, but behaviour might be unexpected.");
        }
        behaviour = object->Add<QelMC3DObjectBasic>();
    }
    objectsByID[id] = behaviour;
    return behaviour;
}

// ---- the step at hand ----

// The step's objects take their turn in the order in which it declares them, whatever was shown before: the last view
// that is chosen gets the camera, so a step looks alike each time the learner comes back to it.
void QelMC3DManager::ShowNewStep(const std::vector<IQelMCObjectSetup*>& activeObjs) {
    Initialize();
    // Set before any object is shown, because MayHaveCamera and the callbacks of late objects read
    // it. The loop below walks a copy, so a change of step while an object is being shown can't
    // upset it.
    instance->shownSetups.assign(activeObjs.begin(), activeObjs.end());
    instance->HideAllBut(activeObjs);
    const auto setups = instance->shownSetups;
    for (const auto& setup : setups) {
        if (setup) instance->ShowObject(setup);
    }
    instance->ResetSceneView();
}

static bool NamesView(IQelMCObjectSetup& setup) {
    return std::ranges::any_of(setup.GetMCLabels(), [](const MCLabel& block) { return block.Type() == "view"; });
}

// One that could not be loaded leaves the camera to the others.
static bool IsThereOrComing(const std::string& id) {
    const IQelMCObjectSetup* first = QelMC3DManager::GetDefinitionForObject(id);
    // Progress is read from the first declaration, as a later one reports 1 at once. Progress 1
    // without a live object means that loading has ended in vain.
    return QelMC3DManager::GetObjectByID(id) || (first && const_cast<IQelMCObjectSetup*>(first)->GetLoadingProgress() < 1);
}

// Goes through the step's setups from the last to the first. With A and B naming views and C none,
// C is skipped and B decides: only B gets true. If B could not be loaded, A takes its place. Where
// no setup names a view, each of them may have the camera.
bool QelMC3DManager::MayHaveCamera(const IQelMCObjectSetup* setup) {
    if (!instance) return true;
    const auto& shown = instance->shownSetups;
    for (auto each = shown.rbegin(); each != shown.rend(); ++each) {
        if (*each && NamesView(**each) && IsThereOrComing((*each)->GetID())) return each->Get() == setup;
    }
    return true;
}

void QelMC3DManager::TakeCameraFromOthers(const QelMC3DObjectBasic& object) {
    if (!instance) return;
    for (const auto& [id, each] : instance->objectsByID) {
        auto* other = dynamic_cast<QelMC3DObjectBasic*>(each.Get());
        // Objects above or below this one in the hierarchy keep their views, and entries that are
        // not basic objects are left alone.
        const bool isRelated = !other || other->object->IsBelow(object.object) || object.object->IsBelow(other->object);
        if (!isRelated) other->DeactivateViews();
    }
}

// Where no object of the step brings a view, the scene's own one has the camera. It begins anew in each step, too.
void QelMC3DManager::ResetSceneView() {
    const OrbitRig* rig = OrbitRig::Driving();
    auto* view = rig ? rig->object->GetNearest<IQel3DViewHandler>() : nullptr;
    // A view below the environment belongs to one of the lesson's objects and is not touched here.
    // This runs after the objects were shown, when it is settled which rig drives the camera.
    if (view && !view->GetGO()->IsBelow(object)) view->ResetViewToDefault();
}

void QelMC3DManager::HideAllBut(const std::vector<IQelMCObjectSetup*>& activeObjs) {
    // A copy again, in case hiding an object changes the map.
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
    // The references let the callback notice that the manager or the setup has gone in the
    // meantime.
    setup->AddObjectInitialization([self = Ref<QelMC3DManager>(this), waiting = Ref<IQelMCObjectSetup>(setup)] {
        if (!self || !waiting || std::ranges::find(self->shownSetups, waiting) == self->shownSetups.end()) return;
        if (IQelMC3DObject* object = self->Get3DObject(waiting)) object->Show(waiting);
    });
}

IQelMC3DObject* QelMC3DManager::Get3DObject(IQelMCObjectSetup* setup) {
    const std::string id = setup->GetID();
    if (SceneObject* live = GetObjectByID(id)) return live->Get<IQelMC3DObject>();
    SceneObject* made = setup->GetMCObject();
    // An object that MakeObject has already entered is just entered again under the same id.
    return made ? Keep(id, made) : nullptr;
}
