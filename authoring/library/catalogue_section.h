#pragma once
#include <map>
#include <string>

#include "engine/core/component.h"

class CreatorManager;
class CreatorMenuGUIHandler;
class ExperienceCatalogueCardGUIHandler;
class RemoteObjectSetupConfig;

// What is published of a creator menu's kind, in the same menu. It follows the catalogue.
class CatalogueManager : public Component {
public:
    Ref<CreatorManager> myManager;
    Ref<CreatorMenuGUIHandler> menuHandler;
    std::map<std::string, Ref<ExperienceCatalogueCardGUIHandler>> catalogueCardsByID;

    void Initialize(CreatorManager* manager, CreatorMenuGUIHandler* guiHandler);
    void RefreshCatalogue();
    void UpdateCardGUI(RemoteObjectSetupConfig* config);
    void CreateCard(RemoteObjectSetupConfig* config);
    ExperienceCatalogueCardGUIHandler* CreateObjectCard(RemoteObjectSetupConfig* config);

    // Open a published lesson in the viewer.
    static void ViewExperience(RemoteObjectSetupConfig* config);
    static void ViewExperienceWithSpceficLanguage(RemoteObjectSetupConfig* config, const std::string& language);

private:
    bool IsOfMyKind(const RemoteObjectSetupConfig& config) const;
    void RemoveWithdrawn();
};
