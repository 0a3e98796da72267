// The filters that look at more than one pixel, or move them.
#include <algorithm>
#include <cmath>

#include "scene_lessons/kit/pixels/image_process.h"

void Matrix3x3::SetAll(float value) {
    for (size_t a = 0; a < 3; ++a) std::fill_n(matrix[a].begin(), 3, value);
}

// ---- blocks ----

ImageProcess::Result ImageProcess::SetBlur(Texture& t, int size) { return SetBlur(t, size, {Vec2(0), Vec2(t.Size())}); }

// Sums of everything to the lower left of each pixel: any block is the difference of four of them.
static std::vector<std::array<uint32_t, 3>> SumsOf(const Picture& picture) {
    const size_t stride = size_t(picture.width) + 1;
    // One more row and column than the picture, left at zero, so blocks at the lower and left
    // edges need no special case. The entry at x, y leaves out that row and column themselves.
    std::vector<std::array<uint32_t, 3>> sums(stride * (size_t(picture.height) + 1));
    for (int y = 0; y < picture.height; ++y) {
        std::array<uint32_t, 3> row{};
        for (int x = 0; x < picture.width; ++x) {
            const uint8_t* pixel = picture.At(x, y);
            const size_t place = size_t(y + 1) * stride + size_t(x) + 1;
            // The running sum of this row plus all rows below it. On a huge picture the totals may
            // wrap, yet the unsigned differences still come out right as long as the sum of one
            // block fits.
            for (size_t c = 0; c < 3; ++c) sums[place][c] = sums[place - stride][c] + (row[c] += pixel[c]);
        }
    }
    return sums;
}

ImageProcess::Result ImageProcess::SetBlur(Texture& t, int size, Rect rectangle) {
    const Picture source = t.Read();
    Picture result = source;
    // Also keeps the block from being empty: with size 0 the count below would be 0.
    if (size < 1) return std::make_shared<Texture>(std::move(result));
    const Int2 from = glm::max(Int2(rectangle.min), Int2(0)), all(source.width, source.height);
    const Int2 to = glm::min(Int2(rectangle.Size()), all);
    const auto sums = SumsOf(source);
    const auto sumBelow = [&](int x, int y) { return sums[size_t(y) * (size_t(source.width) + 1) + size_t(x)]; };
    for (int y = from.y; y < to.y; ++y) {
        for (int x = from.x; x < to.x; ++x) {
            // The block reaches right and up from the pixel and is cut at the edge: size 3 at x =
            // 8 of width 10 takes two columns, and count shrinks with it.
            const Int2 end = glm::min(Int2(x, y) + size, all);
            const auto a = sumBelow(x, y), b = sumBelow(end.x, y), c = sumBelow(x, end.y), d = sumBelow(end.x, end.y);
            const uint32_t count = uint32_t((end.x - x) * (end.y - y));
            uint8_t* pixel = result.At(x, y);
            // Four lookups give the sum whatever the block's size. Half the count is added to
            // round: 11 over 4 pixels gives 13 / 4 = 3.
            for (size_t i = 0; i < 3; ++i) pixel[i] = uint8_t((d[i] - b[i] - c[i] + a[i] + count / 2) / count);
            pixel[3] = 255;
        }
    }
    return std::make_shared<Texture>(std::move(result));
}

template <class Source>
static ImageProcess::Result Rearranged(Texture& t, Source source) {
    const Picture picture = t.Read();
    Picture result(picture.width, picture.height);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // The function tells for each target pixel where to read. It has to return a place
            // inside the picture, as nothing checks it here. Reading from one picture and writing
            // to another keeps a flip from reading what it has already replaced.
            const Int2 from = source(Int2(x, y));
            std::copy_n(picture.At(from.x, from.y), 4, result.At(x, y));
        }
    }
    return std::make_shared<Texture>(std::move(result));
}

ImageProcess::Result ImageProcess::SetPixelate(Texture& t, int size) {
    const int side = std::max(size, 1);
    const Int2 last = t.Size() - 1;
    // Each block takes the colour of its middle pixel, not a mean: with side 8, the places 8 to 15
    // all read 12. The minimum serves blocks cut off at the edge: in a width of 10, place 9 would
    // read 12 and gets 9.
    return Rearranged(t, [&](Int2 at) { return glm::min(at / side * side + side / 2, last); });
}

ImageProcess::Result ImageProcess::SetFlip(Texture& t, bool vertical, bool horizontal) {
    const Int2 last = t.Size() - 1;
    // Equal flags turn the picture both ways, even if both are false.
    const bool both = vertical == horizontal;
    return Rearranged(t, [&](Int2 at) {
        return Int2(horizontal || both ? last.x - at.x : at.x, vertical || both ? last.y - at.y : at.y);
    });
}

// ---- weighted neighbours ----

static int Wrapped(int place, int size, TextureWrap wrap) {
    // Expects places of 0 or more. For size 4, place 5 becomes 3 with Clamp and 1 with Repeat, and
    // is mirrored to 2 otherwise.
    if (place < size) return place;
    if (wrap == TextureWrap::Clamp) return size - 1;
    if (wrap == TextureWrap::Repeat) return place % size;
    const int way = place % (2 * size);
    return way < size ? way : 2 * size - 1 - way;
}

