#pragma once
#include "engine/render/camera.h"
#include "scene_lessons/kit/pixels/effect_picture.h"

// Components beside a camera that mix two pictures of the scene: a normal one, and one that is blurred where the normal one
// shows nothing but its camera's background. Both cameras draw into textures.
class CompositePicture : public Component {
public:
    std::shared_ptr<Material> targetMaterial;  // shows the mixture, too
    std::shared_ptr<Texture> blurredTexture, normalImage;
    Ref<Camera> normalCamera;
    bool viewBlurArea = false;  // shows which part is blurred
    int ammount = 3;            // pixels to each side

protected:
    bool IsReady() const;
    Color Background() const { return normalCamera ? normalCamera->background : Color{}; }

    EffectPicture shown;
};

// Keeps either the things in front or what is behind them sharp. It makes one picture each time the main camera has come to
// rest.
class CustomCompositeBlur : public CompositePicture {
public:
    enum class BlurType { Linear, Cross, PixelSkip };
    enum class BlurSection { Near, Far };

    Ref<SceneObject> loadingIndicator;  // there until the picture is
    BlurType blurType = BlurType::PixelSkip;
    BlurSection blurArea = BlurSection::Far;
    int pixelRange = 2;           // between the pixels that PixelSkip mixes
    float maskThreshold = 0.05f;  // how far a channel may be from the background

    Picture MakeTextureBlend(const Picture& farTexture, const Picture& nearTexture, int blurAmmount) const;
    void ResetPhoto();
    void APon();
    void APoff();
    void SetMode(int mode);  // 0 PixelSkip, 1 Linear, 2 Cross
    void SetBlurAmmount(int qt);  // adds so much

    void OnLateUpdate() override;

private:
    bool IsCameraMoving();
    void Blur(const Picture& from, Int2 at, int size, bool isSameSize, uint8_t* pixel) const;

    Ref<Transform> mainCamera;
    Vec3 oldCameraPosition{0}, oldCameraView{0};
    float frameBuffer = 0.2f;  // seconds that the camera still has to rest
    bool isPhotoTaken = false;
};

// Mixes the two again and again while they change, with a pause of some frames each time.
class CustomCompositeCloseBlur : public CompositePicture {
public:
    enum class BlurType { Linear, Cross, PixelSkip };

    BlurType blurType = BlurType::Linear;  // blurs the things; the others blur what is behind them
    int frameSkip = 0;
    float maskThreshold = 0.005f;
    float multiplier = 1;  // below 1: what is blurred is brighter

    Picture SimpleBlend(const Picture& t, const Picture& mask, int size) const;

    void OnLateUpdate() override;

private:
    uint64_t Look() const;
    bool IsBackground(const uint8_t* pixel) const;
    void Blur(const Picture& from, Int2 at, int size, uint8_t* pixel) const;

    int framesToSkip = 0;
    uint64_t lastLook = 0;
};
ENUM_NAMES(CustomCompositeBlur::BlurType, Linear, Cross, PixelSkip)
ENUM_NAMES(CustomCompositeBlur::BlurSection, Near, Far)
ENUM_NAMES(CustomCompositeCloseBlur::BlurType, Linear, Cross, PixelSkip)
