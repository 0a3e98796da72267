#include "authoring/library/upload_panel.h"

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/item_card.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/screens/dialogs.h"

using Panel = ExperienceCreatorUploadGUIHandler;

REGISTER_COMPONENT(ExperienceCreatorUploadGUIHandler, FIELD(titleText), FIELD(idText), FIELD(versionText), FIELD(descriptionText),
                   FIELD(iconImageHolder), FIELD(cancelUpload), FIELD(editMetadata), FIELD(publishBtns), FIELD(unpublishBtns),
                   FIELD(notOnlineSubpanel), FIELD(desyncSubpanel), FIELD(updatedSubpanel), FIELD(uploadingFeedback),
                   FIELD(uploadingMessage), FIELD(uploadingIcon), FIELD(refreshingTokenTxt), FIELD(archivingAssetsTxt),
                   FIELD(uploadingMetadataTxt), FIELD(uploadingFilesTxt), FIELD(doneTxt), FIELD(doneIcon), FIELD(errorMessage),
                   FIELD(errorDescriptionTxt));

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

static void Show(const Ref<SceneObject>& part, bool visible) {
    if (part) part->SetActive(visible);
}

void Panel::Initialize(RemoteObjectSetupConfig* config, Callback<> doneCallback) {
    myConfig = config;
    doneListener = std::move(doneCallback);
    const auto fill = [](const Ref<TextGraphic>& label, const std::string& text) {
        if (label) label->SetText(text);
    };
    fill(titleText, config->GetTerm("title", QelTranslator::language).value_or(""));
    fill(descriptionText, config->GetTerm("description", QelTranslator::language).value_or(""));
    fill(idText, config->packageName);
    fill(versionText, Concat(config->version));
    if (const auto preview = CreatorManager::GetPreviewImage(config->packageName); iconImageHolder) {
        iconImageHolder->object->SetActive(preview != nullptr);
        iconImageHolder->SetSprite(preview);
    }
    if (cancelUpload) cancelUpload->onClick.Add(this, &Panel::CancelUpload);
    if (editMetadata) editMetadata->onClick.Add(this, &Panel::EditMetadata);
    for (const auto& button : publishBtns) button->onClick.Add(this, &Panel::UploadToWeb);
    for (const auto& button : unpublishBtns) {
        button->onClick.Add(this, &Panel::RemoveFromWeb);
        button->object->SetActive(QelServerRequestHelper::CanRemove());
    }
    ActivateCorrectSubpanel();
}

void Panel::ActivateCorrectSubpanel() {
    if (!myConfig) return;
    const OnlineState state = OnlineStateOf(*myConfig);
    Show(state == OnlineState::Offline ? notOnlineSubpanel : state == OnlineState::Outdated ? desyncSubpanel : updatedSubpanel, true);
}

// ---- publishing ----

void Panel::UploadToWeb() {
    if (!myConfig || isUploading) return;
    LogInfo("Should upload ", myConfig->packageName, " to the web");
    if (myConfig->type != RemoteObjectSetupConfig::Experience) LogInfo("So we will. DOUBLE CHECK::");
    StartRoutine(Upload());
}

void Panel::Begin() {
    isUploading = true;
    for (const auto* part : {&notOnlineSubpanel, &desyncSubpanel, &updatedSubpanel, &archivingAssetsTxt, &uploadingMetadataTxt, &uploadingFilesTxt,
                             &doneTxt, &doneIcon, &errorMessage}) {
        Show(*part, false);
    }
    for (const auto* part : {&uploadingFeedback, &uploadingMessage, &uploadingIcon, &refreshingTokenTxt}) Show(*part, true);
}

void Panel::Fail(const std::string& log, const std::string& error) {
    LogWarning(log, " ", error);
    isUploading = false;
    Show(uploadingMessage, false);
    Show(errorMessage, true);
    if (auto* label = errorDescriptionTxt ? errorDescriptionTxt->Get<TextGraphic>() : nullptr) label->SetText(error);
    if (!destroySelfAfterUpload) return;
    QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", Term("experienceUploadFailed"), error, Term("simpleDialogueOK"), "");
    object->Destroy();
}

Routine Panel::RefreshToken() {
    while (QelLoginManager::tryingLogin) co_await NextFrame();  // somebody else's request
    if (QelLoginManager::IsTokenFresh()) co_return;
    QelLoginManager::TryToRefreshToken();
    do {
        co_await NextFrame();
    } while (QelLoginManager::tryingLogin);
}

