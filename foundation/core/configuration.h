#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/component.h"

class TextAsset;

// The app's settings: a text that ships with it, then the newest copy from the content server. Every server
// address is a key here. The getters may be called at any time; a missing key is logged and answered neutrally.
class ConfigurationHandler : public Component {
public:
    static Ref<ConfigurationHandler> instance;
    static int currConfigVersion;            // of the newest text applied so far
    static std::string remoteConfigFileURL;
    static std::string localConfigFileName;
    static bool hasRemote;                   // a copy of the server's text is known
    static std::string appName;
    static std::string platformNameForEditorURLs;

    std::unordered_map<std::string, std::string> configs;
    std::shared_ptr<TextAsset> configFile;
    bool isPreviewApp = false;

    // Lines of "key:value". A text whose version isn't newer than what is known changes nothing.
    static void ReadContentsFromFile(const std::string& fileContents);

    static std::string GetPropertyRawValue(const std::string& propertyName);
    static bool GetPropertyBool(const std::string& propertyName);
    static int GetPropertyInt(const std::string& propertyName);
    static float GetPropertyFloat(const std::string& propertyName);
    static bool HasConfig(const std::string& propertyName);

    static std::string GetAppName() { return appName; }
    static std::string GetPlatformName();
    static bool IsPreviewApp() { return instance && instance->isPreviewApp; }

    static void DeleteRemoteConfigFile();
    void DeleteRemoteFile();
    Routine DownloadRemoteConfigs();

    void OnCreate() override;

private:
    void ReadShippedText();
    void ReadSavedText();
    void SetFramePacing();
};

// Sets the frame rate from a key that the scene names.
class SetTargetFramerate : public Component {
public:
    std::string configProperty;
    int ifNoConfigUse = 30;

    void OnCreate() override;
};
