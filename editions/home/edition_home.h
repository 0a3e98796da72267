#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

// What sets an edition apart from the others.
struct Edition {
    std::string name;  // in the configuration
    std::string homeScene, homeObject;
    std::string texts, tagTexts, articleTexts;              // file ids of the translator
    std::string textsFile, tagTextsFile, articleTextsFile;  // on the device
    std::string tagDescriptions;                            // the file id asked first for a tag's description
    int fewestForYou = 3;
    std::string app;              // asks the content server under this name; "": under that of the settings
    bool asksWhoIsThere = false;  // its home does, so that the first start needn't
};

// What every edition begins with: lessons return to its home scene, and its home screen is put there whenever that scene is
// opened. An app has one edition; the managers of the others go at once.
class EditionHome : public Component {
public:
    static Ref<EditionHome> current;

    Ref<SceneObject> mainMenuPrefab;

    virtual const Edition& GetEdition() const = 0;
    virtual std::vector<std::string> GetTags() const = 0;       // of its catalogue, in its order
    virtual void ShowExperience(const std::string& id) = 0;     // over the home
    void NewSceneLoaded();

    void OnCreate() override;

protected:
    virtual void OnChosen() {}
    virtual void OnHomeOpens() {}                  // before its screen is made
    virtual void OnHomeMade(SceneObject* /*home*/) {}
};
