#pragma once
#include <string>
#include <string_view>

#include "engine/core/class_info.h"

// One value of an object, as curves and changes name it: "Image.color", a part of it "Image.color.a", a component's
// switch "Image.enabled", or the object's own, "active".
struct FieldPath {
    const ClassInfo* info = nullptr;  // none: the object itself
    const Field* field = nullptr;     // none: the switch of the component or object
    int channel = -1;                 // -1: the whole value

    static bool Parse(std::string_view text, FieldPath& path, std::string& error);
};
