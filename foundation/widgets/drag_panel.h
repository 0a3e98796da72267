#pragma once
#include <vector>

#include "engine/ui/button.h"

// A grip that moves a panel with the pointer, inside the panel's parent. A button on the grip still takes taps.
// `messageTargets` hear "OnDragStart" at the first movement and "OnDragEnd" a frame after the release.
class DragPanel : public Component, public IPointerDown, public IPointerUp, public IPotentialDrag, public IDrag, public IEndDrag {
public:
    using Place = RectTransform;

    Ref<RectTransform> panelRectTransform;  // none: the grip's parent
    Ref<RectTransform> panelLimits;         // what has to stay inside; none: the whole panel
    std::vector<Ref<SceneObject>> messageTargets;

    void OnStart() override;
    void OnDisable() override;
    void OnPointerDown(PointerEvent& event) override { Grasp(event); }
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { Release(); }
    void OnEndDrag(PointerEvent&) override { Release(); }

private:
    void Grasp(const PointerEvent& event);
    void Release();
    Routine FinishLater();
    void Finish();
    void Tell(const MethodName& message);
    Rect Limits() const;
    void ClampToWindow();

    Ref<RectTransform> parentRectTransform;
    Ref<Button> myButton;
    Vec2 originalLocalPointerPosition{0};
    Vec3 originalPanelLocalPosition{0};
    float dragDelta = 0;  // pixels since the press
    bool dragging = false;
    bool hasToTellEnd = false, hasToFreeButton = false;
};

// Switches a button off while something is dragged.
class OnDragDeactivateButton : public Component {
public:
    Ref<Button> targetButton;

    void OnDragStart() { Switch(false); }
    void OnDragEnd() { Switch(true); }

private:
    void Switch(bool on);
};
