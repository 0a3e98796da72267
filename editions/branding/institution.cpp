/*
 * Keeps the id of the chosen institution in memory and in inst.txt, and brings its terms and
 * pictures into a folder of its own. Reading the id, setting it and adding a listener go through
 * Initialize, which at first use loads the saved id and starts a download if a file is missing. A
 * change is saved, its download started and the listeners told without waiting for the files, so
 * listeners must cope with files that arrive later.
 */
#include "editions/branding/institution.h"

#include <algorithm>

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/platform/files.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"
#include "foundation/core/deferred_calls.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(WhitelabelSupportManager);

std::string WhitelabelSupportManager::institution;
const std::vector<std::string> WhitelabelSupportManager::images{"mainLogo.png", "topBanner.png"};

static bool isInitialized = false;
static std::vector<Callback<>> changeListeners;

static std::string BrandingFolder() { return PersistentFolder() + "/wlabel"; }

std::string WhitelabelSupportManager::AssetsFolder(const std::string& id) { return BrandingFolder() + "/" + id + "/"; }

// The id becomes a folder, part of an address and part of a terms file's id, which ends at "__".
static bool IsUsable(const std::string& id) { return IsSinglePathComponent(id) && id.find("__") == id.npos; }

void WhitelabelSupportManager::Initialize() {
    // The flag is set before the work begins, so a call that comes back through GetInstitution, as
    // the source below does, returns here instead of starting over.
    if (std::exchange(isInitialized, true)) return;
    RemoteObjectsManager::SetInstitutionSource([] { return GetInstitution(); });
    LoadInstitutionFromFile();
    if (institution.empty()) return;
    // The terms are loaded before the pictures are looked at, so texts that are on the device can
    // be used even while a picture is missing.
    const bool hasTerms = LoadInstitutionTermsFile();
    const bool hasImages = std::ranges::all_of(images, [](const auto& name) { return FileExists(GetInstitutionAssetsFolder() + name); });
    if (hasTerms && hasImages) return;
    Component* host = RemoteObjectsManager::instance;
    if (!host) host = CoroutineHelper::Instance();
    // One missing file fetches the whole set again, as the routine doesn't look at what is already
    // there.
    host->StartRoutine(DownloadInstitutionAssets(institution));
}

void WhitelabelSupportManager::LoadInstitutionFromFile() {
    // No file, or one with nothing but blanks, means no institution.
    institution = Trim(ReadText(BrandingFolder() + "/inst.txt").value_or(""));
    if (institution.empty() || IsUsable(institution)) return;
    LogWarning("WhitelabelSupportManager: no institution can be called ", institution);
    institution.clear();
}

void WhitelabelSupportManager::SaveInstitutionOnFile() { WriteText(BrandingFolder() + "/inst.txt", institution); }

// The terms are registered under a name such as north_Terms, without the ending, because the
// replacers ask for them by that name. The result tells whether the file was there, not whether it
// held a certain term.
bool WhitelabelSupportManager::LoadInstitutionTermsFile() {
    const auto terms = ReadText(GetTermsFilePath());
    if (terms) QelTranslator::AddTranslationFile(TermsFileOf(institution), *terms);
    return terms.has_value();
}

const std::string& WhitelabelSupportManager::GetInstitution() {
    Initialize();
    return institution;
}

void WhitelabelSupportManager::SetNewInstitution(const std::string& newInstitution) {
    Initialize();
    // Setting the same id again neither downloads anything nor calls the listeners.
    if (newInstitution == institution) return;
    if (!newInstitution.empty() && !IsUsable(newInstitution)) {
        return LogError("WhitelabelSupportManager: no institution can be called ", newInstitution);
    }
    // The shared id has to change before the next steps: the routine compares its own id with it,
    // and the listeners read it. An empty id is saved as well, which makes the next start begin
    // without an institution.
    institution = newInstitution;
    SaveInstitutionOnFile();
    CoroutineHelper::Instance()->StartRoutine(DownloadInstitutionAssets(institution));
    RemoteObjectsManager::RefreshVersionsImmediatly();
    InvokeListenersOfInstitutionChange();
}

void WhitelabelSupportManager::AddListenerToInstitutionChange(Callback<> listener) {
    Initialize();
    changeListeners.push_back(std::move(listener));
}

void WhitelabelSupportManager::RemoveListener(const Callback<>& listener) {
    // One call takes out one entry, so a listener that was added twice has to be removed twice. An
    // unknown one is ignored.
    const auto found = std::ranges::find(changeListeners, listener);
    if (found != changeListeners.end()) changeListeners.erase(found);
}

void WhitelabelSupportManager::InvokeListenersOfInstitutionChange() {
    std::erase_if(changeListeners, [](const Callback<>& listener) { return !listener; });
    const auto listeners = changeListeners;  // they may add or remove some
    // Walking over the copy keeps the iterators valid; a listener added during the round is first
    // called at the next change.
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener) (*listener)();
}

// Ends without a word when another institution has taken over meanwhile: its own download is on the way.
Routine WhitelabelSupportManager::DownloadInstitutionAssets(std::string id) {
    if (id.empty()) co_return;
    LogInfo("Downloading institution files for ", id);
    // For the id north the files asked for are north/north_Terms.xml, north/mainLogo.png and
    // north/topBanner.png, below the configured base, which brings its own slash at the end.
    const std::string address = ConfigurationHandler::GetPropertyRawValue(whiteLabelBaseURLPropertyName) + id + "/";
    const std::string termsPath = TermsPath(id);
    const WebRequest terms(WebCall::Get(address + TermsFileOf(id) + ".xml"));
    co_await terms;
    // This comes before anything is written or handed to the translator, so a late answer leaves
    // no trace of an institution that was given up.
    if (id != institution) co_return;
    if (!terms.Succeeded()) {
        LogWarning("Got an error downloading new file (", termsPath, ") : ", terms.Error());
        co_return;
    }
    WriteText(termsPath, terms.Text());
    // The terms go to the translator before the pictures are fetched, so texts and colours can
    // change while the pictures are still on their way.
    QelTranslator::AddTranslationFile(TermsFileOf(id), terms.Text());

    for (const std::string& name : images) {
        const WebRequest image(WebCall::Get(address + name));
        co_await image;
        if (id != institution) co_return;
        if (!image.Succeeded()) {
            LogWarning("Got an error downloading new image (", name, ") : ", image.Error());
            // What was written so far stays. The next start finds a file missing and fetches the
            // set again.
            co_return;
        }
        WriteBytes(AssetsFolder(id) + name, image.Data());
    }
}

// The files on the device stay, so the next use of the class behaves like a new start of the app.
void WhitelabelSupportManager::ForgetForTests() {
    isInitialized = false;
    institution.clear();
    changeListeners.clear();
}
