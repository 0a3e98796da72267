#pragma once
#include "engine/core/asset.h"
#include "engine/media/media_file.h"

// A sound held in memory, ready to play: WAV and Ogg Vorbis files.
class SoundClip : public Asset {
public:
    int rate = 0;      // frames a second
    int channels = 1;  // 1 or 2
    std::vector<int16_t> samples;  // left and right in turn

    int64_t Frames() const { return int64_t(samples.size()) / channels; }
    double Length() const { return rate ? double(Frames()) / rate : 0; }  // in seconds
};

// None for a file that can't be played, with the reason in `error`, else in the log. May run on any thread:
//   auto clip = co_await InBackground<std::shared_ptr<SoundClip>>([path] { return ReadSound(path); });
std::shared_ptr<SoundClip> ReadSound(const MediaInput& input, std::string* error = nullptr);
