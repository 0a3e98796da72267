/*
 * Swaps pictures over time. TextureSwitcher turns a time into a frame number at one fixed speed;
 * TextureAnimator overrides the Step without a time, so the inherited OnUpdate follows a model's
 * timeline instead of the game's clock. TextureAnimation keeps its own clock and looks for the
 * step that covers it. RandomBetweenSprites picks a sprite for an image, once at the start or
 * again after each interval.
 */
#include "scene_lessons/kit/looks/texture_frames.h"

#include <algorithm>
#include <cmath>

#include "engine/math/random.h"
#include "foundation/text/title_order.h"

REGISTER_COMPONENT(TextureSwitcher, FIELD(textures), FIELD(framesPerSecond), FIELD(repeat), FIELD(pingPong), FIELD(bumpMap),
                   FIELD(sortAutomatically), FIELD(playing), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextureAnimator, BASE(TextureSwitcher), FIELD(animatorControl), FIELD(startTime), FIELD(endTime), OPEN_TO_CONTENT);
REGISTER_CLASS_AS(TextureAnimation::TextureToken, "TextureAnimation.TextureToken", FIELD(image), FIELD(time), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextureAnimation, FIELD(steps), FIELD(relativeTime), FIELD(loop), FIELD(autoPlay), FIELD(target), METHOD(Play),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(RandomBetweenSprites, FIELD(sprites), FIELD(byInterval), FIELD(interval), METHOD(ResetInterval), OPEN_TO_CONTENT);

// ---- frames at one speed ----

void TextureSwitcher::OnStart() {
    if (!sortAutomatically) return;
    // Empty entries come before named ones and count as equal to each other, which keeps the
    // ordering consistent for the sort.
    const auto comesFirst = [](const auto& a, const auto& b) { return a && b ? CompareTitles(a->name, b->name) < 0 : b && !a; };
    std::ranges::stable_sort(textures, comesFirst);
}

void TextureSwitcher::OnUpdate() {
    if (playing) Step();
}

void TextureSwitcher::Step(float time) {
    auto* renderer = Get<Renderer>();
    const int count = int(textures.size());
    // Forwards and backwards, a round shows both end pictures twice in a row: four textures give 0
    // 1 2 3 3 2 1 0.
    const int round = pingPong ? 2 * count : count;
    int frame = int(float(framesPerSecond) * time);
    // Without repeat nothing is written after the round, so the picture shown last stays.
    if (!renderer || !count || frame < 0 || (frame >= round && !repeat)) return;
    frame %= round;
    // Mirrors the second half: with four textures frame 5 becomes 8 - 1 - 5 = 2.
    if (frame >= count) frame = round - 1 - frame;
    if (Material* material = renderer->OwnMaterial()) {
        material->SetTexture(bumpMap ? "_BumpMap" : "_MainTex", textures[size_t(frame)]);
    }
}

void TextureAnimator::OnStart() {
    if (!animatorControl) animatorControl = AnimatorControl::FindControler(transform);
    if (!animatorControl) return;
    // At least one frame, so the division below can't be by zero.
    const float frames = float(std::max(animatorControl->GetTotalAnimationFrames(), 1));
    const float frameTime = animatorControl->GetTotalAnimationTime() / frames;
    // If 100 frames take 4 s, a frame takes 0.04 s and a startTime of 25 becomes 1 s.
    sTime = float(startTime) * frameTime;
    eTime = float(endTime) * frameTime;
}

void TextureAnimator::Step() {
    if (!animatorControl) return;
    const float time = animatorControl->GetCurrentAnimationTime() - sTime;
    // The time counts from the start frame, so eTime is compared as a duration. Outside the span
    // the last picture stays.
    if (time >= 0 && time <= eTime) Step(time);
}

// ---- frames with their own times ----

void TextureAnimation::OnStart() {
    if (!target) target = Get<Renderer>();
    if (!target || steps.empty()) return Destroy();
    // Absolute times end with the last step's, so 1, 2, 4 last 4 s. Relative ones are added up, so
    // 1, 2, 1 last 4 s as well.
    totalTime = relativeTime ? 0 : steps.back().time;
    for (const TextureToken& step : steps) totalTime += relativeTime ? step.time : 0;
    if (!autoPlay) return;
    Play();
    Show();
}

void TextureAnimation::Play() {
    currTime = 0;
    playing = true;
}

void TextureAnimation::OnUpdate() {
    if (!playing) return;
    currTime += FrameTime();
    if (currTime > totalTime) {
        // The test for a positive length keeps fmod from dividing by zero. When looping, 4.25 s of
        // 4 goes on at 0.25 s, so no time is lost.
        playing = loop && totalTime > 0;
        if (playing) currTime = std::fmod(currTime, totalTime);
    }
    Show();
}

void TextureAnimation::Show() {
    float end = 0;
    for (const TextureToken& step : steps) {
        end = relativeTime ? end + step.time : step.time;
        // The first step that ends after the current time is the one to show. Past the last end
        // none matches and the picture stays as it is.
        if (end <= currTime) continue;
        Material* material = target ? target->OwnMaterial() : nullptr;
        if (material) material->SetTexture(step.image);
        return;
    }
}

// ---- by chance ----

void RandomBetweenSprites::OnStart() {
    if (sprites.empty()) {
        LogWarning(object->Name(), "´s sprite list is Empty, please insert some sprites or disable this script");
    }
    if (!byInterval) Pick();
}

void RandomBetweenSprites::Pick() {
    auto* image = Get<Image>();
    if (image && !sprites.empty()) image->SetSprite(sprites[size_t(RandomInt(0, int(sprites.size())))]);
}

void RandomBetweenSprites::OnUpdate() {
    // Blocked from one pick until ResetInterval clears the flag. The first pick comes with the
    // first update, as OnStart leaves it out in this mode.
    if (!byInterval || onInterval || sprites.empty()) return;
    Pick();
    onInterval = true;
    CallLater("ResetInterval", interval);
}
