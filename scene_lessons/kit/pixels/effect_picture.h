#pragma once
#include "engine/render/material.h"
#include "engine/ui/image.h"

// Where effects of cameras show what they made: on the image that the scene's references know as "CameraEffectImage", and on
// a material if wanted.
class EffectPicture {
public:
    void Show(Picture picture, Material* material);

private:
    std::shared_ptr<Texture> texture_;
    Ref<Image> image_;
};
