#pragma once
#include <map>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/label.h"

class ExperienceCardGUIHandler;
class RemoteObjectSetupConfig;

// A panel with a card for each package that it is given.
class ExperiencePickerGUIHandler : public Component {
public:
    Ref<TextGraphic> titleText;
    Ref<SceneObject> experienceCardPrefab;  // hidden, among the cards
    Ref<Button> closeButton;                // for those who open it as a popup

    ExperienceCardGUIHandler* AddCard(RemoteObjectSetupConfig* package);
    void RefreshLayout();  // in the next frame

private:
    Routine RebuildNextFrame();
};

// Opens a picker of everything in the catalogue, to try it in this scene.
class ExperiencePickerInitializer : public Component {
public:
    Ref<ExperiencePickerGUIHandler> picker;
    std::map<std::string, Ref<ExperienceCardGUIHandler>> cardsByID;

    ExperienceCardGUIHandler* CreateObjectCard(const std::string& objID);
    void RemoteObjectsUpdate();
    void OnStart() override;
};
