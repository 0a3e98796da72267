#pragma once
#include <string>

#include "engine/ui/label.h"

// Texts over the screen that any code can write, for those who look for a fault. One for the whole run.
class HUDDebugger : public Component {
public:
    int numberOfTouches = 0;
    std::string firstTouchPhase = "Not Pressed";
    Vec3 firstTouchPosition{0};
    std::string currentMessage;

    inline static std::string onPressDownMessage, onPressUpMessage, onMoveMessage, genericMessage1, genericMessage2;
    std::string defaultOnPressDownMessage, defaultOnPressUpMessage, defaultMoveMessage, defaultGenericMessage1, defaultGenericMessage2;

    void OnStart() override;
    void OnLateUpdate() override;

private:
    Ref<Label> upper, lower;
};

// Saves numbered pictures of the screen into the app's folder.
class CaptureScreenshotOnEditor : public Component {
public:
    int startCount = 0;  // the next one's number

    void Capture();
    void OnStart() override { object->KeepAcrossScenes(); }

private:
    Routine Save(std::string path);
};

// Stand for a virtual-reality mode in scenes that name them. The app has no such mode.
class QelVRCamera : public Component {};
class QelVRCanvasFollowUser : public Component {};
class QelVRTeleportationHandler : public Component {};

class QelVRViewpoint : public Component {
public:
    Ref<SceneObject> vrIdealPos;
    float idealYGround = 1;
    Ref<SceneObject> ground;

    void CreateDefaultVRView();
    void TeleportVR() {}
};
