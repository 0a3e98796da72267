#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/platform/device.h"
#include "engine/ui/image.h"
#include "engine/ui/toggle.h"

// At most one object of a list is switched on.
class ObjToggleGroup : public Component {
public:
    bool allowSwitchOff = true;  // also none
    std::vector<Ref<SceneObject>> groupItens;

    void ToggleOn(SceneObject* obj);
    void ToggleOff(SceneObject* obj);
    void Toggle(SceneObject* obj);
    void EnsureToggleCorrectness();
    void OnStart() override { EnsureToggleCorrectness(); }

private:
    bool IsMember(const SceneObject* obj) const;
};

// Mirrors a toggle in a parameter of an animator.
class UIToggleSetsAnimatorBool : public Component {
public:
    Ref<Animator> myAnimator;  // none: the one beside it, as with the toggle
    Ref<::Toggle> myToggle;
    std::string boolName = "boolean";

    void OnStart() override;

private:
    void Show(bool on);
};

// Switches on what belongs to the screen as it is held. Nothing is ever switched off.
class ControlVisibilityBasedOnScreenOrientation : public Component {
public:
    std::vector<Ref<SceneObject>> enableOnLandscape, enableOnPortrait;
    std::vector<Ref<SceneObject>> enableOnLandscapeLeft, enableOnLandscapeRight, enableOnPortraitUp, enableOnPortraitDown;

    void ControlVisibility();
    void OnEnable() override { ControlVisibility(); }
};

class DisableGOUnlessSpecificPlatform : public Component {
public:
    std::vector<Platform> onlyStayOnThesePlatforms;

    void OnCreate() override;
};

// Drawn above its siblings.
class KeepInFrontWhileActive : public Component {
public:
    using Place = RectTransform;

    void OnLateUpdate() override;
};

class CopySpriteFromTarget : public Component {
public:
    Ref<Image> target;

    void OnStart() override;
};

// A texture that drifts sideways and rises with a share, as a vessel that fills.
class ControlMaskImageProgressOffsets : public Component {
public:
    float percShowing = 0;
    float initOffsetY = 0.5f, endOffsetY = -0.5f;  // of the texture when empty and when full
    float secondsPerHorizontalCycle = 3;

    void SetPercShowing(float f) { percShowing = f; }
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<RawImage> myImage;
    Vec2 shown{1};  // share of the texture
};
