/*
 * Runs the menu of the author's own lessons or models: it reads the library folder, shows a card
 * for each item, makes new items and opens them in the editors. OnCreate first settles which
 * library is in use, since the steps after it and the static functions work from that. The
 * descriptions belong to descriptionByID, while cards are given plain pointers to them. An editor
 * learns what to open from EditorSelection, which is filled before the scene changes; the metadata
 * and upload popups go through the menu of the current instance.
 */
#include "authoring/library/creator_manager.h"

#include <algorithm>

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/catalogue_section.h"
#include "authoring/library/creator_menu.h"
#include "authoring/library/editor_selection.h"
#include "authoring/library/item_card.h"
#include "catalogue/cards/opening.h"
#include "engine/core/world.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"

// After the screen's root, which the menu is put into.
REGISTER_COMPONENT(CreatorManager, FIELD(myType), FIELD(extraTermsForTranslationFiles), FIELD(possibleTags), FIELD(possibleOwnerApps),
                   METHOD(RefreshLocal), METHOD(CreateNewEmptyExperience), ORDER(100));

Ref<CreatorManager> CreatorManager::instance;

// These lists live outside the component, so the static getters can still answer when the menu
// that supplied them has gone.
static struct {
    std::vector<std::string> extraTerms, tags, ownerApps;
} offered;

const std::vector<std::string>& CreatorManager::GetExtraTermsForTranslationFiles() { return offered.extraTerms; }
const std::vector<std::string>& CreatorManager::GetPossibleTagsList() { return offered.tags; }
const std::vector<std::string>& CreatorManager::GetOwnerAppsList() { return offered.ownerApps; }

void TellThatNothingWasSaved(const std::string& error) {
    LogWarning("CreatorManager: not saved: ", error);
    QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", QelTranslator::GetTerm("experienceCreatorNotSavedTitle"),
                                       Concat(QelTranslator::GetTerm("experienceCreatorNotSavedText"), "\n\n", error),
                                       QelTranslator::GetTerm("simpleDialogueOK"), "");
}

// ---- the menu ----

void CreatorManager::OnCreate() {
    instance = this;
    // This has to come before reading and before the menu is made, because the library's path is
    // put together from it.
    localFolder = myType == Experience ? localExperiencesFolder : localModelsFolder;
    ViewerSelection::experience.clear();  // it is no longer open, so the catalogue may let go of it
    offered = {extraTermsForTranslationFiles, possibleTags, possibleOwnerApps};
    ReadAllFromLocal();
    CreateMenu();
    // This comes last because it needs the menuHandler that CreateMenu sets. If the menu couldn't
    // be shown, that is null and the catalogue makes no cards.
    object->Add<CatalogueManager>()->Initialize(this, menuHandler);
}

void CreatorManager::ReadAllFromLocal() {
    std::string error;
    // A folder that can't be made is reported to the author, but the reading and the menu still
    // follow.
    if (!MakeFolder(PersistentFolder() + localFolder, &error)) TellThatNothingWasSaved(error);
    ReadNewItems();
}

void CreatorManager::CreateMenu() {
    const char* name = myType == Experience ? "ExperienceCreatorGUI" : "ModelCreatorGUI";
    SceneObject* prefab = QelResourceManager::GetResource(name);
    SceneObject* root = QelMCManager::ContentObject();
    menuHandler = prefab && root ? prefab->Copy(root)->Get<CreatorMenuGUIHandler>() : nullptr;
    if (!menuHandler) return LogError("CreatorManager: can't show ", name);
    menuHandler->Initialize(this);
    // Cards are copies of a prefab that the menu holds, so they can't be made before menuHandler
    // is set. The layout is then rebuilt once for all of them.
    for (const auto& [id, config] : descriptionByID) CreateObjectCard(config.get());
    menuHandler->RefreshLayout();
}

ExperienceCreatorCardGUIHandler* CreatorManager::CreateObjectCard(RemoteObjectSetupConfig* config) {
    SceneObject* prefab = menuHandler ? menuHandler->experienceCardPrefab.Get() : nullptr;
    if (!prefab || !config) return nullptr;
    // The original stays hidden in the list, and the copy is put beside it under the same parent,
    // so the copy has to be switched on.
    SceneObject* copy = prefab->Copy(prefab->Parent());
    copy->SetActive(true);
    auto* card = copy->Get<ExperienceCreatorCardGUIHandler>();
    if (!card) return nullptr;
    card->Initialize(config);
    cardGUIHandlersByID[config->packageName] = card;
    return card;
}