// Two authors may have called their first lesson alike: one must not take the other's place.
bool Panel::IsTakenByOthers() const {
    if (!RemoteObjectsManager::HasRemoteObjectConfig(myConfig->packageName)) return false;
    const std::string& owner = RemoteObjectsManager::GetRemoteObjectConfig(myConfig->packageName)->creatorID;
    return !owner.empty() && owner != myConfig->creatorID && owner != QelLoginManager::GetLoggedUserID();
}

// The author can go on working meanwhile, and might publish half of something.
bool Panel::HasChangedSince(const std::string& id, int version) {
    if (myConfig && myConfig->packageName == id && myConfig->version == version) return false;
    Fail("The item was changed, failing upload!", Term("experienceUploadChanged"));
    return true;
}

Routine Panel::Upload() {
    Begin();
    const std::string id = myConfig->packageName;
    const int version = myConfig->version;
    co_await RefreshToken();
    if (!QelLoginManager::IsTokenFresh()) co_return Fail("Could not refresh the login token, failing upload!", Term("experienceUploadSignInAgain"));
    if (HasChangedSince(id, version)) co_return;
    if (IsTakenByOthers()) co_return Fail("The id belongs to somebody else.", Term("experienceUploadIDTaken"));
    if (myConfig->creatorID.empty()) myConfig->ChangeCreator(QelLoginManager::GetLoggedUserID(), QelLoginManager::GetLoggedUserEmail());

    Show(archivingAssetsTxt, true);
    const auto pack = CreatorManager::ZipWork(id);
    const std::string error = co_await InBackground<std::string>(pack);
    if (!error.empty()) co_return Fail("Could not pack the files, failing upload!", error);
    if (HasChangedSince(id, version)) co_return;

    Show(uploadingMetadataTxt, true);
    auto status = QelServerRequestHelper::RegisterRemoteObject(this, *myConfig, QelLoginManager::GetLoginToken());
    while (!status->done) co_await NextFrame();
    if (!status->success) co_return Fail("Could not register the remote object, failing upload!", status->errorMessage);
    if (HasChangedSince(id, version)) co_return;

    Show(uploadingFilesTxt, true);
    status = QelServerRequestHelper::SendAllRelevantFilesToServer(this, *myConfig, QelLoginManager::GetLoginToken());
    while (!status->done) co_await NextFrame();
    if (!status->success) co_return Fail("Could not send all files, failing upload!", status->errorMessage);
    Succeed();
}

void Panel::Succeed() {
    RemoteObjectsManager::TriggerGUIRefresh();
    RemoteObjectsManager::RefreshVersionsImmediatly();
    Show(doneIcon, true);
    Show(doneTxt, true);
    Show(uploadingIcon, false);
    isUploading = false;
    if (destroySelfAfterUpload) object->Destroy();
}

// ---- taking it back ----

void Panel::RemoveFromWeb() {
    if (!myConfig || isUploading) return;
    LogInfo("Should remove ", myConfig->packageName, " from the web");
    if (!QelServerRequestHelper::CanRemove()) return;
    QelUIMessageHandler::ShowYesNoDialogue(Term("experienceWithdrawTitle"), Term("experienceWithdrawText"), Term("experienceWithdrawYes"),
                                           Term("experienceWithdrawNo"), {this, [this] {
                                               if (myConfig && !isUploading) StartRoutine(Withdraw());
                                           }});
}

Routine Panel::Withdraw() {
    Begin();
    const std::string id = myConfig->packageName;
    co_await RefreshToken();
    if (!QelLoginManager::IsTokenFresh()) co_return Fail("Could not refresh the login token.", Term("experienceUploadSignInAgain"));
    const auto status = QelServerRequestHelper::RemoveRemoteObject(this, id, QelLoginManager::GetLoginToken());
    while (!status->done) co_await NextFrame();
    if (!status->success) co_return Fail("Could not remove the remote object!", status->errorMessage);
    RemoteObjectsManager::RefreshVersionsImmediatly();
    for (int frames = 0; frames < 300 && RemoteObjectsManager::HasRemoteObjectConfig(id); ++frames) co_await NextFrame();
    RemoteObjectsManager::TriggerGUIRefresh();
    QelUIMessageHandler::ShowSimpleMessage(Term("experienceWithdrawn"));
    if (!destroySelfAfterUpload) doneListener();
    object->Destroy();
}

// ---- closing ----

void Panel::CancelUpload() {
    if (destroySelfAfterUpload) return;
    doneListener();
    if (!isUploading) return object->Destroy();
    destroySelfAfterUpload = true;
    auto* rect = Get<RectTransform>();  // a screen's height above what is seen
    rect->SetAnchors({0, 1}, {1, 2});
    rect->SetOffsetMin({0, 0});
    rect->SetOffsetMax({0, 0});
}

void Panel::EditMetadata() {
    CreatorManager::EditExperienceMetadata(myConfig);
    CancelUpload();
}
