#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/scene_object.h"

// References in files are paths that start at the object they stand in:
//   "Title"  "../Panel/Title"  "/Lesson/Panel"  "Panel:Slider"  "Panel:Slider#volume"  ":Slider"  "template:Controls/Button"
//
// While a file is being read its objects are not in the world yet: the scope says where "/" starts, and knows
// the ids of components. Scopes may be nested.
class PathScope {
public:
    explicit PathScope(std::vector<SceneObject*> roots);
    ~PathScope();
    PathScope(const PathScope&) = delete;
    PathScope& operator=(const PathScope&) = delete;

    std::vector<SceneObject*> roots;
    std::unordered_map<const Component*, std::string> ids;

private:
    PathScope* outer_;
};

using TemplateFinder = SceneObject* (*)(std::string_view name);
void SetTemplateFinder(TemplateFinder finder);
SceneObject* FindTemplate(std::string_view name);  // none where there is none
