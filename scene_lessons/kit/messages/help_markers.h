#pragma once
#include <vector>

#include "engine/core/component.h"

// The help switch of a scene. It stands on the object "DidaticHelpManager", where markers register themselves.
class DidaticHelpManager : public Component {
public:
    std::vector<Ref<SceneObject>> markers;
    bool isON = false;

    void AddObject(SceneObject* go);
    void ToggleState() { ToggleState(!isON); }
    void ToggleState(bool newState);
    void ToggleStateON() { ToggleState(true); }
    void ToggleStateOFF() { ToggleState(false); }
    void CheckStates();
};

// Shown while help is on, or while it is off.
class DidaticHelpMarker : public Component {
public:
    enum class toggleType { Active, InverseActive };

    Ref<SceneObject> manager;
    toggleType type = toggleType::Active;

    void Initialize();
    void OnStart() override { Initialize(); }
};
ENUM_NAMES(DidaticHelpMarker::toggleType, Active, InverseActive)

// Replays everything that has joined it by the message "AddItem".
class InteractionIndicatorManager : public Component {
public:
    std::vector<Ref<SceneObject>> indicators;

    void AddItem(SceneObject* item) { indicators.push_back(item); }
    void Play() { PlayAll(false); }

protected:
    void PlayAll(bool activeOnly);
};

// Leaves out what is hidden.
class PlayActiveModule : public InteractionIndicatorManager {
public:
    void Play() { PlayAll(true); }
};
