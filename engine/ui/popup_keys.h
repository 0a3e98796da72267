#pragma once
#include "engine/ui/button.h"

// Lets a popup be used by keyboard: the focus stays in it while it is there, and then goes back to where it was.
class PopupKeys : public Component, public IFocus, public ICancel {
public:
    using Place = RectTransform;

    Ref<Button> escape;      // that Escape presses; none where the popup takes that key itself
    Ref<SceneObject> first;  // where writing begins; touch screens would open their keyboard for it, so they wait for a press

    void OnEnable() override;
    void OnDisable() override;
    void OnCancel() override;
    void OnFocusGained(bool) override {}
    void OnFocusLost() override {}
    bool CanBeFocused() const override { return false; }  // only by a press on its ground, not with Tab

private:
    Routine BeginAtFirst();

    Ref<SceneObject> before;  // gets the focus back
};

// How often a popup has come or gone.
int PopupChanges();
