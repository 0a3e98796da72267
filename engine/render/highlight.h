#pragma once
#include "engine/render/item_drawing.h"

inline constexpr int kHighlightLayer = 6;

// Objects on the highlight layer get a bright line around them, also where something hides them.
void DrawHighlights(ItemDrawing& drawing, std::span<const uint32_t> seen, Vec2 pictureSize);
