/*
 * Adds one quad to the draw list for a flare whose size and opacity follow its brightness. The
 * material is made at first need and kept.
 */
#include "engine/render/lens_flare.h"

#include <algorithm>
#include <cmath>

#include "engine/render/shapes.h"

REGISTER_COMPONENT(LensFlare, BASE(Renderer), FIELD(color), FIELD(brightness), FIELD(size), OPEN_TO_CONTENT);

LensFlare::LensFlare() { castsShadows = receivesShadows = false; }

void LensFlare::AddTo(std::vector<DrawItem>& items) {
    if (!(brightness > 0)) return;
    if (!look_) look_ = std::make_shared<Material>("Effects/Flare");
    // Size grows with the root: brightness 4 doubles it, and from 16 on it stays at four times.
    look_->SetNumber("_Size", size * std::sqrt(std::min(brightness, 16.f)));
    DrawItem& item = items.emplace_back(NewItem(look_.get()));
    const Vec3 place = transform->Position();
    for (int row = 0; row < 3; ++row) item.place[row].w = place[row];
    item.center = place;
    item.half = Vec3(1e6f);  // its rays reach into the picture from far outside
    item.tint = color.WithAlpha(std::min(brightness, 1.f)).AsVector();
    item.mesh = FindShape("quad").get();
    item.changes = item.mesh->Changes();
}
