#include "authoring/lesson_editor/object_source_picker.h"

#include "authoring/lesson_editor/texts.h"
#include "authoring/library/popup.h"
#include "catalogue/cards/experience_card.h"
#include "catalogue/packages/remote_objects_manager.h"

REGISTER_COMPONENT(ExperiencePickerGUIHandler, FIELD(titleText), FIELD(experienceCardPrefab), FIELD(emptyFeedback), FIELD(closeButton));

void ExperiencePickerGUIHandler::ChooseObject(Choice choice) {
    auto* picker = OpenPopup<ExperiencePickerGUIHandler>("RemoteObjectPickerGUI");
    if (!picker) return choice(nullptr);
    picker->choice_ = std::move(choice);
    if (picker->titleText) picker->titleText->SetText(EditorText("editorChooseObject", "Choose Object Source:"));
    if (picker->closeButton) picker->closeButton->onClick.Add(picker, &ExperiencePickerGUIHandler::OnCancel);
    RemoteObjectsManager::AddUpdateListener({picker, &ExperiencePickerGUIHandler::ShowObjects});
    picker->ShowObjects();
}

void ExperiencePickerGUIHandler::ShowObjects() {
    for (RemoteObjectSetupConfig* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        const bool isObject = package->type == RemoteObjectSetupConfig::Asset && !package->IsTagged("legacy");
        if (!isObject || !shown_.insert(package->packageName).second) continue;
        SceneObject* card = experienceCardPrefab->Copy(experienceCardPrefab->Parent());
        card->SetActive(true);
        card->Get<ExperienceCatalogueCardGUIHandler>()->Initialize(package, {this, &ExperiencePickerGUIHandler::Choose});
    }
    if (emptyFeedback) emptyFeedback->SetActive(shown_.empty());
}

void ExperiencePickerGUIHandler::Choose(RemoteObjectSetupConfig* package) {
    if (object->IsDoomed()) return;  // two quick presses
    object->Destroy();
    choice_(package);
}
