#pragma once
#include "engine/render/camera_effect.h"
#include "scene_lessons/kit/pixels/effect_picture.h"

// Shows the blurred picture of the camera beside it over the scene, at first only while the key K is held.
class CustomBlur : public CameraEffect {
public:
    std::shared_ptr<Material> targetMaterial;  // shows it, too
    bool applyBlur = false;  // false: the picture as it is
    bool lockByKey = true;
    bool crossType = false;  // blurs up and down, too
    int ammount = 3;         // pixels to each side
    float multiplier = 0.87f;  // below 1: brighter

    Picture SimpleBlur(const Picture& t, int size) const;

    void Apply(Texture& picture, Texture& result) override;
    bool Describe(DrawingStamp& stamp) const override;

private:
    bool IsWanted() const;

    EffectPicture shown;
};
