#pragma once
#include <functional>
#include <string>
#include <vector>

#include "lesson_player/core/contracts.h"

// What a lesson asks of its 3D side, which lesson_scene builds on top of the player. Without it a lesson is
// just texts and pictures, and everything answers neutrally.
class LessonScene {
public:
    virtual ~LessonScene() = default;
    static LessonScene& Get();
    static void Set(LessonScene* scene);  // lesson_scene's own; none: the neutral one

    virtual void Initialize() {}
    virtual void ShowNewStep(const std::vector<IQelMCObjectSetup*>&) {}
    virtual float GetLoadingProgress() { return 1; }
    virtual void ResetEnvironmentToDefault() {}
    virtual void SetCameraHandlerToExternal(bool) {}

    // The learner's drawing over the screen; `done` is called when it closes. False where there is none.
    virtual bool HasDrawing() { return false; }
    virtual bool OpenDrawing(const std::string& /*stepContext*/, Callback<> /*done*/) { return false; }
};
