#pragma once
#include <string>

#include "engine/core/component.h"

// Opens lesson plans: tracks that a teacher has chosen. It loads the track's first scene behind a panel of its own, and
// looks for plans that were left in the shared folder or came with a link.
class SDLoader : public Component {
public:
    static SDLoader* Instance();  // made on first use, kept across scenes

    static void OpenSD(const std::string& sceneName, const std::string& sdID);
    void OpenScene(const std::string& sceneName);
    static void TryToOpenSD(const std::string& sdId);  // asks before

    static void BlockClicks(bool block);
    static bool ShouldIgnoreClicksOnHtml();  // while a question stands over the side panel

    void CheckForSDFile();

    void OnStart() override;
    void OnFocus(bool focused) override;

private:
    void SceneWasLoaded();
    Routine LoadLevelAsync(std::string sceneName);

    double lastCheckTime = -1;
    bool blockingClick = false;
    Ref<SceneObject> loadingPanel;

    static Ref<SDLoader> myInstance;
};
