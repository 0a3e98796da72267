#pragma once
#include "engine/animation/animator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Dragging winds an animation forth and back instead of turning the camera. One for each direction, or the same for both.
class MCTMouseDragScrubAnimation : public MCTRotate {
public:
    Ref<Animator> animator;
    int xLayer = 0;
    std::string xAnimation = "Anim";
    float xSensitivity = 1;  // lengths of the animation for a drag across the screen
    int yLayer = 0;
    std::string yAnimation = "Anim";
    float ySensitivity = 1;
    float animatorInitialSpeed = 1;
    float xNorm = 0;  // where the animation is

    void RotateBy(Vec3 delta, MCam* cam) override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    bool HasLayer(int layer) const { return layer >= 0 && layer < animator->LayerCount(); }
    void Scrub(int layer, const std::string& animation, float& norm, float by);

    float yNorm = 0;
    float lastSpeed = 0;  // before the learner began to annotate
};
