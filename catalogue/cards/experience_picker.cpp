/*
 * Shows the packages of the library as a panel of cards and adds cards as the catalogue grows.
 * ExperiencePickerInitializer copies the panel into the scene, fills it once and then listens for
 * updates of the catalogue. For each id without a card it has the panel copy its card prefab, and
 * after each pass it asks for a new layout.
 */
#include "catalogue/cards/experience_picker.h"

#include "catalogue/cards/plain_card.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"

REGISTER_COMPONENT(ExperiencePickerGUIHandler, FIELD(titleText), FIELD(experienceCardPrefab), FIELD(closeButton));
REGISTER_COMPONENT(ExperiencePickerInitializer);

// ---- the panel ----

ExperienceCardGUIHandler* ExperiencePickerGUIHandler::AddCard(RemoteObjectSetupConfig* package) {
    if (!experienceCardPrefab || !package) return nullptr;
    // The copy goes beside the hidden prefab and is hidden like it, so it has to be switched on.
    SceneObject* copy = experienceCardPrefab->Copy(experienceCardPrefab->Parent());
    copy->SetActive(true);
    auto* card = copy->Get<ExperienceCardGUIHandler>();
    if (card) card->Initialize(package);
    return card;
}

void ExperiencePickerGUIHandler::RefreshLayout() { StartRoutine(RebuildNextFrame()); }

Routine ExperiencePickerGUIHandler::RebuildNextFrame() {
    co_await NextFrame();
    // The parent is looked up after the wait, since the prefab may have gone in the meantime.
    SceneObject* cards = experienceCardPrefab ? experienceCardPrefab->Parent() : nullptr;
    if (auto* place = cards ? cards->Get<RectTransform>() : nullptr) place->MarkLayout();
}

// ---- the whole catalogue ----

void ExperiencePickerInitializer::OnStart() {
    SceneObject* prefab = QelResourceManager::GetResource("ExperiencePickerGUI");
    SceneObject* root = QelMCManager::ContentObject();
    // A prefab without the picker component gives null here as well, and ends in the same error.
    picker = prefab && root ? prefab->Copy(root)->Get<ExperiencePickerGUIHandler>() : nullptr;
    if (!picker) return LogError("ExperiencePickerInitializer: can't show ExperiencePickerGUI");
    if (picker->titleText) picker->titleText->SetText("Base Experiences:");
    // This call shows what the library holds already; the listener adds what later updates bring.
    RemoteObjectsUpdate();
    RemoteObjectsManager::AddUpdateListener({this, &ExperiencePickerInitializer::RemoteObjectsUpdate});
}

ExperienceCardGUIHandler* ExperiencePickerInitializer::CreateObjectCard(const std::string& objID) {
    RemoteObjectSetupConfig* package = RemoteObjectsManager::GetRemoteObjectConfig(objID);
    ExperienceCardGUIHandler* card = picker ? picker->AddCard(package) : nullptr;
    // Each tagged card goes to the very front, so the last one made leads: heart, then moon, gives
    // moon, heart. Cards without the tag stay behind them in the order they were made.
    if (card && package->IsTagged("experience")) card->object->SetSiblingIndex(0);
    return card;
}

void ExperiencePickerInitializer::RemoteObjectsUpdate() {
    if (!picker || !RemoteObjectsManager::instance) return;
    for (const std::string& id : RemoteObjectsManager::instance->GetAllRemoteObjectsCurrentlyInLibrary()) {
        // An id that is in the map keeps its card, so an update does not disturb a download shown
        // there.
        if (!cardsByID.contains(id)) cardsByID[id] = CreateObjectCard(id);
    }
    picker->RefreshLayout();
}
