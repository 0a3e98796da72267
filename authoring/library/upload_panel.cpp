/*
 * Shows an item with its online state, and lets the author publish or withdraw it. Publishing runs
 * in a separate object, which the panel only follows: ShowStage reads its stage anew at each
 * event. Withdrawing runs as a routine on the panel itself. Both go through Begin, which sets
 * isUploading, and that flag keeps a second run from starting. Closing during a run moves the
 * panel out of sight and sets destroySelfAfterUpload, so that it destroys itself at the end.
 */
#include "authoring/library/upload_panel.h"

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/item_card.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/template_parts.h"

using Panel = ExperienceCreatorUploadGUIHandler;

REGISTER_COMPONENT(ExperienceCreatorUploadGUIHandler, FIELD(titleText), FIELD(idText), FIELD(versionText), FIELD(descriptionText),
                   FIELD(iconImageHolder), FIELD(cancelUpload), FIELD(editMetadata), FIELD(publishBtns), FIELD(unpublishBtns),
                   FIELD(notOnlineSubpanel), FIELD(desyncSubpanel), FIELD(updatedSubpanel), FIELD(uploadingFeedback),
                   FIELD(uploadingMessage), FIELD(uploadingIcon), FIELD(refreshingTokenTxt), FIELD(archivingAssetsTxt),
                   FIELD(uploadingMetadataTxt), FIELD(uploadingFilesTxt), FIELD(doneTxt), FIELD(doneIcon), FIELD(errorMessage),
                   FIELD(errorDescriptionTxt));

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

void Panel::Initialize(RemoteObjectSetupConfig* config, Callback<> doneCallback) {
    myConfig = config;
    doneListener = std::move(doneCallback);
    // Labels are optional in the template, so a missing one is skipped.
    const auto fill = [](const Ref<TextGraphic>& label, const std::string& text) {
        if (label) label->SetText(text);
    };
    fill(titleText, TitleOf(*config));
    fill(descriptionText, config->GetTerm("description", QelTranslator::language).value_or(""));
    if (descriptionText) descriptionText->object->SetActive(!descriptionText->Text().empty());
    fill(idText, config->packageName);
    fill(versionText, Concat(config->version));
    // The condition tests the image holder, not the picture: without a picture the holder is
    // hidden.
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
    // Begin hides the three state panels, so the correct one isn't chosen in this case.
    if (auto* publishing = Publishing::Of(config->packageName)) return Follow(publishing);  // the author has come back
    ActivateCorrectSubpanel();
}

void Panel::ActivateCorrectSubpanel() {
    if (!myConfig) return;
    const OnlineState state = OnlineStateOf(*myConfig);
    // Any state other than Offline and Outdated shows the updated panel. The other panels aren't
    // hidden here.
    Show(state == OnlineState::Offline ? notOnlineSubpanel : state == OnlineState::Outdated ? desyncSubpanel : updatedSubpanel, true);
}

// ---- publishing ----

void Panel::UploadToWeb() {
    // Also true during a withdrawal, so the two can't overlap.
    if (!myConfig || isUploading) return;
    LogInfo("Should upload ", myConfig->packageName, " to the web");
    if (myConfig->type != RemoteObjectSetupConfig::Experience) LogInfo("So we will. DOUBLE CHECK::");
    Follow(Publishing::Start(*myConfig));
}

// Shows the current stage at once, because its event may have passed already. An author who comes
// back during Files sees the archive, description and file steps together. Begin has to run first,
// as it hides those steps.
void Panel::Follow(Publishing* publishing) {
    publishing_ = publishing;
    publishing->onStage.Add(this, &Panel::ShowStage);
    Begin();
    ShowStage();
}

void Panel::Begin() {
    isUploading = true;
    for (const auto* part : {&notOnlineSubpanel, &desyncSubpanel, &updatedSubpanel, &archivingAssetsTxt, &uploadingMetadataTxt, &uploadingFilesTxt,
                             &doneTxt, &doneIcon, &errorMessage}) {
        Show(*part, false);
    }
    // The token step is shown from the beginning, since Publishing starts in that stage without an
    // event for it.
    for (const auto* part : {&uploadingFeedback, &uploadingMessage, &uploadingIcon, &refreshingTokenTxt}) Show(*part, true);
}

