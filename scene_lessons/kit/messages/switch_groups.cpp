/*
 * Tokens count the switchers that hold them, and each switcher adds at most one to a token. In a
 * switcher, activated remembers the click and _activated whether it holds its tokens now; OnUpdate
 * brings the two together once the hover time has run out.
 */
#include "scene_lessons/kit/messages/switch_groups.h"

#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

REGISTER_COMPONENT(SwitcherToken, METHOD(ActivateToken), METHOD(DeactivateToken), METHOD(SetState), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Switcher, FIELD(activateList), FIELD(deltaTime), METHOD(SetActivation), METHOD(Reset), METHOD(SingleClick), OPEN_TO_CONTENT);

void SwitcherToken::ActivateToken() {
    ++count;
    object->SetActive(true);
}

void SwitcherToken::DeactivateToken() {
    count = std::max(count - 1, 0);
    if (count == 0) object->SetActive(false);
}

void Switcher::OnStart() { object->GetOrAdd<DragByCollider>(); }

// It lets go only of what it holds itself; a token that nobody holds is hidden in any case.
void Switcher::SetActivation(bool active) {
    const bool held = std::exchange(_activated, active);
    for (const auto& token : std::vector(activateList)) {
        // Holding twice would raise the count twice, and one release would then leave the token
        // visible.
        if (token && (active ? !held : held || token->count == 0)) token->SetState(active);
    }
}

void Switcher::Reset() {
    activated = false;
    SetActivation(false);
}

void Switcher::SingleClick() {
    activated = !activated;
    // While the pointer is on it the tokens stay shown; OnUpdate acts on the click later.
    if (tempActivate <= 0) SetActivation(activated);
}

void Switcher::OnUpdate() {
    const bool isHovered = tempActivate > 0;
    if (_activated && !activated && !isHovered) SetActivation(false);
    if (!_activated && isHovered) SetActivation(true);
    if (isHovered) tempActivate -= FrameTime();
}
