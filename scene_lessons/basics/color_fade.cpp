/*
 * Counts down the time of a run and, once the wait is over, blends the material's colour. Play
 * starts a run and passes it on to the links, OnLateUpdate advances it, and "ColorFadeEnd" goes
 * out one update after the time is used up.
 */
#include "scene_lessons/basics/color_fade.h"

REGISTER_COMPONENT(ColorFade, FIELD(fromColor), FIELD(toColor), FIELD(timeout), FIELD(waitTime), FIELD(render), FIELD(autoPlay),
                   FIELD(inverted), FIELD(resetOnEnable), FIELD(links), METHOD(Play), METHOD(Stop), METHOD(Lock), METHOD(Unlock),
                   METHOD(Reset), OPEN_TO_CONTENT);

void ColorFade::OnStart() {
    if (autoPlay) Play();
}

void ColorFade::OnEnable() {
    // The first enabling comes before OnStart and leaves the material's colour as it is.
    if (HasStarted() && resetOnEnable) Reset();
}

void ColorFade::Play() {
    if (locked || playsLinks) return;  // links may lead back here
    running = true;
    runningTime = timeout;
    Show(fromColor);
    playsLinks = true;
    const std::vector<Ref<ColorFade>> played = links;
    for (const auto& link : played) {
        if (link) link->Play();
    }
    playsLinks = false;
}

void ColorFade::Reset() {
    running = locked = false;
    Show(inverted ? toColor : fromColor);
    if (autoPlay) Play();
}

void ColorFade::OnLateUpdate() {
    if (!running) return;
    // Checked before counting down, so a timeout of 0 ends at the first update without any blend
    // and stays at fromColor.
    if (runningTime <= 0) {
        running = false;
        object->SendMessage("ColorFadeEnd");
        return;
    }
    runningTime -= FrameTime();
    const float fadeTime = timeout - waitTime;
    if (runningTime > fadeTime) return;
    // With a timeout of 1 and a wait of 0.5, 0.25 s left gives (0.5 - 0.25) / 0.5, half-way. Where
    // the wait fills the whole timeout, it jumps to toColor instead of dividing by zero.
    Show(Blend(fromColor, toColor, fadeTime == 0 ? 1 : (fadeTime - runningTime) / fadeTime));
}

void ColorFade::Show(Color color) {
    if (!render) render = Get<Renderer>();
    if (Material* material = render ? render->OwnMaterial() : nullptr) material->SetColor(color);
}
