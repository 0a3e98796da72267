#pragma once
#include <string>
#include <vector>

#include "engine/render/renderer.h"

// Components that move the picture on the renderer beside them.

struct TexturePanner {
    std::string TextureCode = "_Name";  // property of the material
    float horizontal = 0, vertical = 0;  // each frame, in widths of the picture
    bool animate = false;

    void AnimateMaterial(Material& material) const;
};
class TexturePannerAnimator : public Component {
public:
    std::vector<TexturePanner> textures;

    void OnUpdate() override;
};

class AnimateMaterialOffset : public Component {
public:
    float xSpeed = 2, ySpeed = 1;  // widths of the picture each second
    bool setTiling = false;
    float xTiling = 1, yTiling = 1;

    void OnUpdate() override;

private:
    Vec2 offset{0};
};

// Clips move the offset.
class SetMaterialOffsetDinamically : public Component {
public:
    Vec2 offset{0};

    void OnLateUpdate() override;
};

class SlideTextureOffset : public Component {
public:
    float factor = 0.5f;  // heights of the picture each second

    void OnUpdate() override;
};

// Pulses an opacity. The limits are from 0 to 255.
class AnimateMaterial : public Component {
public:
    float lowerLimit = 0, upperLimit = 255;
    float transitionTimeMultiplier = 1;  // sweeps each second
    std::string targetProperty = "_Color";

    void OnUpdate() override;

private:
    bool fade = false;  // on its way down
};
