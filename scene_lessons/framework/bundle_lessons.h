#pragma once
#include <string>

#include "engine/core/component.h"

// Prepares the tracks and bundles of a lesson that comes in bundles of its own.
class TrackInitializer : public Component {
public:
    static Ref<TrackInitializer> instance;
    static inline std::string currentSceneBundle, currentContextBundle;  // of the lesson that is open

    // Unloads the bundles of the lesson before where this one has others.
    static void PrepareToLoad(const std::string& appName, const std::string& sceneBundle, const std::string& contextBundle);

    void OnCreate() override;
};

// Opens such a lesson as soon as its scene starts.
class LegacyBundleSceneLoader : public Component {
public:
    std::string appName, sceneName, sceneBundleName, contextBundleName;

    void OnStart() override;
};
