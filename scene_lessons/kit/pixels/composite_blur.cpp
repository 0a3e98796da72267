/*
 * Mixes a normal picture with a blurred one, pixel by pixel, and decides by the background colour
 * which pixels get blurred. Both components start from FirstLayer, find the matching place in the
 * blurred picture with SamePlace, average its neighbours in a PixelSum and pass the result to the
 * shared display. CustomCompositeBlur does so once after the main camera has rested;
 * CustomCompositeCloseBlur does so when the stamp of its inputs differs from the last one.
 */
#include "scene_lessons/kit/pixels/composite_blur.h"

#include <cmath>

#include "scene_lessons/kit/pixels/pixel_sum.h"

REGISTER_COMPONENT(CompositePicture, FIELD(targetMaterial), FIELD(blurredTexture), FIELD(normalImage), FIELD(normalCamera),
                   FIELD(viewBlurArea), FIELD(ammount), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CustomCompositeBlur, BASE(CompositePicture), FIELD(loadingIndicator), FIELD(blurType), FIELD(blurArea),
                   FIELD(pixelRange), FIELD(maskThreshold), METHOD(ResetPhoto),
                   METHOD(APon), METHOD(APoff), METHOD(SetMode), METHOD(SetBlurAmmount),
                   ORDER(110), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CustomCompositeCloseBlur, BASE(CompositePicture), FIELD(blurType), FIELD(frameSkip), FIELD(maskThreshold),
                   FIELD(multiplier), ORDER(110), OPEN_TO_CONTENT);

// ---- what both do ----

bool CompositePicture::IsReady() const {
    // Both OnLateUpdate methods ask this before they dereference the two textures.
    const auto* camera = Get<Camera>();
    return camera && camera->IsRunning() && blurredTexture && normalImage;
}

// The mixture is as large as the larger one and begins as the normal one.
static Picture FirstLayer(const Picture& blurred, const Picture& normal) {
    // The widths alone decide. The normal picture must be the base, since the mask test reads its
    // colours from the result.
    return blurred.width <= normal.width ? normal : Scaled(normal, blurred.width, blurred.height);
}

static Int2 SamePlace(int x, int y, const Picture& in, const Picture& of) {
    // Multiplying first keeps the whole-number division from losing the ratio: x = 300 of 800
    // lands on 150 of 400.
    return {x * in.width / of.width, y * in.height / of.height};
}

static bool IsNear(const uint8_t* pixel, Color color, float threshold) {
    // Each channel must be strictly closer than the threshold: against a black background, 0.05
    // accepts a value of 12 (0.047) but not 13 (0.051). Opacity is not compared.
    return std::abs(float(pixel[0]) / 255 - color.r) < threshold && std::abs(float(pixel[1]) / 255 - color.g) < threshold &&
           std::abs(float(pixel[2]) / 255 - color.b) < threshold;
}

static void Tint(uint8_t* pixel, int red, int green, int blue) {
    const int changes[] = {red, green, blue};
    // The sum is an int and is clamped before it is narrowed, so 10 - 20 gives 0 and does not wrap
    // to 246.
    for (int c = 0; c < 3; ++c) pixel[c] = uint8_t(std::clamp(pixel[c] + changes[c], 0, 255));
    pixel[3] = 255;
}

// ---- one picture each time the camera rests ----

bool CustomCompositeBlur::IsCameraMoving() {
    // The first sight of the camera stores its pose but does not count as a movement.
    const bool isFirst = !mainCamera;
    const Camera* camera = isFirst ? Camera::Main() : nullptr;
    if (camera) mainCamera = camera->transform;
    if (!mainCamera) return false;
    const Vec3 position = mainCamera->Position(), view = mainCamera->Forward();
    // The stored pose is replaced only when a difference is noticed, so a slow drift adds up
    // against it until it counts.
    if (Near(position, oldCameraPosition) && Near(view, oldCameraView)) return false;
    oldCameraPosition = position;
    oldCameraView = view;
    return !isFirst;
}

void CustomCompositeBlur::ResetPhoto() {
    isPhotoTaken = false;
    // Each frame of movement sets this again, so the wait begins anew until the camera stands
    // still.
    frameBuffer = 0.6f;
    if (loadingIndicator) loadingIndicator->SetActive(true);
}

