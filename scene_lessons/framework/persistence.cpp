/*
 * Collects the states of registered elements into one snapshot, listed by scene, and hands them
 * back by id. A state whose element is already registered is restored at once; the others wait
 * until Register brings their element. The static calls go through Instance, which first empties
 * the tables of a scene that has gone. Objects with ids are kept apart from this, with listeners
 * that wait for them.
 */
#include "scene_lessons/framework/persistence.h"

#include <algorithm>

#include "engine/core/world.h"
#include "foundation/core/xml_manipulator.h"
#include "scene_lessons/framework/plain_id.h"

REGISTER_RECORD(PersistenceManager::IdSerial, FIELD(id), FIELD(serial));
REGISTER_RECORD(PersistenceManager::PersistData, FIELD(currentScene), FIELD(globalSettings), FIELD(serialItens), FIELD(serialIds),
                FIELD(className), FIELD(fileObservations));
REGISTER_RECORD(SerialDictionary::DictionaryItem, FIELD(key), FIELD(value));
REGISTER_COMPONENT(PersistenceTester, FIELD(toLoad), METHOD(SerializeTest), METHOD(LoadTest));

// ---- visits ----

// A new scene is noticed by the first who asks: the trigger went with the old one.
PersistenceManager& PersistenceManager::Instance() {
    static auto* manager = new PersistenceManager;
    if (!manager->sceneTrigger) {
        // Set before LoadedScene runs, so that a call to Instance from within it doesn't start it
        // again.
        manager->sceneTrigger = SceneObject::Create("NewSceneTrigger");
        manager->LoadedScene();
    }
    return *manager;
}

std::string PersistenceManager::CurrentSceneId() const { return ActiveSceneName(); }

void PersistenceManager::LoadedScene() {
    // Emptied before the restore, so that no state goes to an element of the former scene.
    // Listeners still waiting are dropped too.
    referenceObjects.clear();
    idListeners.clear();
    persistElements.clear();
    RestoreSnapshot();
}

void PersistenceManager::UnloadedScene() {
    // Has to run while the old scene is still the active one, since its name decides where the
    // states are filed.
    if (saveSceneState) Persist("", "", true);
}

// ---- elements and their states ----

std::vector<PersistenceManager::IdSerial>* PersistenceManager::StatesOf(const std::string& scene) {
    // serialIds and serialItens run in parallel. An unknown scene gives the place after the last
    // id, which has no list. The snapshot must exist.
    const size_t place = size_t(std::ranges::find(persist->serialIds, scene) - persist->serialIds.begin());
    return place < persist->serialItens.size() ? &persist->serialItens[place] : nullptr;
}

// Null both for an unknown id and for an element that has gone.
ZorSerial* PersistenceManager::FindElement(const std::string& id) const {
    const auto found = std::ranges::find(persistElements, id, &std::pair<std::string, Ref<ZorSerial>>::first);
    return found == persistElements.end() ? nullptr : found->second.Get();
}

void PersistenceManager::Register(ZorSerial* serial, const std::string& id) {
    PersistenceManager& manager = Instance();
    if (manager.FindElement(id)) return;
    std::erase_if(manager.persistElements, [&](const auto& element) { return element.first == id; });  // one that has gone
    manager.persistElements.emplace_back(id, serial);

    const auto waiting = std::ranges::find(manager.persistPersisting, id, &IdSerial::id);
    if (waiting == manager.persistPersisting.end()) return;
    // Taken out of the waiting list before Restore runs, as Restore may register further elements
    // and change that list.
    const std::string state = std::move(waiting->serial);
    manager.persistPersisting.erase(waiting);
    serial->Restore(state);
}

