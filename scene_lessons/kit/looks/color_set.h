#pragma once
#include "engine/render/renderer.h"
#include "engine/ui/graphic.h"

// Gives a renderer a colour, or just an opacity.
class ColorSet : public Component {
public:
    Color targetColor;
    Ref<Renderer> targetRenderer;  // none: the one beside it
    bool autoSet = true;           // at the start
    bool onEnable = false;         // whenever it is switched on
    bool alphaOnly = false;

    void SetColor();

    void OnStart() override;
    void OnEnable() override;
};

// Fades the letters beside it in and out, by a hundredth each frame.
class TextFadeToAlpha : public Component {
public:
    using Place = RectTransform;

    float minAlpha = 0, maxAlpha = 1;

    void FadeIn() { Start(minAlpha, maxAlpha); }
    void FadeOut() { Start(maxAlpha, minAlpha); }

private:
    void Start(float from, float to);
    Routine Fade(float from, float to);
};
