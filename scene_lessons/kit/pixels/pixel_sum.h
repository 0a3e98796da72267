#pragma once
#include <algorithm>

#include "engine/platform/picture.h"

// Adds up pixels of a picture. Those beside it count as the nearest ones in it.
class PixelSum {
public:
    explicit PixelSum(const Picture& picture) : picture_(picture) {}

    void Add(int x, int y) {
        const uint8_t* pixel = picture_.At(std::clamp(x, 0, picture_.width - 1), std::clamp(y, 0, picture_.height - 1));
        for (int c = 0; c < 3; ++c) sum_[c] += pixel[c];
        ++count;
    }
    void WriteTo(uint8_t* pixel, float divisor) const {
        for (int c = 0; c < 3; ++c) pixel[c] = uint8_t(std::min(float(sum_[c]) / divisor + 0.5f, 255.f));
        pixel[3] = 255;
    }

    int count = 0;

private:
    const Picture& picture_;
    int sum_[3] = {};
};
