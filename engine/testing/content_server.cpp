/*
 * Plays the content server over HTTP from a folder on disk. Answer records each question, prefers
 * what a test has set, and otherwise chooses by path, with files and packed content for what is
 * left over. What authors send goes through Keep into ".sent", and NewestPackages merges that with
 * the published packages for the catalogue and for the check of who owns an ID. Packages aren't
 * remembered in memory, so changes in the folders show at the next call.
 */
#include "engine/testing/content_server.h"

#include <algorithm>
#include <chrono>

#include "engine/content/bundle_file.h"
#include "engine/content/cipher.h"
#include "engine/content/json.h"
#include "engine/core/text.h"
#include "engine/data/xml.h"
#include "engine/platform/address.h"
#include "engine/platform/files.h"

static const HttpAnswer kMissing{.status = 404, .body = "There is nothing here."};
static const HttpAnswer kNotSignedIn{.status = 401, .body = "Only for those who are signed in."};

// The parameter is moved from at once, so the members after it build on folder_, which has to stay
// declared before them.
ContentServer::ContentServer(std::string folder, int port)
    : folder_(std::move(folder)),
      sent_(folder_ + "/.sent"),
      assistants_(folder_ + "/assistants"),
      server_([this](const HttpQuestion& question) { return Answer(question); }, port) {}

// Holds for every later question with this path, whatever its method, until another answer
// replaces it.
void ContentServer::SetAnswer(const std::string& path, HttpAnswer answer) {
    const std::lock_guard guard(lock_);
    answers_[path] = std::move(answer);
}

std::vector<HttpQuestion> ContentServer::TakeQuestions() {
    const std::lock_guard guard(lock_);
    return std::exchange(questions_, {});
}

// The key includes its colon, so "type:" finds "Experience" in "type: Experience". The first
// matching line counts, and a missing line looks the same as an empty one.
static std::string LineValue(const std::string& description, std::string_view key) {
    for (const std::string_view line : Split(description, '\n')) {
        if (line.starts_with(key)) return std::string(Trim(line.substr(key.size())));
    }
    return "";
}

HttpAnswer ContentServer::Answer(const HttpQuestion& question) {
    {
        // Covers only what tests share with the server. It is released before the handlers run, so
        // a test needn't wait while an archive is packed.
        const std::lock_guard guard(lock_);
        questions_.push_back(question);
        if (const auto set = answers_.find(question.path); set != answers_.end()) return set->second;
    }
    const std::string& path = question.path;
    if (path == "/configuration.txt") return Configuration();
    if (path == "/catalogue") return Catalogue(question);
    if (path == "/bundles/list.xml") return BundleList();
    if (path == "/zorauthenticator") return BundleVersions();
    if (path == "/time") {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return {.body = std::to_string(std::chrono::duration_cast<std::chrono::milliseconds>(now).count())};
    }
    // The pass phrase is read from the configuration at each call, so an edited file takes effect
    // without a restart.
    if (path == "/googlesso") return relay_.GiveCode(question, LineValue(Configuration().body, "googleRelayPassPhrase:"));
    if (const auto answer = SignOnRelay::Answer(question)) return *answer;
    if (const auto answer = assistants_.Answer(question)) return *answer;
    // Has to come before the next line, which sends everything but POST to Find. The 8 is the
    // length of "/upload/": "/upload/sun/2/sun.zip" is kept as "sun/2/sun.zip". This is the
    // address that /upload-address gives out.
    if (question.method == "PUT" && path.starts_with("/upload/")) return Keep(path.substr(8), question.body);
    if (question.method != "POST") return Find(path);

    // Signing in is what yields a token, so it comes before the check for one.
    if (path.starts_with("/v1/")) return SignIn(question);
    if (question.Header("token").empty()) return kNotSignedIn;
    const std::string name = question.Header("name");
    if (path == "/register") return Register(question);
    if (path == "/withdraw") return Withdraw(question.Header("package"));
    if (path == "/upload-address") return {.body = Concat("url:", Address(), "/upload/", EscapeUrl(name))};
    // The content has come by PUT already, so this call is only confirmed.
    if (path == "/upload" && !question.Header("fileAlreadyUploaded").empty()) return {.body = "[Success]"};
    if (path == "/upload") return Keep(name, question.File());
    return kMissing;
}

