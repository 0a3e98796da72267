#pragma once
#include "scene_lessons/camera_input/object_views/model_view.h"

// What a model is called in the learner's language.
class MODisplayName : public MOMenuBehaviour {
public:
    std::string termDictionary, termID;  // the file of messages, and the message

    std::string GetDisplayName() const;  // "" where there is none
};
