/*
 * Builds the library's home screen and keeps it in step with the catalogue. Once packages are
 * known, cards are made for the announced books, the newest one, the front page and the whole
 * shelf, and they are made anew when the set of lessons changes. The tag toggles only switch cards
 * of the shelf on and off. The reader's profile is filled in by a routine of its own, which waits
 * for the sign-in. A click on a card leads through the choice of a language into the book.
 */
#include "editions/library/library_home.h"

#include <algorithm>

#include "accounts/sign_in/login_manager.h"
#include "catalogue/cards/opening.h"
#include "catalogue/cards/package_picture.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "editions/library/library.h"
#include "editions/library/profile.h"
#include "engine/data/theme.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/template_parts.h"

REGISTER_COMPONENT(NuveltaMenuManager, FIELD(catalogueCardPrefab), FIELD(tagToggles), FIELD(incomingBooksScroller), FIELD(noIncomingBooksCard),
                   FIELD(singleIncomingBookCardPrefab), FIELD(multipleIncomingBooksCardPrefab), FIELD(newestAvailablePanel),
                   FIELD(newestBookCardPrefab), FIELD(currAvailableBookCardPrefab), FIELD(profileWelcomeLabel), FIELD(currLanguageLabel),
                   FIELD(profileNameLabel), FIELD(profileEmailLabel), FIELD(profileProgressFlavourImgs), FIELD(logoutBtn), FIELD(loadingPanel), FIELD(bookPopupPrefab),
                   METHOD(RefreshLayout), METHOD(UserRequestedLogout));

using Config = RemoteObjectSetupConfig;
using Card = ExperienceCatalogueCardGUIHandler;

static constexpr const char *kTexts = "NuveltaTerms", *kAll = "All";
static constexpr const char* kDateOfIncomingBooks = "23/05/2024";

static std::string Term(const char* id) { return QelTranslator::GetTerm(kTexts, id); }

// The edition's lists may name packages that the catalogue doesn't have, or not yet. Asking first
// turns those into null, which the callers take as "leave out" or "wait".
static Config* FindPackage(const std::string& id) {
    return RemoteObjectsManager::HasRemoteObjectConfig(id) ? RemoteObjectsManager::GetRemoteObjectConfig(id) : nullptr;
}

// The map is emptied before the first card is destroyed, so no entry is left that points to a
// destroyed card. Entries that are null or already gone are passed over.
template <class Key>
static void DestroyCards(std::map<Key, Ref<Card>>& cards) {
    for (const auto& [id, card] : std::exchange(cards, {})) {
        if (card) card->object->Destroy();
    }
}

// ---- building ----

Routine NuveltaMenuManager::Build() {
    // Done before the wait, so the tags can be asked for while the catalogue is still loading.
    SetupTagToggles();
    // Runs beside this routine, as the wait for a sign-in must not hold up the cards.
    StartRoutine(InitializeProfile());
    while (RemoteObjectsManager::GetAllRemoteObjects().empty()) co_await Seconds(0.5f);
    Show(loadingPanel, false);
    CreateCards();
    // Listening begins once the first cards exist, so RefreshCatalogue has a set to compare with.
    RemoteObjectsManager::AddUpdateListener({this, &NuveltaMenuManager::RefreshCatalogue});
}

void NuveltaMenuManager::CreateCards() {
    CreateIncomingExperienceCards();
    // The last routine may still be waiting for its book. Left running, it would add a second card
    // for the newest book.
    newest.Stop();
    newest = StartRoutine(ShowNewestBook());
    CreateFrontPageCards();
    CreateCatalogueCards();
}

// The copy is placed beside its prefab, under the same parent, and switched on whatever the state
// of the prefab. Message and callback are optional: without them labels and buttons stay as the
// prefab has them. The result can be null, so whoever keeps it has to check before use.
Card* NuveltaMenuManager::CreateCard(Config* experience, SceneObject* cardPrefab, const std::string& messageAvailableBy,
                                     Callback<> exchangeCallback) {
    if (!cardPrefab) return nullptr;
    SceneObject* copy = cardPrefab->Copy(cardPrefab->Parent());
    copy->SetActive(true);
    auto* card = copy->Get<Card>();
    if (card) card->Initialize(experience, {this, &NuveltaMenuManager::LoadExperience});
    if (!messageAvailableBy.empty()) {
        for (auto* label : copy->GetAllBelow<RichLabel>()) {
            // Label and button are found by the names of their objects in the prefab. After a
            // renaming there they would just stay as they are, without an error.
            if (label->object->Name() == "MessageAvailableBy") label->SetText(messageAvailableBy);
        }
    }
    if (exchangeCallback) {
        for (auto* button : copy->GetAllBelow<Button>()) {
            if (button->object->Name() == "ChangeTitleBtn") button->onClick.Add(exchangeCallback);
        }
    }
    return card;
}

