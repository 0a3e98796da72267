/*
 * Holds the steps that screens share when an experience is opened from a card: telling that it
 * can't be had yet, telling of a failed download, finding a language, and going to the viewer.
 * They pass on what was chosen through callbacks or through ViewerSelection, which the viewer's
 * scene can read after the change.
 */
#include "catalogue/cards/opening.h"

#include "catalogue/packages/remote_object_config.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"
#include "foundation/text/translator.h"

// Asking has an effect: for an announcement the alert is shown before true is returned, so the
// caller just has to stop.
bool IsPlaceholder(const RemoteObjectSetupConfig& experience, const std::string& termsFile) {
    if (!experience.IsAnnouncement()) return false;
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm(termsFile, "bookCurrentlyUnavailable"),
                                         QelTranslator::GetTerm("simpleDialogueOK"), "ShortSimpleAlertMessageBlocking");
    return true;
}

void TellThatDownloadFailed() {
    // This reference outlasts the call. While it still finds its dialog, further failures open no
    // second one.
    static Ref<SceneObject> dialog;
    if (dialog) return;
    const auto term = [](const char* id, const char* text) { return QelTranslator::GetTermWithFallback("home", id, text); };
    dialog = QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", term("downloadFailedTitle", "Could not finish download"),
                                                term("downloadFailedText", "Please try again later."), term("downloadFailedOk", "Ok"), "");
}

void OpenInLanguage(const std::function<bool(const std::string&)>& isAvailable, Callback<const std::string&> open,
                    const std::string& reasonTerm) {
    // With the app in "de" and an experience that has just "en", this is skipped, the selector
    // offers "en", and open runs once that is chosen.
    if (isAvailable(QelTranslator::language)) return open(QelTranslator::language);
    std::vector<std::string> codes;
    for (const auto& [code, name] : QelTranslator::languageNamesByCode) {
        if (isAvailable(code)) codes.push_back(code);
    }
    QelLanguageSelectorGUIHandler::CreateSelectionGO(std::move(open), codes);
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm(reasonTerm), QelTranslator::GetTerm("simpleDialogueOK"));
}

void ViewExperience(const RemoteObjectSetupConfig* experience, const std::string& language) {
    if (!experience || !QelSceneManager::instance) return;
    // LoadScene is given nothing but a name, so the language and the package must be set before it
    // is called.
    ViewerSelection::language = language;
    ViewerSelection::experience = experience->packageName;
    QelSceneManager::instance->LoadScene("GenericContentViewer");
}
