#pragma once
#include <cstdint>
#include <vector>

#include "engine/platform/picture.h"

struct AVFrame;
struct SwrContext;
struct SwsContext;

// Turns decoded sound into 16-bit samples, whatever the format, which may change on the way.
class SampleConverter {
public:
    // Rate 0 keeps that of the first frame; more than `channels` are mixed down.
    SampleConverter(int rate, int channels) : rate(rate), channels(channels) {}
    ~SampleConverter();
    SampleConverter(const SampleConverter&) = delete;
    SampleConverter& operator=(const SampleConverter&) = delete;

    bool Append(const AVFrame& frame, std::vector<int16_t>& samples);

    int rate, channels;

private:
    SwrContext* converter_ = nullptr;
    int fromRate_ = 0, fromFormat_ = -1, fromChannels_ = 0;
};

// Turns decoded frames into pictures of one size.
class PictureConverter {
public:
    PictureConverter() = default;
    ~PictureConverter();
    PictureConverter(const PictureConverter&) = delete;
    PictureConverter& operator=(const PictureConverter&) = delete;

    bool Convert(const AVFrame& frame, Picture& picture);

private:
    SwsContext* scaler_ = nullptr;
    std::vector<uint8_t> rows_;
};