ImageProcess::Result ImageProcess::Convolution3(Texture& t, const Matrix3x3& m) {
    const Picture source = t.Read();
    Picture result(source.width, source.height);
    for (int y = 0; y < source.height; ++y) {
        // The kernel starts at the pixel and reaches two further right and up, so its centre lies
        // at x + 1, y + 1 and the result appears shifted by one pixel. The wrap mode of the
        // texture decides what lies past the edge.
        const int rows[] = {y, Wrapped(y + 1, source.height, t.Wrap()), Wrapped(y + 2, source.height, t.Wrap())};
        for (int x = 0; x < source.width; ++x) {
            const int columns[] = {x, Wrapped(x + 1, source.width, t.Wrap()), Wrapped(x + 2, source.width, t.Wrap())};
            float sum[3] = {};
            for (size_t a = 0; a < 3; ++a) {
                for (size_t b = 0; b < 3; ++b) {
                    // The first index of the matrix is the column and the second the row; this
                    // matters for kernels that are not symmetric.
                    const uint8_t* pixel = source.At(columns[a], rows[b]);
                    for (size_t c = 0; c < 3; ++c) sum[c] += m.matrix[a][b] * float(pixel[c]);
                }
            }
            uint8_t* pixel = result.At(x, y);
            for (size_t c = 0; c < 3; ++c) {
                // Factor and Offset work on a scale of 256, and the last step converts back.
                // Because of the clamp in between, the highest stored value is 254.
                const float all = sum[c] * (256 / 255.f);
                // A Factor of 0 does not divide but turns the sum into black or white by its sign.
                const float value = m.Factor != 0 ? m.Offset + all / m.Factor : all > 0 ? 255 : 0;
                pixel[c] = uint8_t(std::clamp(value, 0.f, 255.f) * (255 / 256.f) + 0.5f);
            }
            // Opacity is taken from the kernel's centre, unweighted.
            pixel[3] = source.At(columns[1], rows[1])[3];
        }
    }
    return std::make_shared<Texture>(std::move(result));
}

static ImageProcess::Result WithKernel(Texture& t, float corner, float edge, float centre, float factor, float offset) {
    Matrix3x3 m;
    // Symmetric, so it makes no difference here which index is the column.
    m.matrix = {{corner, edge, corner}, {edge, centre, edge}, {corner, edge, corner}};
    m.Factor = factor;
    m.Offset = offset;
    return ImageProcess::Convolution3(t, m);
}

static ImageProcess::Result FromLeftNeighbour(Texture& t, float factor) {
    Matrix3x3 m;
    // Column 0, middle row: the left neighbour is subtracted from the centre set below. The other
    // weights stay as a new Matrix3x3 has them.
    m.matrix[0][1] = -1;
    m.matrix[1][1] = 1;
    m.Factor = factor;
    m.Offset = 0;
    return ImageProcess::Convolution3(t, m);
}

// A factor of 9 gives the plain mean of the nine pixels.
ImageProcess::Result ImageProcess::SetBoxBlur(Texture& t, float factor, float offset) { return WithKernel(t, 1, 1, 1, factor, offset); }
// The weights add up to 0, so even areas become the grey of the offset and edges stand out from
// it.
ImageProcess::Result ImageProcess::SetEmboss(Texture& t) { return WithKernel(t, 0, 1, -4, 4, 127); }
// Here the weights add up to 1, so a quarter of the colour remains: an even area of 100 ends at
// about 152.
ImageProcess::Result ImageProcess::SetEmboss2(Texture& t) { return WithKernel(t, -1, -1, 9, 4, 127); }
ImageProcess::Result ImageProcess::SetEdgeDetection(Texture& t, float factor, float offset) {
    return WithKernel(t, 0, 1, -4, factor, offset);
}
ImageProcess::Result ImageProcess::SetEdgeEnhance(Texture& t) { return FromLeftNeighbour(t, 4); }
// Factor 0 leads to the black or white case: bright where a pixel exceeds its left neighbour,
// black elsewhere.
ImageProcess::Result ImageProcess::SetNoise2(Texture& t) { return FromLeftNeighbour(t, 0); }
// The factor equals the sum of the weights, amount - 8, so even areas keep their brightness apart
// from the offset of 1. An amount of 8 makes it 0 and gives black or white.
ImageProcess::Result ImageProcess::SetSharpen(Texture& t, float amount) { return WithKernel(t, 0, -2, amount, amount - 8, 1); }
ImageProcess::Result ImageProcess::SetGaussianBlur(Texture& t, float amount) {
    // The weights add up to 4 * amount, the same as the factor, so the amount cancels out: other
    // than 0, it leaves the ratio 1 : 2 : 4 as it is.
    return WithKernel(t, amount / 4, amount / 2, amount, 4 * amount, 1);
}
ImageProcess::Result ImageProcess::SetMatrix3(Texture& t, float value, float factor, float offset) {
    return WithKernel(t, value, value, value, factor, std::min(offset, 127.f));
}
