/*
 * Runs the popup in which an author edits the metadata of one library item. Open creates it, and
 * Initialize fills the widgets from the item's config before Wire attaches the listeners. Tags,
 * owner apps and order go into the config as soon as they change, while id, version, texts and
 * picture wait in the widgets until SaveEdit hands them to Write. Each language gets its own set
 * of input fields, kept in maps by language code, so switching languages only changes which fields
 * are visible. The ID under which the item is currently stored stays in originalID, which
 * validation, saving and deleting all rely on.
 */
#include "authoring/library/metadata_editor.h"

#include <glib.h>

#include <algorithm>

#include "authoring/library/popup.h"
#include "engine/render/sprite.h"
#include "engine/ui/file_picker.h"
#include "engine/ui/toggle.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"

using Editor = CreatorMetadataGUIHandler;

REGISTER_COMPONENT(CreatorMetadataGUIHandler, FIELD(idInput), FIELD(informIDActual), FIELD(idErrorPopup), FIELD(idErrorMsg),
                   FIELD(changeIconBtn), FIELD(setIconBtn), FIELD(iconImageHolder), FIELD(orderInform), FIELD(informVersion),
                   FIELD(increaseVersionBtn), FIELD(changeTagsBtn), FIELD(changeTagsPanelGO), FIELD(changeTagsPanelTagPrefab),
                   FIELD(changeOwnersBtn), FIELD(changeOwnersPanelGO), FIELD(changeOwnersPanelOwnerPrefab), FIELD(cancelEdit),
                   FIELD(saveEdit), FIELD(deleteExperience), FIELD(title), FIELD(description), FIELD(titleLangCode),
                   FIELD(descriptionLangCode), FIELD(extraFieldInputPrefab), FIELD(extraFieldNamePrefab), FIELD(changeLanguageBtn));

ItemKeeper Editor::modelKeeper;

// Lowercases the text by UTF-8 rules and turns spaces and underscores into hyphens, so "My
// Cool_Item" becomes "my-cool-item". Nothing is trimmed: a leading space ends up as a leading
// hyphen. Replacing single bytes is fine here because an ASCII byte never occurs inside a
// multi-byte UTF-8 character.
std::string NormalisedItemID(const std::string& typed) {
    // GLib allocates the result, so it must be released with g_free. The -1 says that the input
    // ends at its null terminator.
    const std::unique_ptr<char, void (*)(void*)> lower(g_utf8_strdown(typed.c_str(), -1), g_free);
    std::string id = lower.get();
    std::ranges::replace_if(id, [](char c) { return c == ' ' || c == '_'; }, '-');
    return id;
}

// Depends on myType, so Initialize has to set the type before anything asks for a keeper. Models
// share the static modelKeeper; every other type gets the one local instance, built on first use.
const ItemKeeper& Editor::Keeper() const {
    static const ItemKeeper library;
    return myType == CreatorManager::Model ? modelKeeper : library;
}

// A term that is missing for the language reads as an empty string, so callers can't tell it from
// a stored empty text.
static std::string TermOf(RemoteObjectSetupConfig& item, const std::string& id, const std::string& lang) {
    return item.GetTerm(id, lang).value_or("");
}

// ---- opening ----

// A hidden original becomes a toggle for each id; what is switched is the item's own list.
static void AddToggles(Editor* editor, SceneObject* prefab, const std::vector<std::string>& ids, const char* namePrefix,
                       std::vector<std::string> RemoteObjectSetupConfig::*list) {
    if (!prefab) return;
    for (const std::string& id : ids) {
        SceneObject* copy = prefab->Copy(prefab->Parent());
        copy->SetName(id);
        copy->SetActive(true);
        auto* toggle = copy->GetBelowWithInactive<Toggle>();
        if (!toggle) continue;
        // The id itself serves as the caption when no translation exists for the prefixed key.
        toggle->SetCaptionText(QelTranslator::GetTermWithFallback("", namePrefix + id, id));
        // The starting state comes from the item's list and is set silently, since filling the
        // panel is not an edit.
        toggle->SetOnSilently(std::ranges::count((*editor->myConfig).*list, id) > 0);
        // The id is captured by value because the loop variable is gone by the time somebody
        // clicks. The member pointer lets one function serve both tags and owner apps.
        toggle->onChange.Add(editor, [editor, id, list](bool isOn) {
            if (!editor->myConfig) return;
            auto& chosen = (*editor->myConfig).*list;
            // Erasing first keeps an id from being listed twice. With the list {a, b}, switching a
            // on again gives {b, a}, and switching it off gives {b}.
            std::erase(chosen, id);
            if (isOn) chosen.push_back(id);
        });
    }
}

