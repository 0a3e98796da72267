/*
 * Keeps the two override tables, one from name to name and one from name to object, and the
 * component that fills them from its scene. QelResourceManager reads them at each request, so an
 * entry counts from the moment it is registered, and a later one for the same name replaces it.
 */
#include "foundation/core/resource_manager.h"

#include "engine/core/paths.h"

REGISTER_RECORD(QelResourceOverrideSetter::QelResourceOverrideObjDefinition, FIELD(overrideID), FIELD(overrideObj), FIELD(overrideAsset));
REGISTER_COMPONENT(QelResourceOverrideSetter, FIELD(overrideList), FIELD(objectOverrides), ORDER(-900));

static std::unordered_map<std::string, std::string> overrides;
static std::unordered_map<std::string, OverrideObject> overrideObjs;

SceneObject* ResourceOf<SceneObject>::Find(std::string_view name) { return FindTemplate(name); }

void QelResourceManager::RegisterOverrideAsset(const std::string& origAsset, const std::string& overrideAsset) {
    overrides[origAsset] = overrideAsset;
}

void QelResourceManager::RegisterOverrideObject(const std::string& origAsset, OverrideObject overrideObj) {
    overrideObjs[origAsset] = std::move(overrideObj);
}

// The pointer leads into the table itself: registering the same name again changes what it shows.
const OverrideObject* QelResourceManager::FindObject(const std::string& path) {
    const auto found = overrideObjs.find(path);
    return found == overrideObjs.end() ? nullptr : &found->second;
}

// Without an entry this hands back the argument itself, so the result must not outlive the path
// passed in.
const std::string& QelResourceManager::Replacement(const std::string& path) {
    const auto found = overrides.find(path);
    return found == overrides.end() ? path : found->second;
}

void QelResourceOverrideSetter::ReadContentsFromFile(const std::string& fileContents) {
    // This is the component's own map, which hides the table of the same name above; OnCreate
    // copies it over.
    overrides.clear();
    const std::string text = ReplaceAll(fileContents, "\r", "");
    for (std::string_view line : Split(text, '\n')) {
        const size_t colon = line.find(':');
        if (line.starts_with("//") || colon == line.npos) continue;
        if (line.find(':', colon + 1) != line.npos) {
            LogError("QelResourceOverrideSetter: Improper file setup, a : is not allowed in the obj prefabs name. Line: ", line);
            continue;
        }
        // Nothing is trimmed: a blank beside the colon becomes part of the name.
        overrides[std::string(line.substr(0, colon))] = line.substr(colon + 1);
    }
}

void QelResourceOverrideSetter::OnCreate() {
    if (overrideList) {
        ReadContentsFromFile(overrideList->text);
        for (const auto& [requested, replacement] : overrides) {
            QelResourceManager::RegisterOverrideAsset(requested, replacement);
        }
    }
    // Comes after the list, so a definition here wins over a line for the same name.
    for (const auto& definition : objectOverrides) {
        if (definition.overrideAsset.empty()) {
            // With neither asset nor object set, an empty entry is registered, and GetResource
            // then finds nothing under that name.
            QelResourceManager::RegisterOverrideObject(definition.overrideID, {.prefab = definition.overrideObj});
        } else {
            QelResourceManager::RegisterOverrideAsset(definition.overrideID, definition.overrideAsset);
        }
    }
}
