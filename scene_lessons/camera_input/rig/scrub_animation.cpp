/*
 * Turns drags into a position within an animation. Each drag reads the normalized times of the
 * layers, stops the animator and plays the states at the shifted positions. Apart from that, a
 * check in each frame pauses a running animator during annotation and sets it going again
 * afterwards.
 */
#include "scene_lessons/camera_input/rig/scrub_animation.h"

#include "scene_lessons/basics/annotation_editing.h"

REGISTER_COMPONENT(MCTMouseDragScrubAnimation, FIELD(animator), FIELD(xLayer), FIELD(xAnimation), FIELD(xSensitivity), FIELD(yLayer),
                   FIELD(yAnimation), FIELD(ySensitivity), FIELD(animatorInitialSpeed), FIELD(xNorm), OPEN_TO_CONTENT);

void MCTMouseDragScrubAnimation::OnEnable() {
    if (animator) animator->speed = animatorInitialSpeed;
}

// Stands still while the learner annotates, and then goes on.
void MCTMouseDragScrubAnimation::OnUpdate() {
    if (!animator) return;
    if (AnnotationEditing::editing && animator->speed != 0) {
        // lastSpeed is non-zero only after a pause made here, so an animator that an earlier drag
        // stopped stays stopped.
        lastSpeed = std::exchange(animator->speed, 0.f);
    } else if (!AnnotationEditing::editing && animator->speed == 0 && lastSpeed != 0) {
        animator->speed = std::exchange(lastSpeed, 0.f);
    }
}

void MCTMouseDragScrubAnimation::RotateBy(Vec3 delta, MCam*) {
    if (!animator) {
        LogError("Improperly setup MCTMouseDragScrubAnimation, disabling self. (No animator)");
        return SetEnabled(false);
    }
    if (HasLayer(xLayer)) xNorm = animator->NormalizedTime(xLayer);
    if (HasLayer(yLayer)) yNorm = animator->NormalizedTime(yLayer);
    animator->speed = 0;

    const Vec2 screen = ScreenSize();
    // One state serves both directions, so the second step must start from the result of the
    // first, or its Play would undo the sideways part.
    const bool isOne = xAnimation == yAnimation && xLayer == yLayer;
    Scrub(xLayer, xAnimation, xNorm, -xSensitivity * delta.x / screen.x);
    if (isOne) yNorm = xNorm;
    Scrub(yLayer, yAnimation, yNorm, ySensitivity * delta.y / screen.y);
    if (isOne) xNorm = yNorm;
}

void MCTMouseDragScrubAnimation::Scrub(int layer, const std::string& animation, float& norm, float by) {
    if (!HasLayer(layer)) return;
    norm = Clamp01(norm + by);
    animator->Play(animation, layer, norm);
}
