#pragma once
#include <optional>

#include "engine/math/vector.h"
#include "engine/platform/files.h"

// Pixels of 8 bits a channel as red, green, blue, opacity. Row 0 is the lowest.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), rgba(size_t(width) * size_t(height) * 4) {}
    uint8_t* At(int x, int y) { return &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    const uint8_t* At(int x, int y) const { return &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    bool operator==(const Picture&) const = default;
};

inline constexpr int kMaxPictureSide = 16384;

// PNG or JPEG, told apart by their content. Bytes that are cut off or broken, or announce a picture too large to hold,
// give nothing and the reason: in `error`, else in the log.
std::optional<Picture> DecodePicture(const Bytes& bytes, std::string* error = nullptr);
std::optional<Int2> PictureSize(const Bytes& bytes);  // as it will be decoded, from the first bytes alone; silent

enum class PictureChannels { Rgba, Rgb };
Bytes EncodePng(const Picture& picture, PictureChannels channels = PictureChannels::Rgba);
Bytes EncodeJpeg(const Picture& picture, int quality = 90);

Picture Scaled(const Picture& picture, int width, int height);  // bilinear
Picture Shrunk(Picture picture, float scale);  // by halves, so that no detail gets lost between the pixels; 1 and more: as it is
