/*
 * Leads the first start from the settings over slides and sign-in to the tutorial or the main
 * scene. Run waits for the remote configuration and then either goes straight to a scene or shows
 * the slides, after which CheckIOSLoginStep decides about signing in. If the login panel opens,
 * the scene waits until IOSLoginFinalized is called. The paths meet in LoadInitialScene, while
 * questions about notifications and tracking run in routines beside them.
 */
#include "editions/first_run/onboarding.h"

#include "catalogue/bundles/bundle_manager.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "editions/library/profile.h"
#include "engine/math/random.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "foundation/core/configuration.h"
#include "foundation/core/server_day.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/scene_loader.h"

// The slides that may take the place of others come first.
REGISTER_COMPONENT(ChangeOnboardingToHorizontalABTest, ORDER(-10), FIELD(sceneManager), FIELD(newLoadingScreen),
                   FIELD(onboardingManager), FIELD(newStepsController));
REGISTER_COMPONENT(QelOnboardingManager, FIELD(mainSceneName), FIELD(tutorialSceneName), FIELD(stepsController), FIELD(loginStep),
                   FIELD(askForATTAtStep), METHOD(LoadInitialScene), METHOD(ResetEverything));
REGISTER_COMPONENT(RegisterSelfAsMainOnboardingCanvas, FIELD(isLoginParent));

static constexpr const char* kTutorialShown = "InitialTutorialShown";

Ref<QelOnboardingManager> QelOnboardingManager::instance;
float QelOnboardingManager::randomAppWidePercentage = 0;

void QelOnboardingManager::OnCreate() {
    // The first manager is kept across scenes, so a second one that comes with a later scene
    // removes its whole object.
    if (instance) return object->Destroy();
    // Drawn once when the manager takes its place and shared through the static, so that whoever
    // compares with it gets the same draw.
    randomAppWidePercentage = RandomFloat();
    instance = this;
    loginHandler = object->GetBelowWithInactive<QelIOSLoginHandler>();
    object->KeepAcrossScenes();
}

void QelOnboardingManager::OnStart() { StartRoutine(Run()); }

Routine QelOnboardingManager::Run() {
    // The wait ends with the remote settings or when the time is up; then the settings at hand are
    // used.
    for (float waited = 0; waited < maxTimeWaitingForRemote && !ConfigurationHandler::hasRemote; waited += FrameTime()) {
        co_await NextFrame();
    }
    if (ConfigurationHandler::GetPropertyBool("showOnboardingSteps")) {
        co_await ShowSlides();
    } else {
        GoStraight();
    }
}

void QelOnboardingManager::GoStraight() {
    const bool notify = ConfigurationHandler::GetPropertyBool("requestNotificationFromUser");
    const bool track = ConfigurationHandler::GetPropertyBool("requestATTFromUser");
    // The handler begins to wait before the load starts, so it can't miss the arrival. It waits
    // for the main scene even when the tutorial comes first.
    if ((notify || track) && loginHandler) loginHandler->WaitForSceneThenAskATT(mainSceneName, notify, track);
    LoadInitialScene();
}

Routine QelOnboardingManager::ShowSlides() {
    // The slides hold the routine while the step is 0 or 1, and step 2 lets it go on. The
    // reference is tested again in each frame because the slides may go away meanwhile. Without
    // slides the sign-in is next at once.
    if (stepsController) {
        stepsController->object->SetActive(true);
        while (stepsController && stepsController->currStep <= 1) co_await NextFrame();
    }
    CheckIOSLoginStep();
}

void QelOnboardingManager::CheckIOSLoginStep() {
    if (offersSignIn && loginHandler && ConfigurationHandler::GetPropertyBool("showIOSLoginPanel")) {
        if (loginHandler->GetIOSLoginData()) {
            // Data from an earlier sign-in is treated as if the learner had just finished.
            IOSLoginFinalized(false);
        } else {
            loginHandler->ShowLoginPanel(ConfigurationHandler::GetPropertyBool("isIOSLoginOptional"));
        }
    } else {
        if (stepsController) stepsController->Next();
        LoadInitialScene();
    }
    // This starts in each of the cases above, so the questions don't depend on the sign-in being
    // finished.
    StartRoutine(WaitForStepToAskATT());
}

SceneObject* QelOnboardingManager::GetLoginParent() const {
    // Without a registered canvas the login goes into the general content object.
    return iosLoginParent ? iosLoginParent->object : QelMCManager::ContentObject();
}

