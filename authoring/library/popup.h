#pragma once
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"

// The component on a copy of the template of this name, over the screen's content; an error and none where that can't be.
template <class Popup>
Popup* OpenPopup(const char* name) {
    SceneObject* prefab = QelResourceManager::GetResource(name);
    SceneObject* root = QelMCManager::ContentObject();
    SceneObject* copy = prefab && root ? prefab->Copy(root) : nullptr;
    if (copy) copy->SetActive(true);
    Popup* popup = copy ? copy->Get<Popup>() : nullptr;
    if (!popup) LogError("Can't show ", name);
    return popup;
}
