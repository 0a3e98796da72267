/*
 * Fills one card of the author's library from its item's description and works out how the item
 * stands against the catalogue. Initialize puts in the texts and connects the buttons and two
 * listeners; afterwards a save calls UpdateInfo again, and changes of the catalogue or the login
 * call RefreshOnlinePanelBtn. Both rely on myConfig, and without one they leave the card as it is.
 * The state comes from OnlineStateOf, which compares versions only once IsTakenByOthers has ruled
 * out another author's package of the same name.
 */
#include "authoring/library/item_card.h"

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/creator_manager.h"
#include "catalogue/packages/remote_objects_manager.h"

REGISTER_COMPONENT(ExperienceCreatorCardGUIHandler, FIELD(idText), FIELD(titleText), FIELD(descriptionText), FIELD(prevImageSprite),
                   FIELD(editMetaBtn), FIELD(openBtn), FIELD(onlinePanelBtn), FIELD(upToDateFeedback), FIELD(needsUpdateFeedback),
                   FIELD(offlineFeedback));

using Card = ExperienceCreatorCardGUIHandler;

std::string TitleOf(RemoteObjectSetupConfig& item) {
    const std::string title(Trim(item.GetTerm("title").value_or("")));
    return title.empty() ? QelTranslator::GetTerm("creatorUntitled") : title;
}

bool IsTakenByOthers(const RemoteObjectSetupConfig& item) {
    if (!RemoteObjectsManager::HasRemoteObjectConfig(item.packageName)) return false;
    const std::string& owner = RemoteObjectsManager::GetRemoteObjectConfig(item.packageName)->creatorID;
    const std::string user = QelLoginManager::GetLoggedUserID();
    // Without a published owner, or with neither a creator nor a signed-in user to compare,
    // nothing can be told and the item isn't taken. Otherwise one match is enough: owner A,
    // creator A and user B is still the author's own.
    const bool isUnknown = owner.empty() || (item.creatorID.empty() && user.empty());
    return !isUnknown && owner != item.creatorID && owner != user;
}

OnlineState OnlineStateOf(const RemoteObjectSetupConfig& item) {
    // Another author's package counts as Offline before versions are compared: theirs at 5 and
    // this one at 2 would otherwise give UpToDate.
    if (!RemoteObjectsManager::HasRemoteObjectConfig(item.packageName) || IsTakenByOthers(item)) return OnlineState::Offline;
    const int published = RemoteObjectsManager::GetRemoteObjectConfig(item.packageName)->version;
    // Only a lower published version is outdated: 0 against 1 is, 2 against 1 isn't.
    return published < item.version ? OnlineState::Outdated : OnlineState::UpToDate;
}

void Card::Initialize(RemoteObjectSetupConfig* config) {
    UpdateInfo(config);
    if (editMetaBtn) editMetaBtn->onClick.Add(this, &Card::EditMetadataRequested);
    if (openBtn) openBtn->onClick.Add(this, &Card::EditExperienceRequested);
    if (onlinePanelBtn) onlinePanelBtn->onClick.Add(this, &Card::OpenOnlinePanel);
    RemoteObjectsManager::AddUpdateListener({this, &Card::RefreshOnlinePanelBtn});
    QelLoginManager::RegisterListenerForLoginStatusChange({this, &Card::RefreshOnlinePanelBtn});
}

void Card::UpdateInfo(RemoteObjectSetupConfig* config) {
    myConfig = config;
    if (!config) return;
    if (idText) idText->SetText(config->packageName);
    if (titleText) titleText->SetText(TitleOf(*config));
    if (descriptionText) descriptionText->SetText(config->GetTerm("description").value_or(""));
    const auto preview = CreatorManager::GetPreviewImage(config->packageName);
    if (preview && prevImageSprite) {
        prevImageSprite->SetSprite(preview);
        prevImageSprite->object->SetActive(true);
    }
    RefreshOnlinePanelBtn();
}

void Card::RefreshOnlinePanelBtn() {
    if (!myConfig) return;
    const OnlineState state = OnlineStateOf(*myConfig);
    if (upToDateFeedback) upToDateFeedback->SetActive(state == OnlineState::UpToDate);
    if (needsUpdateFeedback) needsUpdateFeedback->SetActive(state == OnlineState::Outdated);
    if (offlineFeedback) offlineFeedback->SetActive(state == OnlineState::Offline);
}

void Card::EditMetadataRequested() { CreatorManager::EditExperienceMetadata(myConfig); }
void Card::EditExperienceRequested() { CreatorManager::EditExperience(myConfig); }

void Card::OpenOnlinePanel() {
    if (QelLoginManager::IsLoggedIn()) {
        CreatorManager::OpenUploadMenu(myConfig);
    } else {
        QelLoginManager::UserRequestedLogin();
    }
}
