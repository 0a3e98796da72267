/*
 * Runs the bar above a lesson: copies it from the style's template, connects its buttons, and
 * shows or hides it through one flag of its animator. IsShowing reads the same flag back, so the
 * handle and the fullscreen button agree on the state without telling each other. The handle turns
 * presses and drags into calls to TopMenu, while the fullscreen button switches the bar and the
 * side panel together.
 */
#include "scene_lessons/interface/chrome/top_bar.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/camera_input/rig/controls/tablet_workaround.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/chrome/configuration_menu.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(TopMenu, METHOD(Show), METHOD(Hide));
REGISTER_COMPONENT(TopMenuDragger, FIELD(myRect), FIELD(shown), FIELD(hidden), FIELD(ideal));
REGISTER_COMPONENT(FullscreenButton, METHOD(ButtonClicked));

Ref<TopMenu> TopMenu::instance;

TopMenu* TopMenu::Instance() { return PartOfInterface(instance, "TopMenu"); }

void TopMenu::Initialize() {
    topMenuGO = CopyOfStyleTemplate("TopMenu", CanvasManager::GetOverlayCanvasGO());
    // Without a template the parts stay empty, which the methods below allow for: the bar then
    // counts as not showing, and its measures are 0.
    if (!topMenuGO) return;
    topMenuGO->SetName("TopMenu");
    myTransform = topMenuGO->Get<RectTransform>();
    myAnimator = topMenuGO->Get<Animator>();
    breadcrumbsHolder = PartNamed(topMenuGO, "BreadcrumbsAnchor");
    bottomAnchor = PartNamed(topMenuGO, "BottomAnchor");
    btnsHolder = PartNamed(topMenuGO, "BtnsHolder");
    rightSideExtraHolder = PartNamed(topMenuGO, "RightSideExtraHolder");
    extraButtonsHolder = PartNamed(topMenuGO, "ExtraButtonsHolder");
    ListenToClicks(topMenuGO, "NextButton", {this, &TopMenu::NextButtonClicked});
    ListenToClicks(topMenuGO, "PrevButton", {this, &TopMenu::PrevButtonClicked});
    for (const char* name : {"TopLogo", "CallMenuBtn"}) ListenToClicks(topMenuGO, name, {this, &TopMenu::HomeButtonClicked});
    if (!T110Hacker::ShouldUseBackgroundCameraHack()) return;
    for (SceneObject* button : PartsNamed(topMenuGO, "FullscreenBtn")) button->SetActive(false);
}

void TopMenu::SetShowing(bool showing) {
    if (myAnimator) myAnimator->SetBool("Showing", showing);
}

bool TopMenu::IsShowing() {
    const auto& animator = Instance()->myAnimator;
    return animator && animator->GetBool("Showing");
}

float TopMenu::GetTopMenuBaseInPercentage() {
    const float screen = InterfaceScreenSize().y;
    const auto& bar = Instance()->myTransform;
    // The result is a share of the screen and not a number up to 100: with a screen 1000 high and
    // the bar's position at 900 it is 0.1, counted from the top.
    return bar ? (screen - bar->Position().y) / screen : 0;
}

float TopMenu::GetTopMenuHeightInPercentage() {
    const auto& bar = Instance()->myTransform;
    return bar ? bar->WorldRect().Size().y / InterfaceScreenSize().y : 0;
}

void TopMenu::NextButtonClicked() { TrackManager::SelectNextStep(); }
void TopMenu::PrevButtonClicked() { TrackManager::SelectPreviousStep(); }

void TopMenu::HomeButtonClicked() {
    // Upright screens and the simple horizontal style go straight to the main scene; the others
    // open the configuration menu.
    const bool isPlain = InterfaceInitializer::IsVertical() || StyleManager::CurrentStyle() == StyleManager::SimpleHorizontal;
    isPlain ? ZorSceneManager::LoadMainScene() : ConfigMenu::ShowConfigMenu();
}

// ---- the handle ----

void TopMenuDragger::OnStart() {
    if (!myRect) myRect = static_cast<RectTransform*>(transform);
}

void TopMenuDragger::PlaceAt(float height) { myRect->SetLocalPosition({0, height, 0}); }

void TopMenuDragger::OnPointerDown(PointerEvent&) {
    // Cleared with each press, so that the click after it counts as one unless a drag comes
    // between. The return is stopped because it would pull the handle against the finger.
    isDragged = false;
    returning.Stop();
}

void TopMenuDragger::OnDrag(PointerEvent& event) {
    if (!myRect) return;
    isDragged = true;
    // The handle follows at a third of the pointer's way: 30 up moves it by 10. The clamp needs
    // shown to be no greater than hidden, so the bar is hidden at the upper end of the way.
    const float height = std::clamp(myRect->LocalPosition().y + event.movement.y / 3, shown, hidden);
    PlaceAt(height);
    // The bar switches only at the two ends, within 0.01 for rounding. Anywhere between them it
    // keeps the state it had.
    if (std::abs(height - hidden) < 0.01f) TopMenu::Hide();
    if (std::abs(height - shown) < 0.01f) TopMenu::Show();
}

void TopMenuDragger::OnPointerUp(PointerEvent&) {
    returning.Stop();
    returning = StartRoutine(Return());
}

void TopMenuDragger::OnPointerClick(PointerEvent&) {
    // The click that ends a drag is ignored, or it would turn round what the drag has just set.
    if (isDragged) return;
    TopMenu::IsShowing() ? TopMenu::Hide() : TopMenu::Show();
}

Routine TopMenuDragger::Return() {
    constexpr float kSpeed = 20;  // units a second
    while (myRect) {
        const float step = kSpeed * FrameTime(), way = ideal - myRect->LocalPosition().y;
        // With frames of 0.02 seconds a step is 0.4. A handle 1 below its ideal height moves by
        // 0.4 twice; the remaining 0.2 is less than a step, so it lands exactly and the routine
        // ends instead of swinging around the goal.
        PlaceAt(std::abs(way) < step ? ideal : myRect->LocalPosition().y + std::copysign(step, way));
        if (std::abs(way) < step) co_return;
        co_await NextFrame();
    }
}

// ---- the free part of the screen ----

void FullscreenButton::OnStart() {
    goFullScreen = StyleManager::GetResource<Sprite>("GoFullScreen");
    backFullScreen = StyleManager::GetResource<Sprite>("BackFullScreen");
    const RectTransform* icon = PartNamed(object, "IconImg");
    myIcon = icon ? icon->Get<Image>() : nullptr;
    if (auto* button = Get<Button>()) button->onClick.Add(this, &FullscreenButton::ButtonClicked);
}

// Both have to be hidden. While just one of them is seen, a click therefore hides the rest, and
// only the next one brings both back.
bool FullscreenButton::IsFullScreen() { return !TopMenu::IsShowing() && !ContentMenu::IsShowing(); }

void FullscreenButton::OnUpdate() {
    // Asked in each frame, because the bar can also be switched by its handle and the panel by
    // other code, without a click on this button.
    if (myIcon) myIcon->SetSprite(IsFullScreen() ? backFullScreen : goFullScreen);
}

void FullscreenButton::ButtonClicked() {
    if (IsFullScreen()) {
        TopMenu::Show();
        ContentMenu::Show();
    } else {
        TopMenu::Hide();
        ContentMenu::Hide();
    }
}
