/*
 * Describes the library edition and links the rest of the app with its home screen. The lists of
 * books are fields of the chosen edition, and the static getters read them through instance.
 * Before an edition has been chosen they return empty results instead of failing. Requests for
 * tags or for a book are passed to the menu of the home screen made last, and without one they
 * come to nothing.
 */
#include "editions/library/library.h"

#include "editions/library/library_home.h"

REGISTER_COMPONENT(NuveltaVossaraManager, BASE(EditionHome), ORDER(-500), FIELD(nextAvailableBooks), FIELD(newestBookAvailable),
                   FIELD(currAvailableBooksForFrontPage));

Ref<NuveltaVossaraManager> NuveltaVossaraManager::instance;

const Edition& NuveltaVossaraManager::GetEdition() const {
    // Built on the first call and kept, so the returned reference stays valid.
    static const Edition edition{.name = "NuveltaVossara",
                                 .homeScene = "NuveltaMainSelectorMenu",
                                 .homeObject = "NuveltaVossaraMainMenu",
                                 .app = "VossaraLibrary",
                                 .asksWhoIsThere = true};
    return edition;
}

void NuveltaVossaraManager::OnChosen() { instance = this; }
// The search includes inactive objects, as the menu may not be switched on yet when the home
// screen is made.
void NuveltaVossaraManager::OnHomeMade(SceneObject* home) { myMenuManager = home->GetBelowWithInactive<NuveltaMenuManager>(); }

std::vector<std::string> NuveltaVossaraManager::GetAllIncomingTitles() {
    return instance ? instance->nextAvailableBooks : std::vector<std::string>();
}
std::string NuveltaVossaraManager::GetNewestAvailableTitle() { return instance ? instance->newestBookAvailable : ""; }
std::vector<std::string> NuveltaVossaraManager::GetCurrentlyAvailableBooksForFrontPage() {
    return instance ? instance->currAvailableBooksForFrontPage : std::vector<std::string>();
}

std::vector<std::string> NuveltaVossaraManager::GetTags() const {
    return myMenuManager ? myMenuManager->GetTags() : std::vector<std::string>();
}

void NuveltaVossaraManager::ShowExperience(const std::string& id) {
    if (myMenuManager) myMenuManager->ShowBook(id);
}
