// The filters that look at each pixel by itself.
#include <cmath>

#include "engine/core/log.h"
#include "engine/math/color.h"
#include "engine/math/random.h"
#include "scene_lessons/kit/pixels/image_process.h"

static uint8_t Stored(float value) { return uint8_t(Clamp01(value) * 255 + 0.5f); }

template <class Change>
static ImageProcess::Result EachPixel(Texture& t, Change change) {
    // The change works on a picture read from the texture and its result goes into a new one, so
    // the filters built on this do not write to their input.
    Picture picture = t.Read();
    for (size_t i = 0; i < picture.rgba.size(); i += 4) {
        uint8_t* pixel = &picture.rgba[i];
        const Color changed = change(Color::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]));
        pixel[0] = Stored(changed.r), pixel[1] = Stored(changed.g), pixel[2] = Stored(changed.b), pixel[3] = Stored(changed.a);
    }
    return std::make_shared<Texture>(std::move(picture));
}

// For what treats red, green and blue alike and leaves the opacity.
template <class Change>
static ImageProcess::Result EachChannel(Texture& t, Change change) {
    // The change runs once for each of the three channels, not once for the pixel, which matters
    // if it draws random numbers.
    return EachPixel(t, [&](Color c) { return Color{change(c.r), change(c.g), change(c.b), c.a}; });
}

ImageProcess::Result ImageProcess::SetSepia(Texture& t) {
    return EachPixel(t, [](Color c) {
        // The weights add up to 1, so white has light 1 and comes out as 255, 242, 209.
        const float light = 0.299f * c.r + 0.587f * c.g + 0.114f * c.b;
        return Color{light, 0.95f * light, 0.82f * light, c.a};
    });
}

ImageProcess::Result ImageProcess::SetGrayscale(Texture& t) {
    return EachPixel(t, [](Color c) {
        // All three channels weigh the same: pure red becomes 85 in each. The result is opaque
        // whatever the opacity was.
        const float mean = (c.r + c.g + c.b) / 3;
        return Color{mean, mean, mean, 1};
    });
}

ImageProcess::Result ImageProcess::SetNegative(Texture& t) {
    return EachPixel(t, [](Color c) { return Color{1 - c.r, 1 - c.g, 1 - c.b, 1}; });
}

ImageProcess::Result ImageProcess::SetColorize(Texture& t, bool increase) {
    // One random number serves all channels and pixels, so the whole picture shifts evenly by up
    // to half the range.
    const float change = RandomFloat(0, 0.5f);
    return SetColorize(t, change, change, change, increase);
}

ImageProcess::Result ImageProcess::SetColorize(Texture& t, int r, int g, int b, bool increase) {
    // The conversion to float also selects the overload below; with whole numbers this one would
    // call itself. 128 stands for a change of 0.5.
    return SetColorize(t, float(r) / 256, float(g) / 256, float(b) / 256, increase);
}

ImageProcess::Result ImageProcess::SetColorize(Texture& t, float r, float g, float b, bool increase) {
    const float sign = increase ? 1 : -1;
    return EachPixel(t, [&](Color c) { return Color{c.r + sign * r, c.g + sign * g, c.b + sign * b, 1}; });
}

ImageProcess::Result ImageProcess::SetContrast(Texture& t, float amount) {
    // Amounts below 1 steepen the curve around the middle and larger ones flatten it: 0.5 gives
    // steepness 4, which takes a channel from 0.6 to about 0.89.
    const float steepness = 1 / (amount * amount);
    return EachChannel(t, [&](float c) { return (steepness * (c / 0.9999f - 0.5f) + 0.5f) * 0.99f; });
}

ImageProcess::Result ImageProcess::SetDecreaseColourDepth(Texture& t, int offset) {
    // Returns an unchanged copy, since the remainder by a step of 0 would not be a number.
    if (offset <= 0) return std::make_shared<Texture>(t.Read());
    const float step = float(offset);
    return EachChannel(t, [&](float c) {
        // Half a step is added so that cutting off the remainder rounds to the nearest level. With
        // offset 64, a stored 100 becomes about 132.4, is cut to 128 and ends as 127; black gives
        // -1 and is clamped to 0.
        const float value = c * 256 + step / 2;
        return (value - std::fmod(value, step) - 1) / 256;
    });
}

