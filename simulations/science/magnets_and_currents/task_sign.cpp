/*
 * Asks the toys in each frame until enough of them have succeeded, then shows the sign and stops
 * asking until Reset hides it.
 */
#include "simulations/science/magnets_and_currents/task_sign.h"

#include <algorithm>

REGISTER_COMPONENT(TaskSign, FIELD(toys), FIELD(needsAll), FIELD(sign), METHOD(Reset), OPEN_TO_CONTENT);

void TaskSign::Reset() {
    if (sign) sign->SetActive(false);
}

void TaskSign::OnUpdate() {
    if (!sign || sign->IsActiveSelf() || toys.empty()) return;
    const auto succeeded = [](const Ref<Component>& toy) {
        // An empty reference or another kind of component counts as not succeeded.
        const IToy* its = toy ? toy->As<IToy>() : nullptr;
        return its && its->HasSucceeded();
    };
    if (needsAll ? std::ranges::all_of(toys, succeeded) : std::ranges::any_of(toys, succeeded)) sign->SetActive(true);
}
