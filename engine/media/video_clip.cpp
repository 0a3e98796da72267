/*
 * Registers the loader for video files and fills a VideoClip with what the opened file tells of
 * itself.
 */
#include "engine/media/video_clip.h"

#include "engine/core/log.h"

extern "C" {
#include <libavcodec/avcodec.h>
}

REGISTER_ASSET_ANY_THREAD(VideoClip, ".mp4 .webm .mkv .ogv .avi", [](ResourceFile file) { return ReadVideo(std::move(file)); });

std::shared_ptr<VideoClip> ReadVideo(const MediaInput& input, std::string* error) {
    std::string problem;
    const auto file = MediaFile::Open(input, MediaKind::Video, problem);
    // A file may open and still hold no picture that decodes, so one is tried here. The text in
    // `problem` decides what follows: Open has to set it whenever it returns none, or the lines
    // below would use a null file.
    if (file && !file->Next(file->pictures)) problem = Concat(input.name, ": none of its pictures can be read");
    if (!problem.empty()) {
        if (error) {
            *error = problem;
        } else {
            LogError(problem);
        }
        return nullptr;
    }
    auto clip = std::make_shared<VideoClip>(input);
    clip->width = file->pictures.codec->width;
    clip->height = file->pictures.codec->height;
    clip->length = file->Length();
    clip->frameRate = file->FrameRate();
    clip->hasSound = bool(file->sound);
    return clip;
}
