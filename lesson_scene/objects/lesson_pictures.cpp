/*
 * Turns a picture's name into a path, and a path into a texture. The experience on the screen goes
 * before the edited folder, and an empty path makes Load warn and return null.
 */
#include "lesson_scene/objects/lesson_pictures.h"

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/log.h"
#include "engine/platform/files.h"
#include "lesson_player/core/viewer.h"

std::string LessonPictures::editedFolder;

std::string LessonPictures::PathOf(const std::string& name) {
    if (const auto* experience = ExperienceViewerManager::GetCurrExperience()) {
        return experience->GetImagePathForExperienceImageSrc(name);
    }
    // The name comes without its ending: "moon" is looked for as "moon.png".
    return editedFolder.empty() ? "" : PathInside(editedFolder, name + ".png").value_or("");
}

std::shared_ptr<Texture> LessonPictures::Load(const std::string& path) {
    const auto bytes = path.empty() ? std::nullopt : ReadBytes(path);
    auto picture = bytes ? DecodePicture(*bytes) : std::nullopt;
    if (!picture) {
        LogWarning("There is no picture for a 3D object at ", path.empty() ? "a place outside its lesson" : path);
        return nullptr;
    }
    auto texture = std::make_shared<Texture>(std::move(*picture));
    texture->name = FileName(path);
    return texture;
}
