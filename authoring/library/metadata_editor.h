#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "authoring/library/creator_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"

// What the metadata editor asks of whoever keeps the item. The library does so for both kinds; the model editor may put
// functions of its own in for models. Each means what the library's operation of that name does.
struct ItemKeeper {
    std::shared_ptr<Sprite> (*getPreviewImage)(const std::string& id) = &CreatorManager::GetPreviewImage;
    bool (*isIDValid)(const std::string& id, std::string& error) = &CreatorManager::IsIDValid;
    bool (*addTranslationTerms)(RemoteObjectSetupConfig* config, const std::vector<QelTranslator::Term>& terms,
                                std::string* error) = &CreatorManager::AddTranslationTermsForExperience;
    bool (*switchID)(const std::string& oldID, const std::string& newID, RemoteObjectSetupConfig* config,
                     std::string* error) = &CreatorManager::SwitchRemoteSetupID;
    bool (*deleteItem)(const std::string& id) = &CreatorManager::DeleteExperience;
};

// The popup in which an author describes an item: id, picture, texts in any language, subjects, apps, order and version.
// It stays open until all is saved. The item may have another id afterwards, and with it other paths: ask its description.
//
//   CreatorMetadataGUIHandler::Open(config, CreatorManager::Experience, {this, &LessonEditor::ShowMetadata});
class CreatorMetadataGUIHandler : public Component, public ICancel {
public:
    using TextField = Ref<InputField>;

    static ItemKeeper modelKeeper;

    Ref<RemoteObjectSetupConfig> myConfig;
    Callback<> doneListener;  // after it was saved, cancelled or deleted
    std::string originalID;
    TextField idInput;
    Ref<TextGraphic> informIDActual;
    Ref<SceneObject> idErrorPopup;
    Ref<TextGraphic> idErrorMsg;
    Ref<Button> changeIconBtn, setIconBtn;
    Ref<Image> iconImageHolder;
    TextField orderInform;
    Ref<TextGraphic> informVersion;
    Ref<Button> increaseVersionBtn;
    Ref<Button> changeTagsBtn;
    Ref<SceneObject> changeTagsPanelGO, changeTagsPanelTagPrefab;
    Ref<Button> changeOwnersBtn;
    Ref<SceneObject> changeOwnersPanelGO, changeOwnersPanelOwnerPrefab;
    Ref<Button> cancelEdit, saveEdit, deleteExperience;
    bool changedPreview = false;
    TextField title, description;  // in the language it was opened in
    Ref<TextGraphic> titleLangCode, descriptionLangCode;
    TextField extraFieldInputPrefab;        // both hidden
    Ref<TextGraphic> extraFieldNamePrefab;  // may have a label "Lang"
    std::string currLangForMeta;
    std::map<std::string, TextField> titleInputsByLanguage, descriptionInputsByLanguage;
    std::vector<Ref<TextGraphic>> langCodeDisplays;
    std::map<std::string, Ref<RectTransform>> termTitleHolderByTermID;
    std::map<std::string, std::map<std::string, TextField>> extraInputsByLanguageByTermID;
    Ref<Button> changeLanguageBtn;
    CreatorManager::CreatorType myType = CreatorManager::Experience;

    static CreatorMetadataGUIHandler* Open(RemoteObjectSetupConfig* config, CreatorManager::CreatorType type, Callback<> doneCallback);
    void Initialize(RemoteObjectSetupConfig* config, CreatorManager::CreatorType type, Callback<> doneCallback);
    void UpdateIDActual(const std::string& inputID);
    void UpdateOrder(const std::string& inputOrder);
    void ChangePreview();
    void IncreaseVersion();
    void ChangeLanguageBtnClicked();
    void ChangeLangForMetadata(const std::string& newLang);
    void CancelEdit() { Close(); }
    void SaveEdit();
    void DeleteExperience();
    void DeleteAcceptCallback();

    void OnCancel() override;

private:
    const ItemKeeper& Keeper() const;
    void Close();
    void Wire();
    std::string AllTyped() const;
    void ShowPreview(std::shared_ptr<Sprite> preview);
    Routine PickPreview();
    void ShowLanguageCodes();
    void CreateExtraTermInput(const std::string& termID, const std::string& lang, bool skipLabel);
    void AddInputsFor(const std::string& lang);
    QelTranslator::Term GetTranslationTerm(const std::string& termID, const std::map<std::string, TextField>& inputsByLanguage) const;
    std::vector<QelTranslator::Term> CollectTerms() const;
    bool Write(const std::string& newID, std::string& error);

    std::string typedAtOpening_;
};

// An id as it is used: lower case, with "-" for blanks and underscores.
std::string NormalisedItemID(const std::string& typed);
