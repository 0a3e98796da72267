/*
 * Decodes PNG and JPEG into RGBA pixels, encodes them again and scales them. Pictures keep their
 * lowest row first while both formats start at the top, so each call into libpng or TurboJPEG asks
 * for reversed rows. DecodePicture tells the format by the first bytes and passes them to one
 * decoder, which checks the announced size before it reserves memory. JPEGs are also turned as
 * their camera note says, and PictureSize takes that into account without decoding pixels.
 */
#include "engine/platform/picture.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

#include "engine/core/log.h"

// A few bytes can announce gigabytes, so the size is asked before anything is reserved.
static std::string SizeFault(int64_t width, int64_t height) {
    constexpr int64_t kMostPixels = 64 << 20;
    if (width < 1 || height < 1) return "it has no size";
    // The sides are tested before the product. The most is 67,108,864 pixels, such as 8192 x 8192,
    // which take 256 MiB at four bytes each.
    if (width <= kMaxPictureSide && height <= kMaxPictureSide && width * height <= kMostPixels) return "";
    return Concat(width, "x", height, " pixels are too many");
}

// The decoders below fill the picture and answer what is wrong, or "".
static std::string DecodePng(const Bytes& bytes, Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return image.message;
    const std::string fault = SizeFault(image.width, image.height);
    if (fault.empty()) {
        picture = Picture(int(image.width), int(image.height));
        // Set after the header was read, this makes libpng convert whatever is stored, such as
        // greys or a palette, to four bytes a pixel.
        image.format = PNG_FORMAT_RGBA;
        // A negative row length tells libpng to fill the buffer from its last row upwards, so the
        // top row ends up last.
        const int lowestRowFirst = -picture.width * 4;
        png_image_finish_read(&image, nullptr, picture.rgba.data(), lowestRowFirst, nullptr);
    }
    // Needed when the size was refused and finish_read never ran to release the reader. The
    // message is part of the struct and stays readable.
    png_image_free(&image);
    // PNG_IMAGE_FAILED is true for errors only, so a picture with a mere warning is accepted.
    return fault.empty() && PNG_IMAGE_FAILED(image) ? image.message : fault;
}

// Cameras store the picture as the sensor saw it and note how it was held: 1 to 8, 1 being upright.
static int CameraOrientation(const Bytes& jpeg) {
    // Offsets in the notes may point anywhere. Beyond the end this answers 0, so a broken file
    // leads to a wrong number at worst, not to a read outside the bytes.
    const auto byte = [&](size_t at) -> int { return at < jpeg.size() ? jpeg[at] : 0; };
    size_t segment = 2;
    // The notes may follow a JFIF segment, which is skipped: two bytes of marker, then a length
    // that counts itself. A length of 16 moves from 2 to 20.
    if (byte(segment + 1) == 0xE0) segment += size_t(2 + (byte(segment + 2) << 8) + byte(segment + 3));
    // Marker and length take four bytes and "Exif" with two zeros six. Offsets inside the notes
    // count from here.
    const size_t notes = segment + 10;
    if (byte(segment + 1) != 0xE1 || notes > jpeg.size() || std::memcmp(&jpeg[segment + 4], "Exif", 4) != 0) return 1;
    const bool lowByteFirst = byte(notes) == 'I';
    const auto number = [&](size_t at) {
        return lowByteFirst ? byte(at) | byte(at + 1) << 8 : byte(at) << 8 | byte(at + 1);
    };
    // The offset of the list has four bytes, of which the lower two are read. They come first or
    // last depending on the byte order, hence 4 or 6.
    const size_t list = notes + size_t(number(notes + (lowByteFirst ? 4 : 6)));
    // The list starts with its count in two bytes, then has 12 bytes per entry. The count can't
    // exceed 65535, so a false one still ends the loop.
    for (size_t entry = list + 2, end = entry + size_t(number(list)) * 12; entry < end; entry += 12) {
        // The value stands 8 bytes into its entry. Clamping turns a 0 into 1, upright, and keeps
        // larger ones within what Upright knows.
        if (number(entry) == 0x112) return std::clamp(number(entry + 8), 1, 8);
    }
    return 1;
}

