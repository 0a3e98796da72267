#pragma once
#include "engine/core/component.h"

class Texture;

// Changes the picture of the camera on the same object once it is drawn. Several work one after another.
// An effect that draws nothing into `result` leaves the picture as it was.
class CameraEffect : public Component {
public:
    virtual void Apply(Texture& picture, Texture& result) = 0;
};
