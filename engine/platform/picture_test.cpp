/*
 * Encodes small made-up pictures, decodes them again and compares the pixels, then feeds the
 * decoder photos with orientation notes, cut off bytes and damaged ones. Gradient supplies most of
 * the input, with colours that depend on the place, so that a swapped axis or a flipped row shows.
 * PNG has to come back equal and JPEG only near. Where decoding fails, a reason is expected
 * instead of a picture.
 */
#include "engine/platform/picture.h"

#include <gtest/gtest.h>

#include <cmath>

// Red grows with x, green with y and opacity falls by one a row, so for 37 x 21 it runs from 255
// down to 235. The height must stay within 256, else the opacity wraps around.
static Picture Gradient(int width, int height) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            uint8_t* pixel = picture.At(x, y);
            pixel[0] = uint8_t(x * 255 / width);
            pixel[1] = uint8_t(y * 255 / height);
            pixel[2] = 40;
            pixel[3] = uint8_t(255 - y);
        }
    }
    return picture;
}

TEST(Picture, PngKeepsEveryPixel) {
    const Picture picture = Gradient(37, 21);
    EXPECT_EQ(DecodePicture(EncodePng(picture)), picture);

    // Rgb leaves the opacity out of the file, and decoding fills in 255, so the expected picture
    // needs 255 there too.
    Picture opaque = picture;
    for (size_t i = 3; i < opaque.rgba.size(); i += 4) opaque.rgba[i] = 255;
    EXPECT_EQ(DecodePicture(EncodePng(picture, PictureChannels::Rgb)), opaque);
}

TEST(Picture, JpegKeepsTheLookAndTheLowestRow) {
    const Picture picture = Gradient(64, 48);
    const auto back = DecodePicture(EncodeJpeg(picture, 95));
    ASSERT_TRUE(back);
    ASSERT_EQ(back->rgba.size(), picture.rgba.size());
    // JPEG loses detail, hence the tolerance of 8. Green runs from 0 in row 0 to 249 in row 47, so
    // an upside down result fails at once.
    for (int y = 0; y < 48; ++y) {
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(back->At(20, y)[i], picture.At(20, y)[i], 8) << y;
    }
}

// A red patch in the stored picture's upper left corner shows where that corner went.
TEST(Picture, PhotosStandUprightHoweverTheCameraWasHeld) {
    Picture stored(64, 32);
    // Row 0 is the lowest, so rows 16 to 31 are the upper half.
    for (int y = 16; y < 32; ++y) {
        for (int x = 0; x < 16; ++x) stored.At(x, y)[0] = 255;
    }
    const Bytes jpeg = EncodeJpeg(stored);
    const struct {
        uint8_t orientation;
        bool turned, right, lower;
    } cases[] = {{1, false, false, false}, {2, false, true, false}, {3, false, true, true}, {4, false, false, true},
                 {5, true, false, false},  {6, true, true, false},  {7, true, true, true},  {8, true, false, true}};
    for (const auto& c : cases) {
        for (const bool lowByteFirst : {true, false}) {
            // The length 34 counts its own two bytes, the six of the "Exif" mark and the 26 of the
            // block that follows, in either byte order.
            Bytes notes{0xFF, 0xE1, 0, 34, 'E', 'x', 'i', 'f', 0, 0};
            const Bytes low{'I', 'I',           42, 0, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0,
                            0,   c.orientation, 0,  0, 0, 0, 0, 0, 0};
            const Bytes high{'M', 'M',           0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1,
                             0,   c.orientation, 0, 0,  0, 0, 0, 0};
            notes.insert(notes.end(), (lowByteFirst ? low : high).begin(), (lowByteFirst ? low : high).end());
            Bytes photo = jpeg;
            photo.insert(photo.begin() + 2 + (lowByteFirst ? 18 : 0), notes.begin(), notes.end());

            const auto picture = DecodePicture(photo);
            ASSERT_TRUE(picture);
            EXPECT_EQ(picture->width, c.turned ? 32 : 64);
            // Looks 4 pixels inside the corner, where the blur at the patch's edge doesn't reach.
            const int x = c.right ? picture->width - 4 : 4, y = c.lower ? 4 : picture->height - 4;
            EXPECT_GT(picture->At(x, y)[0], 200) << int(c.orientation);
        }
    }
}

TEST(Picture, BytesThatAreCutOffOrLieGiveAReason) {
    const Bytes png = EncodePng(Gradient(64, 64)), jpeg = EncodeJpeg(Gradient(64, 64));
    const auto part = [](Bytes bytes, double share) {
        bytes.resize(size_t(double(bytes.size()) * share));
        return bytes;
    };
    Bytes liar = png;
    liar[16] = 0x00, liar[17] = 0x01, liar[18] = 0x00, liar[19] = 0x00;  // announces 65536 columns
    Bytes wide = jpeg;
    for (size_t i = 0; i + 8 < wide.size(); ++i) {
        // Seven and eight bytes after the start of this marker lies the width, which becomes
        // 65535. The loop's bound keeps i + 8 inside the bytes.
        if (wide[i] == 0xFF && wide[i + 1] == 0xC0) wide[i + 7] = wide[i + 8] = 0xFF;
    }
    const struct {
        const char* what;
        Bytes bytes;
    } cases[] = {
        {"nothing", {}},
        {"a text", {'h', 'e', 'l', 'l', 'o', ' ', 'y', 'o', 'u'}},
        {"half a PNG", part(png, 0.5)},
        {"a PNG's first bytes", part(png, 0.02)},
        {"half a JPEG", part(jpeg, 0.5)},
        {"a JPEG's first bytes", part(jpeg, 0.02)},
        {"a PNG with a false size", liar},
        {"a JPEG with a false size", wide},
    };
    for (const auto& c : cases) {
        std::string error;
        EXPECT_FALSE(DecodePicture(c.bytes, &error)) << c.what;
        // The prefix alone has 24 characters, so more than 30 means that a real reason follows.
        EXPECT_TRUE(error.starts_with("Picture: can't be read: ") && error.size() > 30) << c.what << ": " << error;
    }
}

TEST(Picture, DamagedBytesNeverCrash) {
    for (const Bytes& whole : {EncodePng(Gradient(40, 40)), EncodeJpeg(Gradient(40, 40))}) {
        for (size_t i = 0; i < whole.size(); i += 3) {
            Bytes bytes = whole;
            bytes[i] ^= 0x5A;
            std::string error;
            const auto picture = DecodePicture(bytes, &error);
            // Damage may still leave a readable picture; what must hold is that there is either a
            // picture or a reason, not both and not neither.
            EXPECT_NE(picture.has_value(), !error.empty()) << i;
        }
    }
}

TEST(Picture, ScalingBlendsNeighbours) {
    Picture two(2, 1);
    two.rgba = {0, 0, 0, 255, 200, 100, 50, 255};
    const Picture four = Scaled(two, 4, 2);
    // Pixel centres are matched: column 1 of four falls at (1 + 0.5) * 2 / 4 - 0.5 = 0.25 between
    // the two, which gives 50. Column 0 falls at -0.25 and is held at the edge.
    const int reds[] = {0, 50, 150, 200};
    for (int x = 0; x < 4; ++x) EXPECT_EQ(four.At(x, 1)[0], reds[x]) << x;
    EXPECT_EQ(Scaled(four, 4, 2), four);
    EXPECT_EQ(Scaled(two, 1, 1).At(0, 0)[0], 100);
    EXPECT_TRUE(Scaled(Picture(), 4, 4).rgba.empty());
}