// Goes through the pixels of the result and fetches each from where it was stored. From 5 on the
// sides are swapped: with orientation 6, a stored 4000 x 3000 becomes 3000 x 4000, and its lower
// left pixel comes from column 3999 of the lowest stored row.
static Picture Upright(Picture stored, int orientation) {
    if (orientation == 1) return stored;
    const bool turned = orientation >= 5;
    const bool mirrorX = orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8;
    const bool mirrorY = orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7;
    Picture picture(turned ? stored.height : stored.width, turned ? stored.width : stored.height);
    for (int y = 0; y < picture.height; ++y) {
        const int down = picture.height - 1 - y;  // the note counts rows from the top
        for (int x = 0; x < picture.width; ++x) {
            const int column = turned ? down : x, row = turned ? x : down;
            std::memcpy(
                picture.At(x, y),
                stored.At(mirrorX ? stored.width - 1 - column : column, mirrorY ? row : stored.height - 1 - row), 4);
        }
    }
    return picture;
}

using JpegTool = std::unique_ptr<void, decltype(&tjDestroy)>;

static std::string DecodeJpeg(const Bytes& bytes, Picture& picture) {
    const JpegTool tool(tjInitDecompress(), tjDestroy);
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (tjDecompressHeader3(tool.get(), bytes.data(), bytes.size(), &width, &height, &sampling, &colors) != 0) {
        return tjGetErrorStr2(tool.get());
    }
    // The header is enough to know the size, so a refused picture costs no memory for pixels.
    if (std::string fault = SizeFault(width, height); !fault.empty()) return fault;
    picture = Picture(width, height);
    if (tjDecompress2(tool.get(), bytes.data(), bytes.size(), picture.rgba.data(), width, 0, height, TJPF_RGBA,
                      TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS) != 0) {
        const std::string fault = tjGetErrorStr2(tool.get());
        // A file that ends early is only a warning to the library, but part of the picture would
        // be missing. The first letter is left out of the search so that its case doesn't matter.
        const bool cutOff = fault.find("remature end") != fault.npos;
        if (cutOff || tjGetErrorCode(tool.get()) != TJERR_WARNING)
            return fault;  // others deserve a warning, yet look right
    }
    picture = Upright(std::move(picture), CameraOrientation(bytes));
    return "";
}

static bool IsPng(const Bytes& bytes) { return bytes.size() > 8 && std::memcmp(bytes.data(), "\x89PNG", 4) == 0; }
static bool IsJpeg(const Bytes& bytes) { return bytes.size() > 3 && std::memcmp(bytes.data(), "\xFF\xD8\xFF", 3) == 0; }

// Reads only the header. Bytes of another format leave 0 x 0, which SizeFault refuses, so they
// give nothing.
std::optional<Int2> PictureSize(const Bytes& bytes) {
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (IsPng(bytes)) {
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        png_image_begin_read_from_memory(&image, bytes.data(), bytes.size());
        width = int(image.width);
        height = int(image.height);
        png_image_free(&image);
    } else if (IsJpeg(bytes)) {
        const JpegTool tool(tjInitDecompress(), tjDestroy);
        tjDecompressHeader3(tool.get(), bytes.data(), bytes.size(), &width, &height, &sampling, &colors);
        // DecodeJpeg swaps the sides of such pictures too, so the size told here is that of the
        // decoded picture.
        if (CameraOrientation(bytes) >= 5) std::swap(width, height);
    }
    if (!SizeFault(width, height).empty()) return {};
    return Int2(width, height);
}

std::optional<Picture> DecodePicture(const Bytes& bytes, std::string* error) {
    Picture picture;
    // Stays as the answer if neither signature fits; otherwise the decoder's own answer replaces
    // it, which is empty on success.
    std::string fault = "it is neither PNG nor JPEG";
    if (IsPng(bytes)) fault = DecodePng(bytes, picture);
    if (IsJpeg(bytes)) fault = DecodeJpeg(bytes, picture);
    if (fault.empty()) return picture;
    fault = "Picture: can't be read: " + fault;
    if (error) {
        *error = fault;
    } else {
        LogError(fault);
    }
    return {};
}

