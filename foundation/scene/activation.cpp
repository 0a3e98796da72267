/*
 * Small components that switch objects on and off or copy a state from one place to another.
 * ObjToggleGroup routes its changes through a membership check and repairs the list at start and
 * after a forbidden switching off. The others act in their component hooks: once when created or
 * started, each time they are enabled, or every frame.
 */
#include "foundation/scene/activation.h"

#include <algorithm>
#include <utility>

#include "engine/platform/input.h"

REGISTER_COMPONENT(ObjToggleGroup, FIELD(allowSwitchOff), FIELD(groupItens), METHOD(ToggleOn), METHOD(ToggleOff), METHOD(Toggle),
                   METHOD(EnsureToggleCorrectness), OPEN_TO_CONTENT);
REGISTER_COMPONENT(UIToggleSetsAnimatorBool, FIELD(myAnimator), FIELD(myToggle), FIELD(boolName), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlVisibilityBasedOnScreenOrientation, FIELD(enableOnLandscape), FIELD(enableOnPortrait),
                   FIELD(enableOnLandscapeLeft), FIELD(enableOnLandscapeRight), FIELD(enableOnPortraitUp), FIELD(enableOnPortraitDown),
                   METHOD(ControlVisibility), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DisableGOUnlessSpecificPlatform, FIELD(onlyStayOnThesePlatforms), OPEN_TO_CONTENT);
REGISTER_COMPONENT(KeepInFrontWhileActive, OPEN_TO_CONTENT);
REGISTER_COMPONENT(CopySpriteFromTarget, FIELD(target), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ControlMaskImageProgressOffsets, FIELD(percShowing), FIELD(initOffsetY), FIELD(endOffsetY),
                   FIELD(secondsPerHorizontalCycle), METHOD(SetPercShowing), OPEN_TO_CONTENT);

// ---- one of many ----

bool ObjToggleGroup::IsMember(const SceneObject* obj) const {
    // Empty entries of the list never match, and a null `obj` matches nothing, so both end in the
    // logged error.
    if (std::ranges::any_of(groupItens, [&](const Ref<SceneObject>& each) { return obj && each.Get() == obj; })) return true;
    LogError(obj ? obj->Name() : "(none)", " is not amoung objects in this toggle group.");
    return false;
}

void ObjToggleGroup::EnsureToggleCorrectness() {
    bool hasActive = false;
    for (const auto& item : groupItens) {
        // The exchange runs for active items alone: the first one finds false and stays, each
        // later one finds true and goes off. Off, on, on becomes off, on, off.
        if (item && item->IsActiveSelf() && std::exchange(hasActive, true)) item->SetActive(false);
    }
    // Falls back to the first entry only; if that one is empty, the group stays without an active
    // object.
    if (!hasActive && !allowSwitchOff && !groupItens.empty() && groupItens[0]) groupItens[0]->SetActive(true);
}

void ObjToggleGroup::ToggleOn(SceneObject* obj) {
    if (!IsMember(obj)) return;
    for (const auto& item : groupItens) {
        // Goes in the order of the list, so the new object can come on before the old one goes
        // off.
        if (item) item->SetActive(item.Get() == obj);
    }
}

void ObjToggleGroup::ToggleOff(SceneObject* obj) {
    if (!IsMember(obj)) return;
    obj->SetActive(false);
    // Where none isn't allowed, the first entry takes over. Switching off the first entry itself
    // therefore brings it straight back.
    if (!allowSwitchOff) EnsureToggleCorrectness();
}

// A null object goes to ToggleOn, whose membership check logs it.
void ObjToggleGroup::Toggle(SceneObject* obj) { obj && obj->IsActiveSelf() ? ToggleOff(obj) : ToggleOn(obj); }

// ---- states shown elsewhere ----

void UIToggleSetsAnimatorBool::OnStart() {
    if (!myAnimator) myAnimator = Get<Animator>();
    if (!myToggle) myToggle = Get<::Toggle>();
    if (!myAnimator || !myToggle) {
        LogError("Improper setup for UIToggleSetsAnimatorBool. We require both a toggle and an animator");
        SetEnabled(false);
        return;
    }
    // Shown once by hand, as the listener added next hears of later changes only.
    Show(myToggle->IsOn());
    myToggle->onChange.Add(this, &UIToggleSetsAnimatorBool::Show);
    // The parameter is set at start and on a change, not on enabling, so the animator has to keep
    // it while off.
    myAnimator->keepStateWhileOff = true;
}

void UIToggleSetsAnimatorBool::Show(bool on) {
    if (myAnimator) myAnimator->SetBool(boolName, on);
}

void CopySpriteFromTarget::OnStart() {
    auto* own = Get<Image>();
    if (target && own) own->SetSprite(target->GetSprite());
}

void ControlMaskImageProgressOffsets::OnStart() {
    myImage = Get<RawImage>();
    // The size set in the content is kept, because each update builds the rectangle anew.
    if (myImage) shown = myImage->uvRect.Size();
}

void ControlMaskImageProgressOffsets::OnUpdate() {
    // A cycle of zero would divide by zero; it halts the rise along with the drift.
    if (!myImage || secondsPerHorizontalCycle == 0) return;
    float x = myImage->uvRect.min.x + FrameTime() / secondsPerHorizontalCycle;
    if (x > 1) x -= 1;
    // With the default offsets a share of 0.25 gives 0.5 - 1 * 0.25 = 0.25. The share isn't
    // clamped.
    myImage->SetUvRect(Rect::FromSize({x, initOffsetY + (endOffsetY - initOffsetY) * percShowing}, shown));
}

// ---- by the device ----

static void SwitchOn(const std::vector<Ref<SceneObject>>& objects) {
    for (const auto& object : objects) {
        if (object) object->SetActive(true);
    }
}

void ControlVisibilityBasedOnScreenOrientation::ControlVisibility() {
    // A square screen counts as portrait. The general list comes first, then the one for the exact
    // orientation.
    SwitchOn(Input().screenSize.x > Input().screenSize.y ? enableOnLandscape : enableOnPortrait);
    switch (CurrentOrientation()) {
        case ScreenOrientation::LandscapeLeft: return SwitchOn(enableOnLandscapeLeft);
        case ScreenOrientation::LandscapeRight: return SwitchOn(enableOnLandscapeRight);
        case ScreenOrientation::PortraitUp: return SwitchOn(enableOnPortraitUp);
        case ScreenOrientation::PortraitDown: return SwitchOn(enableOnPortraitDown);
    }
}

void DisableGOUnlessSpecificPlatform::OnCreate() {
    // An empty list matches no platform, so the object is then switched off everywhere.
    if (std::ranges::find(onlyStayOnThesePlatforms, RunningPlatform()) == onlyStayOnThesePlatforms.end()) object->SetActive(false);
}

// Repeated every frame, since a sibling added or moved in the meantime would otherwise come after
// it.
void KeepInFrontWhileActive::OnLateUpdate() { object->MoveToLast(); }
