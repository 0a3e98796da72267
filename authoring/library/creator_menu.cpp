/*
 * Connects the widgets of a creator menu with its manager, opens the menu's popups and filters
 * what is typed into a name field. The manager calls Initialize before it adds cards, and
 * RefreshLayout after the list has changed. Requests to create or to reload are passed straight on
 * to the manager and do nothing without one. The filter works on its own: when created, it hooks
 * itself into the input field on the same object.
 */
#include "authoring/library/creator_menu.h"

#include <glib.h>

#include "authoring/library/creator_manager.h"
#include "authoring/library/metadata_editor.h"
#include "authoring/library/popup.h"
#include "authoring/library/upload_panel.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/viewer.h"

REGISTER_COMPONENT(CreatorMenuGUIHandler, FIELD(experienceCardPrefab), FIELD(createNewExpBtn), FIELD(catalogueCardPrefab),
                   FIELD(cataloguePopup), FIELD(emptyNote), METHOD(TryToCreateNew), METHOD(RefreshLocal), METHOD(RequestImmediateCatalogueRefresh),
                   METHOD(RefreshLayout), METHOD(GoHome));
REGISTER_COMPONENT(AlphaNumericAndSpaceInputValidator);

void CreatorMenuGUIHandler::Initialize(CreatorManager* manager) {
    myManager = manager;
    if (createNewExpBtn) createNewExpBtn->onClick.Add(this, &CreatorMenuGUIHandler::TryToCreateNew);
    if (cataloguePopup) cataloguePopup->SetParent(object->Parent());  // its copies lie above the account, too
}

void CreatorMenuGUIHandler::TryToCreateNew() {
    if (myManager) myManager->CreateNewEmptyExperience();
}

void CreatorMenuGUIHandler::RefreshLocal() {
    if (myManager) myManager->RefreshLocal();
}

void CreatorMenuGUIHandler::RequestImmediateCatalogueRefresh() { RemoteObjectsManager::RefreshVersionsImmediatly(); }

void CreatorMenuGUIHandler::GoHome() { ExperienceViewerManager::ReturnToMain(); }

// ---- popups ----

void CreatorMenuGUIHandler::ShowMetadataEditor(RemoteObjectSetupConfig* config) {
    if (myManager) CreatorMetadataGUIHandler::Open(config, myManager->myType, {});
}

void CreatorMenuGUIHandler::ShowUploadPanel(RemoteObjectSetupConfig* config) {
    if (!config || !myManager) return;
    if (myManager->myType == CreatorManager::Model) LogInfo("COPY of Experience upload, DOUBLE CHECK...");
    if (auto* panel = OpenPopup<ExperienceCreatorUploadGUIHandler>("UploadExperiencePanel")) panel->Initialize(config, {});
}

// ---- layout ----

void CreatorMenuGUIHandler::RefreshLayout() {
    // The note depends on the descriptions, not on the cards, so it stays hidden when items exist
    // whose cards couldn't be made.
    if (emptyNote && myManager) emptyNote->SetActive(myManager->descriptionByID.empty());
    StartRoutine(RebuildTwice());
}

Routine CreatorMenuGUIHandler::RebuildTwice() {
    SceneObject* list = experienceCardPrefab ? experienceCardPrefab->Parent() : nullptr;
    // The reference is kept across the wait below, during which the list may be destroyed.
    const Ref<RectTransform> cards = list ? list->Get<RectTransform>() : nullptr;
    QelMCManager::RebuildLayoutForElement(cards, 0);
    // The second pass takes in sizes that have changed in the two frames since the first, such as
    // those of cards just added.
    co_await Frames(2);
    QelMCManager::RebuildLayoutForElement(cards, 0);
}

// ---- names ----

char32_t AlphaNumericAndSpaceInputValidator::Validate(std::string&, int& pos, char32_t ch) const {
    // Letters and digits are judged by Unicode, so "é" and "7" pass and move `pos` from 3 to 4,
    // say. For "_" or "/" the answer is 0 and `pos` stays.
    if (!g_unichar_isalpha(ch) && !g_unichar_isdigit(ch) && ch != '.' && ch != ' ' && ch != '-') return 0;
    ++pos;
    return ch;
}

void AlphaNumericAndSpaceInputValidator::OnCreate() {
    auto* field = Get<InputField>();
    if (!field) return;
    // The field may outlive this component; the reference is empty then, and whatever is typed
    // goes through unchanged.
    field->validator = [self = Ref(this)](const std::string& text, size_t at, char32_t typed) -> char32_t {
        // Validate wants a text and a position it may change, so it gets copies. Only the
        // character it returns is used.
        std::string copy = text;
        int pos = int(at);
        return self ? self->Validate(copy, pos, typed) : typed;
    };
}