ImageProcess::Result ImageProcess::SetNoise(Texture& t, float amount) {
    // Each channel draws its own number, so the noise is coloured, not grey.
    return EachChannel(t, [&](float c) { return c + RandomFloat(-amount, amount + 1); });
}

ImageProcess::Result ImageProcess::SetRotateChannels(Texture& t) {
    // A pixel of 10, 20, 30 becomes 20, 30, 10; three passes bring the colours back.
    return EachPixel(t, [](Color c) { return Color{c.g, c.b, c.r, c.a}; });
}

ImageProcess::Result ImageProcess::SetOnlyRed(Texture& t) {
    return EachPixel(t, [](Color c) { return Color{c.r, 0, 0, 1}; });
}
ImageProcess::Result ImageProcess::SetOnlyGreen(Texture& t) {
    return EachPixel(t, [](Color c) { return Color{0, c.g, 0, 1}; });
}
ImageProcess::Result ImageProcess::SetOnlyBlue(Texture& t) {
    return EachPixel(t, [](Color c) { return Color{0, 0, c.b, 1}; });
}

ImageProcess::Result ImageProcess::SetTreshold(Texture& t, int size) {
    return EachPixel(t, [&](Color c) {
        // Opacity counts as a fourth part: an opaque pixel with 100 in each colour gives 555 / 4 =
        // 138. An opaque black one still has 63, so sizes up to 63 turn every opaque pixel white.
        // A value equal to size is white too.
        const float value = std::lround((c.r + c.g + c.b + c.a) * 255) / 4 < size ? 0.f : 1.f;
        return Color{value, value, value, 1};
    });
}

ImageProcess::Result ImageProcess::SetBrightness(Texture& t, float brightness) {
    // A sum below 0 becomes 0.01, which is stored as 3, while a sum of exactly 0 stays black.
    return EachChannel(t, [&](float c) { return c + brightness < 0 ? 0.01f : c + brightness; });
}

std::array<uint8_t, 256> ImageProcess::NewGammaArray(double color) {
    std::array<uint8_t, 256> table;
    // The exponent is the inverse, so values above 1 brighten: with 2, entry 64 becomes 128. The
    // ends 0 and 255 stay where they are for positive values.
    for (int i = 0; i < 256; ++i) table[size_t(i)] = uint8_t(std::min(255., 255 * std::pow(i / 255., 1 / color) + 0.5));
    return table;
}

ImageProcess::Result ImageProcess::SetGamma(Texture& t, double red, double green, double blue) {
    // Computed once for each channel, so that the loop below needs a lookup for each byte and no
    // power.
    const std::array tables{NewGammaArray(red), NewGammaArray(green), NewGammaArray(blue)};
    Picture picture = t.Read();
    for (size_t i = 0; i < picture.rgba.size(); ++i) {
        // The remainder by 4 is the channel; 3 is the opacity and stays.
        if (i % 4 < 3) picture.rgba[i] = tables[i % 4][picture.rgba[i]];
    }
    return std::make_shared<Texture>(std::move(picture));
}

void ImageProcess::ExceptionDetails(const std::exception& e) {
    std::string inner;
    try {
        // Throws only if the exception carries another one inside; otherwise the inner text stays
        // empty.
        std::rethrow_if_nested(e);
    } catch (const std::exception& nested) {
        inner = nested.what();
    }
    LogInfo("-----ExceptionDetails-----");
    LogInfo(typeid(e).name(), ": ", e.what());
    LogInfo("InnerException: ", inner);
    LogInfo("Message: ", e.what());
    // These labels are written without a value.
    for (const char* unknown : {"Source: ", "StackTrace: ", "TargetSite: "}) LogInfo(unknown);
    LogInfo("--------------------------");
}
