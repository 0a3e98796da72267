/*
 * Measures a delay on the game clock and sends one message each time it is armed. Enabling or
 * Reset stores the start time; every update compares the clock with it, sends when due, and then
 * destroys or disarms the component.
 */
#include "scene_lessons/basics/delayed_message.h"

REGISTER_COMPONENT(DelayedMessage, METHOD_NAME(message), FIELD(parameter), FIELD(useParameter), FIELD(time), FIELD(broadcast),
                   FIELD(autoDestroy), FIELD(running), FIELD(autoRun), FIELD(target), METHOD(Reset), METHOD(Atualizar), METHOD(Stop),
                   OPEN_TO_CONTENT);

void DelayedMessage::OnEnable() {
    if (tempLock) return;
    // OnDisable clears running, so switching the object off and on removes such a sender instead
    // of arming it again.
    if (!running && autoDestroy) return Destroy();
    startTime = TheClock().time;
    running = autoRun;
    // At the first enabling OnStart hasn't filled in a missing target yet, and SendTo drops the
    // message then.
    if (running && time < 0) SendWhenDue();
}

void DelayedMessage::OnStart() {
    if (!target) target = object;
}

void DelayedMessage::OnUpdate() {
    tempLock = false;
    SendWhenDue();
}

void DelayedMessage::SendWhenDue() {
    if (!running || TheClock().time - startTime < time) return;
    SendMessage(target);
    if (autoDestroy) Destroy();
    running = false;
}

void DelayedMessage::SendMessage(SceneObject* to) { SendTo(to); }

void DelayedMessage::SendTo(SceneObject* receiver) {
    if (!receiver) return;
    const std::string name = message, text = parameter;  // the receiver may change them
    const Argument argument = useParameter ? Argument(text) : Argument();
    if (broadcast) {
        receiver->Broadcast(name, argument);
    } else {
        receiver->SendMessage(name, argument);
    }
}

void DelayedMessage::Reset() {
    startTime = TheClock().time;
    running = true;
    tempLock = false;
}

void DelayedMessage::Stop() {
    // Clearing running silences the present wait; tempLock makes OnEnable return early until an
    // update clears it.
    running = false;
    tempLock = true;
}
