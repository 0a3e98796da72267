#pragma once
#include <string_view>
#include <vector>

#include "engine/core/routine.h"
#include "engine/ui/scroll_view.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"

// What the bars and menus around a scene lesson have in common.

// One for each scene, made on first use. It ends with the scene's interface.
template <class T>
T* PartOfInterface(Ref<T>& instance, const char* name) {
    if (instance && !instance->IsDoomed()) return instance;
    instance = SceneObject::Create(name, InterfaceInitializer::Instance()->object)->template Add<T>();
    instance->Initialize();
    return instance;
}

// Templates are wired by the names of their parts, inactive ones and the root included.
std::vector<SceneObject*> PartsNamed(const SceneObject* root, std::string_view name);
RectTransform* PartNamed(const SceneObject* root, std::string_view name);  // the last one; none where there is none
void ListenToClicks(const SceneObject* root, std::string_view name, const Callback<>& click);  // of all of them

float LeftEdgeIn(const RectTransform& strip, const RectTransform& item);  // how far right of the strip's own

// The second click of a double one falls beside what the first one has opened, and isn't meant to close it.
bool IsSecondClick(float openedAt);  // in real time

// Moves a horizontal view softly to a position.
Routine ScrollSideways(Ref<ScrollView> view, float position, float seconds);
