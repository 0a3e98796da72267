#pragma once
#include <algorithm>
#include <array>
#include <exception>
#include <memory>
#include <vector>

#include "engine/render/texture.h"

// The weights of nine neighbouring pixels: matrix[a][b] is that of the one a columns to the right and b rows up.
struct Matrix3x3 {
    explicit Matrix3x3(int size = 3) : matrix(size_t(std::max(size, 3)), std::vector<float>(size_t(std::max(size, 3)))) {}
    void SetAll(float value);

    std::vector<std::vector<float>> matrix;
    float Factor = 1;  // divides their sum; 0: any sum is as bright or dark as can be
    float Offset = 1;  // added afterwards, of 255
};

// Filters that make a changed copy of a picture, pixel by pixel.
class ImageProcess {
public:
    using Result = std::shared_ptr<Texture>;

    // ---- colours ----
    static Result SetSepia(Texture& t);
    static Result SetGrayscale(Texture& t);
    static Result SetGreyscale(Texture& t) { return SetGrayscale(t); }
    static Result SetBlackWhite(Texture& t) { return SetGrayscale(t); }
    static Result SetNegative(Texture& t);
    static Result SetColorize(Texture& t, bool increase);  // brighter or darker by chance
    static Result SetColorize(Texture& t, int r, int g, int b, bool increase);  // of 256
    static Result SetColorize(Texture& t, float r, float g, float b, bool increase);
    static Result SetContrast(Texture& t, float amount);  // below 1: more of it
    static Result SetDecreaseColourDepth(Texture& t, int offset);
    static Result SetNoise(Texture& t, float amount);
    static Result SetRotateChannels(Texture& t);
    static Result SetOnlyRed(Texture& t);
    static Result SetOnlyGreen(Texture& t);
    static Result SetOnlyBlue(Texture& t);
    static Result SetTreshold(Texture& t, int size);  // white from this mean of all four channels on
    static Result SetBrightness(Texture& t, float brightness);
    static Result SetGamma(Texture& t, double red, double green, double blue);
    static std::array<uint8_t, 256> NewGammaArray(double color);

    // ---- neighbours and places ----
    static Result SetBlur(Texture& t, int size);
    static Result SetBlur(Texture& t, int size, Rect rectangle);  // up to its width and height, counted from the corner of the picture
    static Result SetPixelate(Texture& t, int size);
    static Result SetFlip(Texture& t, bool vertical, bool horizontal);  // neither: both

    // ---- weighted neighbours ----
    static Result Convolution3(Texture& t, const Matrix3x3& m);
    static Result SetBoxBlur(Texture& t, float factor = 4, float offset = 0);
    static Result SetEmboss(Texture& t);
    static Result SetEmboss2(Texture& t);
    static Result SetEdgeDetection(Texture& t, float factor = 4, float offset = 0);
    static Result SetEdgeEnhance(Texture& t);
    static Result SetNoise2(Texture& t);
    static Result SetSharpen(Texture& t, float amount);
    static Result SetGaussianBlur(Texture& t, float amount);
    static Result SetMatrix3(Texture& t, float value, float factor, float offset);

    static void ExceptionDetails(const std::exception& e);  // to the log
};
