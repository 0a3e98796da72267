/*
 * Registers the base component of the model views and finds children by a word, which must come in
 * lower case, since only the names are lowered.
 */
#include "scene_lessons/camera_input/object_views/model_view.h"

REGISTER_COMPONENT(MOMenuBehaviour, FIELD(interactable), OPEN_TO_CONTENT);

std::vector<SceneObject*> ChildrenNamed(const SceneObject& model, std::string_view word) {
    std::vector<SceneObject*> found = model.Children();
    std::erase_if(found, [&](const SceneObject* child) { return ToLowerAscii(child->Name()).find(word) == std::string::npos; });
    return found;
}
