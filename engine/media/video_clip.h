#pragma once
#include "engine/core/asset.h"
#include "engine/media/media_file.h"

// A video file, looked into and ready to be played by any number of players.
class VideoClip : public Asset {
public:
    explicit VideoClip(MediaInput input) : input(std::move(input)) {}

    MediaInput input;
    int width = 0, height = 0;
    double length = 0;  // in seconds as the file tells; 0 when it doesn't
    double frameRate = 0;
    bool hasSound = false;
};

// None for a file that can't be played, with the reason in `error`, else in the log. May run on any thread.
std::shared_ptr<VideoClip> ReadVideo(const MediaInput& input, std::string* error = nullptr);
