#pragma once
#include <vector>

#include "engine/render/renderer.h"

// Fades the colour of a renderer, and tells its object "ColorFadeEnd" at the end. The message "Play" starts it.
class ColorFade : public Component {
public:
    Color fromColor, toColor;
    float timeout = 0;   // seconds of a whole run
    float waitTime = 0;  // how many of them it stays at fromColor
    Ref<Renderer> render;  // none: the one beside it
    bool autoPlay = false;       // at the start and after each reset
    bool inverted = false;       // rests at toColor
    bool resetOnEnable = true;
    std::vector<Ref<ColorFade>> links;  // played along with it

    void Play();
    void Stop() { running = false; }  // the colour stays as it is
    void Lock() { locked = true; }    // Play does nothing until Unlock or Reset
    void Unlock() { locked = false; }
    void Reset();
    bool IsPlaying() const { return running; }

    void OnStart() override;
    void OnEnable() override;
    void OnLateUpdate() override;  // later than clips that move the same colour

private:
    void Show(Color color);

    float runningTime = 0;  // what is left
    bool running = false, locked = false, playsLinks = false;
};
