/*
 * Holds what all graphics share: their colour, where they are hit, and the fades that change the
 * colour over time. Running fades stand in one list, which RunFades moves on in the animation step
 * of the frame by way of SetColor, so a fade reports changes like any other setter. A graphic has
 * one fade at most, because FadeTo first stops the one before.
 */
#include "engine/ui/graphic.h"

#include <algorithm>

#include "engine/core/world.h"
#include "engine/ui/interface_changes.h"

REGISTER_COMPONENT(Graphic, PROPERTY(color, GetColor, SetColor), FIELD(catchesPointer), FIELD(catchMargin), METHOD(SetColor),
                   METHOD(SetAlpha));

void Graphic::MarkChanged() {
    if (IsRunning()) InterfaceChanged();
}

void Graphic::MarkLayout() {
    MarkChanged();
    if (object) Box().MarkLayout();
}

void Graphic::OnEnable() {
    Box().graphic = this;
    MarkLayout();
}

struct RunningFade {
    Ref<Graphic> graphic;
    Color from, to;
    float seconds = 0, passed = 0;
};

static std::vector<RunningFade>& Fades() {
    static std::vector<RunningFade> fades;
    return fades;
}

// A fade that nobody sees any more has reached its end by the time the graphic comes back.
void Graphic::OnDisable() {
    // Another graphic may have taken the place in the meantime, and it must stay.
    if (Box().graphic == this) Box().graphic = nullptr;
    InterfaceChanged();
    Box().MarkLayout();
    const auto fade = std::ranges::find(Fades(), this, [](const RunningFade& each) { return each.graphic.Get(); });
    if (fade != Fades().end()) SetColor(fade->to);
    StopFade();
}

void Graphic::OnFieldsChanged() { MarkLayout(); }

void Graphic::SetColor(Color color) {
    if (color == color_ || !IsFinite(color.AsVector())) return;
    color_ = color;
    MarkChanged();
}

bool Graphic::IsHit(Vec2 local) {
    const Rect area = Box().LocalRect();
    // Tested without the margin: a rectangle that has shrunk to nothing can't be hit, however wide
    // its margin.
    const bool isEmpty = area.Size().x <= 0 || area.Size().y <= 0;
    return catchesPointer && !isEmpty && Rect{area.min - catchMargin, area.max + catchMargin}.Contains(local);
}

// ---- fades ----

void Graphic::StopFade() {
    std::erase_if(Fades(), [this](const RunningFade& fade) { return fade.graphic.Get() == this; });
}

void Graphic::FadeTo(Color to, float seconds, Fade what) {
    StopFade();
    if (what == Fade::Color) to.a = color_.a;
    if (what == Fade::Opacity) to = color_.WithAlpha(to.a);
    // RunFades divides by the seconds, so zero must not get into the list.
    if (seconds <= 0 || !IsRunning()) return SetColor(to);
    if (to == color_) return;
    // What can't be seen has no colour of its own to come from.
    const Color from = color_.a > 0 ? color_ : to.WithAlpha(0);
    Fades().push_back({this, from, to, seconds});
}

void RunFades() {
    for (RunningFade& fade : Fades()) {
        if (!fade.graphic) continue;
        fade.passed += TheClock().realFrameTime;
        // Fast at first and slow at the end: after half the time 1 - 0.5 * 0.5 = 0.75 of the way
        // is done.
        const float left = 1 - Clamp01(fade.passed / fade.seconds);
        fade.graphic->SetColor(Blend(fade.from, fade.to, 1 - left * left));
    }
    std::erase_if(Fades(), [](const RunningFade& fade) { return !fade.graphic || fade.passed >= fade.seconds; });
}

static const FrameTask fades(FrameStep::Animations, &RunFades);
