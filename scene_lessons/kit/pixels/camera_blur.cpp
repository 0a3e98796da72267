#include "scene_lessons/kit/pixels/camera_blur.h"

#include <algorithm>

#include "engine/platform/input.h"
#include "engine/ui/events.h"

REGISTER_COMPONENT(CustomBlur, FIELD(targetMaterial), FIELD(applyBlur), FIELD(lockByKey), FIELD(crossType), FIELD(ammount),
                   FIELD(multiplier), OPEN_TO_CONTENT);

bool CustomBlur::IsWanted() const { return !lockByKey || (Input().keyboard.Held(Key::K) && !IsTypingText()); }

bool CustomBlur::Describe(DrawingStamp& stamp) const {
    const float look[] = {float(IsWanted()), float(applyBlur), float(crossType), float(ammount), multiplier};
    stamp.Add(look);
    return true;
}

// The camera's own picture stays as it was: the blurred one lies above it.
void CustomBlur::Apply(Texture& picture, Texture&) {
    if (!IsWanted()) return;
    Picture pixels = picture.Read();
    for (size_t i = 3; i < pixels.rgba.size(); i += 4) pixels.rgba[i] = 255;
    shown.Show(applyBlur ? SimpleBlur(pixels, ammount) : std::move(pixels), targetMaterial.get());
}

// The sums go along with the pixel, so that a wide blur takes no longer than a narrow one.
Picture CustomBlur::SimpleBlur(const Picture& t, int size) const {
    Picture result = t;  // its edges stay sharp
    if (size < 1 || t.width <= 2 * size || t.height <= 2 * size || multiplier <= 0) return result;
    const float share = 1 / (multiplier * float(crossType ? (size + 1) * (size + 1) : 2 * size + 1));
    const size_t side = size_t(size) * 4, line = size_t(t.width) * 4;
    std::vector<int> columns(line);  // of the rows from `size` below to one less above
    const auto addRow = [&](int y, int sign) {
        const uint8_t* row = t.At(0, y);
        for (size_t i = 0; i < line; ++i) columns[i] += sign * row[i];
    };
    for (int y = 0; crossType && y < 2 * size; ++y) addRow(y, 1);

    for (int y = size; y < t.height - size; ++y) {
        const uint8_t* row = t.At(0, y);
        uint8_t* written = result.At(0, y);
        int sums[4] = {};
        for (size_t i = 0; i < 2 * side; ++i) sums[i % 4] += row[i];
        for (size_t i = side; i < line - side; i += 4) {
            for (size_t c = i; c < i + 3; ++c) {
                const int all = crossType ? sums[c - i] + columns[c] - row[c] : sums[c - i];
                written[c] = uint8_t(std::min(float(all) * share + 0.5f, 255.f));
                sums[c - i] += row[c + side] - row[c - side];
            }
            written[i + 3] = 255;
        }
        if (!crossType) continue;
        addRow(y - size, -1);
        addRow(y + size, 1);
    }
    return result;
}
