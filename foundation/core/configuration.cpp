/*
 * Keeps the app's settings as a map from key to text, filled from the shipped text, then the saved
 * copy, then the server's answer. A text that names a version counts only if it is newer than what
 * was applied; it overwrites the keys it has and leaves the others. The handler reads the first
 * two when it is created and lets QelUpdatesHandler say when to ask the server. The static getters
 * go through the one instance.
 */
#include "foundation/core/configuration.h"

#include <algorithm>
#include <cstdlib>

#include "engine/data/resources.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/window.h"
#include "engine/web/request.h"
#include "foundation/core/update_scheduler.h"

REGISTER_COMPONENT(ConfigurationHandler, FIELD(configFile), FIELD(isPreviewApp), METHOD(DeleteRemoteFile), ORDER(-1000));
REGISTER_COMPONENT(SetTargetFramerate, FIELD(configProperty), FIELD(ifNoConfigUse));

Ref<ConfigurationHandler> ConfigurationHandler::instance;
int ConfigurationHandler::currConfigVersion = -1;
std::string ConfigurationHandler::remoteConfigFileURL;
std::string ConfigurationHandler::localConfigFileName = "LocalConfigFile.txt";
bool ConfigurationHandler::hasRemote = false;
std::string ConfigurationHandler::appName;
std::string ConfigurationHandler::platformNameForEditorURLs = "Windows";

// Put together on each call, because localConfigFileName can be changed.
static std::string SavedCopy() { return PersistentFolder() + "/" + ConfigurationHandler::localConfigFileName; }

// ---- reading ----

static constexpr std::string_view kVersion = "version:", kRemote = "configRemoteURL:", kAppName = "appName:";

// Secrets and trials: VOSSARA_key in the environment overrules every text.
static std::string ValueOf(std::string_view key, std::string_view written) {
    // For the key "TargetFPS" this looks up VOSSARA_TargetFPS. A variable that is set but empty
    // still wins, since getenv gives null just for one that isn't set.
    const char* given = std::getenv(Concat("VOSSARA_", key).c_str());
    return given ? given : std::string(written);
}

void ConfigurationHandler::ReadContentsFromFile(const std::string& fileContents) {
    // The pairs live in the instance, so without one there is nowhere to put them.
    if (!instance) return;
    // Otherwise a text with Windows line ends would leave a return at the end of each value, and
    // "true" would no longer match.
    const std::string text = ReplaceAll(fileContents, "\r", "");
    const auto lines = Split(text, '\n');

    const auto isVersion = [](std::string_view line) { return line.starts_with(kVersion); };
    // The first version line decides about the whole text, wherever it stands: with version 2
    // known, "version:1" followed by "version:9" is turned down. A text without such a line is
    // always applied and leaves the known version as it is.
    const auto first = std::ranges::find_if(lines, isVersion);
    if (first != lines.end()) {
        const auto version = ParseInt(first->substr(kVersion.size()));
        // Leaves before the loop, so an unreadable version changes no setting at all.
        if (!version) return LogError("ConfigurationHandler: ignoring a text with the version", first->substr(kVersion.size()));
        if (*version <= currConfigVersion) return;
    }

    for (std::string_view line : lines) {
        if (isVersion(line)) {
            currConfigVersion = ParseInt(line.substr(kVersion.size())).value_or(currConfigVersion);
        } else if (line.starts_with(kRemote)) {
            // This address and the app's name go to static fields and not into the map, so
            // HasConfig and the getters don't find them.
            remoteConfigFileURL = ValueOf("configRemoteURL", line.substr(kRemote.size()));
        } else if (line.starts_with(kAppName)) {
            appName = line.substr(kAppName.size());
        } else if (const size_t colon = line.find(':'); colon != line.npos && !line.starts_with("//")) {
            // Cut at the first colon, so "a:b:c" gives the key "a" and the value "b:c". Nothing is
            // trimmed: "flag: true" has the value " true", and an indented "//" line becomes a
            // key.
            const std::string_view key = line.substr(0, colon);
            instance->configs[std::string(key)] = ValueOf(key, line.substr(colon + 1));
        }
    }
}

// ---- getters ----

static const std::string* Find(const std::string& name, const char* kind) {
    // Before a handler exists the getters answer neutrally and without a log entry.
    if (!ConfigurationHandler::instance) return nullptr;
    const auto& configs = ConfigurationHandler::instance->configs;
    const auto found = configs.find(name);
    if (found != configs.end()) return &found->second;
    // The kind brings its own leading space, so that a raw request reads "property: name".
    LogError("Requesting unspecified property", kind, ": ", name);
    return nullptr;
}

// Passes on a value that could be parsed; otherwise logs the text as it stands and answers with
// the type's zero, which is false for a bool.
template <class Value>
static Value Usable(const std::string& name, const std::string& text, std::optional<Value> value, const char* kind,
                    const char* allowed) {
    if (value) return *value;
    LogError("Requesting property ", kind, " '", name, "' with unexpected value: ", text, ". Please use only ", allowed, ".");
    return {};
}

std::string ConfigurationHandler::GetPropertyRawValue(const std::string& propertyName) {
    const std::string* text = Find(propertyName, "");
    return text ? *text : std::string();
}

bool ConfigurationHandler::GetPropertyBool(const std::string& propertyName) {
    const std::string* text = Find(propertyName, " bool");
    if (!text) return false;
    // Just the exact lower-case words count; "True" and " true" are logged and answered with
    // false.
    const auto value = *text == "true" ? std::optional(true) : *text == "false" ? std::optional(false) : std::nullopt;
    return Usable(propertyName, *text, value, "bool", "true/false");
}

