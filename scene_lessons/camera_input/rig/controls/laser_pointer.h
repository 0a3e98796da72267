#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/image.h"

// A red mark that goes where the learner presses, to show others something. The camera keeps still meanwhile.
class LaserPointerDock : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> laser;
    Ref<Image> laserIndicator;

    void ToggleActive();

    void OnStart() override;
    void OnUpdate() override;

private:
    void ShowState();
    void Follow(Vec2 pointer);

    bool isActive = false;
    Ref<Animator> myAnimator;
};
