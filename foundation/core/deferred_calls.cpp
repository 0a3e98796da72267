/*
 * Runs a callback after a number of frames or timed waits, in a routine on a shared helper object
 * that is created when needed.
 */
#include "foundation/core/deferred_calls.h"

REGISTER_COMPONENT(CoroutineHelper);

Ref<CoroutineHelper> CoroutineHelper::_instance;

CoroutineHelper* CoroutineHelper::Instance() {
    // A doomed helper is replaced too, as a routine started on it would end with it.
    if (!_instance || _instance->IsDoomed()) _instance = SceneObject::Create("CoroutineHelper")->Add<CoroutineHelper>();
    return _instance;
}

void CoroutineHelper::CallMethodLater(int ciclesToWait, Callback<> callback, float cicleTime) {
    CoroutineHelper* host = Instance();
    host->StartRoutine(WaitAndCallMethod(ciclesToWait, std::move(callback), cicleTime));
}

Routine CoroutineHelper::WaitAndCallMethod(int ciclesToWait, Callback<> callback, float cicleTime) {
    for (int cycle = 0; cycle < ciclesToWait; ++cycle) {
        if (cicleTime > 0) {
            co_await Seconds(cicleTime);
        } else {
            co_await NextFrame();
        }
    }
    // Reached without a wait if the count is zero or less.
    callback();
}
