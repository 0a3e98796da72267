#pragma once
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/component.h"
#include "foundation/core/app_identity.h"

// Something in a scene that comes back as the learner left it.
class ZorSerial {
public:
    virtual ~ZorSerial() = default;
    virtual std::string Serialize() = 0;
    virtual void Restore(const std::string& serial) = 0;
    virtual bool KeepOnSceneChange() = 0;
};

// Keeps the state of each scene's elements while the app runs, and gives it back when they register at the next visit.
class PersistenceManager {
public:
    struct IdSerial {
        std::string id, serial;
    };
    struct PersistData {
        std::string currentScene;  // where to go when the snapshot is read back; empty when it was made on leaving a scene
        GlobalSettings::GlobalSettingsSS globalSettings;
        std::vector<std::vector<IdSerial>> serialItens;  // a list for each scene of serialIds
        std::vector<std::string> serialIds;
        std::string className, fileObservations;
    };
    using ReferenceListener = Callback<const std::string&, SceneObject*>;

    static inline bool saveSceneState = true;
    static PersistenceManager& Instance();

    static void Register(ZorSerial* serial, const std::string& id);  // the first one keeps an id
    static bool RegisterReference(SceneObject* obj, const std::string& IdU);
    static bool WaitForReference(const std::string& IdU, ReferenceListener callback);  // true when it was called at once
    static SceneObject* GetReference(const std::string& IdU);

    static std::string Serialize() { return Serialize("", ""); }
    static std::string Serialize(const std::string& className, const std::string& obs);
    static void Restore(const std::string& serial);
    static std::optional<PersistData> GetData(const std::string& serial);

    void LoadedScene();
    void UnloadedScene();
    void Persist(const std::string& className, const std::string& obs, bool changeScene);
    std::string CurrentSceneId() const;

private:
    void RestoreSnapshot();
    std::vector<IdSerial>* StatesOf(const std::string& scene);  // none where nothing was saved
    ZorSerial* FindElement(const std::string& id) const;

    std::optional<PersistData> persist;
    std::map<std::string, Ref<SceneObject>> referenceObjects;
    std::vector<std::pair<std::string, Ref<ZorSerial>>> persistElements;  // in the order they came
    std::vector<IdSerial> persistPersisting;  // states whose element isn't there yet
    std::map<std::string, std::vector<ReferenceListener>> idListeners;
    Ref<SceneObject> sceneTrigger;  // goes with its scene
};

// A map as a list of texts, for records that hold no maps.
class SerialDictionary {
public:
    struct DictionaryItem {
        std::string key, value;
    };

    template <class Key, class Value>
    static std::vector<DictionaryItem> ToList(const std::map<Key, Value>& map) {
        std::vector<DictionaryItem> items;
        for (const auto& [key, value] : map) items.push_back({TypeOf<Key>().ToText(&key), TypeOf<Value>().ToText(&value)});
        return items;
    }
    template <class Key, class Value>
    static std::map<Key, Value> ToDictionary(const std::vector<DictionaryItem>& items) {
        std::map<Key, Value> map;
        for (const DictionaryItem& item : items) {
            Key key{};
            Value value{};
            TypeOf<Key>().FromText(&key, item.key, nullptr);
            TypeOf<Value>().FromText(&value, item.value, nullptr);
            map[key] = value;
        }
        return map;
    }
};

// For buttons of a trial scene: takes a snapshot and goes back to it.
class PersistenceTester : public Component {
public:
    std::string toLoad;

    void SerializeTest() { toLoad = PersistenceManager::Serialize(); }
    void LoadTest() { PersistenceManager::Restore(toLoad); }
};
