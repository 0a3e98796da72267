/*
 * Moves or fades the texture on the renderer beside a component, a little each frame. Each
 * component fetches the material through MaterialBeside in every update and does nothing if there
 * is none. Some read the current value back from the material and add to it, while others keep the
 * offset themselves and overwrite whatever the material holds.
 */
#include "scene_lessons/kit/looks/texture_offsets.h"

#include <cmath>

REGISTER_RECORD(TexturePanner, FIELD(TextureCode), FIELD(horizontal), FIELD(vertical), FIELD(animate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TexturePannerAnimator, FIELD(textures), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AnimateMaterialOffset, FIELD(xSpeed), FIELD(ySpeed), FIELD(setTiling), FIELD(xTiling), FIELD(yTiling),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(SetMaterialOffsetDinamically, FIELD(offset), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SlideTextureOffset, FIELD(factor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AnimateMaterial, FIELD(lowerLimit), FIELD(upperLimit), FIELD(transitionTimeMultiplier), FIELD(targetProperty),
                   OPEN_TO_CONTENT);

static Material* MaterialBeside(const Component& component) {
    auto* renderer = component.Get<Renderer>();
    return renderer ? renderer->OwnMaterial() : nullptr;
}

void TexturePanner::AnimateMaterial(Material& material) const {
    Vec2 offset = material.GetTextureOffset(TextureCode) + Vec2(horizontal, vertical);
    // A step of 0.3 from 0.9 gives 1.2, which wraps to 0.2; exactly 1 stays.
    if (offset.x > 1) offset.x = std::fmod(offset.x, 1.f);
    if (offset.y > 1) offset.y = std::fmod(offset.y, 1.f);
    material.SetTextureOffset(TextureCode, offset);
}

void TexturePannerAnimator::OnUpdate() {
    for (const TexturePanner& each : textures) {
        // Entries that are switched off or have no movement leave the material's offset untouched.
        if (!each.animate || (each.horizontal == 0 && each.vertical == 0)) continue;
        if (Material* material = MaterialBeside(*this)) each.AnimateMaterial(*material);
    }
}

void AnimateMaterialOffset::OnUpdate() {
    Material* material = MaterialBeside(*this);
    if (!material) return;
    if (setTiling) material->SetTextureScale("_MainTex", {xTiling, yTiling});
    // Summed up here and not read from the material, so the movement starts at 0 whatever offset
    // the material had.
    offset += Vec2(xSpeed, ySpeed) * FrameTime();
    material->SetTextureOffset("_MainTex", offset);
}

void SetMaterialOffsetDinamically::OnLateUpdate() {
    // Written late in the frame, after ordinary updates have had their chance to change the
    // offset.
    if (Material* material = MaterialBeside(*this)) material->SetTextureOffset("_MainTex", offset);
}

void SlideTextureOffset::OnUpdate() {
    Material* material = MaterialBeside(*this);
    if (!material) return;
    // Goes on from the offset in the material, sets x to 0 and starts y again at 2, so 2.1 becomes
    // 0.1.
    material->SetTextureOffset("_MainTex", {0, std::fmod(material->GetTextureOffset().y + FrameTime() * factor, 2.f)});
}

void AnimateMaterial::OnUpdate() {
    Material* material = MaterialBeside(*this);
    if (!material) return;
    const float low = lowerLimit / 255, high = upperLimit / 255;
    // A share of the whole span, so a sweep takes one second at multiplier 1 however far apart the
    // limits are. From 51 to 204 the span is 0.6, which makes 0.06 in a frame of 0.1 s.
    const float step = FrameTime() * (high - low) * transitionTimeMultiplier;
    const Color color = material->GetColor(targetProperty);
    float alpha = fade ? color.a - step : color.a + step;
    if (fade ? alpha <= low : alpha >= high) {
        // Lands exactly on the limit before turning round, so a long frame can't overshoot. An
        // opacity that starts above the upper limit is brought down to it in the same way.
        alpha = fade ? low : high;
        fade = !fade;
    }
    material->SetColor(targetProperty, color.WithAlpha(alpha));
}