// Returns null without calling doneCallback when there is no config or the popup could not be
// opened.
Editor* Editor::Open(RemoteObjectSetupConfig* config, CreatorManager::CreatorType type, Callback<> doneCallback) {
    auto* editor = config ? OpenPopup<Editor>("CardMetadataEditor") : nullptr;
    if (editor) editor->Initialize(config, type, std::move(doneCallback));
    return editor;
}

void Editor::Initialize(RemoteObjectSetupConfig* config, CreatorManager::CreatorType type, Callback<> doneCallback) {
    LogInfo("Initializing Metadata GUI - ", config->packageName);
    myConfig = config;
    myType = type;
    doneListener = std::move(doneCallback);
    originalID = config->packageName;
    idInput->SetText(originalID);
    // The listeners are attached only in Wire, so the normalised ID and the error state have to be
    // set by hand here.
    UpdateIDActual(originalID);
    ShowPreview(Keeper().getPreviewImage(originalID));
    orderInform->SetText(Concat(config->order));
    informVersion->SetText(Concat(config->version));

    currLangForMeta = QelTranslator::language;
    // The fields already in the popup serve the current language; fields for other languages are
    // copied from them on demand.
    titleInputsByLanguage = {{currLangForMeta, title}};
    descriptionInputsByLanguage = {{currLangForMeta, description}};
    title->SetText(TermOf(*config, "title", currLangForMeta));
    description->SetText(TermOf(*config, "description", currLangForMeta));
    // This assignment has to come before the extra terms, which append their own labels to the
    // list. ShowLanguageCodes follows them so that it reaches those labels too.
    langCodeDisplays = {titleLangCode, descriptionLangCode};
    for (const std::string& term : CreatorManager::GetExtraTermsForTranslationFiles()) CreateExtraTermInput(term, currLangForMeta, false);
    ShowLanguageCodes();

    using Item = RemoteObjectSetupConfig;
    AddToggles(this, changeTagsPanelTagPrefab, CreatorManager::GetPossibleTagsList(), "tagName", &Item::tags);
    AddToggles(this, changeOwnersPanelOwnerPrefab, CreatorManager::GetOwnerAppsList(), "ownerApp", &Item::ownerApps);
    Wire();
    // The snapshot is taken once every field is filled, so that OnCancel compares against the
    // untouched state.
    typedAtOpening_ = AllTyped();
    if (Trim(title->Text()).empty()) title->Focus();
}

void Editor::Wire() {
    // Buttons passed through here are optional and skipped when unset. The two input fields below
    // are used without a check and must be present.
    const auto press = [&](const Ref<Button>& button, auto action) {
        if (button) button->onClick.Add(this, action);
    };
    idInput->onChange.Add(this, &Editor::UpdateIDActual);
    orderInform->onChange.Add(this, &Editor::UpdateOrder);
    press(changeIconBtn, &Editor::ChangePreview);
    press(setIconBtn, &Editor::ChangePreview);
    press(increaseVersionBtn, &Editor::IncreaseVersion);
    press(changeTagsBtn, [this] { changeTagsPanelGO->SetActive(true); });
    press(changeOwnersBtn, [this] { changeOwnersPanelGO->SetActive(true); });
    press(changeLanguageBtn, &Editor::ChangeLanguageBtnClicked);
    press(cancelEdit, &Editor::CancelEdit);
    press(saveEdit, &Editor::SaveEdit);
    press(deleteExperience, &Editor::DeleteExperience);
}

