/*
 * Keeps a creator menu's cards of published items in step with the remote catalogue, and opens
 * published lessons in the viewer. Initialize subscribes to updates and makes the first cards;
 * each update then refreshes, replaces or adds cards and drops those whose id is gone. The map
 * from id to card is the shared state, and its entries may be empty. Opening is static and needs
 * no menu: it leaves the choice in ViewerSelection and loads the viewer scene.
 */
#include "authoring/library/catalogue_section.h"

#include "authoring/library/creator_manager.h"
#include "authoring/library/creator_menu.h"
#include "catalogue/cards/experience_card.h"
#include "catalogue/cards/opening.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/core/world.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"

REGISTER_COMPONENT(CatalogueManager, METHOD(RefreshCatalogue));

using Card = ExperienceCatalogueCardGUIHandler;
using Config = RemoteObjectSetupConfig;

// The bool is only there to make the assignment run while static variables are initialised. Cards
// can then open lessons without knowing this class.
static const bool opensCards = (Card::viewExperience = &CatalogueManager::ViewExperience);

void CatalogueManager::Initialize(CreatorManager* manager, CreatorMenuGUIHandler* guiHandler) {
    myManager = manager;
    menuHandler = guiHandler;
    RemoteObjectsManager::AddUpdateListener({this, &CatalogueManager::RefreshCatalogue});
    for (Config* config : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (IsOfMyKind(*config)) CreateCard(config);
    }
}

bool CatalogueManager::IsOfMyKind(const Config& config) const {
    // The manager and the config each have their own enum, so the kinds are translated, not
    // compared directly. Without a manager nothing matches.
    return myManager && config.type == (myManager->myType == CreatorManager::Experience ? Config::Experience : Config::Model);
}

void CatalogueManager::CreateCard(Config* config) {
    // The entry is empty when no card could be made, so readers of the map have to check the
    // reference.
    if (menuHandler && config) catalogueCardsByID[config->packageName] = CreateObjectCard(config);
}

Card* CatalogueManager::CreateObjectCard(Config* config) {
    SceneObject* prefab = menuHandler ? menuHandler->catalogueCardPrefab.Get() : nullptr;
    if (!prefab) return nullptr;
    SceneObject* copy = prefab->Copy(prefab->Parent());
    copy->SetActive(true);
    Card* card = copy->Get<Card>();
    if (card) card->Initialize(config, {});
    return card;
}

void CatalogueManager::UpdateCardGUI(Config* config) {
    const auto card = catalogueCardsByID.find(config->packageName);
    if (card != catalogueCardsByID.end() && card->second) card->second->UpdateInfo(config);
}

void CatalogueManager::RefreshCatalogue() {
    LogInfo("Refreshing catalogue");
    for (Config* config : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (!IsOfMyKind(*config)) continue;
        // For an id not seen before, the lookup adds an empty entry, which leads to the branch
        // that makes the card.
        const Ref<Card> card = catalogueCardsByID[config->packageName];
        if (card && card->GetConfig() == config) {
            UpdateCardGUI(config);
        } else {  // new, or withdrawn and published again meanwhile
            if (card) card->object->Destroy();
            CreateCard(config);
        }
    }
    RemoveWithdrawn();
}

void CatalogueManager::RemoveWithdrawn() {
    const auto isGone = [&](const auto& entry) {
        const auto& [id, card] = entry;
        if (RemoteObjectsManager::HasRemoteObjectConfig(id)) return false;
        LogInfo("Excluding ", id, " no longer available remotely");
        if (card) card->object->Destroy();
        return true;
    };
    // The test also destroys the card, which works because each entry is tested exactly once. The
    // layout is rebuilt only if something was removed.
    if (std::erase_if(catalogueCardsByID, isGone) > 0 && menuHandler) menuHandler->RefreshLayout();
}

void CatalogueManager::ViewExperience(Config* config) {
    LogInfo("Using catalog manager to open exp");
    if (!config || IsPlaceholder(*config, "NuveltaTerms")) return;
    const std::string id = config->packageName;  // it may be withdrawn while the learner chooses
    const auto open = [id](const std::string& code) {
        // The config is looked up again by id when the language is known; if it has gone by then,
        // nothing opens.
        if (RemoteObjectsManager::HasRemoteObjectConfig(id)) ViewExperienceWithSpceficLanguage(RemoteObjectsManager::GetRemoteObjectConfig(id), code);
    };
    OpenInLanguage([&](const std::string& code) { return config->IsExperienceTranslationAvailable(code); }, {App(), open});
}

void CatalogueManager::ViewExperienceWithSpceficLanguage(Config* config, const std::string& language) {
    if (!config) return;
    // The choice is written before the scene is opened, so that it is there when the viewer
    // starts.
    ViewerSelection::language = language;
    ViewerSelection::experience = config->packageName;
    QelSceneManager::OpenScene("GenericContentViewer");
}
