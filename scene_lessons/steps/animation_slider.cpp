/*
 * Shows animations at a chosen time, or gives the learner a slider and a play button for one. The
 * slider is copied from a template at the first entry, then only hidden and shown again until
 * OnDestroy. In each frame control goes one way: a held slider sets the animator's time, otherwise
 * the running animator moves the slider. pauseMultiplyer, 0 or 1, scales the speed and picks the
 * icon.
 */
#include "scene_lessons/steps/animation_slider.h"

#include "engine/ui/button.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/camera_input/rig/controls/held_slider.h"

REGISTER_RECORD(AnimationTimeSetup, FIELD(animationPlayer), FIELD(timePercent), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSSetAnimationTime, BASE(StepSetupObj), FIELD(animationSetups), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSShowAnimationSlider, BASE(StepSetupObj), FIELD(animator), FIELD(animationToControl), FIELD(initAnimationSpeed),
                   FIELD(normalizedInitTime), OPEN_TO_CONTENT);

void SSSetAnimationTime::EnterStep() {
    for (const AnimationTimeSetup& setup : animationSetups) {
        if (setup.animationPlayer) setup.animationPlayer->PlayCurrentAtPoint(setup.timePercent);
    }
}

// ---- the slider ----

void SSShowAnimationSlider::StartSlider() {
    const SceneObject* prefab = StyleManager::GetResource("MOAnimationSlider");
    if (!prefab) return LogWarning("SSShowAnimationSlider: there is no template MOAnimationSlider");
    mySliderGO = prefab->Copy(CanvasManager::GetOverlayCanvasGO());
    mySlider = mySliderGO->Get<Slider>();
    sliderListener = mySliderGO->Get<SliderClickHoldAndDragListener>();
    if (sliderListener) sliderListener->RegisterListener({this, &SSShowAnimationSlider::AnimationSliderDragged}, false);
    playIcon = mySliderGO->FindWithInactive("IconPlay");
    pauseIcon = mySliderGO->FindWithInactive("IconPause");
    const SceneObject* button = mySliderGO->FindWithInactive("PlayPauseBtn");
    if (button && button->Get<Button>()) button->Get<Button>()->onClick.Add(this, &SSShowAnimationSlider::PlayPauseBtnPressed);
    ShowIcons();
}

void SSShowAnimationSlider::ShowIcons() {
    if (pauseIcon) pauseIcon->SetActive(pauseMultiplyer > 0);
    if (playIcon) playIcon->SetActive(pauseMultiplyer == 0);
}

// Reads the slider itself, so the argument does not matter. Speed 0 holds the pose until OnUpdate
// finds the slider released.
void SSShowAnimationSlider::AnimationSliderDragged(float) {
    if (!animator || !mySlider) return;
    animator->Play(animationToControl, 0, mySlider->Value());
    animator->speed = 0;
}

void SSShowAnimationSlider::PlayPauseBtnPressed() {
    // Changes only the factor; OnUpdate turns it into a speed: with initAnimationSpeed 0.5, factor
    // 1 plays at half speed and factor 0 stands still.
    pauseMultiplyer = pauseMultiplyer > 0 ? 0 : 1;
    ShowIcons();
}

// ---- the step ----

void SSShowAnimationSlider::EnterStep() {
    if (!animator) return;
    if (!mySliderGO) StartSlider();
    if (mySliderGO) mySliderGO->SetActive(true);
    if (mySlider) mySlider->SetValue(normalizedInitTime);
    animator->Play(animationToControl, 0, normalizedInitTime);
    // The pause outlasts the step: a learner who paused comes back to a paused animation at
    // normalizedInitTime.
    animator->speed = pauseMultiplyer * initAnimationSpeed;
}

void SSShowAnimationSlider::ExitStep() {
    if (mySliderGO) mySliderGO->SetActive(false);
}

void SSShowAnimationSlider::OnUpdate() {
    if (!mySliderGO || !mySliderGO->IsActive() || !mySlider || !animator) return;
    if (sliderListener && sliderListener->IsHeldDown()) return AnimationSliderDragged(mySlider->Value());
    animator->speed = pauseMultiplyer * initAnimationSpeed;
    // While paused the slider is left alone and stays where the learner dropped it.
    if (animator->speed != 0) mySlider->SetValue(animator->NormalizedTime());
}

void SSShowAnimationSlider::OnDestroy() {
    // The copy hangs under the overlay canvas, not under this object, so it has to be destroyed
    // separately.
    if (mySliderGO) mySliderGO->Destroy();
}
