#pragma once
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/render/texture.h"
#include "engine/ui/rect_transform.h"

// Reads QR codes out of pictures.
class QRCodeFromCamera : public Component {
public:
    static QRCodeFromCamera* Instance();  // made on first use

    // None where there is no code.
    std::optional<std::string> DecodeQRFromTexture(Texture& texture);
    std::optional<std::string> DecodeQRFromPixels(const std::vector<std::array<uint8_t, 4>>& pixels, int width, int height);
    // Blue says how light a pixel is. The picture's lowest row comes first, the plane's highest.
    static std::vector<uint8_t> LuminancePlane(const std::vector<std::array<uint8_t, 4>>& pixels, int width, int height);

    // There is no reader that looks through the camera by itself.
    void Initialize() {}
    void ShowQRCodeReader() {}
    void AbortReader() {}
    static void CancelReader() {}
    static void ReadQRCode() {}

private:
    static Ref<QRCodeFromCamera> _instance;
};

// Keeps the camera's preview upright on phones and tablets.
class QRCodeFixCameraRotation : public Component {
public:
    using Place = RectTransform;

    void OnUpdate() override;
};
