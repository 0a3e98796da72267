/*
 * Switches a camera target between prepared sets of limits, position, centre and collider. By
 * index, by title or by the S key, a request ends in ApplyCamConfig, which copies one set into the
 * MCTGDefault and has it set itself up anew. currentConfigIndex remembers the set in use and is
 * where toggling goes on from.
 */
#include "scene_lessons/camera_input/rig/target_configurations.h"

#include <algorithm>

#include "engine/platform/input.h"
#include "engine/ui/events.h"

REGISTER_RECORD(MCTToggleConfig::CamConfig, FIELD(title), FIELD(minDist), FIELD(maxDist), FIELD(minY), FIELD(maxY), FIELD(minX),
                FIELD(maxX), FIELD(cameraPosition), FIELD(center), FIELD(targetCollider), FIELD(parentSelectable));
REGISTER_COMPONENT(MCTToggleConfig, FIELD(camConfigs), FIELD(currentConfigIndex), FIELD(mctgDefault), METHOD(ApplyCamConfig),
                   METHOD(ApplyCamConfigWithTitle), METHOD(ToggleCamConfig), OPEN_TO_CONTENT);

void MCTToggleConfig::OnStart() {
    if (!mctgDefault) {
        mctgDefault = Get<MCTGDefault>();
        if (mctgDefault) {
            LogWarning("Warning: MCTGDefault not set, setting automatically. [obj:", object->Name(), "]");
        } else {
            LogError("Error: MCTGDefault cannot be null in MCToggleConfig. [obj:", object->Name(), "]");
        }
    }
    // A negative index leaves the target with its own values until a set is asked for.
    if (currentConfigIndex >= 0) ApplyCamConfig(currentConfigIndex);
}

void MCTToggleConfig::ApplyCamConfig(int index) {
    // A bad index or a lacking target changes nothing, not even currentConfigIndex.
    if (!mctgDefault || index < 0 || index >= int(camConfigs.size())) return;
    currentConfigIndex = index;
    const CamConfig& config = camConfigs[index];
    MCTGDefault& target = *mctgDefault;
    target.minDist = config.minDist;
    target.maxDist = config.maxDist;
    target.minY = config.minY;
    target.maxY = config.maxY;
    target.minX = config.minX;
    target.maxX = config.maxX;
    target.cameraPosition = config.cameraPosition;
    target.center = config.center;
    target.targetCollider = config.targetCollider;
    target.parentSelectable = config.parentSelectable;
    // Comes last, so that it sees the complete new set and no mixture with the old one.
    target.Setup();
}

void MCTToggleConfig::ApplyCamConfigWithTitle(std::string title) {
    // If a title occurs twice, the first one counts. An unknown title is logged and the current
    // set stays.
    const auto found = std::ranges::find(camConfigs, title, &CamConfig::title);
    if (found != camConfigs.end()) return ApplyCamConfig(int(found - camConfigs.begin()));
    LogError("Error: There is no camConfig with title '", title, "'. [obj:", object->Name(), "]");
}

void MCTToggleConfig::ToggleCamConfig() {
    // With three sets, 2 leads to 3 % 3 = 0, and the -1 of no choice yet leads to 0 as well.
    if (!camConfigs.empty()) ApplyCamConfig((currentConfigIndex + 1) % int(camConfigs.size()));
}

void MCTToggleConfig::OnUpdate() {
    // An S typed into a text field must not change the camera.
    if (Input().keyboard.Pressed(Key::S) && !IsTypingText()) ToggleCamConfig();
}
