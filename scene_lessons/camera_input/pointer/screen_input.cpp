/*
 * Adds repeated gestures to the dispatcher. The gesture is registered as usual, and a relay counts
 * how often it happens and calls the function at the wanted number.
 */
#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(ScreenInput, ORDER(-100));  // before those who ask where the pointer is
REGISTER_COMPONENT(BlockScrIn, FIELD(blocking));

void ScreenInput::ClickRepeater::CheckExecution() {
    const float now = GameTime();
    amount = now - std::exchange(lastExecution, now) <= timeout ? amount + 1 : 1;
    if (amount == targetAmount) targetFunction();
}

auto ScreenInput::RegisterCustomEvent(Callback<> function, Collider* collider, const GestureBounds& bounds, int minRepeats,
                                      float timeout) -> Handler {
    const Handler handler = GestureDispatcher::RegisterCustomEvent(function, collider, bounds);
    if (minRepeats > 1) handler->SetRelay(std::make_shared<ClickRepeater>(timeout, minRepeats, function));
    return handler;
}

auto ScreenInput::DoubleClick(Callback<> function, Collider* collider, int button) -> Handler {
    const ScreenInput& self = *Instance();
    return RegisterCustomEvent(std::move(function), collider,
                               {.maxTime = self.shortClick, .maxDelta = self.minDrag, .targetButton = button}, 2);
}
