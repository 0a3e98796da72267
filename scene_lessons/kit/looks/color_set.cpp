/*
 * Writes a colour, or only its opacity, into a renderer's own material, and fades a UI graphic
 * with a routine that runs frame by frame.
 */
#include "scene_lessons/kit/looks/color_set.h"

#include <cmath>

REGISTER_COMPONENT(ColorSet, FIELD(targetColor), FIELD(targetRenderer), FIELD(autoSet), FIELD(onEnable), FIELD(alphaOnly),
                   METHOD(SetColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextFadeToAlpha, FIELD(minAlpha), FIELD(maxAlpha), METHOD(FadeIn), METHOD(FadeOut), OPEN_TO_CONTENT);

void ColorSet::OnStart() {
    if (!targetRenderer) targetRenderer = Get<Renderer>();
    if (autoSet) SetColor();
}

void ColorSet::OnEnable() {
    if (onEnable) SetColor();
}

void ColorSet::SetColor() {
    Material* material = targetRenderer ? targetRenderer->OwnMaterial() : nullptr;
    if (material) material->SetColor(alphaOnly ? material->GetColor().WithAlpha(targetColor.a) : targetColor);
}

void TextFadeToAlpha::Start(float from, float to) {
    StopRoutines();
    StartRoutine(Fade(from, to));
}

Routine TextFadeToAlpha::Fade(float from, float to) {
    const Ref<Graphic> label = Get<Graphic>();
    // A fade from 0 to 1 takes 100 frames, and equal ends take none. The small subtraction keeps
    // ceil from adding a frame when float error lifts the product just above a whole number.
    const int steps = int(std::ceil(std::abs(to - from) * 100 - 1e-3f));
    for (int i = 1; i <= steps && label; ++i) {
        // The last step assigns the goal itself, so no rounding remainder stays.
        label->SetAlpha(i == steps ? to : from + std::copysign(float(i) / 100, to - from));
        co_await NextFrame();
    }
}
