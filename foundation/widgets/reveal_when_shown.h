#pragma once
#include "engine/ui/rect_transform.h"

// Scrolls to what appears in a list, so that whoever opened it sees it.
class RevealWhenShown : public Component {
public:
    using Place = RectTransform;

    void Reveal() { StartRoutine(RevealOnceItHasItsPlace()); }
    void OnEnable() override { Reveal(); }
    void OnDisable() override { StopRoutines(); }

private:
    Routine RevealOnceItHasItsPlace();
};
