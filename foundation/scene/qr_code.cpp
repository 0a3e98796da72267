/*
 * Reads the text of a QR code from a texture or from raw pixels, and keeps a camera preview
 * upright on phones. Both ways of reading meet in DecodeQRFromPixels, which first has
 * LuminancePlane reduce the picture to one byte per pixel.
 */
#include "foundation/scene/qr_code.h"

// Must stand before the include, as it makes the library return its text as UTF-8 in a
// std::string.
#define ZX_USE_UTF8 1
#include <ZXing/ReadBarcode.h>

#include <cstring>

#include "engine/platform/device.h"

REGISTER_COMPONENT(QRCodeFromCamera);
REGISTER_COMPONENT(QRCodeFixCameraRotation);

Ref<QRCodeFromCamera> QRCodeFromCamera::_instance;

QRCodeFromCamera* QRCodeFromCamera::Instance() {
    // Also makes a new reader if the former one has been destroyed.
    if (!_instance) _instance = SceneObject::Create("QRReader")->Add<QRCodeFromCamera>();
    return _instance;
}

std::optional<std::string> QRCodeFromCamera::DecodeQRFromTexture(Texture& texture) {
    const Picture picture = texture.Read();
    std::vector<std::array<uint8_t, 4>> pixels(picture.rgba.size() / 4);
    std::memcpy(pixels.data(), picture.rgba.data(), pixels.size() * 4);
    return DecodeQRFromPixels(pixels, picture.width, picture.height);
}

std::vector<uint8_t> QRCodeFromCamera::LuminancePlane(const std::vector<std::array<uint8_t, 4>>& pixels, int width, int height) {
    std::vector<uint8_t> plane;
    // Dividing avoids an overflow in width times height. For 4 by 3 pixels, 11 entries give 2 full
    // rows, fewer than 3, and the plane stays empty.
    if (width <= 0 || height <= 0 || pixels.size() / size_t(width) < size_t(height)) return plane;
    plane.reserve(size_t(width) * size_t(height));
    for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x) plane.push_back(pixels[size_t(y) * size_t(width) + size_t(x)][2]);
    }
    return plane;
}

std::optional<std::string> QRCodeFromCamera::DecodeQRFromPixels(const std::vector<std::array<uint8_t, 4>>& pixels, int width,
                                                                int height) {
    const std::vector<uint8_t> plane = LuminancePlane(pixels, width, height);
    if (plane.empty()) return {};
    const auto hints = ZXing::DecodeHints().setFormats(ZXing::BarcodeFormat::QRCode);
    // The view only points into the plane, which must therefore outlive this call.
    const ZXing::Result result = ZXing::ReadBarcode({plane.data(), width, height, ZXing::ImageFormat::Lum}, hints);
    return result.isValid() ? std::optional(result.text()) : std::nullopt;
}

void QRCodeFixCameraRotation::OnUpdate() {
    if (RunningPlatform() != Platform::Android && RunningPlatform() != Platform::IPhonePlayer) return;
    const Vec3 euler = transform->LocalEuler();
    // Each orientation other than LandscapeLeft gets the half turn, portrait included.
    transform->SetLocalEuler({euler.x, euler.y, CurrentOrientation() == ScreenOrientation::LandscapeLeft ? 0.0f : 180.0f});
}
