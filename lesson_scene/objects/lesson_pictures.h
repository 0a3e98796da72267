#pragma once
#include <memory>
#include <string>

#include "engine/render/texture.h"

// Pictures that a lesson's 3D objects show. They come from the package of the experience on the screen, or from the
// folder of the one that is being edited.
struct LessonPictures {
    static std::string editedFolder;  // "" while nothing is edited

    static std::string PathOf(const std::string& name);  // "" for a name that leads out of the folder
    static std::shared_ptr<Texture> Load(const std::string& path);  // none, with a message, where it can't be had
};
