#pragma once
#include <memory>
#include <string>

#include "engine/data/resources.h"
#include "engine/ui/rect_transform.h"
#include "foundation/screens/viewer_selection.h"

class RemoteObjectSetupConfig;

// The entry of the lesson viewer's scene: it opens the experience that a menu has selected.
class ExperienceViewerManager : public Component {
public:
    static Ref<ExperienceViewerManager> instance;
    static std::string& experienceToView;      // package id
    static std::string& experienceToViewLang;  // "" for the app's language
    static std::string& mainSceneName;         // where leaving the lesson leads

    // An author's own lesson, which takes the selected one's place until it is let go.
    struct Draft {
        std::shared_ptr<RemoteObjectSetupConfig> lesson;
        std::string returnScene;
    };
    static Draft draft;
    static inline int stepToGoOnFrom = -1;  // begins there, without its cover; once

    Ref<SceneObject> myRootObj;
    Ref<RemoteObjectSetupConfig> currExperience;

    static void ReturnToMain();
    static void ReportErrorAndReturnToMain(const std::string& error);
    static RemoteObjectSetupConfig* GetCurrExperience();

    void OnCreate() override;

private:
    void ShowInitialPanel();
};

// The other road into a lesson: an experience that ships as a text resource.
class QelMCExperienceLoader : public Component {
public:
    std::string contentViewerSceneName = "GenericContentViewer";
    std::shared_ptr<TextAsset> experienceDescription;

    void OnStart() override;
    void CreateExperienceLoader();
};

// Puts a template beside itself: one by name, or the given one where that is missing.
class LoadFromBundleOrFallback : public Component {
public:
    Ref<SceneObject> fallback;
    std::string assetName;

    void OnStart() override;
};
