#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/renderer.h"

// Small things that a clip's events, buttons and messages can bring about.

class AnimationCallFunction : public Component {
public:
    Ref<SceneObject> target;
    std::string function;

    void CallFunction();
};

struct AnimationEventSet {
    Ref<Animator> animator;
    std::string animationName;
};

class PlayAnimatorAsEvent : public Component {
public:
    std::vector<AnimationEventSet> sets;

    void PlaySet(int id);
};

class StopAnimationOnMessage : public Component {
public:
    void SetAnimatorVelocityToZero();
};

// Two looks of several renderers; each has its entry in both lists.
class ChangeMaterialOnMessage : public Component {
public:
    std::vector<std::shared_ptr<Material>> origs, changed;
    int materialIndex = 0;
    std::vector<Ref<Renderer>> renderers;

    void SetChanged() { Show(changed); }
    void SetOriginal() { Show(origs); }

private:
    void Show(const std::vector<std::shared_ptr<Material>>& materials);
};

class SelfDestroy : public Component {
public:
    void Run() { object->Destroy(); }
};
