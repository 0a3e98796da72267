/*
 * Measures how long a lesson step stays open and notes the tools used, as records in memory and as
 * events for a log. Selecting a step closes the one before it; closing turns the collected frame
 * time into a record and perhaps an event, then clears the step. Records need isSendToServer, and
 * event lines need debugMode. Both components can be created on demand, but the tracker asks
 * HasInstance before step events so that it doesn't create the logger itself.
 */
#include "accounts/analytics/usage_tracker.h"

#include <cmath>
#include <ctime>

#include "foundation/core/app_identity.h"
#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(AnalyticsManager);
REGISTER_COMPONENT(ZorGoogleAnalyticsHandler);

static constexpr float kGlance = 3;  // seconds; a step that was shown no longer than this wasn't read

template <class Enum>
static std::string NameOf(Enum value) {
    // The null pointer is there for its type, which selects the EnumNames overload of this enum.
    return EnumName(EnumNames(static_cast<const Enum*>(nullptr)), value);
}

template <class T>
static T* MadeOnFirstUse(Ref<T>& instance, const char* name) {
    // An empty reference leads to a new object, kept across scenes so that its state outlasts a
    // scene change.
    if (!instance) {
        SceneObject* object = SceneObject::Create(name);
        object->KeepAcrossScenes();
        instance = object->Add<T>();
    }
    return instance;
}

static Ref<AnalyticsManager> tracker;
AnalyticsManager* AnalyticsManager::Instance() { return MadeOnFirstUse(tracker, "AnalyticsManager"); }

// "2024-03-05T14:00:00.000"
static std::string CurrentHour() {
    const std::time_t now = std::time(nullptr);
    std::tm date{};
    localtime_r(&now, &date);
    char text[32];
    // Minutes and seconds are literal zeros, so 14:07 local time becomes 14:00. The second
    // argument is the length strftime returns.
    return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:00:00.000", &date)};
}

void AnalyticsManager::OnSelectScene(const std::string& scene) {
    AnalyticsManager* manager = Instance();
    manager->currentScene = scene;
    // Asks first whether a translation exists; without one the scene's own identifier serves as
    // its name.
    const bool hasName = LanguageManager::CheckMessage("SceneNames", scene, "Translation") == LanguageManager::tokenFound;
    manager->currentSceneName = hasName ? LanguageManager::GetMessage("SceneNames", scene, "Translation") : scene;
    ZorGoogleAnalyticsHandler::RegisterSceneLoad(scene);
}

void AnalyticsManager::OnSelectStep(const std::string& stepID, StepSelectType select) {
    AnalyticsManager* manager = Instance();
    // Has to come first: it reports the old step from the fields that are overwritten below, and
    // it also clears them and the timer.
    manager->CloseStep();
    manager->currSelectionType = select;
    manager->stepInUse = stepID;
    manager->initialDate = CurrentHour();
    // Only events show the name; a scene without texts of its own would put an error into every learner's log.
    if (!ZorGoogleAnalyticsHandler::HasInstance()) return;
    manager->stepInUseName = LanguageManager::GetMessage("TrackNames" + manager->currentScene, stepID, "Translation");
}

void AnalyticsManager::OnUpdate() {
    if (!stepInUse.empty()) stepUseTimer += FrameTime();
}

void AnalyticsManager::CloseStep() {
    if (stepInUse.empty()) return;
    // Rounded to whole seconds: 2.6 becomes 3, and the record then holds 3000 milliseconds.
    const int64_t seconds = std::lround(stepUseTimer);
    if (isSendToServer) {
        actionHistoryTemp.push_back({.application = GlobalSettings::appName(),
                                     .path = CurrentPath(),
                                     .useTime = seconds * 1000,
                                     .date = initialDate,
                                     .navigationTrail = NameOf(currSelectionType)});
    }
    // Tests the unrounded time, so 3.2 seconds give an event with the value 3, while exactly 3
    // give none. The record above is kept however short the step was.
    if (stepUseTimer > kGlance && ZorGoogleAnalyticsHandler::HasInstance()) {
        ZorGoogleAnalyticsHandler::RegisterEvent("StepView", stepInUse, currentSceneName + ": " + stepInUseName, seconds);
    }
    // An empty stepInUse marks that no step is open. It stops the timer and makes a second close,
    // as from OnDisable, do nothing.
    stepInUse = stepInUseName = initialDate = "";
    stepUseTimer = 0;
}

void AnalyticsManager::OnUseTool(ToolType tool) {
    AnalyticsManager* manager = Instance();
    const std::string name = NameOf(tool);
    if (manager->isSendToServer) {
        manager->toolHistoryTemp.push_back({.application = GlobalSettings::appName(),
                                            .path = manager->CurrentPath(),
                                            .quantityUsed = 1,
                                            .lastUsed = manager->initialDate,
                                            .tool = name});
    }
    // The value is game time cut to whole seconds, 12.9 giving 12, and not a count of uses.
    ZorGoogleAnalyticsHandler::RegisterEvent("ToolUse", manager->CurrentPath(), name, int64_t(GameTime()));
}

void AnalyticsManager::UpdateInfo() {
    actionHistoryTemp.clear();
    toolHistoryTemp.clear();
}

// ---- events ----

bool ZorGoogleAnalyticsHandler::debugMode = false;
static Ref<ZorGoogleAnalyticsHandler> logger;
ZorGoogleAnalyticsHandler* ZorGoogleAnalyticsHandler::Instance() { return MadeOnFirstUse(logger, "ZorGoogleAnalyticsHandler"); }
bool ZorGoogleAnalyticsHandler::HasInstance() { return logger; }

void ZorGoogleAnalyticsHandler::RegisterEvent(const std::string& category, const std::string& action, const std::string& label,
                                              int64_t value) {
    // Works without an instance, since the switch is static; with debugMode off the event is
    // dropped.
    if (debugMode) LogInfo("Logged event ", category, " | ", action, " | ", label, " | ", value);
}

void ZorGoogleAnalyticsHandler::RegisterSceneLoad(const std::string& sceneName) {
    if (debugMode) LogInfo("Logged screen ", sceneName);
}
