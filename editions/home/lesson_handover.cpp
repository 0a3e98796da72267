// How a card of a home screen opens its experience.
#include <algorithm>

#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/home_screen.h"
#include "engine/platform/device.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"
#include "foundation/text/translator.h"

static bool HasLessonText(const RemoteObjectSetupConfig& experience) {
    return std::ranges::any_of(QelTranslator::languageNamesByCode,
                               [&](const auto& language) { return experience.IsExperienceTranslationAvailable(language.first); });
}

void EditionMenuManager::LoadExperience(Config* experience) {
    if (!experience || IsPlaceholder(*experience)) return;
    if (experience->IsWebBasedExperience() && !HasLessonText(*experience)) return OpenOnTheWeb(experience);
    const std::string id = experience->packageName;
    const auto view = [this, id](const std::string& code) {
        ViewExperienceWithSpecificLanguage(RemoteObjectsManager::GetRemoteObjectConfig(id), code);
    };
    OpenInLanguage([&](const std::string& code) { return experience->IsExperienceTranslationAvailable(code); }, {this, view});
}

// Those announce what can't be had yet.
bool EditionMenuManager::IsPlaceholder(const Config& experience) const {
    if (!experience.packageName.starts_with("fake")) return false;
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm(GetEdition().texts, "bookCurrentlyUnavailable"),
                                         QelTranslator::GetTerm("simpleDialogueOK"), "ShortSimpleAlertMessageBlocking");
    return true;
}

void EditionMenuManager::OpenInLanguage(const std::function<bool(const std::string&)>& isAvailable, Callback<const std::string&> open) {
    if (isAvailable(QelTranslator::language)) return open(QelTranslator::language);
    std::vector<std::string> codes;
    for (const auto& [code, name] : QelTranslator::languageNamesByCode) {
        if (isAvailable(code)) codes.push_back(code);
    }
    QelLanguageSelectorGUIHandler::CreateSelectionGO(std::move(open), codes);
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm("experienceViewerCurrentLanguageUnavailable"),
                                         QelTranslator::GetTerm("simpleDialogueOK"));
}

void EditionMenuManager::ViewExperienceWithSpecificLanguage(Config* experience, const std::string& language) {
    if (!experience || !QelSceneManager::instance) return;
    ViewerSelection::language = language;
    ViewerSelection::experience = experience->packageName;
    QelSceneManager::instance->LoadScene("GenericContentViewer");
}

// ---- lessons that are a place on the web ----

void EditionMenuManager::OpenOnTheWeb(Config* experience) {
    const std::string id = experience->packageName;
    const auto open = [this, id](const std::string& code) { OpenExperienceRemoteURL(RemoteObjectsManager::GetRemoteObjectConfig(id), code); };
    OpenInLanguage([&](const std::string& code) { return !experience->GetWebBasedExperienceURL(code).empty(); }, {this, open});
}

void EditionMenuManager::OpenExperienceRemoteURL(Config* experience, const std::string& language) {
    if (!experience) return;
    OpenAddress(experience->GetWebBasedExperienceURL(language));
    experience->MarkURLVisit();
    PackageCardsChanged()(experience);
}