// Saving, cancelling by Escape and deleting all end here, so the listener isn't told which of them
// happened. The check for a doomed object keeps a second call from notifying it again.
void Editor::Close() {
    if (object->IsDoomed()) return;
    object->Destroy();
    doneListener();
}

std::string Editor::AllTyped() const {
    std::string texts;
    // Inactive fields count as well, so text typed in a language that is now hidden is still
    // noticed. A newly added field contributes at least its line break, so opening another
    // language also makes the result differ.
    for (const auto* field : object->GetAllBelowWithInactive<InputField>()) texts += field->Text() + "\n";
    return texts;
}

// Escape must not throw away what somebody wrote; "Cancel" may.
void Editor::OnCancel() {
    // The picture needs its own flag because AllTyped sees only text.
    if (!changedPreview && AllTyped() == typedAtOpening_) Close();
}

// ---- id, order, version ----

void Editor::UpdateIDActual(const std::string& inputID) {
    const std::string id = NormalisedItemID(inputID);
    informIDActual->SetText(id);
    std::string error;
    // The item's own ID passes without asking the keeper. The active state of idErrorPopup then
    // holds the verdict, and SaveEdit reads it from there.
    const bool isFine = id == originalID || Keeper().isIDValid(id, error);
    idErrorPopup->SetActive(!isFine);
    if (!isFine) idErrorMsg->SetText(error);
}

void Editor::UpdateOrder(const std::string& inputOrder) {
    // Text that is not a number leaves the former order in place, for example while the field is
    // empty.
    if (myConfig) myConfig->order = ParseInt(inputOrder).value_or(myConfig->order);
}

void Editor::IncreaseVersion() {
    if (!myConfig) return;
    // Hiding the button limits the increase to one step per opening. The config keeps its version
    // until SaveEdit reads the text: with version 4, the popup shows 5 and the config still says
    // 4.
    increaseVersionBtn->object->SetActive(false);
    informVersion->SetText(Concat(myConfig->version + 1));
}

// ---- picture ----

void Editor::ShowPreview(std::shared_ptr<Sprite> preview) {
    // Without a picture both the holder and the change button are hidden, and the holder keeps
    // whatever sprite it had.
    iconImageHolder->object->SetActive(preview != nullptr);
    if (changeIconBtn) changeIconBtn->object->SetActive(preview != nullptr);
    if (preview) iconImageHolder->SetSprite(std::move(preview));
}

void Editor::ChangePreview() { StartRoutine(PickPreview()); }

Routine Editor::PickPreview() {
    const FileAnswer answer = FilePicker::Ask({.title = QelTranslator::GetTerm("fileBrowserLoadImageTitle"),
                                               .button = QelTranslator::GetTerm("fileBrowserLoadBtn"),
                                               .filters = {{"Images", {".jpg", ".png"}}},
                                               .defaultEnding = ".png"});
    co_await answer;
    // Closing the file picker without a choice ends the routine quietly and leaves the present
    // picture alone.
    if (!answer.HasSucceeded()) co_return;
    // Reading and decoding happen in the background, so the path is copied into the lambda and no
    // widget is touched there. A file that can't be read gives null, which leads to the alert
    // below.
    const auto read = [path = answer.Path()] {
        const auto bytes = ReadBytes(path);
        return bytes ? RemoteObjectSetupConfig::LoadSquareSpriteFromFile(*bytes) : nullptr;
    };
    auto sprite = co_await InBackground<std::shared_ptr<Sprite>>(read);
    if (!sprite) {
        QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm("experienceCreatorUnreadablePicture"), QelTranslator::GetTerm("simpleDialogueOK"));
        co_return;
    }
    ShowPreview(std::move(sprite));
    // Set only after a usable sprite is on display, because Write takes the picture from
    // iconImageHolder when this flag is set.
    changedPreview = true;
}

// ---- languages ----

void Editor::ShowLanguageCodes() {
    for (const auto& display : langCodeDisplays) {
        if (display) display->SetText(Concat("[", currLangForMeta, "]"));
    }
}

