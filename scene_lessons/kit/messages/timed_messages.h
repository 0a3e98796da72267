#pragma once
#include <vector>

#include "scene_lessons/basics/delayed_message.h"
#include "scene_lessons/camera_input/pointer/mover.h"

// The same message to several objects.
class DelayedMessageMult : public DelayedMessage {
public:
    std::vector<Ref<SceneObject>> targets;

    void SendMessage(SceneObject* to) override;
};

// Messages by a timetable, which begins anew with each enabling.
class DelayedMessageArray : public Component {
public:
    struct MessageTime {
        std::string message;
        float time = 1;
        bool sent = false;
    };

    std::vector<MessageTime> messages;
    bool broadcast = false;
    float baseTime = 0;       // seconds before all of them
    Ref<SceneObject> target;  // none: its own object
    bool autoDestroy = true;  // one frame after the last message
    bool running = true;
    float speed = 1;          // of the timetable; 0 waits for ever

    bool CheckMessage(const std::string& message, float time, float currTime);

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    double startTime = 0;
};

// Tells others when it is switched on and off.
class SendMessageOnED : public Component {
public:
    std::vector<Ref<SceneObject>> targetObjects;
    std::string enableMessage;
    bool useEnableParameter = false;
    std::string enableParameter;
    std::string disableMessage;
    bool useDisableParameter = false;
    std::string disableParameter;

    void OnEnable() override;
    void OnDisable() override;
};

// Lets others work late in the frame, when what they follow has moved.
class LateUpdater : public Component {
public:
    std::vector<Ref<SceneObject>> objects;
    std::string updateMessage = "DoUpdate";

    void OnLateUpdate() override;
};

// Starts timers at each end of a mover.
class MoverEndMessageRelay : public Component {
public:
    std::vector<Ref<DelayedMessage>> messagers;

    void OnMoverEnd(Mover* sender);
    void OnStart() override;
};
