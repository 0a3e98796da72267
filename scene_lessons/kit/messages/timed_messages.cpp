/*
 * Sends messages at set moments: after delays, on enabling and disabling, late in each frame, or
 * when a mover reaches an end. The timetable measures from its last enabling, marks each entry as
 * it goes out, and finishes in an update that finds none left. Receivers may change the lists
 * while they are being told, so the loops that send work on copies or check their index again.
 */
#include "scene_lessons/kit/messages/timed_messages.h"

#include "engine/core/world.h"

REGISTER_COMPONENT(DelayedMessageMult, BASE(DelayedMessage), FIELD(targets), OPEN_TO_CONTENT);
REGISTER_RECORD(DelayedMessageArray::MessageTime, METHOD_NAME(message), FIELD(time), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DelayedMessageArray, FIELD(messages), FIELD(broadcast), FIELD(baseTime), FIELD(target), FIELD(autoDestroy), FIELD(speed),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(SendMessageOnED, FIELD(targetObjects), METHOD_NAME(enableMessage), FIELD(useEnableParameter), FIELD(enableParameter),
                   METHOD_NAME(disableMessage), FIELD(useDisableParameter), FIELD(disableParameter), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LateUpdater, FIELD(objects), METHOD_NAME(updateMessage), ORDER(100), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MoverEndMessageRelay, FIELD(messagers), METHOD(OnMoverEnd), METHOD(OnStart), OPEN_TO_CONTENT);

static void Tell(const std::vector<Ref<SceneObject>>& objects, const std::string& message, const Argument& argument = {}) {
    for (const auto& object : std::vector(objects)) {
        if (object) object->SendMessage(message, argument);
    }
}

void DelayedMessageMult::SendMessage(SceneObject* to) {
    LogInfo(">> ", message);
    for (const auto& each : std::vector(targets)) {
        if (!each) continue;
        LogInfo("Send ", each->Name(), ":", each->Parent() ? each->Parent()->Name() : "");
        SendTo(each);
    }
    // The receiver that was passed in gets the message too, unless it is the component's own
    // object.
    if (to != object) SendTo(to);
}

// ---- a timetable ----

void DelayedMessageArray::OnEnable() {
    startTime = TheClock().time;
    running = true;
    for (MessageTime& entry : messages) entry.sent = false;
}

void DelayedMessageArray::OnStart() {
    if (!target) target = object;
}

void DelayedMessageArray::OnUpdate() {
    if (!running) return;
    const float elapsed = float(TheClock().time - startTime);
    bool isOver = true;
    for (size_t i = 0; i < messages.size(); ++i) {  // a receiver may change the list
        if (messages[i].sent) continue;
        // Set even when this very entry goes out now, so the end always waits for a further
        // update.
        isOver = false;
        messages[i].sent = true;  // also when its receiver leads back here
        // A copy, because a receiver that changes the list would leave a reference dangling.
        const MessageTime entry = messages[i];
        // An entry that isn't due gets its mark back. The index is checked again, as the list may
        // have become shorter.
        if (!CheckMessage(entry.message, entry.time, elapsed) && i < messages.size()) messages[i].sent = false;
    }
    if (!isOver) return;
    running = false;
    if (autoDestroy) Destroy();
}

bool DelayedMessageArray::CheckMessage(const std::string& message, float time, float currTime) {
    // An entry with time 0.5 at speed 2 and baseTime 1 is due at 1.25 seconds. Speed 0 has to be
    // caught before the division.
    if (speed == 0 || currTime < time / speed + baseTime) return false;
    if (target) broadcast ? target->Broadcast(message) : target->SendMessage(message);
    return true;
}

// ---- moments ----

void SendMessageOnED::OnEnable() {
    // The flag tells an empty parameter from none at all.
    Tell(targetObjects, enableMessage, useEnableParameter ? Argument(enableParameter) : Argument());
}

void SendMessageOnED::OnDisable() {
    // The targets may be going away with the scene.
    if (IsSceneUnloading()) return;
    Tell(targetObjects, disableMessage, useDisableParameter ? Argument(disableParameter) : Argument());
}

void LateUpdater::OnLateUpdate() { Tell(objects, updateMessage); }

void MoverEndMessageRelay::OnStart() {
    if (messagers.empty()) return Destroy();
    for (const auto& each : messagers) {
        // The timers must not run by themselves from the start; each end of the mover sets them
        // going anew.
        if (each) each->Stop();
    }
}

void MoverEndMessageRelay::OnMoverEnd(Mover*) {
    for (const auto& each : messagers) {
        if (each) each->Reset();
    }
}
