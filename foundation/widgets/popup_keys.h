#pragma once
#include "engine/ui/button.h"

// Lets a popup be used by keyboard: it has the focus while it is there, and Escape presses one of its buttons.
class PopupKeys : public Component, public IFocus, public ICancel {
public:
    using Place = RectTransform;

    Ref<Button> escape;

    void OnEnable() override;
    void OnDisable() override;
    void OnCancel() override;
    void OnFocusGained(bool) override {}
    void OnFocusLost() override {}
    bool CanBeFocused() const override { return false; }  // only by a press on its ground, not with Tab

private:
    Ref<SceneObject> before;  // gets the focus back
};