void NuveltaMenuManager::CreateIncomingExperienceCards() {
    DestroyCards(incomingExperienceCardsByID);
    const auto ids = NuveltaVossaraManager::GetAllIncomingTitles();
    // What counts is the number of announced ids, known or not. Two ids of which one is unknown
    // still use the prefab for several books.
    SceneObject* prefab = ids.size() > 1 ? multipleIncomingBooksCardPrefab : singleIncomingBookCardPrefab;
    const std::string message = ReplaceAll(Term("incomingPanelAvailableAtDateMsg"), "[date]", kDateOfIncomingBooks);
    for (const std::string& id : ids) {
        Config* book = FindPackage(id);
        if (!book) {
            // An unknown id is logged and left out, and an id listed twice gets only one card.
            LogInfo("Unrecognizes incoming book, id: ", id);
        } else if (!incomingExperienceCardsByID.contains(id)) {
            const auto exchange = [id] { LogInfo("SHOULD ATTEMPT TO EXCHANGE: ", id); };
            incomingExperienceCardsByID[id] = CreateCard(book, prefab, message, {this, exchange});
        }
    }
    // Goes by the cards really made, so the panel also says there are none if no announced id was
    // known.
    Show(noIncomingBooksCard, incomingExperienceCardsByID.empty());
    StartRoutine(SettleScroller(ids.size()));
}

// The scroller is on for two frames in any case and is then switched off for one book or none,
// where there is nothing to scroll.
Routine NuveltaMenuManager::SettleScroller(size_t books) {
    if (!incomingBooksScroller) co_return;
    incomingBooksScroller->SetEnabled(true);
    co_await Frames(2);
    if (books <= 1) incomingBooksScroller->SetEnabled(false);
}

// The panel stays hidden until the catalogue has the book, which is looked for once a second. If
// the book never comes, the routine waits until CreateCards stops it for a new one.
Routine NuveltaMenuManager::ShowNewestBook() {
    const std::string id = NuveltaVossaraManager::GetNewestAvailableTitle();
    Show(newestAvailablePanel, false);
    if (newestBookExpericenceCard) newestBookExpericenceCard->object->Destroy();
    while (!FindPackage(id)) co_await Seconds(1);
    Show(newestAvailablePanel, true);
    newestBookExpericenceCard = CreateCard(FindPackage(id), newestBookCardPrefab);
}

void NuveltaMenuManager::CreateFrontPageCards() {
    for (const auto& card : std::exchange(frontPageCards, {})) {
        if (card) card->object->Destroy();
    }
    // Unknown ids are left out without a word. As the cards are in a list and not in a map, an id
    // given twice gets two cards here.
    for (const std::string& id : NuveltaVossaraManager::GetCurrentlyAvailableBooksForFrontPage()) {
        if (Config* book = FindPackage(id)) frontPageCards.push_back(CreateCard(book, currAvailableBookCardPrefab));
    }
}

// The shelf takes only packages of type Experience. RefreshCatalogue filters by the same type, and
// the two have to agree, or every update would look like a change and rebuild all cards.
void NuveltaMenuManager::CreateCatalogueCards() {
    DestroyCards(catalogueCardsByID);
    for (Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type == Config::Experience) catalogueCardsByID[package->packageName] = CreateCard(package, catalogueCardPrefab);
    }
}

void NuveltaMenuManager::RefreshCatalogue() {
    LogInfo("[NuveltaMenuManager] - SHOULD UPDATE MY CATALOGUE");
    PackageCardsChanged()(nullptr);  // there may be updates
    // Ids out of the map are already sorted, those of the catalogue are not. Without the sort a
    // mere change of order would rebuild everything: with A and B on the shelf, a catalogue of B,
    // A is no change.
    std::vector<std::string> before, now;
    for (const auto& [id, card] : catalogueCardsByID) before.push_back(id);
    for (const Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type == Config::Experience) now.push_back(package->packageName);
    }
    std::ranges::sort(now);
    // Only the set of ids is compared. News about a package already on the shelf reaches its card
    // through the call above.
    if (before == now) return;
    CreateCards();
    // New cards are switched on when made, so a chosen tag has to be applied to them again. With
    // All on there is nothing to hide.
    if (allToggle && !allToggle->IsOn()) RefreshTags();
}

