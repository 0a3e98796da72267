#pragma once
#include <string>

#include "engine/core/callback.h"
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

// A question of which no answer may come about by mistake, such as whether to save before leaving: Escape only closes it,
// and the keyboard begins at "yes".
SceneObject* AskAuthor(const std::string& title, const std::string& text, const std::string& yes, const std::string& no, Callback<> onYes,
                       Callback<> onNo);
