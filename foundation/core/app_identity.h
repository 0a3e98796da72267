#pragma once
#include <optional>
#include <string>
#include <vector>

// Who the app is: names and version for the scene-based lessons, their about panel and their saved state.
class GlobalSettings {
public:
    static inline std::string myRawName;  // as it was read from the text "Config/AppConfig"
    static inline std::string sulfix = "Apk", posSufix;
    static inline std::string appDisplayName;
    static inline int macroVersion = 2, microVersion = 91;
    static inline std::string miniVersion = "a7";
    static inline std::vector<int> supportedLanguages{0, 1, 2};  // English, Portuguese, Spanish

    static std::string rawAppName();
    static std::string appName() { return rawAppName() + sulfix + posSufix; }
    static void Reset() { myRawName.clear(); }  // another bundle brings another name

    struct GlobalSettingsSS {
        std::string appName, appDisplayName, rawAppName;
        int macroVersion = 0, microVersion = 0;
        std::string miniVersion;
        int languageIndex = 0;
        std::vector<int> supportedLanguages;
    };
    static GlobalSettingsSS SaveState();
};

// Device ids for analytics and sign-on, and the cipher that the sign-on relay and stored profiles use. For anything new
// take engine/content/cipher.h: here the start vector is the key itself.
class SecurityHelper {
public:
    struct RijndaelManaged {
        std::string key, start;
    };

    static std::string GetAppDisplayName();

    static std::string Encrypt(const std::string& plainText, const std::string& key);  // Base64
    static std::optional<std::string> Decrypt(const std::string& encryptedText, const std::string& key);
    static std::string Encrypt(const std::string& plainBytes, const RijndaelManaged& cipher);
    static std::optional<std::string> Decrypt(const std::string& encryptedData, const RijndaelManaged& cipher);
    static RijndaelManaged GetRijndaelManaged(const std::string& secretKey);

    static std::string GetHash(const std::string& inputString);  // 16 bytes
    static std::string GetMD5String(const std::string& inputString);

    static std::vector<std::string> GetUniqueDeviceIds();
    static std::string GetSingleDeviceID();
    static std::vector<std::string> GetNetworkInterfaces();  // the hardware address for each address in the network
    static std::string AndroidIDGetter();
};