Bytes EncodePng(const Picture& picture, PictureChannels channels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.width);
    image.height = png_uint_32(picture.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;  // a fifth of the time, and smaller for drawings and screens
    const uint8_t* pixels = picture.rgba.data();
    // Lives until the end of the function because `pixels` may point into it while the PNG is
    // written.
    Bytes packed;
    if (channels == PictureChannels::Rgb) {
        image.format = PNG_FORMAT_RGB;
        packed.reserve(picture.rgba.size() / 4 * 3);
        // Copies three bytes of each four and drops the alpha.
        for (size_t i = 0; i < picture.rgba.size(); i += 4) packed.insert(packed.end(), pixels + i, pixels + i + 3);
        pixels = packed.data();
    }
    // Worked out after the format is settled: for a width of 100 it is -400 with alpha and -300
    // without.
    const int lowestRowFirst = -picture.width * int(PNG_IMAGE_PIXEL_CHANNELS(image.format));
    // The largest size the PNG could take, so one pass is enough. Writing sets `size` to the bytes
    // used, and the rest is cut off below.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    Bytes bytes(size);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels, lowestRowFirst, nullptr)) {
        LogError("Picture: can't be written as PNG: ", image.message);
        return {};
    }
    bytes.resize(size);
    return bytes;
}

Bytes EncodeJpeg(const Picture& picture, int quality) {
    const JpegTool tool(tjInitCompress(), tjDestroy);
    // Null makes TurboJPEG reserve the buffer itself, so it has to go back through tjFree. The
    // owner below sees to that on both ways out, after the bytes were copied.
    unsigned char* made = nullptr;
    unsigned long size = 0;
    const int failed = tjCompress2(tool.get(), picture.rgba.data(), picture.width, 0, picture.height, TJPF_RGBA, &made,
                                   &size, TJSAMP_420, std::clamp(quality, 1, 100), TJFLAG_BOTTOMUP);
    const std::unique_ptr<unsigned char, decltype(&tjFree)> owner(made, tjFree);
    if (!failed) return {made, made + size};
    LogError("Picture: can't be written as JPEG: ", tjGetErrorStr2(tool.get()));
    return {};
}

// Where a target pixel's centre falls between two source pixels.
struct Between {
    int low, high;
    // How far the centre lies from low to high: 0 is all low, 0.5 an even mix.
    float share;
};

static std::vector<Between> Positions(int from, int to) {
    std::vector<Between> positions;
    for (int i = 0; i < to; ++i) {
        // Halves shift from pixel edges to centres. From 4 to 2 the places are 0.5 and 2.5, so
        // pixels 0 and 1 are mixed evenly, then 2 and 3. When enlarging, the outer centres fall
        // beyond the edge and are clamped to the edge pixel.
        const float at = std::clamp((float(i) + 0.5f) * float(from) / float(to) - 0.5f, 0.f, float(from - 1));
        const int low = int(at);
        positions.push_back({low, std::min(low + 1, from - 1), at - float(low)});
    }
    return positions;
}

Picture Scaled(const Picture& picture, int width, int height) {
    if (picture.rgba.empty() || width < 1 || height < 1) return {};
    Picture scaled(width, height);
    // The same for each row, so they are worked out once.
    const auto columns = Positions(picture.width, width);
    uint8_t* to = scaled.rgba.data();
    for (const Between& row : Positions(picture.height, height)) {
        for (const Between& column : columns) {
            const uint8_t* a = picture.At(column.low, row.low);
            const uint8_t* b = picture.At(column.high, row.low);
            const uint8_t* c = picture.At(column.low, row.high);
            const uint8_t* d = picture.At(column.high, row.high);
            for (int i = 0; i < 4; ++i) {
                // Mixes along the lower row, then along the upper one, then between the two. The
                // results stay between the four source values and so fit a byte.
                const float lower = float(a[i]) + (float(b[i]) - float(a[i])) * column.share;
                const float upper = float(c[i]) + (float(d[i]) - float(c[i])) * column.share;
                *to++ = uint8_t(std::lround(lower + (upper - lower) * row.share));
            }
        }
    }
    return scaled;
}

// Scaled looks at no more than four source pixels for a target pixel, so shrinking to less than
// half in one step would skip some. Therefore it is halved while both sides allow it: 1000 x 800
// at 0.2 goes to 500 x 400, 250 x 200 and then 200 x 160.
Picture Shrunk(Picture picture, float scale) {
    if (scale >= 1) return picture;
    // At least 1, so that a thin picture doesn't vanish: a height of 2 at 0.1 would round to 0.
    const int width = std::max(1, int(std::lround(float(picture.width) * scale)));
    const int height = std::max(1, int(std::lround(float(picture.height) * scale)));
    while (picture.width >= width * 2 && picture.height >= height * 2) picture = Scaled(picture, picture.width / 2, picture.height / 2);
    return Scaled(picture, width, height);
}