static std::string TypeOf(const std::string& path) {
    constexpr std::pair<std::string_view, const char*> kTypes[] = {{".txt", "text/plain; charset=UTF-8"},
                                                                   {".xml", "text/xml; charset=UTF-8"},
                                                                   {".json", "application/json"},
                                                                   {".html", "text/html; charset=UTF-8"},
                                                                   {".png", "image/png"},
                                                                   {".jpg", "image/jpeg"},
                                                                   {".zip", "application/zip"}};
    // Endings are compared as written, so ".PNG" falls through to the general type.
    for (const auto& [ending, type] : kTypes) {
        if (path.ends_with(ending)) return type;
    }
    return "application/octet-stream";
}

HttpAnswer ContentServer::Find(const std::string& path) {
    // What authors sent goes before a file of the same path in the main folder. Only when neither
    // exists is content packed, so an archive that an author sent goes out unchanged.
    for (const std::string& folder : {sent_, folder_}) {
        const auto file = PathInside(folder, path.substr(1));
        if (file && FileExists(*file)) return {.file = *file, .type = TypeOf(*file)};
    }
    return PackContent(path);
}

static std::optional<std::chrono::system_clock::time_point> NewestDate(const std::string& folder) {
    auto newest = FileDate(folder);
    // The dates of the folders count as well as those of the files, because removing a file leaves
    // its trace only in the folder's date.
    for (const std::string& name : ListFiles(folder)) newest = std::max(newest, FileDate(folder + "/" + name));
    for (const std::string& name : ListFolders(folder)) newest = std::max(newest, NewestDate(folder + "/" + name));
    return newest;
}

static std::vector<std::string> NeedsOf(const std::string& folder) {
    // bundle.xml holds elements without a common root, as BundleList puts them inside its own
    // element, so a root is added before parsing.
    const XmlDocument bundle = XmlDocument::Parse("<bundle>" + ReadText(folder + "/bundle.xml").value_or("") + "</bundle>");
    std::vector<std::string> needs;
    for (const XmlElement element : bundle.Root().Children("dependency")) needs.push_back(element.Text());
    const std::string ids = LineValue(ReadText(folder + "/description.txt").value_or(""), "dependencies:");
    if (ids.empty()) return needs;
    // IDs from the description are added to those from the XML: "dependencies:a;b" adds "a" and
    // "b".
    for (const std::string_view id : Split(ids, ';')) needs.emplace_back(id);
    return needs;
}

// "packages/ID/VERSION/ID.zip" is the content of that version, "packages/ID/VERSION/PLATFORM/ID" the same as an asset
// bundle, and "packages/legacy-bundles/PLATFORM/ID" that of the newest. Those of the older list lie in "bundles".
HttpAnswer ContentServer::PackContent(const std::string& path) {
    // The path starts with a slash, so parts[0] is empty: "/packages/sun/3/sun.zip" has five
    // parts, with the ID at 2 and the version at 3. The platform's name isn't looked at, so all
    // platforms get the same bundle.
    const std::vector<std::string_view> parts = Split(path, '/');
    if (parts.size() < 5 || (parts[1] != "packages" && parts[1] != "bundles")) return kMissing;
    const bool isLegacy = parts[2] == "legacy-bundles";
    const std::string id(isLegacy ? parts[4] : parts[2]);
    const bool isZip = !isLegacy && parts.size() == 5 && parts[4] == id + ".zip";
    const bool isBundle = isLegacy || (parts.size() == 6 && parts[5] == id);
    if ((!isZip && !isBundle) || !IsSinglePathComponent(id)) return kMissing;

    // An unknown ID yields the default version -1, for which no folder is expected, so it ends in
    // the 404 below.
    const std::string version = isLegacy ? std::to_string(NewestPackages()[id].version) : std::string(parts[3]);
    const auto content = PathInside(folder_, Concat(parts[1], "/", id, "/", version, "/content"));
    if (!content || !FolderExists(*content)) return kMissing;
    // Lies beside ".sent/packages", not in it, so NewestPackages never takes it for a package.
    // Kind, version and ending in the name keep the archives apart.
    const std::string archive = Concat(sent_, "/packed/", parts[1], "/", id, "-", version, isZip ? ".zip" : ".bundle");
    // An archive is used again until something in the content is newer than it.
    if (!FileExists(archive) || FileDate(archive) < NewestDate(*content)) {
        std::string error;
        // The lists of needs lie beside the content folder, in that of the version.
        const auto needs = NeedsOf(ParentFolder(*content));
        const bool isPacked = isZip ? WriteZip(*content, archive, &error)
                                    : WriteBundle(*content, archive, IndexOfFolder(*content, needs), &error);
        if (!isPacked) return {.status = 500, .body = error};
    }
    return {.file = archive, .type = "application/zip"};
}