void Panel::ShowStage() {
    using enum Publishing::Stage;
    const Publishing::Stage stage = publishing_->GetStage();
    // Handled first because Failed is the highest value, and every comparison below would hold for
    // it. At Description, for example, the first two hold and the third doesn't.
    if (stage == Failed) return Fail(publishing_->Error());
    Show(archivingAssetsTxt, stage >= Archive);
    Show(uploadingMetadataTxt, stage >= Description);
    Show(uploadingFilesTxt, stage >= Files);
    if (stage != Done) return;
    Show(doneIcon, true);
    Show(doneTxt, true);
    Show(uploadingIcon, false);
    isUploading = false;
    // The author has closed the panel, so a success goes by without a message. As the panel still
    // listened, Publishing shows none either.
    if (destroySelfAfterUpload) object->Destroy();
}

// Ends both publishing and withdrawing. An open panel shows the error in place; a closed one can't
// be seen, so it uses a dialogue and then goes.
void Panel::Fail(const std::string& error) {
    isUploading = false;
    Show(uploadingMessage, false);
    Show(errorMessage, true);
    if (auto* label = errorDescriptionTxt ? errorDescriptionTxt->Get<TextGraphic>() : nullptr) label->SetText(error);
    if (!destroySelfAfterUpload) return;
    QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", Term("experienceUploadFailed"), error, Term("simpleDialogueOK"), "");
    object->Destroy();
}

// ---- taking it back ----

void Panel::RemoveFromWeb() {
    if (!myConfig || isUploading) return;
    LogInfo("Should remove ", myConfig->packageName, " from the web");
    if (!QelServerRequestHelper::CanRemove()) return;
    QelUIMessageHandler::ShowYesNoDialogue(Term("experienceWithdrawTitle"), Term("experienceWithdrawText"), Term("experienceWithdrawYes"),
                                           Term("experienceWithdrawNo"), {this, [this] {
                                               // Asked again at the answer, as publishing may have
                                               // begun while the question was open.
                                               if (myConfig && !isUploading) StartRoutine(Withdraw());
                                           }});
}

Routine Panel::Withdraw() {
    Begin();
    // Copied before the first wait, so nothing after it needs myConfig.
    const std::string id = myConfig->packageName;
    co_await Publishing::RefreshToken();
    if (!QelLoginManager::IsTokenFresh()) co_return Fail(Term("experienceUploadSignInAgain"));
    const auto status = QelServerRequestHelper::RemoveRemoteObject(this, id, QelLoginManager::GetLoginToken());
    while (!status->done) co_await NextFrame();
    if (!status->success) co_return Fail(status->errorMessage);
    RemoteObjectsManager::RefreshVersionsImmediatly();
    // Gives the catalogue up to 300 frames, about five seconds at 60 a second, to drop the item,
    // so that the refresh below no longer lists it. After that it goes on regardless.
    for (int frames = 0; frames < 300 && RemoteObjectsManager::HasRemoteObjectConfig(id); ++frames) co_await NextFrame();
    RemoteObjectsManager::TriggerGUIRefresh();
    QelUIMessageHandler::ShowSimpleMessage(Term("experienceWithdrawn"));
    // If the flag is set, CancelUpload has called the listener already, and it shouldn't hear of
    // the closing twice.
    if (!destroySelfAfterUpload) doneListener();
    object->Destroy();
}

// ---- closing ----

void Panel::CancelUpload() {
    // Already closed and only waiting for the end, so a second call does nothing.
    if (destroySelfAfterUpload) return;
    doneListener();
    if (!isUploading) return object->Destroy();
    // Destroying the panel now would end a withdrawal, which runs on it, and nobody would show its
    // error.
    destroySelfAfterUpload = true;
    auto* rect = Get<RectTransform>();  // a screen's height above what is seen
    rect->SetAnchors({0, 1}, {1, 2});
    rect->SetOffsetMin({0, 0});
    rect->SetOffsetMax({0, 0});
}

void Panel::EditMetadata() {
    // Comes first, because CancelUpload may destroy this panel.
    CreatorManager::EditExperienceMetadata(myConfig);
    CancelUpload();
}