void PersistenceManager::Persist(const std::string& className, const std::string& obs, bool changeScene) {
    std::vector<IdSerial> states;
    // Goes through a copy, because Serialize may register elements. On a change of scene, only
    // those that ask to be kept are saved.
    for (const auto& [id, element] : std::vector(persistElements)) {
        if (element && (!changeScene || element->KeepOnSceneChange())) states.push_back({id, element->Serialize()});
    }
    // States still waiting are carried over, or they would be lost: with three saved and one
    // element registered so far, the new list holds one fresh state and two old ones.
    states.insert(states.end(), persistPersisting.begin(), persistPersisting.end());

    if (!persist) persist.emplace();
    if (auto* former = StatesOf(CurrentSceneId())) {
        *former = std::move(states);
    } else {
        persist->serialIds.push_back(CurrentSceneId());
        persist->serialItens.push_back(std::move(states));
    }
    persist->globalSettings = GlobalSettings::SaveState();
    // Left empty on a change of scene, so that the next restore doesn't lead back to the scene
    // just left.
    persist->currentScene = changeScene ? "" : CurrentSceneId();
    persist->className = className;
    persist->fileObservations = obs;
}

void PersistenceManager::RestoreSnapshot() {
    if (!persist) return;
    persistPersisting.clear();
    // Only once, and without saving on the way: the present state would take the place of the one that is to come back.
    const std::string scene = std::exchange(persist->currentScene, {});
    if (!scene.empty()) ::LoadScene(scene);

    const auto* saved = StatesOf(CurrentSceneId());
    // A copy again: restoring an element may lead to a new Persist, which replaces the saved list.
    for (const IdSerial& state : saved ? std::vector(*saved) : std::vector<IdSerial>()) {
        if (ZorSerial* element = FindElement(state.id)) {
            element->Restore(state.serial);
        } else {
            persistPersisting.push_back(state);
        }
    }
}

// ---- snapshots as text ----

std::string PersistenceManager::Serialize(const std::string& className, const std::string& obs) {
    PersistenceManager& manager = Instance();
    // False: elements that don't outlast a change of scene are included, and the scene's name is
    // stored to return to.
    manager.Persist(className, obs, false);
    return XmlManipulator::SerializeObject(*manager.persist);
}

std::optional<PersistenceManager::PersistData> PersistenceManager::GetData(const std::string& serial) {
    auto data = XmlManipulator::DeserializeObject<PersistData>(serial);
    if (!data) {
        LogError("PersistenceManager: the saved state can't be read; the lesson goes on as it is");
        return {};
    }
    // Without a usable name the restore stays in the scene that is open.
    if (!IsPlainId(data->currentScene, "PersistenceManager")) data->currentScene.clear();
    data->serialItens.resize(data->serialIds.size());  // one list for each scene, also in a damaged file
    for (auto& states : data->serialItens) {
        std::erase_if(states, [](const IdSerial& state) { return !IsPlainId(state.id, "PersistenceManager"); });
    }
    return data;
}

void PersistenceManager::Restore(const std::string& serial) {
    auto data = GetData(serial);
    if (!data) return;
    PersistenceManager& manager = Instance();
    // Replaces the states of all scenes, not just the open one; unreadable text has returned
    // before this and changes nothing.
    manager.persist = std::move(data);
    manager.RestoreSnapshot();
}

// ---- objects by their ids ----

bool PersistenceManager::RegisterReference(SceneObject* obj, const std::string& IdU) {
    PersistenceManager& manager = Instance();
    Ref<SceneObject>& known = manager.referenceObjects[IdU];
    // The first living object keeps the id, and even its own second call gives false. An entry
    // whose object has gone is filled anew.
    if (known) return false;
    known = obj;
    // Taken out before the calls, so each listener hears of the object once and may itself wait
    // for other ids. The object is entered already, so asking for it again is answered at once.
    const auto waiting = manager.idListeners.extract(IdU);
    if (!waiting) return true;
    for (const auto& listener : waiting.mapped()) listener(IdU, obj);
    return true;
}

bool PersistenceManager::WaitForReference(const std::string& IdU, ReferenceListener callback) {
    if (SceneObject* known = GetReference(IdU)) {
        callback(IdU, known);
        return true;
    }
    Instance().idListeners[IdU].push_back(std::move(callback));
    return false;
}

SceneObject* PersistenceManager::GetReference(const std::string& IdU) {
    const auto& objects = Instance().referenceObjects;
    const auto found = objects.find(IdU);
    return found == objects.end() ? nullptr : found->second.Get();
}