HttpAnswer ContentServer::Configuration() {
    const auto text = ReadText(folder_ + "/configuration.txt");
    // The address is filled in at each call, since the port may be known only once the server
    // runs.
    return text ? HttpAnswer{.body = ReplaceAll(*text, "{server}", Address())} : kMissing;
}

// ---- the catalogue ----

std::map<std::string, ContentServer::Package> ContentServer::NewestPackages() {
    std::map<std::string, Package> packages;
    for (const std::string& folder : {folder_ + "/packages/", sent_ + "/packages/"}) {
        for (const std::string& id : ListFolders(folder)) {
            for (const std::string& name : ListFolders(folder + id)) {
                // A folder whose name isn't a number counts as -1 and is removed at the end,
                // unless the ID has a real version too.
                const int version = ParseInt(name).value_or(-1);
                // An author's description and files come one by one. Until the archive is there,
                // the version stays hidden and an older one remains the newest.
                const bool isHalfSent = folder.starts_with(sent_) && !FileExists(Concat(folder, id, "/", name, "/", id, ".zip"));
                if (isHalfSent) continue;
                Package& newest = packages[id];
                // The sent folder is read second, so with ">=" a sent version 2 replaces a version
                // 2 from the main folder.
                if (version >= newest.version) newest = {Concat(folder, id, "/", name), version};
            }
        }
    }
    std::erase_if(packages, [](const auto& package) { return package.second.version < 0; });
    return packages;
}

static bool IsFor(const std::string& description, const HttpQuestion& question) {
    const std::string apps = LineValue(description, "ownerApps:"), app = question.Parameter("appName");
    const std::string institution = LineValue(description, "institution:");
    // The parts are views into apps, which therefore has to be a variable that outlives them.
    const std::vector<std::string_view> owners = Split(apps, ';');
    // The two limits differ when the question is silent: without an appName every owner's packages
    // pass, but a package with an institution is shown only to a question that names it.
    return (apps.empty() || app.empty() || std::ranges::find(owners, app) != owners.end()) &&
           (institution.empty() || institution == question.Parameter("institution")) &&
           (LineValue(description, "preview:") != "true" || question.Parameter("isPreview") == "true");
}

HttpAnswer ContentServer::Catalogue(const HttpQuestion& question) {
    HttpAnswer answer;
    for (const auto& [id, package] : NewestPackages()) {
        const std::string description = ReadText(package.folder + "/description.txt").value_or("type:Experience");
        if (!IsFor(description, question)) continue;
        answer.body += Concat("packageName:", id, "\n");
        // The ID stands in for a missing prefabName, so each entry has one.
        if (LineValue(description, "prefabName:").empty()) answer.body += Concat("prefabName:", id, "\n");
        // The blank line separates the entries. Trimming keeps line breaks at the end of a
        // description from adding more.
        answer.body += Concat("version:", package.version, "\n", Trim(description), "\n\n");
    }
    return answer;
}

// ---- the older list of bundles ----

static std::vector<int> VersionsIn(const std::string& folder) {
    std::vector<int> versions;
    for (const std::string& name : ListFolders(folder)) {
        if (const auto version = ParseInt(name)) versions.push_back(*version);
    }
    // Sorted as numbers, so that 10 comes after 9 and back() is the newest.
    std::ranges::sort(versions);
    return versions;
}

HttpAnswer ContentServer::BundleList() {
    int listVersion = 0;
    std::string bundles;
    for (const std::string& id : ListFolders(folder_ + "/bundles")) {
        const auto versions = VersionsIn(folder_ + "/bundles/" + id);
        if (versions.empty()) continue;
        // Sums all versions, not just the newest: folders 1 and 2 of one bundle and 1 of another
        // make 4, and adding a 3 makes 7.
        for (const int version : versions) listVersion += version;
        const std::string place = Concat(id, "/", versions.back());
        // PLATFORM is sent as this very word, and PackContent accepts any name in its place.
        bundles += Concat("<bundle id=\"", id, "\"><remoteVersion>", versions.back(), "</remoteVersion><remoteURL>", place, "/PLATFORM/", id,
                          "</remoteURL>", ReadText(Concat(folder_, "/bundles/", place, "/bundle.xml")).value_or(""), "</bundle>\n");
    }
    return {.body = Concat("<bundles v=\"", listVersion, "\">\n<remoteFileURL>list.xml</remoteFileURL>\n", bundles, "</bundles>\n"),
            .type = TypeOf(".xml")};
}

