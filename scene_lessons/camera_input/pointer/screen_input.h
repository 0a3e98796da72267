#pragma once
#include "scene_lessons/camera_input/pointer/gesture_dispatcher.h"

// The gestures of scene lessons:
//   clickHandler = ScreenInput::ShortClick({this, &Lamp::SwitchOn}, Get<Collider>());
class ScreenInput : public GestureDispatcher<ScreenInput> {
public:
    static constexpr const char* kObjectName = "ScreenInputManager";
    using ExecutorRelay = GestureRelay;

    // Calls at the last of several gestures that follow each other quickly.
    class ClickRepeater : public ExecutorRelay {
    public:
        ClickRepeater(float timeout, int repeats, Callback<> targetFunction)
            : timeout(timeout), targetAmount(repeats), targetFunction(std::move(targetFunction)) {}
        void CheckExecution() override;

    private:
        float timeout;
        int targetAmount, amount = 0;
        float lastExecution = 0;
        Callback<> targetFunction;
    };

    static Handler DoubleClick(Callback<> function, Collider* collider = nullptr, int button = 0);
    static Handler RegisterCustomEvent(Callback<> function, Collider* collider, const GestureBounds& bounds, int minRepeats = 1,
                                       float timeout = 0.4f);
};

// No gestures while it is there.
class BlockScrIn : public Component {
public:
    bool blocking = true;

    void OnUpdate() override {
        if (blocking) ScreenInput::BlockInput();
    }
};
