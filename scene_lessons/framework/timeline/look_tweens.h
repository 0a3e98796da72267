/*
 * Declares pairs of a mark, which holds the values for one span of frames, and a tween, which
 * applies them. TweenOf stores the marks and hands out the one in force, so each tween adds just
 * its targets and its way of showing a value. Calculate runs while a mark is in force, and Idle on
 * frames where the timeline has left it without meeting another.
 */
#pragma once
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "scene_lessons/framework/timeline/tween.h"

// Tweens of how things look. Where no renderer or particle system is named, it is the one beside the tween.

struct ColorMark : TweenMark {
    Color startColor, endColor;
    std::vector<std::string> properties;  // colours of the material that change beside its main one
};
class ColorControl : public TweenOf<ColorMark> {
public:
    void Calculate() override;
    void Idle() override;
};

struct ColorMarkM : TweenMark {
    std::shared_ptr<Material> startColor, endColor;  // their main colours count
};
class ColorControlM : public TweenOf<ColorMarkM> {
public:
    std::vector<std::string> properties;

    void Calculate() override;
    void Idle() override;
};

struct VisibilityMark : TweenMark {
    float startAlpha = 0, endAlpha = 0;
};
class VisibilityControl : public TweenOf<VisibilityMark> {
public:
    void Calculate() override { Show(Between(Now().startAlpha, Now().endAlpha, GetDeviation())); }
    // Calculate usually follows in the same frame and has the last word: a jump from frame 15 to
    // 5, with a mark from 10 to 20, ends at startAlpha. With onlyWhenPlaying and a paused
    // timeline, endAlpha stays.
    void Idle() override { Show(Now().endAlpha); }

private:
    void Show(float alpha);
};

struct LightMark : TweenMark {
    float startIntensity = 0, endIntensity = 0;
};
class LightIntensityControl : public TweenOf<LightMark> {
public:
    std::vector<Ref<Light>> lights;

    void Calculate() override { Show(Between(Now().startIntensity, Now().endIntensity, GetDeviation())); }
    // Unlike the opacity, a light goes back to its start value here; this is seen when
    // onlyWhenPlaying holds Calculate back.
    void Idle() override { Show(Now().startIntensity); }

private:
    void Show(float intensity);
};

struct AnimationMaterialMark : TweenMark {
    std::shared_ptr<::Material> material;
};
class ChangeMaterialDuringAnimation : public TweenOf<AnimationMaterialMark> {
public:
    void Calculate() override;

private:
    // The material last handed to the renderer, kept to notice when a mark brings a different one.
    std::shared_ptr<Material> shown;
};

struct RendererMark : TweenMark {
    bool rendererActive = false;
};
class RendererControl : public TweenOf<RendererMark> {
public:
    void Calculate() override;
};

struct ActiveControlMark : TweenMark {
    bool goActive = false;
};
class ActiveObjectsControl : public TweenOf<ActiveControlMark> {
public:
    std::vector<Ref<SceneObject>> childrenToControl;

    void Calculate() override;

private:
    std::optional<bool> lastPassValue;  // others may switch them in between
};

struct ParticleMark : TweenMark {
    bool emitParticle = false;
};
class ParticleControl : public TweenOf<ParticleMark> {
public:
    // When empty, filled at the start with the particle system beside the tween.
    Ref<ParticleSystem> emiter;

    void Calculate() override;
    void OnStart() override;
};

struct SmokeMark : TweenMark {};
class SmokeControl : public TweenOf<SmokeMark> {  // smokes inside its marks only
public:
    void Calculate() override { Emit(true); }
    void Idle() override { Emit(false); }
    void OnStart() override;

private:
    void Emit(bool on);
};
