/*
 * Keeps a table of scene objects by ID that can be reached from anywhere. The static functions go
 * through Instance, so the first use sets up the manager. Lookups of a single object share
 * GetReference and its error for an unknown ID, while the filtered lists share Those.
 */
#include "foundation/scene/reference_manager.h"

REGISTER_COMPONENT(ReferenceManager);

Ref<ReferenceManager> ReferenceManager::instance;

ReferenceManager* ReferenceManager::Instance() {
    if (instance) return instance;
    // An object of that name already in the scene is preferred, so the entries it holds stay in
    // use.
    SceneObject* holder = FindObject(refName);
    if (!holder) holder = SceneObject::Create(refName);
    instance = holder->GetOrAdd<ReferenceManager>();
    return instance;
}

void ReferenceManager::Register(const std::string& ID, SceneObject* reference) {
    // On a repeated ID the first object stays and the new one is only reported.
    if (!Instance()->references.try_emplace(ID, reference).second) {
        LogError("Registering ID ", ID, " more than once in references manager");
    }
}

SceneObject* ReferenceManager::GetReference(const std::string& ID) {
    const auto found = Instance()->references.find(ID);
    // The entry itself may be null, so a result has to be checked even for a registered ID.
    if (found != Instance()->references.end()) return found->second;
    LogError("Asking for ID ", ID, ", not registered, returning null.");
    return nullptr;
}

Transform* ReferenceManager::GetTransform(const std::string& ID) {
    const SceneObject* found = GetReference(ID);
    return found ? found->transform : nullptr;
}

std::vector<SceneObject*> ReferenceManager::GetChildrens(const std::string& ID) {
    const SceneObject* found = GetReference(ID);
    return found ? found->Children() : std::vector<SceneObject*>();
}

bool ReferenceManager::IsActive(const std::string& ID) {
    const SceneObject* found = GetReference(ID);
    // An unknown ID counts as inactive, but still logs the error.
    return found && found->IsActiveSelf();
}

template <class Test>
static ReferenceManager::References Those(Test test) {
    ReferenceManager::References found;
    for (const auto& [id, object] : ReferenceManager::GetAll()) {
        // Null entries are left out, so they appear neither among the active objects nor among the
        // inactive ones.
        if (object && test(*object)) found[id] = object;
    }
    return found;
}

ReferenceManager::References ReferenceManager::GetAllActive(bool active) {
    // Compares with the given flag, so false yields the inactive objects rather than all of them.
    return Those([=](const SceneObject& object) { return object.IsActiveSelf() == active; });
}
ReferenceManager::References ReferenceManager::GetWithTag(const std::string& tag) {
    return Those([&](const SceneObject& object) { return object.tag == tag; });
}
ReferenceManager::References ReferenceManager::GetWithLayer(int layer) {
    return Those([=](const SceneObject& object) { return object.layer == layer; });
}
