#pragma once
#include "engine/render/camera_effect.h"
#include "engine/render/material.h"

// Bends a camera's picture as a round glass or a bent mirror does.
class Fisheye : public CameraEffect {
public:
    Vec2 strength{0.3f};  // across and upwards

    void Apply(Texture& picture, Texture& result) override;
    bool Describe(DrawingStamp& stamp) const override {
        stamp.Add(strength);
        return true;
    }
};
