#pragma once
#include <vector>

#include "engine/render/renderer.h"
#include "engine/ui/image.h"
#include "scene_lessons/framework/timeline/animator_control.h"

// Shows pictures one after another on the renderer beside it, like a flip book.
class TextureSwitcher : public Component {
public:
    std::vector<std::shared_ptr<Texture>> textures;
    int framesPerSecond = 12;
    bool repeat = true;    // else the last one stays
    bool pingPong = false;  // forwards and backwards
    bool bumpMap = false;   // they are bumps, not colours
    bool sortAutomatically = false;  // by their names
    bool playing = true;

    void Step(float time);
    virtual void Step() { Step(GameTime()); }

    void OnStart() override;
    void OnUpdate() override;
};

// The same in step with the timeline of a model.
class TextureAnimator : public TextureSwitcher {
public:
    Ref<AnimatorControl> animatorControl;  // none: the nearest one above
    int startTime = 0;  // frame of the timeline at which it begins
    int endTime = 0;    // how many frames it lasts

    using TextureSwitcher::Step;
    void Step() override;
    void OnStart() override;

private:
    float sTime = 0, eTime = 0;  // the same in seconds
};

// Shows pictures for times of their own. The message "Play" starts it.
class TextureAnimation : public Component {
public:
    struct TextureToken {
        std::shared_ptr<Texture> image;
        float time = 0;  // seconds: when it ends, or how long it stays
    };

    std::vector<TextureToken> steps;
    bool relativeTime = false;  // the times are how long each stays
    bool loop = false, autoPlay = false;
    Ref<Renderer> target;  // none: the one beside it

    void Play();

    void OnStart() override;
    void OnUpdate() override;

private:
    void Show();

    float currTime = 0, totalTime = 0;
    bool playing = false;
};

// Gives the image beside it a picture by chance, once or again and again.
class RandomBetweenSprites : public Component {
public:
    std::vector<std::shared_ptr<Sprite>> sprites;
    bool byInterval = false;
    float interval = 0.5f;  // seconds

    void Pick();
    void ResetInterval() { onInterval = false; }

    void OnStart() override;
    void OnUpdate() override;

private:
    bool onInterval = false;
};
