#pragma once
#include <memory>
#include <string>

class Component;
class RemoteObjectSetupConfig;

// Publishes an author's packages on the content server: first the description, then the files. Each call runs on the given
// owner and ends with it; its status is asked once a frame:
//
//   const auto status = QelServerRequestHelper::RegisterRemoteObject(this, *config, token);
//   while (!status->done) co_await NextFrame();
//   if (!status->success) Tell(status->errorMessage);
class QelServerRequestHelper {
public:
    struct CallStatus {
        bool done = false, success = false;
        std::string errorMessage, response;
    };
    using Status = std::shared_ptr<CallStatus>;

    static constexpr long long largestSmallFile = 5 * 1024 * 1024;  // bytes; larger ones go to an address of their own

    static Status RegisterRemoteObject(Component* owner, const RemoteObjectSetupConfig& objectConfig, const std::string& token);
    static Status SendFileToServer(Component* owner, const std::string& token, const std::string& localFilePath,
                                   const std::string& fileNameAndPathOnServer, const std::string& packageID);
    static Status SendAllRelevantFilesToServer(Component* owner, const RemoteObjectSetupConfig& remoteObject, const std::string& token);
    static Status PretendToCallServer(Component* owner);

    // Takes a package out of the catalogue. Only servers with an address for that can do it.
    static bool CanRemove();
    static Status RemoveRemoteObject(Component* owner, const std::string& packageID, const std::string& token);

    static std::string GetServerPathForPreviewIcon(const std::string& packageID, int version);
    static std::string GetServerPathForTermsFile(const std::string& packageID, int version);
    static std::string GetServerPathForZipFile(const std::string& packageID, int version);
};