void CustomCompositeBlur::OnLateUpdate() {
    if (!IsReady()) return;
    // Comes before the check of isPhotoTaken, so that a movement after the picture asks for a new
    // one. Changed fields or textures alone do not; whoever changes them has to call ResetPhoto.
    if (IsCameraMoving()) return ResetPhoto();
    if (isPhotoTaken) return;
    if (frameBuffer > 0) {
        frameBuffer -= FrameTime();
        return;
    }
    shown.Show(MakeTextureBlend(blurredTexture->Read(), normalImage->Read(), ammount), targetMaterial.get());
    isPhotoTaken = true;
    if (loadingIndicator) loadingIndicator->SetActive(false);
}

Picture CustomCompositeBlur::MakeTextureBlend(const Picture& farTexture, const Picture& nearTexture, int blurAmmount) const {
    Picture result = FirstLayer(farTexture, nearTexture);
    const int size = std::max(blurAmmount, 0);
    for (int y = 0; y < result.height; ++y) {
        for (int x = 0; x < result.width; ++x) {
            uint8_t* pixel = result.At(x, y);
            const Int2 there = SamePlace(x, y, farTexture, result);
            const bool isFar = IsNear(pixel, Background(), maskThreshold);
            // True when the pixel lies in the section to blur: background pixels for Far, all
            // others for Near. The test above reads the pixel before anything is written to it.
            if (isFar == (blurArea == BlurSection::Far)) {
                Blur(farTexture, there, size, farTexture.width == result.width, pixel);
                continue;
            }
            // Reached with Near: the background then comes unblurred from the far picture. With
            // Far, the pixels that get here keep the normal picture.
            if (isFar) std::copy_n(farTexture.At(there.x, there.y), 4, pixel);
            if (viewBlurArea) Tint(pixel, -20, -20, 153);
        }
    }
    return result;
}

void CustomCompositeBlur::Blur(const Picture& from, Int2 at, int size, bool isSameSize, uint8_t* pixel) const {
    PixelSum sum(from);
    // Step 2 halves the work of the cross: size 3 takes the offsets -3, -1 and 1 in each
    // direction.
    const int step = blurType == BlurType::Cross && blurArea == BlurSection::Near ? 2 : 1;
    if (blurType == BlurType::PixelSkip) {
        if (isSameSize) return (void)std::copy_n(from.At(at.x, at.y), 4, pixel);  // it counts on a smaller picture
        for (const Int2 beside : {Int2(0, 0), Int2(pixelRange, 0), Int2(0, pixelRange), Int2(pixelRange)}) {
            sum.Add(at.x + beside.x, at.y + beside.y);
        }
    } else {
        // The end is excluded, so size 3 covers the six offsets -3 to 2.
        for (int x = at.x - size; x < at.x + size; x += step) sum.Add(x, at.y);
    }
    for (int y = at.y - size; blurType == BlurType::Cross && y < at.y + size;) {
        const bool isCentre = y == at.y;  // the row has it already
        if (!isCentre) sum.Add(at.x, y);
        // Past the centre it moves on by one even if the step is 2: size 2 adds the offsets -2 and
        // 1 here.
        y += isCentre ? 1 : step;
    }
    // With size 0 the loops add nothing; the pixel itself then stands in, which avoids a division
    // by 0.
    if (sum.count == 0) sum.Add(at.x, at.y);
    sum.WriteTo(pixel, float(sum.count));
    if (viewBlurArea) Tint(pixel, -20, 204, -20);
}

void CustomCompositeBlur::APon() {
    viewBlurArea = true;
    ResetPhoto();
}

void CustomCompositeBlur::APoff() {
    viewBlurArea = false;
    ResetPhoto();
}

void CustomCompositeBlur::SetMode(int mode) {
    // The order differs from that of the enum, so a mode must not be cast to BlurType. A mode out
    // of range keeps the type but still asks for a new picture.
    const BlurType types[] = {BlurType::PixelSkip, BlurType::Linear, BlurType::Cross};
    if (mode >= 0 && mode < 3) blurType = types[mode];
    ResetPhoto();
}

void CustomCompositeBlur::SetBlurAmmount(int qt) {
    ammount = std::max(ammount + qt, 0);
    ResetPhoto();
}

// ---- again and again ----