void Editor::CreateExtraTermInput(const std::string& termID, const std::string& lang, bool skipLabel) {
    if (!extraFieldInputPrefab || !extraFieldNamePrefab) return;
    // Each term has one label shared by all languages. Only the first call for a term creates it;
    // later languages pass skipLabel and reuse the stored holder.
    if (!skipLabel) {
        auto* name = CopyWith(extraFieldNamePrefab.Get(), extraFieldNamePrefab->object->Parent());
        name->object->MoveToLast();
        name->SetText(QelTranslator::GetTermWithFallback("", "extraTerm" + termID, termID));
        name->object->SetActive(true);
        for (auto* label : name->object->GetAllBelowWithInactive<TextGraphic>()) {
            if (label->object->Name() == "Lang") langCodeDisplays.push_back(label);
        }
        termTitleHolderByTermID[termID] = name->Get<RectTransform>();
    }
    auto* input = CopyWith(extraFieldInputPrefab.Get(), extraFieldInputPrefab->object->Parent());
    const auto& holder = termTitleHolderByTermID[termID];
    // Placing the field right after its label keeps the pairs together. Fields of several
    // languages pile up behind the same label, of which ChangeLangForMetadata shows one.
    if (holder) input->object->SetSiblingIndex(holder->object->SiblingIndex() + 1);
    input->SetText(TermOf(*myConfig, termID, lang));
    input->object->SetActive(true);
    extraInputsByLanguageByTermID[termID][lang] = input;
}

void Editor::ChangeLanguageBtnClicked() {
    auto* picker = QelLanguageSelectorGUIHandler::CreateSelectionGO({this, &Editor::ChangeLangForMetadata}, {}, currLangForMeta);
    if (picker) picker->object->SetName("LanguagePickerForExperienceMetadata");
}

// The copy starts with what the first one says, so that there is something to translate; stored texts take its place.
static Ref<InputField> CopyInput(const Ref<InputField>& original, RemoteObjectSetupConfig& item, const char* term, const std::string& lang) {
    auto* copy = CopyWith(original.Get(), original->object->Parent());
    copy->object->SetSiblingIndex(original->object->SiblingIndex());
    // Once HasTerms() is true, a language lacking this term starts with an empty field, not with
    // the first field's text.
    copy->SetText(item.HasTerms() ? TermOf(item, term, lang) : original->Text());
    return copy;
}

void Editor::AddInputsFor(const std::string& lang) {
    titleInputsByLanguage[lang] = CopyInput(title, *myConfig, "title", lang);
    descriptionInputsByLanguage[lang] = CopyInput(description, *myConfig, "description", lang);
    for (const std::string& term : CreatorManager::GetExtraTermsForTranslationFiles()) CreateExtraTermInput(term, lang, true);
}

void Editor::ChangeLangForMetadata(const std::string& newLang) {
    if (!myConfig) return;
    currLangForMeta = newLang;
    ShowLanguageCodes();
    // The title map stands for all fields of a language, since AddInputsFor creates them together.
    // Fields are made once and then only hidden, so returning to a language finds the typed text
    // again.
    if (!titleInputsByLanguage.contains(newLang)) AddInputsFor(newLang);
    const auto show = [&](const std::map<std::string, TextField>& inputs) {
        for (const auto& [lang, input] : inputs) {
            if (input) input->object->SetActive(lang == newLang);
        }
    };
    show(titleInputsByLanguage);
    show(descriptionInputsByLanguage);
    for (const auto& [term, inputs] : extraInputsByLanguageByTermID) show(inputs);
}

// ---- saving ----

// Languages that nobody opened keep their texts.
QelTranslator::Term Editor::GetTranslationTerm(const std::string& termID, const std::map<std::string, TextField>& inputsByLanguage) const {
    QelTranslator::Term term{termID, {}};
    // For opened languages the field decides, even when it has been emptied: the empty text is
    // passed on instead of the stored one.
    for (const auto& [lang, input] : inputsByLanguage) term.messageByLanguage[lang] = input ? input->Text() : "";
    for (const std::string& lang : QelTranslator::supportedLanguages) {
        if (inputsByLanguage.contains(lang)) continue;
        const std::string text = TermOf(*myConfig, termID, lang);
        if (!text.empty()) term.messageByLanguage[lang] = text;
    }
    return term;
}

