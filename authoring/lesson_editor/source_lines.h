#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "lesson_player/core/contracts.h"

// What a lesson's file says at an element and nobody understands: remarks, tag lines that aren't closed, stray texts. It
// stays with the element and is written back where it stood.
class SourceLines : public Component {
public:
    std::vector<std::string> before;    // above its tag line
    std::vector<std::string> atEnd;     // of a container: above its "[End]"
    std::vector<std::string> after;     // of the lesson: below it
    std::vector<std::string> improper;  // items of its tag line that are no "key = value"
};

// The lines of an element that stands in a container.
void WriteElement(std::string& text, SceneObject* element);
void WriteElements(std::string& text, const std::vector<Ref<IQelModularContent>>& elements);
void WriteEnd(std::string& text, const SceneObject* container);  // with its "[End]"
// An element without what stands in it: its tag line, its own text and its blocks. A text below a block would belong to it.
std::string WriteTag(const SceneObject* element, std::string_view tag, const TagProperties& properties, const std::string& content,
                     const std::vector<MCLabel>& labels);
