#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/testing/assistant_service.h"
#include "engine/testing/http_server.h"
#include "engine/testing/sign_on_relay.h"

// The content server for development and tests. It answers the app's calls from a folder:
//
//   configuration.txt         the app's configuration; "{server}" in it becomes this server's address
//   packages/ID/VERSION/      one published package; the catalogue lists the newest version of each
//       description.txt       more lines for that list, such as "type:Experience", "tags:math;school", "order:10",
//                             "ownerApps:..." and "institution:..."; with "preview:true" only preview apps see it
//       ObjPrev.png, Terms.xml
//       content/              what it holds; packed when the app asks for the archive or bundle
//   bundles/ID/VERSION/       one bundle of the older list, with what the list says of it in bundle.xml, and content/
//   assistants/               whom learners can ask, see assistant_service.h
//   feeds/, institutions/     these, and all else, are sent as they are
//
// Addresses, for the configuration:
//
//   /configuration.txt, /time, /catalogue, /packages/...
//   /bundles/list.xml         the older list; its version grows with each folder that is added
//   /zorauthenticator         the newest version of each bundle in it
//   /v1/...                   signing in: any e-mail address with a password of six letters or more
//   /googlesso, /o/oauth2/auth, /oauth2/...
//                             signing on with an account elsewhere, see sign_on_relay.h
//   /assistant-handler, /threads-handler, /file-handler, /file-upload-handler
//                             chats with the assistants
//   /register                 takes a package's description,
//   /upload                   one of its files, and
//   /upload-address           tells where a large one goes
//   /withdraw                 takes a package out of the catalogue again
//
// What authors send lies in the folder ".sent", in the same form, and is published with the rest once their archive has
// come. An id belongs to the author who published it first.
class ContentServer {
public:
    explicit ContentServer(std::string folder, int port = 0);  // 0: a free one

    bool IsRunning() const { return server_.IsRunning(); }
    std::string Address() const { return server_.Address(); }

    // For tests: an answer in place of what the folder holds, and what was asked since the last time.
    void SetAnswer(const std::string& path, HttpAnswer answer);
    std::vector<HttpQuestion> TakeQuestions();
    void SetFault(const std::string& path, HttpFault fault) { server_.SetFault(path, fault); }
    void ClearFaults() { server_.ClearFaults(); }

private:
    struct Package {
        std::string folder;  // of its newest version
        int version = -1;
    };

    HttpAnswer Answer(const HttpQuestion& question);
    HttpAnswer Find(const std::string& path);
    HttpAnswer PackContent(const std::string& path);
    HttpAnswer Configuration();
    HttpAnswer Catalogue(const HttpQuestion& question);
    HttpAnswer SignIn(const HttpQuestion& question);
    HttpAnswer Register(const HttpQuestion& question);
    HttpAnswer Withdraw(const std::string& id);
    HttpAnswer Keep(const std::string& name, const std::string& content);
    HttpAnswer BundleList();
    HttpAnswer BundleVersions();
    std::map<std::string, Package> NewestPackages();

    const std::string folder_, sent_;
    SignOnRelay relay_;
    AssistantService assistants_;
    std::mutex lock_;  // for what tests set and take; the answers themselves come one at a time
    std::map<std::string, HttpAnswer> answers_;
    std::vector<HttpQuestion> questions_;
    HttpServer server_;  // last: it calls the others
};
