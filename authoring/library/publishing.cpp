/*
 * Publishes one item from start to end, on an object of its own that outlives scenes. Start copies
 * the item and starts Send, which goes through token, archive, description and files, and calls
 * Reach at each new stage. Listeners of onStage read the stage and error from there. When it ends,
 * the object either goes at once, if somebody listened, or first shows the outcome itself.
 */
#include "authoring/library/publishing.h"

#include <algorithm>

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/item_card.h"
#include "authoring/library/package_upload.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"

REGISTER_COMPONENT(Publishing);

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

Publishing* Publishing::Start(RemoteObjectSetupConfig& item) {
    // Has to come before the copy below, or the description sent would name no creator.
    if (item.creatorID.empty()) item.ChangeCreator(QelLoginManager::GetLoggedUserID(), QelLoginManager::GetLoggedUserEmail());
    SceneObject* home = SceneObject::Create("Publishing");
    home->KeepAcrossScenes();
    auto* publishing = home->Add<Publishing>();
    publishing->item_ = std::make_unique<RemoteObjectSetupConfig>(item.CreateFileDescription(), CreatorManager::GetConfigFolder(item.packageName));
    publishing->pack_ = CreatorManager::ZipWork(item.packageName);  // the author may go on in another library
    publishing->StartRoutine(publishing->Send());
    return publishing;
}

Publishing* Publishing::Of(const std::string& id) {
    // Done and Failed are the last two stages, so "below Done" means still running. One that has
    // ended but still waits to show its message isn't found.
    for (Publishing* each : FindComponents<Publishing>()) {
        if (each->stage_ < Stage::Done && each->item_->packageName == id) return each;
    }
    return nullptr;
}

void Publishing::Reach(Stage stage) {
    stage_ = stage;
    // Asked before the listeners run, since they may take themselves away while being told. They
    // can still read the stage and error, as the object is destroyed only afterwards.
    const bool isWatched = onStage.HasListeners();
    onStage();
    if (stage < Stage::Done) return;
    if (isWatched) return object->Destroy();
    StartRoutine(TellWhenPossible());
}

void Publishing::Fail(const std::string& log, const std::string& error) {
    LogWarning(log, " ", error);
    error_ = error;
    Reach(Stage::Failed);
}

// Some scenes have no place for a message.
Routine Publishing::TellWhenPossible() {
    const auto hasPlace = [] { return QelMCManager::ContentObject() != nullptr; };
    // A scene without a content object only delays the message; the object stays until it has been
    // shown.
    co_await Until(hasPlace);
    const std::string name = TitleOf(*item_);
    if (stage_ == Stage::Done) {
        QelUIMessageHandler::ShowSimpleMessage(Concat(name, "\n", Term("uploadDone")));
    } else {
        QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", Term("experienceUploadFailed"), Concat(name, "\n\n", error_),
                                           Term("simpleDialogueOK"), "");
    }
    object->Destroy();
}

// Reports no result: callers must ask IsTokenFresh afterwards.
Routine Publishing::RefreshToken() {
    while (QelLoginManager::tryingLogin) co_await NextFrame();  // somebody else's request
    if (QelLoginManager::IsTokenFresh()) co_return;
    QelLoginManager::TryToRefreshToken();
    // Waits at least one frame before the first look at tryingLogin, whatever its value just after
    // the call.
    do {
        co_await NextFrame();
    } while (QelLoginManager::tryingLogin);
}

// The author can go on working meanwhile, and might publish half of something.
bool Publishing::HasChanged() {
    // Compares the description on disk with the copy being sent. If version 4 is being sent, a
    // file with 4 passes and one with 5 stops it; a file that can't be read counts as changed too.
    // Fail has then been called already, so callers only return.
    const auto now = ReadText(item_->GetDescriptionFilePath());
    if (now && RemoteObjectSetupConfig(*now).version <= item_->version) return false;
    Fail("The item was changed, failing upload!", Term("experienceUploadChanged"));
    return true;
}

// Learners could fetch a lesson that was only described, but not open it.
static bool HasContent(RemoteObjectSetupConfig& item) {
    if (item.type != RemoteObjectSetupConfig::Experience || item.IsWebBasedExperience()) return true;
    // An experience "knots" needs a file whose name starts with "knots_Main_". Other types, and
    // web-based experiences, pass without one.
    const auto isText = [&](const std::string& file) { return file.starts_with(item.packageName + "_Main_"); };
    return std::ranges::any_of(ListFiles(ParentFolder(item.GetDescriptionFilePath())), isText);
}

Routine Publishing::Send() {
    co_await NextFrame();  // by then somebody looks on
    if (!HasContent(*item_)) co_return Fail("There is nothing to publish yet.", Term("experienceUploadEmpty"));
    co_await RefreshToken();
    if (!QelLoginManager::IsTokenFresh()) co_return Fail("Could not refresh the login token, failing upload!", Term("experienceUploadSignInAgain"));
    // Checked again after each long wait, as the item on disk may have moved on meanwhile.
    if (HasChanged()) co_return;
    if (IsTakenByOthers(*item_)) co_return Fail("The id belongs to somebody else.", Term("experienceUploadIDTaken"));

    Reach(Stage::Archive);
    // An empty string means that it was packed; any other text is the error shown to the author.
    const std::string error = co_await InBackground<std::string>(pack_);
    if (!error.empty()) co_return Fail("Could not pack the files, failing upload!", error);
    if (HasChanged()) co_return;

    Reach(Stage::Description);
    // Only once the description is registered do the files follow.
    auto status = QelServerRequestHelper::RegisterRemoteObject(this, *item_, QelLoginManager::GetLoginToken());
    while (!status->done) co_await NextFrame();
    if (!status->success) co_return Fail("Could not register the remote object, failing upload!", status->errorMessage);
    if (HasChanged()) co_return;

    Reach(Stage::Files);
    status = QelServerRequestHelper::SendAllRelevantFilesToServer(this, *item_, QelLoginManager::GetLoginToken());
    while (!status->done) co_await NextFrame();
    if (!status->success) co_return Fail("Could not send all files, failing upload!", status->errorMessage);
    // Both refreshes come before Done, because Reach may destroy this object.
    RemoteObjectsManager::TriggerGUIRefresh();
    RemoteObjectsManager::RefreshVersionsImmediatly();
    Reach(Stage::Done);
}
