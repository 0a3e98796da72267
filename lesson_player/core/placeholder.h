#pragma once
#include <string>

#include "engine/core/scene_object.h"

// Stands in for an element whose template is missing, so that the lesson's tree stays whole. As a container it shows
// what is put into it.
SceneObject* MakePlaceholder(const std::string& tag, bool isContainer);
