#pragma once
#include "engine/render/item_drawing.h"

// Throws its material's picture on all that stands before it, as a shadow or a slide. The shader decides how; it gets
// `toProjector`, from the world to the picture, where all that is thrown lies between -1 and 1.
class Projector : public Component {
public:
    std::shared_ptr<Material> material;
    float fieldOfView = 30;  // degrees from bottom to top
    float aspect = 1;
    bool orthographic = false;
    float orthographicSize = 1;
    float nearPlane = 0.1f, farPlane = 100;
    unsigned layers = ~0u;  // that it falls on

    Mat4 ToPicture() const;
    void OnEnable() override;
    void OnDisable() override;
};

void DescribeProjectors(DrawingStamp& stamp);
void DrawProjections(ItemDrawing& drawing, std::span<const uint32_t> seen);
