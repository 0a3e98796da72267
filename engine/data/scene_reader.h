#pragma once
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/field_reader.h"

// Objects as files describe them: a <scene> or <template> with <object> elements in it, or one <object> alone.
//
//   <object name="Next" use="Controls/Button" position="-24 24">
//     <Button onClick="/Lesson:QelMCLesson.NextStep"/>
//     <object name="Caption"><RichLabel text="Next"/></object>
//   </object>
//
// name, tag, layer, active, use and theme belong to the object, every other attribute to its transform. An object
// with `rect`, or below one that has it, is an interface object. With `use` it is a copy of that template: elements
// named like one of its components or children change those, others are added.
struct MadeObjects {
    std::vector<SceneObject*> roots;  // outside the world, in file order
    std::unordered_map<const Component*, std::string> ids;
};

struct ReadSettings {
    std::vector<SceneObject*> alsoReached;        // further objects that "/" paths find
    void (*onMade)(MadeObjects& made) = nullptr;  // all objects exist, their fields come next
};

// What is wrong is reported, the rest is made all the same.
MadeObjects ReadObjects(const XmlDocument& document, const DataSource& source, const ReadSettings& settings = {});
