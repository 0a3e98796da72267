#pragma once
#include "engine/render/renderer.h"

// A light that the viewer looks into.
class LensFlare : public Renderer {
public:
    Color color;
    float brightness = 1;
    float size = 0.3f;  // share of the picture's height at brightness 1

    LensFlare();
    Bounds WorldBounds() const override { return {transform->Position(), transform->Position()}; }
    void AddTo(std::vector<DrawItem>& items) override;

private:
    std::shared_ptr<Material> look_;
};
