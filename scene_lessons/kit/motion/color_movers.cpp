/*
 * Blends the colours of two key objects and writes the result to a renderer's material or to a
 * particle system. Both SetState methods read the keys' colours at each call through one helper,
 * so a key that changes its colour shows at the next call.
 */
#include "scene_lessons/kit/motion/color_movers.h"

REGISTER_COMPONENT(ColorMover, BASE(Mover), FIELD(targetRenderer), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ColorParticleMover, BASE(Mover), FIELD(targetParticle), OPEN_TO_CONTENT);

static std::optional<Color> ColorOf(const Transform* key) {
    const auto* renderer = key ? key->Get<Renderer>() : nullptr;
    const auto material = renderer ? renderer->SharedMaterial() : nullptr;
    return material ? std::optional(material->GetColor()) : std::nullopt;
}

// Unless both keys have a colour, nothing comes back and the target keeps its own. hasWarned
// belongs to the calling mover, so each mover logs this once and not at every step.
static std::optional<Color> ColorBetween(const Mover& mover, Transform* start, Transform* end, float prop, bool& hasWarned) {
    const auto from = ColorOf(start), to = ColorOf(end);
    if (from && to) return Blend(*from, *to, prop);
    if (!std::exchange(hasWarned, true)) LogWarning("Renderer not found! ", mover.object->Name());
    return {};
}

void ColorMover::Initialize() {
    if (!targetRenderer) targetRenderer = Get<Renderer>();
    reverseReset = false;
}

void ColorMover::SetState(Transform* start, Transform* end, float prop) {
    Material* material = targetRenderer ? targetRenderer->OwnMaterial() : nullptr;
    const auto color = material ? ColorBetween(*this, start, end, prop, hasWarned) : std::nullopt;
    if (color) material->SetColor(*color);
}

void ColorParticleMover::Initialize() {
    if (!targetParticle) targetParticle = Get<ParticleSystem>();
    reverseReset = false;
}

void ColorParticleMover::SetState(Transform* start, Transform* end, float prop) {
    const auto color = targetParticle ? ColorBetween(*this, start, end, prop, hasWarned) : std::nullopt;
    if (color) targetParticle->color = *color;
}
