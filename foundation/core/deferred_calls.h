#pragma once
#include "engine/core/component.h"

// Calls something a few frames or timed cycles later, and lends its object to routines of others.
// It ends with its scene, and with it all that waits here.
class CoroutineHelper : public Component {
public:
    static CoroutineHelper* Instance();  // made on first use, and again after its scene has gone

    // With no cycles to wait the call comes at once. A cycle time of 0 is one frame.
    static void CallMethodLater(int ciclesToWait, Callback<> callback, float cicleTime = 0);

private:
    static Routine WaitAndCallMethod(int ciclesToWait, Callback<> callback, float cicleTime);
    static Ref<CoroutineHelper> _instance;
};
