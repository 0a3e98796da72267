/*
 * Maps string ids to scene objects, so that code can reach an object without holding a pointer to
 * it. The calls written out here go through Instance() and read its map, while Instanciated looks
 * only at the stored reference and so doesn't bring a manager into being.
 */
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"

// The scene's list of objects that others find by an id. Each scene has its own, made on first use.
class ReferenceManager : public Component {
public:
    using References = std::map<std::string, Ref<SceneObject>>;
    static constexpr const char* refName = "ReferenceManager";

    static ReferenceManager* Instance();
    static void Register(const std::string& ID, SceneObject* reference);  // the first one keeps an id
    static SceneObject* GetReference(const std::string& ID);
    static bool Instanciated() { return bool(instance); }
    static bool Has(const std::string& ID) { return Instance()->references.contains(ID); }

    static Transform* GetTransform(const std::string& ID);
    static std::vector<SceneObject*> GetChildrens(const std::string& ID);
    static bool IsActive(const std::string& ID);
    template <class T>
    static T* GetComponent(const std::string& ID) {
        // One lookup serves both the test and the access. An unknown id and an entry whose
        // reference is empty both give null.
        const auto found = Instance()->references.find(ID);
        return found != Instance()->references.end() && found->second ? found->second->template Get<T>() : nullptr;
    }

    // Hands out the manager's own map, not a copy, so a later Register shows through it.
    static const References& GetAll() { return Instance()->references; }
    static References GetAllActive(bool active);
    static References GetWithTag(const std::string& tag);
    static References GetWithLayer(int layer);

private:
    static Ref<ReferenceManager> instance;
    References references;
};