uint64_t CustomCompositeCloseBlur::Look() const {
    DrawingStamp stamp;
    // Reads both textures, so IsReady has to hold before the call. A field left out of this stamp,
    // such as frameSkip, causes no new picture when it changes.
    stamp.Add(blurredTexture->Changes());
    stamp.Add(normalImage->Changes());
    stamp.Add(Background());
    const float own[] = {float(blurType), float(ammount), float(viewBlurArea), maskThreshold, multiplier};
    stamp.Add(own);
    return stamp.Value();
}

void CustomCompositeCloseBlur::OnLateUpdate() {
    if (framesToSkip > 0) {
        --framesToSkip;
        return;
    }
    if (!IsReady()) return;
    const uint64_t look = Look();
    // Stores the new stamp and compares it with the former one in a single step; equal stamps
    // spare reading both textures back.
    if (std::exchange(lastLook, look) == look) return;
    shown.Show(SimpleBlend(blurredTexture->Read(), normalImage->Read(), ammount), targetMaterial.get());
    // At least one frame is left out: frameSkip 0 skips one, 2 skips three. A change during the
    // pause is noticed afterwards, since the stamp is compared then.
    framesToSkip = std::max(frameSkip + 1, 1);
}

bool CustomCompositeCloseBlur::IsBackground(const uint8_t* pixel) const {
    if (blurType == BlurType::Linear) return IsNear(pixel, Background(), maskThreshold);
    // Here red alone decides, and it must match exactly after rounding: 0.5 * 255 = 127.5 becomes
    // 128.
    return pixel[0] == std::lround(Clamp01(Background().r) * 255);
}

// Every other pixel stands for the three above and beside it.
static void FillBlock(Picture& picture, int x, int y) {
    for (const Int2 at : {Int2(x + 1, y), Int2(x, y + 1), Int2(x + 1, y + 1)}) {
        // With an odd width or height the last block is cut off, hence the check.
        if (at.x < picture.width && at.y < picture.height) std::copy_n(picture.At(x, y), 4, picture.At(at.x, at.y));
    }
}

Picture CustomCompositeCloseBlur::SimpleBlend(const Picture& t, const Picture& mask, int size) const {
    Picture result = FirstLayer(t, mask);
    const bool isLinear = blurType == BlurType::Linear, isSkip = blurType == BlurType::PixelSkip;
    const int step = isSkip ? 2 : 1;
    for (int y = 0; y < result.height; y += step) {
        for (int x = 0; x < result.width; x += step) {
            uint8_t* pixel = result.At(x, y);
            const Int2 there = SamePlace(x, y, t, result);
            const bool isBackground = IsBackground(pixel);
            // Linear takes the background as it is and blurs the rest; the other types blur the
            // background and leave the rest normal.
            if (isLinear && isBackground) {
                std::copy_n(t.At(there.x, there.y), 4, pixel);
            } else if (isLinear || isBackground) {
                Blur(t, there, size, pixel);
                // Fills just the pixels that the step of 2 passes over, so no later mask test
                // reads a blurred one. With viewBlurArea the normal picture stays visible between
                // the blurred pixels.
                if (isSkip && !viewBlurArea) FillBlock(result, x, y);
            }
        }
    }
    return result;
}

void CustomCompositeCloseBlur::Blur(const Picture& from, Int2 at, int size, uint8_t* pixel) const {
    PixelSum sum(from);
    float divisor = 4;
    if (blurType == BlurType::PixelSkip) {
        for (const Int2 beside : {Int2(0, 0), Int2(2, 0), Int2(2, 2), Int2(0, 2)}) sum.Add(at.x + beside.x, at.y + beside.y);
    } else {
        for (int x = at.x - size; x < at.x + size; ++x) sum.Add(x, at.y);
        // The divisor follows from the size, not from the number of pixels added: size 3 adds up
        // to 6 in the row and divides by 7; Cross adds up to 11 and divides by 16.
        divisor = float(2 * size + 1);
    }
    if (blurType == BlurType::Cross) {
        for (int y = at.y - size; y < at.y + size; ++y) {
            if (y != at.y) sum.Add(at.x, y);
        }
        divisor = float((size + 1) * (size + 1));
    }
    if (sum.count == 0) sum.Add(at.x, at.y);
    // A multiplier of 0 or less counts as 1, so the divisor stays positive.
    sum.WriteTo(pixel, divisor * (multiplier > 0 ? multiplier : 1));
}
