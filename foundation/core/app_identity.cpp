/*
 * Supplies the app's names and version as a record to save, and puts ciphers, hashes and device
 * ids behind a few static functions. The raw name is read from a text resource and cached; the
 * full name and the key of the translated display name are both built from it. The text ciphers
 * add Base64 around the byte ciphers.
 */
#include "foundation/core/app_identity.h"

#include <algorithm>

#include "engine/content/cipher.h"
#include "engine/platform/device.h"
#include "foundation/core/package_resources.h"
#include "foundation/text/language_manager.h"

REGISTER_RECORD(GlobalSettings::GlobalSettingsSS, FIELD(appName), FIELD(appDisplayName), FIELD(rawAppName),
                FIELD(macroVersion), FIELD(microVersion), FIELD(miniVersion), FIELD(languageIndex), FIELD(supportedLanguages));

// A missing or blank text leaves the cache empty, so the next call tries to load it again.
std::string GlobalSettings::rawAppName() {
    if (!myRawName.empty()) return myRawName;
    if (const auto file = ZorResources::Load<TextAsset>("Config/AppConfig")) myRawName = Trim(file->text);
    return myRawName;
}

GlobalSettings::GlobalSettingsSS GlobalSettings::SaveState() {
    // Filled by position, so the order must follow the fields of GlobalSettingsSS; the 0 is
    // languageIndex.
    return {appName(), appDisplayName, rawAppName(), macroVersion, microVersion, miniVersion, 0, supportedLanguages};
}

// ---- ciphers ----

std::string SecurityHelper::GetAppDisplayName() {
    return LanguageManager::GetMessage("AppNames", "DISPLAY_" + GlobalSettings::rawAppName(), "Translation");
}

// Cuts or fills the key to 16 bytes: "abc" gets 13 zero bytes, and of 20 characters the last four
// don't count. Another rule here would make data that is already encrypted unreadable.
SecurityHelper::RijndaelManaged SecurityHelper::GetRijndaelManaged(const std::string& secretKey) {
    std::string key = secretKey.substr(0, 16);
    key.resize(16, '\0');
    return {key, key};
}

std::string SecurityHelper::Encrypt(const std::string& plainBytes, const RijndaelManaged& cipher) {
    return EncryptAes(plainBytes, cipher.key, cipher.start);
}

std::optional<std::string> SecurityHelper::Decrypt(const std::string& encryptedData, const RijndaelManaged& cipher) {
    return DecryptAes(encryptedData, cipher.key, cipher.start);
}

std::string SecurityHelper::Encrypt(const std::string& plainText, const std::string& key) {
    return ToBase64(Encrypt(plainText, GetRijndaelManaged(key)));
}

std::optional<std::string> SecurityHelper::Decrypt(const std::string& encryptedText, const std::string& key) {
    const auto bytes = FromBase64(encryptedText);
    // Text that isn't Base64 gives no result before the cipher is tried.
    return bytes ? Decrypt(*bytes, GetRijndaelManaged(key)) : std::nullopt;
}

std::string SecurityHelper::GetHash(const std::string& inputString) { return Md5(inputString); }

std::string SecurityHelper::GetMD5String(const std::string& inputString) {
    std::string digits = ToHex(GetHash(inputString));
    // Raises just the letters, as the digits 0 to 9 sort below 'a'.
    std::ranges::transform(digits, digits.begin(), [](char c) { return c >= 'a' ? char(c - 'a' + 'A') : c; });
    return digits;
}

// ---- device ----

std::vector<std::string> SecurityHelper::GetUniqueDeviceIds() {
    if (RunningPlatform() == Platform::Android) return {UniqueDeviceId(), AndroidIDGetter()};
    if (RunningPlatform() == Platform::IPhonePlayer) return {UniqueDeviceId()};
    auto interfaces = GetNetworkInterfaces();
    // A blank first address rejects the whole list. The result has at least one entry either way,
    // which GetSingleDeviceID relies on when it takes the first.
    return !interfaces.empty() && !Trim(interfaces[0]).empty() ? interfaces : std::vector{UniqueDeviceId()};
}

std::string SecurityHelper::GetSingleDeviceID() {
    return RunningPlatform() == Platform::Android ? AndroidIDGetter() : GetUniqueDeviceIds()[0];
}

std::vector<std::string> SecurityHelper::GetNetworkInterfaces() {
    std::vector<std::string> all;
    for (const NetworkAddress& address : NetworkAddresses()) {
        // One entry for each IPv4 address, so hardware that has two of them appears twice.
        if (!address.isLoopback && !address.isIPv6) all.push_back(address.mac);
    }
    return all;
}

std::string SecurityHelper::AndroidIDGetter() { return UniqueDeviceId(); }  // what stands for it on other devices
