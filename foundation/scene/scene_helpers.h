#pragma once
#include <string>

#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

// Every label below shows its object's name.
class WriteNamesInText : public Component {
public:
    void NamePlates();
};

// The camera beside it keeps width / height of its picture, whatever the screen is.
class KeepCameraConstantAspectRatio : public Component {
public:
    float aspect = 1;

    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Camera> myCam;
};

// Knows the button that the Android back key belongs to.
class CallButtonOnAndroidBackButton : public Component {
public:
    Ref<Button> myBtn;

    void OnStart() override;
};

// Shows what a camera draws on an image that the scene's references know.
class RTtoSprite : public Component {
public:
    std::shared_ptr<Texture> renderTexture;
    Ref<RawImage> targetImage;
    std::string reference;  // where no image is given

    void OnStart() override;
};

// One opacity while its object is there, another one while it isn't.
class SetCanvasGroupAlpha : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    float valueOn = 1, valueOff = 1;

    void OnEnable() override { SetAlpha(valueOn); }
    void OnDisable() override { SetAlpha(valueOff); }

private:
    void SetAlpha(float alpha);
};
