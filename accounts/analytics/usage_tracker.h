#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/value_type.h"

// One step that was shown, and one use of a tool.
struct ActionHistory {
    int64_t userId = 0;
    std::string application, path;  // "Scene/Step"
    int64_t useTime = 0;            // milliseconds
    std::string date, navigationTrail, track;
};
struct ToolHistory {
    int64_t userId = 0;
    std::string application, path;
    int64_t useTime = 0;
    int quantityUsed = 0;
    std::string lastUsed, tool;
};

// Times the steps of scene lessons and counts their tools. Nothing of it leaves the device: the records are kept only for
// whoever sets isSendToServer, and events are written to the log only while their logger is debugged.
class AnalyticsManager : public Component {
public:
    enum StepSelectType { DirectClick, Navigation, Other };
    enum ToolType { FreeAnnotation, TextAnnotation, SaveScene, LoadScene };

    std::string currentScene, currentSceneName;
    std::string stepInUse, stepInUseName;
    float stepUseTimer = 0;  // seconds of game time
    StepSelectType currSelectionType = DirectClick;
    std::string initialDate;  // of the step, to the hour
    bool isSendToServer = false;
    std::vector<ActionHistory> actionHistoryTemp;
    std::vector<ToolHistory> toolHistoryTemp;

    static AnalyticsManager* Instance();  // made on first use, kept across scenes
    static void OnSelectScene(const std::string& scene);
    static void OnSelectStep(const std::string& stepID, StepSelectType select);
    static void OnUseTool(ToolType tool);
    void UpdateInfo();  // forgets the records

    void OnUpdate() override;
    void OnDisable() override { CloseStep(); }

private:
    std::string CurrentPath() const { return currentScene + "/" + stepInUse; }
    void CloseStep();
};
ENUM_NAMES(AnalyticsManager::StepSelectType, DirectClick, Navigation, Other)
ENUM_NAMES(AnalyticsManager::ToolType, FreeAnnotation, TextAnnotation, SaveScene, LoadScene)

// Events of the scene lessons, for the log.
class ZorGoogleAnalyticsHandler : public Component {
public:
    static bool debugMode;

    static ZorGoogleAnalyticsHandler* Instance();  // made on first use, kept across scenes
    static bool HasInstance();
    static void RegisterEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value);
    static void RegisterSceneLoad(const std::string& sceneName);
};
