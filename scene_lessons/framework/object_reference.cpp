/*
 * Enters an object under its id in a static table when enabled, and with the persistence manager
 * when started. An object without an id is given a random one first.
 */
#include "scene_lessons/framework/object_reference.h"

#include "engine/math/random.h"
#include "scene_lessons/framework/persistence.h"

REGISTER_COMPONENT(PObjectReference, FIELD(IdU), OPEN_TO_CONTENT);

std::map<std::string, Ref<SceneObject>> PObjectReference::referenceObjects;

PObjectReference* PObjectReference::GetIdU(SceneObject* target) { return target->GetOrAdd<PObjectReference>(); }

std::string PObjectReference::RandomString(int size) {
    std::string text;
    while (int(text.size()) < size) text += charSet[RandomInt(0, int(charSet.size()))];
    return text;
}

// An existing entry is not overwritten; true also when this object already holds the id.
bool PObjectReference::RegIdU(const std::string& id) { return referenceObjects.try_emplace(id, object).first->second.Get() == object; }

void PObjectReference::UpdateIdU() { referenceObjects[IdU] = object; }

void PObjectReference::OnEnable() {
    if (IdU.empty()) {
        LogError("IdU not initialized (", object->Name(), ")!!! Activate object in play! Persistence will not work properly!");
        IdU = NewIdU();
    }
    // The table outlives scenes, so the id may still belong to an earlier object; the latest one
    // enabled takes it over.
    if (!RegIdU(IdU)) UpdateIdU();
}

void PObjectReference::OnStart() { PersistenceManager::RegisterReference(object, IdU); }
