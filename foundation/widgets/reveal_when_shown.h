#pragma once
#include "engine/ui/rect_transform.h"

// Scrolls the list around it to what has just got another place or size.
Routine RevealInList(Ref<RectTransform> target);

// Scrolls to what appears in a list, so that whoever opened it sees it.
class RevealWhenShown : public Component {
public:
    using Place = RectTransform;

    void Reveal() { StartRoutine(RevealInList(static_cast<RectTransform*>(transform))); }
    void OnEnable() override { Reveal(); }
    void OnDisable() override { StopRoutines(); }
};
