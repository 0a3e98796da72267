/*
 * Lets an author pick an object package and hands the pick, or null, to the caller's callback.
 * ChooseObject opens the popup and stores the callback before it asks for the cards. ShowObjects
 * runs then and again when the catalogue reports an update. A card and the close button both end
 * in Choose, which dooms the popup and then answers the caller.
 */
#include "authoring/lesson_editor/object_source_picker.h"

#include "authoring/lesson_editor/texts.h"
#include "authoring/library/popup.h"
#include "catalogue/cards/plain_card.h"
#include "catalogue/packages/remote_objects_manager.h"

REGISTER_COMPONENT(ObjectSourcePicker, FIELD(emptyFeedback));

void ObjectSourcePicker::ChooseObject(Choice choice) {
    auto* chooser = OpenPopup<ObjectSourcePicker>("RemoteObjectPickerGUI");
    auto* picker = chooser ? chooser->Get<ExperiencePickerGUIHandler>() : nullptr;
    if (!picker) return choice(nullptr);
    chooser->choice_ = std::move(choice);
    if (picker->titleText) picker->titleText->SetText(EditorText("editorChooseObject", "Choose Object Source:"));
    if (picker->closeButton) picker->closeButton->onClick.Add(chooser, &ObjectSourcePicker::OnCancel);
    RemoteObjectsManager::AddUpdateListener({chooser, &ObjectSourcePicker::ShowObjects});
    chooser->ShowObjects();
}

void ObjectSourcePicker::ShowObjects() {
    auto* picker = Get<ExperiencePickerGUIHandler>();
    for (RemoteObjectSetupConfig* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        const bool isObject = package->type == RemoteObjectSetupConfig::Asset && !package->IsTagged("legacy");
        // The order of the tests matters: a name enters shown_ only for a package that counts as
        // an object, so emptyFeedback can go by shown_. On a later run insert fails for a name met
        // before.
        if (!isObject || !shown_.insert(package->packageName).second) continue;
        auto* card = picker->AddCard(package);
        if (card) card->RegisterOpenActionOverride({this, [this, chosen = Ref(package)] { Choose(chosen); }});
    }
    picker->RefreshLayout();
    if (emptyFeedback) emptyFeedback->SetActive(shown_.empty());
}

void ObjectSourcePicker::Choose(RemoteObjectSetupConfig* package) {
    if (object->IsDoomed()) return;  // two quick presses
    object->Destroy();
    choice_(package);
}