void QelOnboardingManager::IOSLoginFinalized(bool) {
    // The slides may not have reached the login step yet. A routine waits for that and passes it,
    // while the scene already starts loading below.
    if (stepsController) StartRoutine(AutoPassLoginStep());
    LoadInitialScene();
}

Routine QelOnboardingManager::AutoPassLoginStep() {
    while (stepsController && stepsController->currStep != loginStep) co_await NextFrame();
    if (stepsController) stepsController->Next();
}

Routine QelOnboardingManager::WaitForStepToAskATT() {
    if (stepsController) {
        while (stepsController && stepsController->currStep < askForATTAtStep) co_await NextFrame();
        co_await Seconds(0.5f);
    }
    if (!loginHandler) co_return;
    // Tracking is asked for now, during the slides, and notifications once the main scene is
    // there. Without slides GoStraight puts both off until then.
    loginHandler->RequestNotificationAndATT(false, ConfigurationHandler::GetPropertyBool("requestATTFromUser"));
    loginHandler->WaitForSceneThenAskATT(mainSceneName, ConfigurationHandler::GetPropertyBool("requestNotificationFromUser"), false);
}

void QelOnboardingManager::LoadInitialScene() {
    std::string scene = mainSceneName;
    if (!GetIntPreference(kTutorialShown) && ConfigurationHandler::GetPropertyBool("ShowTutorial")) {
        // The mark is saved before the tutorial loads, so it counts as shown even if the app is
        // closed during it. Later calls go to the main scene.
        SetPreference(kTutorialShown, 1);
        SavePreferences();
        scene = tutorialSceneName;
    }
    // The loader on the manager's own object comes first, and the shared one stands in for it.
    auto* loader = Get<QelSceneManager>();
    if (!loader) loader = QelSceneManager::instance;
    if (!loader) return LogError("QelOnboardingManager: there is no scene loader");
    if (scene.empty()) {
        // Without a name the scene with index 1 is loaded.
        loader->LoadScene(1);
    } else {
        loader->LoadScene(scene);
    }
}

// Clears what is stored on the device and loads no scene itself. With the tutorial mark gone, the
// next LoadInitialScene shows the tutorial again if the settings ask for it.
void QelOnboardingManager::ResetEverything() {
    LogInfo("Deleting IOS login info");
    QelIOSLoginHandler::DeleteIOSLoginFile();
    DeleteFile(PersistentFolder() + "/Login/IdentityLoginToken.txt");
    NuveltaUserAccessManager::RemoveLogin();
    LogInfo("Deleting local bundle files");
    QelMCBundleManager::ClearAllLocalBundles();
    LogInfo("Deleting local files of remote assets");
    RemoteObjectsManager::ClearAllLocalBundles();
    LogInfo("Deleting shown tutorial counts");
    DeletePreference(kTutorialShown);
    LogInfo("Deleting local configuration file");
    ConfigurationHandler::DeleteRemoteConfigFile();
    LogInfo("Clearing day index");
    UpdateDayWithServer::ClearDayIndex();
    // Saved at the end, so that the deleted tutorial mark is covered.
    SavePreferences();
}

// ---- around it ----

void ChangeOnboardingToHorizontalABTest::OnStart() {
    const float probability = ConfigurationHandler::GetPropertyFloat("horizontalStepsProbability");
    // With a probability of 0.3 a draw of 0.2 gets the horizontal slides, while 0.3 and above keep
    // the others. A probability of 0 changes nothing for draws from 0 upwards.
    if (probability <= QelOnboardingManager::randomAppWidePercentage) return;
    if (sceneManager && newLoadingScreen) sceneManager->loadingScreen = newLoadingScreen;
    // This has to come before the manager's ShowSlides reads the controller; later the former
    // slides would already be on the screen.
    if (onboardingManager && newStepsController) onboardingManager->stepsController = newStepsController;
    SetOrientation(ScreenOrientation::LandscapeRight);
    StartRoutine(WaitABeatAndAllowScreenTurning());
}

// The landscape direction is set first and let go a second later, which gives the screen time to
// turn before the device's own position counts again.
Routine ChangeOnboardingToHorizontalABTest::WaitABeatAndAllowScreenTurning() {
    co_await Seconds(1);
    SetOrientation({});
}

void RegisterSelfAsMainOnboardingCanvas::OnStart() {
    // The manager has to exist already, and the login panel has to be asked for later than this,
    // or it lands in the content object.
    if (isLoginParent && QelOnboardingManager::instance) {
        QelOnboardingManager::instance->iosLoginParent = static_cast<RectTransform*>(transform);
    }
}
