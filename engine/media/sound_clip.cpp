/*
 * A sound file is decoded whole into 16-bit samples of one or two channels. ReadSound opens it and
 * hands it to Decode, and a problem text that is still empty at the end means success.
 */
#include "engine/media/sound_clip.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/media/media_convert.h"

extern "C" {
#include <libavcodec/avcodec.h>
}

REGISTER_ASSET_ANY_THREAD(SoundClip, ".wav .ogg", [](ResourceFile file) { return ReadSound(std::move(file)); });

static constexpr size_t kMaxSamples = size_t(1) << 29;  // three hours of stereo

static std::string Decode(MediaFile& file, SoundClip& clip) {
    // Six channels become two, and a count of 0 is taken as one.
    const int channels = std::clamp(file.sound.codec->ch_layout.nb_channels, 1, 2);
    SampleConverter converter(0, channels);
    while (const AVFrame* frame = file.Next(file.sound)) {
        if (!converter.Append(*frame, clip.samples)) return "its samples can't be read";
        if (clip.samples.size() > kMaxSamples) return "too long to be played";
    }
    // A problem matters only if no sample came out: a file that breaks off midway plays up to
    // there.
    if (clip.samples.empty()) return file.Problem().empty() ? "holds no sound" : file.Problem();
    clip.samples.shrink_to_fit();
    // The converter was made with rate 0, so the rate is taken from it after decoding.
    clip.rate = converter.rate;
    clip.channels = channels;
    return "";
}

std::shared_ptr<SoundClip> ReadSound(const MediaInput& input, std::string* error) {
    std::string problem;
    auto clip = std::make_shared<SoundClip>();
    if (const auto file = MediaFile::Open(input, MediaKind::Sound, problem)) {
        problem = Decode(*file, *clip);
        if (!problem.empty()) problem = Concat(input.name, ": ", problem);
    }
    if (problem.empty()) return clip;
    if (error) {
        *error = problem;
    } else {
        LogError(problem);
    }
    return nullptr;
}
