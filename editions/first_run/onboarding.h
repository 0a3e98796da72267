#pragma once
#include <string>

#include "editions/first_run/sign_in_step.h"
#include "editions/first_run/steps_controller.h"
#include "engine/core/component.h"

class QelSceneManager;

// Leads from the app's start to its home: it gives the newest configuration a moment to arrive, shows slides where the
// configuration asks for them, and opens the tutorial once.
class QelOnboardingManager : public Component {
public:
    static Ref<QelOnboardingManager> instance;
    static float randomAppWidePercentage;  // drawn once a run, for trials with a share of all learners
    static constexpr float maxTimeWaitingForRemote = 3;

    std::string mainSceneName, tutorialSceneName;
    Ref<QelStepsController> stepsController;
    Ref<RectTransform> iosLoginParent;
    int loginStep = 4, askForATTAtStep = 3;
    Ref<QelIOSLoginHandler> loginHandler;
    bool offersSignIn = true;  // off where the edition's home asks who is there

    void LoadInitialScene();
    void IOSLoginFinalized(bool success);
    SceneObject* GetLoginParent() const;  // the place that a scene has for the sign-in panel, else over its content
    void ResetEverything();  // for developers: the next start is a first one

    void OnCreate() override;
    void OnStart() override;

private:
    Routine Run();
    void GoStraight();
    Routine ShowSlides();
    void CheckIOSLoginStep();
    Routine AutoPassLoginStep();
    Routine WaitForStepToAskATT();
};

// Shows other slides, made for screens that lie, to a configured share of all learners.
class ChangeOnboardingToHorizontalABTest : public Component {
public:
    Ref<QelSceneManager> sceneManager;
    Ref<SceneObject> newLoadingScreen;
    Ref<QelOnboardingManager> onboardingManager;
    Ref<QelStepsController> newStepsController;

    void OnStart() override;

private:
    Routine WaitABeatAndAllowScreenTurning();
};

// Where the sign-in panel goes.
class RegisterSelfAsMainOnboardingCanvas : public Component {
public:
    using Place = RectTransform;
    bool isLoginParent = true;

    void OnStart() override;
};