int ConfigurationHandler::GetPropertyInt(const std::string& propertyName) {
    const std::string* text = Find(propertyName, " int");
    return text ? Usable(propertyName, *text, ParseInt(*text), "int", "int values") : 0;
}

float ConfigurationHandler::GetPropertyFloat(const std::string& propertyName) {
    const std::string* text = Find(propertyName, " float");
    if (!text) return 0;
    // So "1,5" is logged and answered with 0.
    const auto value = text->find(',') == text->npos ? ParseNumber(*text) : std::nullopt;  // a point only
    return Usable(propertyName, *text, value, "float", "float values");
}

bool ConfigurationHandler::HasConfig(const std::string& propertyName) {
    return instance && instance->configs.contains(propertyName);
}

// ---- start ----

void ConfigurationHandler::OnCreate() {
    // A second handler leaves here, before it touches the shared settings or the instance.
    if (instance) return object->Destroy();
    if (isPreviewApp) LogWarning("************************* APP IN PREVIEW APP MODE!!! ******************");
    // Has to be set before the texts are read, since ReadContentsFromFile does nothing without an
    // instance.
    instance = this;
    object->KeepAcrossScenes();
    configs.clear();
    ReadShippedText();
    ReadSavedText();

    auto* scheduler = Add<QelUpdatesHandler>();
    scheduler->Init();
    // The address is looked up when a download starts, so one that a later text brings is used
    // from then on.
    QelUpdatesHandler::RegisterCallbackForUpdateProcess(
        "RemoteConfigFileCheck", Callback<>(this, [this] { StartRoutine(DownloadRemoteConfigs()); }));
    SetFramePacing();
}

void ConfigurationHandler::ReadShippedText() {
    // A local copy, so that the fallback doesn't replace what the scene put into configFile.
    auto shipped = configFile;
    if (!shipped) {
        LogWarning("Reading fallback config file, consider creating a ConfigFile resource.");
        shipped = FindAsset<TextAsset>("BaseFallbackConfigFile");
    }
    if (shipped) ReadContentsFromFile(shipped->text);
}

void ConfigurationHandler::ReadSavedText() {
    const auto saved = ReadText(SavedCopy());
    if (!saved) return;
    ReadContentsFromFile(*saved);
    // Set even if the saved text was no newer and changed nothing: it tells that a copy exists,
    // not that it is in use.
    hasRemote = true;
    LogInfo("ConfiguraitonHandler: Read a remote from the local drive.");
}

void ConfigurationHandler::SetFramePacing() {
    const int framesPerSecond = GetPropertyInt("TargetFPS");
    // Asked with HasConfig first because this key is optional and its absence shouldn't be logged.
    // TargetFPS is expected: without it an error is logged and the rate becomes 30.
    SetVerticalSync(HasConfig("vSyncCount") ? GetPropertyInt("vSyncCount") : 0);
    TheClock().targetRate = framesPerSecond > 0 ? framesPerSecond : 30;
}

void SetTargetFramerate::OnCreate() {
    const bool byConfig = !configProperty.empty();
    // A named key has the last word: if it is missing or unusable the rate is 0 and the clock
    // stays as it was, without a look at ifNoConfigUse.
    const int rate = byConfig ? ConfigurationHandler::GetPropertyInt(configProperty) : ifNoConfigUse;
    if (rate <= 0) return;  // no wish
    TheClock().targetRate = rate;
    LogInfo(byConfig ? "" : "*", "Setting desired framerate to ", rate);
}

// ---- the server's copy ----

Routine ConfigurationHandler::DownloadRemoteConfigs() {
    LogInfo("Downloading new config file from server... ", remoteConfigFileURL);
    WebRequest request(WebCall::Get(remoteConfigFileURL));
    co_await request;
    if (!request.Succeeded()) {
        LogWarning("Got an error downloading new config file: ", request.Error());
        co_return;
    }
    // ReadContentsFromFile doesn't report whether it took a text, so a risen version has to show
    // it. With 3 known, a text with version 7 is saved; one without a version is applied for this
    // run but not saved.
    const int versionBefore = currConfigVersion;
    const std::string text = request.Text();
    // Such a page has no version line to stop it, and each of its lines with a colon would become
    // a setting.
    if (Trim(text).starts_with('<')) {  // a page, such as the one where a public network wants a login
        LogWarning("ConfigurationHandler: the server's answer is no configuration");
        co_return;
    }
    ReadContentsFromFile(text);
    if (currConfigVersion <= versionBefore) co_return;
    hasRemote = true;
    // Saved whole, with its version line, so that the next start can compare it with the shipped
    // text.
    WriteText(SavedCopy(), text);
}

// Removes just the saved copy; settings already applied from it stay until the app starts again.
void ConfigurationHandler::DeleteRemoteConfigFile() { DeleteFile(SavedCopy()); }
void ConfigurationHandler::DeleteRemoteFile() { LogInfo("Removing remote config file"); }

std::string ConfigurationHandler::GetPlatformName() {
    switch (RunningPlatform()) {
        case Platform::Android: return "Android";
        case Platform::IPhonePlayer: return "iOS";
        case Platform::OSXEditor:
        // In the editor the name comes from a field that can be set, so it can ask for another
        // platform's packages.
        case Platform::WindowsEditor: return platformNameForEditorURLs;
        default: return "Windows";  // every desktop shares its packages
    }
}
