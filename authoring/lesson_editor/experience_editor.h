#pragma once
#include <memory>
#include <string>

#include "authoring/library/editor_selection.h"
#include "engine/core/component.h"
#include "engine/data/resources.h"

class RemoteObjectSetupConfig;

// The entry of the lesson editor's scene. It opens the item and language that a menu has chosen, and saves them.
class ExperienceEditorManager : public Component {
public:
    static Ref<ExperienceEditorManager> instance;
    static std::string& experienceToEdit;      // id of an item in the author's library
    static std::string& experienceToEditLang;  // "" for the app's language

    std::shared_ptr<TextAsset> defaultInitialExperience;  // for an item without a text
    Ref<SceneObject> myRootObj;
    std::unique_ptr<RemoteObjectSetupConfig> currExperience;

    static RemoteObjectSetupConfig* GetCurrExperienceConfig();
    static bool SaveLesson(std::string* error = nullptr);
    static void ShowToAuthorAsLesson();  // what was saved, as learners see it

    ExperienceEditorManager();
    ~ExperienceEditorManager() override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    void ReadDescription();
    void SetDependencies();
};
