/*
 * Talks to the content server through web requests, with the work run as routines on the owner
 * passed in. A public call makes a shared CallStatus, starts its routine and returns at once; the
 * routine holds its own reference, so the status outlives a caller that lets go of it. The files
 * of a package go one after the other, small ones in a single post and larger ones in three
 * requests. Sending files doesn't register the description, which is a call of its own.
 */
#include "authoring/library/package_upload.h"

#include <utility>
#include <vector>

#include "authoring/library/creator_manager.h"
#include "engine/core/component.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"

using Helper = QelServerRequestHelper;

static std::string AddressOf(const char* key) { return ConfigurationHandler::GetPropertyRawValue(key); }

// Item "knots" at version 3 has its picture at "knots/3/ObjPrev.png" and its archive at
// "knots/3/knots.zip", so each version keeps to its own paths.
static std::string ServerPath(const std::string& id, int version, const std::string& file) { return Concat(id, "/", version, "/", file); }
std::string Helper::GetServerPathForPreviewIcon(const std::string& id, int version) { return ServerPath(id, version, "ObjPrev.png"); }
std::string Helper::GetServerPathForTermsFile(const std::string& id, int version) { return ServerPath(id, version, "Terms.xml"); }
std::string Helper::GetServerPathForZipFile(const std::string& id, int version) { return ServerPath(id, version, id + ".zip"); }

// Sets done last, so whoever sees it finds the outcome and the text in place. The text goes into
// response or errorMessage, and the other one stays as it was.
static void End(const Helper::Status& status, bool success, const std::string& text) {
    status->success = success;
    (success ? status->response : status->errorMessage) = text;
    status->done = true;
}

// A server that refuses says why in a line of text; a whole page is nothing to show.
static std::string ErrorOf(const WebRequest& request) {
    const std::string reason(Trim(request.Text()));
    // "This id is taken" would pass; an empty text, one of 200 bytes or more, or one with "<", "{"
    // or a line break inside gives way to the request's own error.
    const bool isLine = !reason.empty() && reason.size() < 200 && reason.find_first_of("<{\n") == reason.npos;
    return request.Outcome() == WebOutcome::Refused && isLine ? reason : request.Error();
}

// ---- the description ----

static Routine Register(Helper::Status status, std::string description, std::string token) {
    // The description and token came in by value, so the routine has its own copies while it
    // waits.
    const WebRequest request(WebCall::Post(AddressOf("registerPackageURL"), description).Header("token", token));
    co_await request;
    End(status, request.Succeeded(), request.Succeeded() ? request.Text() : ErrorOf(request));
}

Helper::Status Helper::RegisterRemoteObject(Component* owner, const RemoteObjectSetupConfig& config, const std::string& token) {
    auto status = std::make_shared<CallStatus>();
    owner->StartRoutine(Register(status, config.GetJSONDescription(), token));
    return status;
}

// ---- one file ----

struct Shipment {
    // Held by value in the routines, because the caller's strings may be gone before a request
    // ends.
    std::string token, file, serverPath, packageID;

    // The small post and both form posts of a large upload need the same three headers, so they
    // all get them here.
    WebCall Address(WebCall call) const {
        return call.Header("token", token).Header("name", serverPath).Header("package", packageID);
    }
};

static Routine SendSmall(Helper::Status status, Shipment shipment) {
    const WebRequest request(shipment.Address(WebCall::PostFile(AddressOf("uploadFileURL"), "file", shipment.file)));
    co_await request;
    if (!request.Succeeded()) co_return End(status, false, ErrorOf(request));
    // A request that succeeds isn't enough: the answer must also contain "[Success]". Otherwise
    // its whole text becomes the error message.
    End(status, request.Text().find("[Success]") != std::string::npos, request.Text());
}

