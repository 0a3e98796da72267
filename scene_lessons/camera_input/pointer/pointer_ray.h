#pragma once
#include <vector>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

// Everything that lies under a pixel, nearest first. Many ask for the same pixel in one frame: its ray is cast once.
std::vector<RayHit> HitsUnder(const Camera& camera, Vec2 pixel, float length = kEndless, unsigned layers = kSeenLayers);