// A null config or a package without a card on the shelf is ignored.
void NuveltaMenuManager::UpdateCardGUI(Config* expConfig) {
    const auto card = expConfig ? catalogueCardsByID.find(expConfig->packageName) : catalogueCardsByID.end();
    if (card != catalogueCardsByID.end() && card->second) card->second->UpdateInfo();
}

// The popup is a card like the others but is kept in none of the collections, so a rebuild of the
// screen doesn't close it.
void NuveltaMenuManager::ShowBook(const std::string& id) {
    if (Config* book = FindPackage(id)) CreateCard(book, bookPopupPrefab);
}

// ---- tags ----

void NuveltaMenuManager::SetupTagToggles() {
    for (const auto& toggle : tagToggles) {
        // The name of a toggle's object is the tag it stands for and has to match the packages'
        // tags letter for letter.
        const std::string tag = toggle->object->Name();
        toggle->onChange.Add(this, [this, tag](bool isOn) { TagToggleValueChanged(isOn, tag); });
        if (tag == kAll) allToggle = toggle;
    }
    // From here on tagToggles holds real tags only, which the loops in ShowEverything and ShowOnly
    // count on. It has to wait until the loop is over, as erasing would invalidate its iterator.
    std::erase(tagToggles, allToggle);
    currTagsShowing = GetTags();
}

std::vector<std::string> NuveltaMenuManager::GetTags() const {
    std::vector<std::string> tags;
    for (const auto& toggle : tagToggles) {
        if (toggle && toggle != allToggle) tags.push_back(toggle->object->Name());
    }
    return tags;
}

void NuveltaMenuManager::TagToggleValueChanged(bool isOn, const std::string& tagName) {
    // SetOn below can call this method again for each toggle it changes. The flag makes those
    // inner calls return at once, so only the reader's own click decides.
    if (ignoreTagToggleCallbacks) return;
    ignoreTagToggleCallbacks = true;
    // Read before any toggle is set, as it tells two clicks apart. With all on, clicking tag B
    // turns it off, and ShowOnly leaves B as the single one. Clicking B again finds All off and
    // brings everything back. Clicking C while B is shown alone switches to C.
    const bool showsAll = allToggle && allToggle->IsOn();
    if (tagName == kAll && !isOn) {
        allToggle->SetOn(true);  // something has to be shown
    } else if (tagName == kAll || (!isOn && !showsAll)) {
        ShowEverything();
    } else {
        ShowOnly(tagName);
    }
    ignoreTagToggleCallbacks = false;
    RefreshTags();
}

void NuveltaMenuManager::ShowEverything() {
    if (allToggle) allToggle->SetOn(true);
    for (const auto& toggle : tagToggles) toggle->SetOn(true);
    currTagsShowing = GetTags();
}

void NuveltaMenuManager::ShowOnly(const std::string& tag) {
    if (allToggle) allToggle->SetOn(false);
    for (const auto& toggle : tagToggles) toggle->SetOn(toggle->object->Name() == tag);
    currTagsShowing = {tag};
}

void NuveltaMenuManager::RefreshTags() {
    for (const auto& [id, card] : catalogueCardsByID) {
        const Config* book = card ? card->GetConfig() : nullptr;
        const auto isTagged = [&](const std::string& tag) { return book && book->IsTagged(tag); };
        // One shared tag is enough to show a card. A card without a config matches nothing and is
        // hidden.
        if (card) card->object->SetActive(std::ranges::any_of(currTagsShowing, isTagged));
    }
    RefreshLayout();
}

Routine NuveltaMenuManager::Refresh() {
    SceneObject* shelf = catalogueCardPrefab ? catalogueCardPrefab->Parent() : nullptr;
    auto* rect = shelf ? shelf->transform->As<RectTransform>() : nullptr;
    if (!rect) co_return;
    // The layout is marked at once and again two frames later, as cards just switched on or off
    // may still change their sizes in between.
    rect->MarkLayout();
    co_await Frames(2);
    rect->MarkLayout();
}

