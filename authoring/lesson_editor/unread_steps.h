#pragma once
#include <deque>
#include <optional>
#include <string>

#include "lesson_player/core/tag_specs.h"

// A long lesson opens at once when only the step that is seen gets its editors. The others keep their text until the author
// comes to them.
struct CutLesson {
    std::string frame;  // the lesson with bare steps, which have only their id and title
    std::deque<std::string> steps;
};

// Nothing for short lessons, and for those that say something unusual: they are read as a whole.
std::optional<CutLesson> CutSteps(const std::string& text, ITagSpecification& specs);

// What a step's text says of its 3D objects.
std::vector<TagProperties> ObjectsIn(const std::string& stepText);
