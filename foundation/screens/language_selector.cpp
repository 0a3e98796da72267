/*
 * Fills a popup with one button per language and switches the app's language on a choice.
 * CreateSelectionGO copies the popup, Initialize adds the entries, and a click passes through
 * LanguageWasSelected to the caller's callback before the popup goes. QelTranslationLangSetter is
 * such a caller: its callback changes the language and loads the active scene again.
 */
#include "foundation/screens/language_selector.h"

#include <algorithm>

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/viewer_selection.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(QelLanguageSelectorGUIHandler, BASE(ListPopup), FIELD(languageSelectorBtnPrefab),
                   METHOD(LanguageWasSelected));
REGISTER_COMPONENT(QelTranslationLangSetter, FIELD(myBtnLanguage), METHOD(ChangeLanguageBtnClicked), METHOD(ChangeLanguage),
                   METHOD(ChangeLanguageToMyBtnLanguage), METHOD(GoToTopOfGUI));

QelLanguageSelectorGUIHandler* QelLanguageSelectorGUIHandler::CreateSelectionGO(
    Callback<const std::string&> callback, const std::optional<std::vector<std::string>>& availableLangs,
    const std::string& forceLangSelected, SceneObject* parent) {
    SceneObject* prefab = QelResourceManager::GetResource(QelTranslator::languageSelectorPrefabName);
    if (!parent) parent = QelMCManager::ContentObject();
    // The handler is looked for on the template itself, so that a failure leaves no half-made
    // popup in the scene.
    if (!prefab || !parent || !prefab->Get<QelLanguageSelectorGUIHandler>()) {
        LogError("QelLanguageSelectorGUIHandler: can't show ", QelTranslator::languageSelectorPrefabName);
        return nullptr;
    }
    auto* picker = prefab->Copy(parent)->Get<QelLanguageSelectorGUIHandler>();
    picker->Initialize(std::move(callback), availableLangs.value_or(QelTranslator::supportedLanguages), forceLangSelected);
    return picker;
}

void QelLanguageSelectorGUIHandler::Initialize(Callback<const std::string&> callback, const std::string& forceLangSelected) {
    Initialize(std::move(callback), QelTranslator::supportedLanguages, forceLangSelected);
}

void QelLanguageSelectorGUIHandler::Initialize(Callback<const std::string&> callback, const std::vector<std::string>& availableLangs,
                                               const std::string& forceLangSelected) {
    // Without a forced choice the app's current language is the selected one.
    const std::string selected = forceLangSelected.empty() ? QelTranslator::language : forceLangSelected;
    // The last entry is known by its address and not its code, so a code listed twice doesn't
    // count as last too early. With an empty list the loop never runs and back() isn't touched.
    for (const std::string& code : availableLangs) AddButton(code, code == selected, &code == &availableLangs.back());
    RecalculatePanelHeight();
    selectorCallback = std::move(callback);
}

// A code without a known name is shown as it is.
static std::string DisplayName(const std::string& code) {
    const auto& names = QelTranslator::languageNamesByCode;
    const auto found = std::ranges::find(names, code, &std::pair<std::string, std::string>::first);
    return found == names.end() ? code : QelTranslator::GetTerm(found->second);
}

void QelLanguageSelectorGUIHandler::AddButton(const std::string& code, bool isSelected, bool isLast) {
    if (!languageSelectorBtnPrefab) return;
    // The copy stands beside its template and is moved behind its siblings, which keeps the order
    // of the list. It must be switched on because the template is hidden.
    SceneObject* entry = languageSelectorBtnPrefab->Copy(languageSelectorBtnPrefab->Parent());
    entry->SetName("Selector_" + code);
    entry->MoveToLast();
    entry->SetActive(true);
    if (auto* button = entry->GetBelowWithInactive<Button>()) {
        // The code is captured by value, since the list it comes from needn't outlive Initialize.
        button->onClick.Add(this, [this, code] { LanguageWasSelected(code); });
        // The selected language can't be clicked, so choosing it again doesn't set off the
        // callback.
        button->SetInteractable(!isSelected);
    }
    for (RichLabel* label : entry->GetAllBelowWithInactive<RichLabel>()) {
        if (label->object->Name() == "LanguageName") label->SetText(DisplayName(code));
        // The code "en", for example, is shown as "[en]".
        if (label->object->Name() == "LanguageCode") label->SetText("[" + code + "]");
    }
    for (Image* image : entry->GetAllBelowWithInactive<Image>()) {
        // Separators stand between entries, so the last one has none.
        if (isLast && image->object->Name() == "Separator") image->object->SetActive(false);
    }
}

void QelLanguageSelectorGUIHandler::LanguageWasSelected(std::string lang) {
    LogInfo("QelLanguageSelectorGUIHandler: Language selected: ", lang);
    // The callback runs while the popup still exists; the popup is destroyed only afterwards.
    selectorCallback(lang);
    object->Destroy();
}

// ---- changing the app's language ----

void QelTranslationLangSetter::ChangeLanguageBtnClicked() {
    // No list is given, so all supported languages are offered, with the current one marked as
    // selected.
    auto* picker = QelLanguageSelectorGUIHandler::CreateSelectionGO(
        Callback<const std::string&>(this, [this](const std::string& lang) { ChangeLanguage(lang); }), {}, QelTranslator::language);
    if (picker) picker->object->SetName("LanguagePicker");
}

void QelTranslationLangSetter::ChangeLanguage(std::string newLang) {
    LogInfo("*************** QelTranslationLangSetter: setting language to ", newLang);
    // Both the viewer's selection and the translator must hold the new language before the scene
    // is loaded, so that it is built in it. Without a scene manager the language changes, but
    // nothing is loaded anew.
    ViewerSelection::language = newLang;
    QelTranslator::ChangeSelectedLanguage(newLang);
    if (QelSceneManager::instance) QelSceneManager::instance->LoadScene(ActiveSceneName());
}

Routine QelTranslationLangSetter::SetAsLastSibling() {
    // Moved again in each of three frames, so that siblings added in the meantime don't stay in
    // front of it.
    for (int i = 0; i < 3; ++i) {
        co_await NextFrame();
        object->MoveToLast();
    }
}
