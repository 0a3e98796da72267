#pragma once
#include <string_view>
#include <vector>

#include "engine/core/component.h"

// A way to show a model in a lesson: cut open, see-through, highlighted. It stands on the model's object; the meshes,
// outlines and cut parts are children, known by their names. Step actions find all views of a model by this class.
class MOMenuBehaviour : public Component {
public:
    bool interactable = true;
};

// Direct children, inactive ones too, whose name contains the word in any case.
std::vector<SceneObject*> ChildrenNamed(const SceneObject& model, std::string_view word);