HttpAnswer ContentServer::BundleVersions() {
    HttpAnswer answer;
    for (const std::string& id : ListFolders(folder_ + "/bundles")) {
        const auto versions = VersionsIn(folder_ + "/bundles/" + id);
        // Gives a single line such as "moon:5|sun:3"; the bar is left out while the body is still
        // empty.
        if (!versions.empty()) answer.body += Concat(answer.body.empty() ? "" : "|", id, ":", versions.back());
    }
    return answer;
}

// ---- what authors send ----

// A token begins with the person's ID, so that it tells who asks.
HttpAnswer ContentServer::SignIn(const HttpQuestion& question) {
    const auto tokenFor = [](const std::string& person) { return Concat(person, ".", RandomGuid()); };
    Json answer;
    if (question.path == "/v1/token") {
        // The new token keeps the person of the former one, "ab12" from "ab12.xyz", so that
        // threads stay with their owner.
        const std::string former = question.FormField("refresh_token"), token = tokenFor(former.substr(0, former.find('.')));
        answer = Json::Object({{"id_token", token}, {"refresh_token", token}});
    } else {
        const Json sent = Json::Parse(question.body);
        const std::string& email = sent["email"].Text();
        // A call for sendOobCode needs no password, so the check on length passes it by.
        if (question.path != "/v1/accounts:sendOobCode" && sent["password"].Text().size() < 6) {
            return {.status = 400, .body = R"({"error":{"message":"INVALID_PASSWORD"}})", .type = "application/json"};
        }
        // The same address gives the same ID at each sign-in, with no list of accounts. Hex digits
        // contain no dot, so the token's first dot ends the ID.
        const std::string person = ToHex(Md5(email)), token = tokenFor(person);
        answer = Json::Object({{"email", email}, {"localId", person}, {"idToken", token}, {"refreshToken", token}});
    }
    return {.body = answer.Write(), .type = "application/json"};
}

HttpAnswer ContentServer::Register(const HttpQuestion& question) {
    // The right-hand keys become lines of description.txt and must match, colon included, what
    // LineValue is asked for elsewhere.
    constexpr std::pair<const char*, const char*> kLines[] = {{"asset-name", "prefabName:"},
                                                              {"type", "type:"},
                                                              {"creator-id", "creatorID:"},
                                                              {"creator-email", "creatorEmail:"},
                                                              {"order", "order:"},
                                                              {"dependencies", "dependencies:"},
                                                              {"tags", "tags:"},
                                                              {"owner-apps", "ownerApps:"},
                                                              {"institution", "institution:"}};
    const Json sent = Json::Parse(question.body);
    const std::string& id = sent["package-id"].Text();
    if (!IsSinglePathComponent(id)) return {.status = 400, .body = "The description has no usable package-id."};
    const std::string published = NewestPackages()[id].folder + "/description.txt";
    const std::string owner = LineValue(ReadText(published).value_or(""), "creatorID:");
    // A version counts only once its archive has come, so registering alone doesn't yet claim a
    // new ID.
    if (!owner.empty() && owner != sent["creator-id"].Text()) return {.status = 409, .body = "This ID belongs to another author."};
    std::string description;
    for (const auto& [member, key] : kLines) {
        // Members that weren't sent leave no line, so the defaults of the catalogue apply.
        if (sent.Has(member)) description += Concat(key, sent[member].Text(), "\n");
    }
    return Keep(Concat(id, "/", sent["version"].Int(), "/description.txt"), description);
}

HttpAnswer ContentServer::Withdraw(const std::string& id) {
    const std::string folder = Concat(sent_, "/packages/", id);
    // Only what lies in ".sent" can be withdrawn, with all its versions. A package of the same ID
    // in the main folder stays and is listed again.
    if (!IsSinglePathComponent(id) || !FolderExists(folder)) return {.status = 404, .body = "No author has published this."};
    return DeleteFolder(folder) ? HttpAnswer{.body = "[Success]"} : HttpAnswer{.status = 500, .body = "It can't be removed."};
}

HttpAnswer ContentServer::Keep(const std::string& name, const std::string& content) {
    // Names are relative to ".sent/packages". Keeping "sun/2/sun.zip" is what makes version 2 of
    // "sun" appear in the catalogue.
    const auto path = PathInside(sent_ + "/packages", name);
    // This text is for a name that gives no path; if writing fails, WriteText is handed the
    // variable for its own reason.
    std::string error = "The name leads elsewhere.";
    if (!path || !WriteText(*path, content, &error)) return {.status = 400, .body = error};
    return {.body = "[Success]"};
}
