// How a card of a home screen opens its experience.
#include <algorithm>

#include "catalogue/cards/opening.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/home_screen.h"
#include "engine/platform/device.h"
#include "foundation/text/translator.h"

// One language with text is enough. The keys of languageNamesByCode are the language codes that
// the package is asked for.
static bool HasLessonText(const RemoteObjectSetupConfig& experience) {
    return std::ranges::any_of(QelTranslator::languageNamesByCode,
                               [&](const auto& language) { return experience.IsExperienceTranslationAvailable(language.first); });
}

void EditionMenuManager::LoadExperience(Config* experience) {
    if (!experience || IsPlaceholder(*experience, GetEdition().texts)) return;
    // A web-based lesson leaves for the web only if it has text in no language. With text in even
    // one, it opens in the app like the others.
    if (experience->IsWebBasedExperience() && !HasLessonText(*experience)) return OpenOnTheWeb(experience);
    // The callback takes a copy of the id and looks the package up again when a language is known,
    // so it doesn't depend on this pointer staying valid. The language test below refers to the
    // local pointer and may only be used during this call.
    const std::string id = experience->packageName;
    const auto view = [this, id](const std::string& code) {
        ViewExperienceWithSpecificLanguage(RemoteObjectsManager::GetRemoteObjectConfig(id), code);
    };
    OpenInLanguage([&](const std::string& code) { return experience->IsExperienceTranslationAvailable(code); }, {this, view});
}

void EditionMenuManager::ViewExperienceWithSpecificLanguage(Config* experience, const std::string& language) {
    ViewExperience(experience, language);
}

// ---- lessons that are a place on the web ----

void EditionMenuManager::OpenOnTheWeb(Config* experience) {
    const std::string id = experience->packageName;
    const auto open = [this, id](const std::string& code) { OpenExperienceRemoteURL(RemoteObjectsManager::GetRemoteObjectConfig(id), code); };
    // A language can be chosen here if the lesson has an address for it, whether or not there is
    // text.
    OpenInLanguage([&](const std::string& code) { return !experience->GetWebBasedExperienceURL(code).empty(); }, {this, open});
}

void EditionMenuManager::OpenExperienceRemoteURL(Config* experience, const std::string& language) {
    // The lookup by id in OpenOnTheWeb hands its result straight on, so a null ends here.
    if (!experience) return;
    OpenAddress(experience->GetWebBasedExperienceURL(language));
    experience->MarkURLVisit();
    PackageCardsChanged()(experience);
}
