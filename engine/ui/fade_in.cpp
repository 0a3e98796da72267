/*
 * Fades its object in with a routine at each enabling, on real time; disabling it midway leaves
 * the alpha at 1.
 */
#include "engine/ui/fade_in.h"

#include "engine/ui/canvas.h"

REGISTER_COMPONENT(FadeIn, FIELD(seconds), OPEN_TO_CONTENT);

void FadeIn::OnEnable() { StartRoutine(Appear()); }

void FadeIn::OnDisable() {
    StopRoutines();
    if (auto* group = Get<CanvasGroup>()) group->SetAlpha(1);
}

Routine FadeIn::Appear() {
    Ref<CanvasGroup> group = object->GetOrAdd<CanvasGroup>();
    const double start = TheClock().realTime;
    for (float share = 0; share < 1 && group; share = float(TheClock().realTime - start) / seconds) {
        // Quick at first, then slower: at half the time the alpha is already 0.75.
        group->SetAlpha(1 - (1 - share) * (1 - share));
        co_await NextFrame();
    }
    if (group) group->SetAlpha(1);
}