// Three requests in a fixed order: ask for an address, put the bytes there, then tell the server
// that they have arrived. A failure ends the routine at once, and success is reported only after
// the third.
static Routine SendLarge(Helper::Status status, Shipment shipment) {
    LogInfo("Requesting signed URL for ", shipment.serverPath);
    const WebRequest asked(shipment.Address(WebCall::PostForm(AddressOf("uploadUrlGetterURL"), {})));
    co_await asked;
    if (!asked.Succeeded()) {
        LogWarning("Error: ", asked.Error());
        co_return End(status, false, ErrorOf(asked));
    }
    // The address itself lets anybody write there, so it stays out of the log.
    constexpr std::string_view kMark = "url:";
    const std::string answer = asked.Text();
    // The address is whatever follows "url:". An answer without that mark at its very start counts
    // as a failure, though the request itself succeeded.
    if (!answer.starts_with(kMark)) co_return End(status, false, "The server named no place for the file.");

    // Read in the background, so that a large file doesn't hold up the frames. The lambda has its
    // own copy of the path and so doesn't depend on the routine's variables.
    const auto read = [file = shipment.file] { return ReadBytes(file); };
    const auto bytes = co_await InBackground<std::optional<Bytes>>(read);
    if (!bytes) co_return End(status, false, "The file can't be read: " + FileName(shipment.file));
    const WebRequest sent(WebCall::Put(answer.substr(kMark.size()), *bytes));
    co_await sent;
    if (!sent.Succeeded()) {
        LogError("Upload failed: ", sent.Error());
        co_return End(status, false, ErrorOf(sent));
    }
    LogInfo("File uploaded successfully");

    // The same address as for small files, but with an empty form: the header says that the
    // content is already there.
    const WebRequest told(shipment.Address(WebCall::PostForm(AddressOf("uploadFileURL"), {})).Header("fileAlreadyUploaded", "true"));
    co_await told;
    if (told.Succeeded()) {
        LogInfo("Got response: ", told.Text());
    } else {
        LogWarning("Error: ", told.Error());
    }
    // On success the response stays empty; the server's answer is only logged.
    End(status, told.Succeeded(), told.Succeeded() ? "" : ErrorOf(told));
}

Helper::Status Helper::SendFileToServer(Component* owner, const std::string& token, const std::string& localFilePath,
                                        const std::string& fileNameAndPathOnServer, const std::string& packageID) {
    auto status = std::make_shared<CallStatus>();
    Shipment shipment{token, localFilePath, fileNameAndPathOnServer, packageID};
    // Exactly 5,242,880 bytes is still small. A file whose size can't be found counts as 0 and
    // takes the small way too.
    const bool isLarge = FileSize(localFilePath).value_or(0) > largestSmallFile;
    owner->StartRoutine(isLarge ? SendLarge(status, std::move(shipment)) : SendSmall(status, std::move(shipment)));
    return status;
}

// ---- all of a package ----

static Routine SendAll(Ref<Component> owner, Helper::Status status, std::vector<Shipment> shipments) {
    // Each file waits for the one before it, and the first failure ends the loop with that file's
    // message. Files already sent aren't taken back. The owner is the same for the inner routines,
    // so they end with it as well.
    for (const Shipment& each : shipments) {
        const auto one = Helper::SendFileToServer(owner, each.token, each.file, each.serverPath, each.packageID);
        while (!one->done) co_await NextFrame();
        if (!one->success) co_return End(status, false, one->errorMessage);
    }
    End(status, true, "All files sent.");
}

Helper::Status Helper::SendAllRelevantFilesToServer(Component* owner, const RemoteObjectSetupConfig& package, const std::string& token) {
    const std::string& id = package.packageName;
    // The description lies in the item's own folder, so two steps up from the file is the library,
    // which also holds the export folder with the archive.
    const std::string library = ParentFolder(ParentFolder(package.GetDescriptionFilePath()));
    const std::pair<std::string, std::string> files[] = {
        {package.GetPreviewImagePath(), GetServerPathForPreviewIcon(id, package.version)},
        {package.GetTermsFilePath(), GetServerPathForTermsFile(id, package.version)},
        {Concat(library, CreatorManager::localExperiencesExportFolder, "/", id, ".zip"), GetServerPathForZipFile(id, package.version)}};
    std::vector<Shipment> shipments;
    for (const auto& [file, serverPath] : files) {
        // A file that doesn't exist is left out, so an item without a picture can still be sent.
        if (FileExists(file)) shipments.push_back({token, file, serverPath, id});
    }
    auto status = std::make_shared<CallStatus>();
    owner->StartRoutine(SendAll(owner, status, std::move(shipments)));
    return status;
}

// Makes no request: it reports success after three seconds, through the same kind of status as the
// real calls.
static Routine Pretend(Helper::Status status) {
    co_await Seconds(3);
    End(status, true, "success");
}

Helper::Status Helper::PretendToCallServer(Component* owner) {
    auto status = std::make_shared<CallStatus>();
    owner->StartRoutine(Pretend(status));
    return status;
}

// ---- out of the catalogue again ----

bool Helper::CanRemove() { return ConfigurationHandler::HasConfig("removePackageURL") && !AddressOf("removePackageURL").empty(); }

// Names the package by its id alone, without a version. Callers ask CanRemove first, as this
// doesn't check for the address itself.
static Routine Remove(Helper::Status status, std::string id, std::string token) {
    const WebRequest request(WebCall::PostForm(AddressOf("removePackageURL"), {}).Header("token", token).Header("package", id));
    co_await request;
    End(status, request.Succeeded(), request.Succeeded() ? request.Text() : ErrorOf(request));
}

Helper::Status Helper::RemoveRemoteObject(Component* owner, const std::string& packageID, const std::string& token) {
    auto status = std::make_shared<CallStatus>();
    owner->StartRoutine(Remove(status, packageID, token));
    return status;
}