void CreatorManager::RefreshLocal() {
    ReadNewItems();
    for (const auto& [id, config] : descriptionByID) {
        // An id without a card gets an empty entry here, and CreateObjectCard then fills it. Items
        // that already have a card are left alone, so calling this repeatedly makes no duplicates.
        if (!cardGUIHandlersByID[id]) CreateObjectCard(config.get());
    }
    if (menuHandler) menuHandler->RefreshLayout();
}

// ---- a new item ----

std::string CreatorManager::FindUnusedID() const {
    std::string error;
    // The first number that IsIDValid accepts wins: if "experience-1" and "experience-2" are
    // refused, the answer is "experience-3". The reasons for refusals are dropped. The answer is
    // "" when all 10000 are refused.
    for (int number = 1; number <= 10000; ++number) {
        const std::string id = Concat(myType == Experience ? "experience-" : "model-", number);
        if (IsIDValid(id, error)) return id;
    }
    return "";
}

bool CreatorManager::CreateNewEmptyExperience() {
    using Config = RemoteObjectSetupConfig;
    const std::string id = FindUnusedID();
    // Until it has been saved, the description belongs to this function alone. If saving fails, it
    // is freed on return and the menu's maps are unchanged.
    auto made = std::make_unique<Config>("SomePrefabName", id, myType == Experience ? Config::Experience : Config::Model, 0, GetConfigFolder(id));
    made->ChangeCreator(QelLoginManager::GetLoggedUserID(), QelLoginManager::GetLoggedUserEmail());
    std::string error;
    if (!SaveExperienceToFile(id, made.get(), &error)) {
        // A failed save may leave some files behind, so the item's folder is removed. An empty id
        // has no folder of its own to remove.
        if (!id.empty()) DeleteFolder(GetExperienceRootFolderPath(id));
        TellThatNothingWasSaved(error);
        return false;
    }
    // The plain pointer is taken before the move, which leaves `made` empty. It stays valid,
    // because moving a unique_ptr doesn't move the object it owns.
    Config* config = made.get();
    descriptionByID[id] = std::move(made);
    if (auto* card = CreateObjectCard(config)) card->object->SetSiblingIndex(1);  // the hidden original is the first
    EditExperienceMetadata(config);
    if (menuHandler) menuHandler->RefreshLayout();
    return true;
}

// ---- opening ----

void CreatorManager::EditExperience(RemoteObjectSetupConfig* config) {
    if (!config) return;
    const std::string id = config->packageName;
    // The kind is told from the folder in use and not from myType, because this function is static
    // and has no manager to ask.
    if (localFolder != localExperiencesFolder) {
        EditorSelection::model = id;
        return QelSceneManager::OpenScene("ModelEditor");
    }
    const auto isThere = [&](const std::string& code) { return IsExperienceTranslationAvailable(id, code); };
    // The language may be chosen much later, so the description is held by a reference that can
    // turn out empty; OpenExperienceWithSpecificLanguage then does nothing.
    const Ref<RemoteObjectSetupConfig> item = config;
    const Callback<const std::string&> open(App(), [item](const std::string& code) { OpenExperienceWithSpecificLanguage(item, code); });
    const auto& languages = QelTranslator::languageNamesByCode;
    const bool isWritten = std::ranges::any_of(languages, [&](const auto& language) { return isThere(language.first); });
    // With no text in any language there is nothing to choose from, so the app's language is taken
    // without asking.
    if (!isWritten) return open(QelTranslator::language);  // the editor begins a new text
    OpenInLanguage(isThere, open, "experienceCreatorCurrentLanguageUnavailable");
}

void CreatorManager::OpenExperienceWithSpecificLanguage(RemoteObjectSetupConfig* config, const std::string& lang) {
    if (!config) return;
    EditorSelection::experience = config->packageName;
    EditorSelection::experienceLanguage = lang;
    QelSceneManager::OpenScene("ExperienceEditor");
}

static CreatorMenuGUIHandler* OpenMenu() {
    // The answer is null both without a manager and when the manager couldn't show its menu; the
    // callers then open nothing.
    CreatorMenuGUIHandler* menu = CreatorManager::instance ? CreatorManager::instance->menuHandler.Get() : nullptr;
    if (!menu) LogError("Requesting to edit metadata to uninitialized manager");
    return menu;
}

void CreatorManager::EditExperienceMetadata(RemoteObjectSetupConfig* config) {
    if (auto* menu = OpenMenu()) menu->ShowMetadataEditor(config);
}

void CreatorManager::OpenUploadMenu(RemoteObjectSetupConfig* config) {
    if (auto* menu = OpenMenu()) menu->ShowUploadPanel(config);
}
