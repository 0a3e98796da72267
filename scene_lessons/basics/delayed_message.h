#pragma once
#include <string>

#include "engine/core/component.h"

// Sends a message some time after it is switched on. Code adds one to an object that shall react later.
class DelayedMessage : public Component {
public:
    std::string message;
    std::string parameter;  // goes along as a text
    bool useParameter = false;
    float time = 1;         // seconds of game time; below 0: within the enabling
    bool broadcast = false;    // also to what is below the target
    bool autoDestroy = true;   // once sent, or when switched on again without being armed
    bool running = true;       // armed
    bool autoRun = true;       // armed by being switched on
    Ref<SceneObject> target;   // none: its own object

    virtual void SendMessage(SceneObject* to);  // now, whatever the timer says

    void Reset();  // arms it anew
    void Atualizar() { Reset(); }
    void Stop();   // and the next enabling in this frame doesn't arm it

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { running = false; }

protected:
    void SendTo(SceneObject* receiver);

private:
    void SendWhenDue();

    double startTime = 0;
    bool tempLock = false;
};
