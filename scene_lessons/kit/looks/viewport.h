#pragma once
#include "engine/render/camera.h"

// Gives the camera beside it a part of the screen. Up to 1 numbers are shares of the screen, above that pixels.
class CustomViewport : public Component {
public:
    enum class posH { left, right };
    enum class posV { top, bottom };

    Vec2 viewPortSize{0};      // 0: as the camera has it
    Vec2 viewportPosition{0};  // of its middle, from the edges below
    posH refH = posH::right;
    posV refV = posV::top;
    bool autoUpdate = true;    // when the screen changes

    void SetCameraSize() { SetCameraSize(viewPortSize); }
    void SetCameraSize(Vec2 size);
    void SetCameraPixelSize(Vec2 size);
    void SetCameraPos();
    void PutCamera(Vec2 position);  // pixels of its middle; stays on the screen

    void OnStart() override;
    void OnLateUpdate() override;

private:
    Vec2 lastSize{0};
};
ENUM_NAMES(CustomViewport::posH, left, right)
ENUM_NAMES(CustomViewport::posV, top, bottom)

// Turns a camera's picture upside down, as a lens does.
class CameraInversion : public Component {
public:
    Ref<Camera> cam;

    void OnLateUpdate() override;
    void OnDisable() override;
};