std::vector<QelTranslator::Term> Editor::CollectTerms() const {
    auto terms = myConfig->GetAllTerms();
    // Terms this popup can edit are taken out and rebuilt from the fields, so no ID appears twice.
    // All other terms pass through unchanged.
    std::erase_if(terms, [&](const QelTranslator::Term& term) {
        return term.id == "title" || term.id == "description" || extraInputsByLanguageByTermID.contains(term.id);
    });
    terms.push_back(GetTranslationTerm("title", titleInputsByLanguage));
    terms.push_back(GetTranslationTerm("description", descriptionInputsByLanguage));
    for (const auto& [term, inputs] : extraInputsByLanguageByTermID) terms.push_back(GetTranslationTerm(term, inputs));
    return terms;
}

// Works in a fixed order: picture, texts, ID, then the file. The first failure stops it with the
// reason in error, and finished steps stay done, so the state is updated along the way to let
// another try continue from there.
bool Editor::Write(const std::string& newID, std::string& error) {
    if (changedPreview) {
        const auto picture = iconImageHolder->GetSprite();
        // The picture is stored under originalID, so this has to run before the ID is switched.
        if (!CreatorManager::PreviewImageChanged(originalID, picture, &error)) return false;
        myConfig->OverridePreviewImage(picture);  // also where no menu is open
        changedPreview = false;
    }
    if (!Keeper().addTranslationTerms(myConfig, CollectTerms(), &error)) return false;
    myConfig->ReloadTranslationFiles();
    if (newID != originalID) {
        if (!Keeper().switchID(originalID, newID, myConfig, &error)) return false;
        // If the save below fails, the next try sees the new ID as the item's own, so it passes
        // validation and is not switched a second time.
        originalID = newID;
    }
    return CreatorManager::SaveExperienceToFile(newID, myConfig, &error);
}

void Editor::SaveEdit() {
    if (!myConfig) return Close();
    LogInfo("Saving an edit on ", myConfig->packageName);
    // Validates once more against the keeper's present state, and refreshes informIDActual, whose
    // normalised text is what gets saved.
    UpdateIDActual(idInput->Text());
    if (idErrorPopup->IsActiveSelf()) {
        QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm("experienceCreatorMetadataFixIDMessage"),
                                             QelTranslator::GetTerm("simpleDialogueOK"), "", 3);
        return;
    }
    const int formerVersion = myConfig->version;
    // The version must be in the config before Write, which saves that config. Unreadable text
    // keeps the former number.
    myConfig->version = ParseInt(informVersion->Text()).value_or(formerVersion);
    std::string error;
    if (Write(informIDActual->Text(), error)) return Close();
    myConfig->version = formerVersion;  // what was typed stays in the popup for another try
    TellThatNothingWasSaved(error);
}

// ---- deleting ----

void Editor::DeleteExperience() {
    const auto term = [](const char* id) { return QelTranslator::GetTerm(id); };
    // Nothing is removed here; deletion waits for the yes callback, and declining only writes a
    // log line.
    QelUIMessageHandler::ShowYesNoDialogue(term("experienceCreatorDeleteConfirmTitle"), term("experienceCreatorDeleteConfirmTxt"),
                                           term("experienceCreatorDeleteConfirmBtn"), term("experienceCreatorDeleteCancelBtn"),
                                           {this, &Editor::DeleteAcceptCallback}, {this, [] { LogInfo("User Canceled delete"); }});
}

void Editor::DeleteAcceptCallback() {
    // Deletes by the stored ID, whatever has been typed in the ID field since. On failure the
    // popup stays open.
    if (myConfig && !Keeper().deleteItem(originalID)) return TellThatNothingWasSaved(originalID);
    Close();
}