// ---- the reader ----

static std::string FirstWord(const std::string& name) {
    // Trimmed first, as a leading space would otherwise give an empty word: " Blue Whale " becomes
    // "Blue". A name of one word has no space to find and is taken whole.
    const std::string_view trimmed = Trim(name);
    return std::string(trimmed.substr(0, trimmed.find(' ')));
}

// There are two waits, each placed just before what needs it. Name, address and language show as
// soon as someone is signed in, while the pictures also need the catalogue.
Routine NuveltaMenuManager::InitializeProfile() {
    while (!NuveltaUserAccessManager::IsUserLoggedIn()) co_await NextFrame();
    const std::string name = FirstWord(NuveltaUserAccessManager::GetUserName());
    if (profileWelcomeLabel) profileWelcomeLabel->SetText(ReplaceAll(Term("profileHelloMessage"), "[name]", name));
    if (profileNameLabel) profileNameLabel->SetText(NuveltaUserAccessManager::GetUserName());
    if (profileEmailLabel) profileEmailLabel->SetText(NuveltaUserAccessManager::GetUserEmail());
    for (const auto& [code, term] : QelTranslator::languageNamesByCode) {
        if (currLanguageLabel && code == QelTranslator::language) currLanguageLabel->SetText(QelTranslator::GetTerm(term));
    }
    // Connected only now, as there is nobody to log out before the sign-in.
    if (logoutBtn) logoutBtn->onClick.Add(this, &NuveltaMenuManager::UserRequestedLogout);

    while (RemoteObjectsManager::GetAllRemoteObjects().empty()) co_await Seconds(0.5f);
    auto ids = NuveltaVossaraManager::GetCurrentlyAvailableBooksForFrontPage();
    // The newest book comes after those of the front page. With three books there and five images,
    // the first three show the front page, the fourth the newest book, and the fifth is left as it
    // is.
    ids.push_back(NuveltaVossaraManager::GetNewestAvailableTitle());
    for (size_t i = 0; i < std::min(ids.size(), profileProgressFlavourImgs.size()); ++i) {
        const auto& image = profileProgressFlavourImgs[i];
        if (!image) continue;
        Config* book = FindPackage(ids[i]);
        // An id that the catalogue doesn't know hides its image instead of leaving an empty frame.
        image->object->SetActive(book != nullptr);
        ShowPreviewOf(book, image, {});
    }
}

void NuveltaMenuManager::UserRequestedLogout() {
    // Runs only when the reader confirms; cancelling changes nothing and is just logged.
    const auto forget = [] {
        QelLoginManager::Logout();  // or the next reader would find this one's chats with the assistants
        NuveltaUserAccessManager::RemoveUserLogin();
    };
    // Not used by name, but it has to live until the dialogue has been made, so that the library's
    // look applies to it.
    const ThemeVariant look("library");
    QelUIMessageHandler::ShowYesNoDialogue(Term("logoutConfirmPopupTitle"), Term("logoutConfirmPopupText"), Term("logoutConfirmPopupConfirmBtn"),
                                           Term("logoutConfirmPopupCancelBtn"), {this, forget},
                                           {this, [] { LogInfo("User cancelled logout"); }}, "ShortYesNoDialogue");
}

// ---- into a book ----

static bool IsOnlyAnnounced(const Config& book) {
    // The check has a function of its own so that this look ends with it and doesn't reach into
    // the opening of the book.
    const ThemeVariant look("library");
    return IsPlaceholder(book, kTexts);
}

void NuveltaMenuManager::LoadExperience(Config* experience) {
    if (!experience) return;
    LogInfo("[NuveltaMenuManager] - REQUESTED TO LOAD AN EXPERIENCE: ", experience->packageName, " in ", QelTranslator::language);
    if (IsOnlyAnnounced(*experience)) return;
    // The choice of a language may call back after this method has returned, so the callback holds
    // a Ref and not the bare pointer. The language test refers to the parameter itself and is good
    // only during the call.
    const Ref<Config> book = experience;
    const auto view = [this, book](const std::string& code) { ViewExperienceWithSpecificLanguage(book, code); };
    OpenInLanguage([&](const std::string& code) { return experience->IsExperienceTranslationAvailable(code); }, {this, view});
}

void NuveltaMenuManager::ViewExperienceWithSpecificLanguage(Config* experience, const std::string& language) {
    ViewExperience(experience, language);
}
