#pragma once
#include "engine/core/component.h"
#include "engine/render/frame_drawing.h"

class Texture;

// Changes the picture of the camera on the same object once it is drawn. Several work one after another.
// An effect that draws nothing into `result` leaves the picture as it was.
class CameraEffect : public Component {
public:
    virtual void Apply(Texture& picture, Texture& result) = 0;
    // True where the same picture always gives the same result while what is described stays. Others run every frame.
    virtual bool Describe(DrawingStamp&) const { return false; }
};
