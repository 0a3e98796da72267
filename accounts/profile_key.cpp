/*
 * Settles the profile key on first use, from the setting or else from 26 random letters and
 * digits, and stores it as a preference that later calls return before they look at the setting.
 */
#include "accounts/profile_key.h"

#include "engine/content/cipher.h"
#include "engine/platform/preferences.h"
#include "foundation/core/configuration.h"

std::string ProfileKeyText() {
    constexpr const char* kPreference = "ProfileKeyText";
    constexpr int kLetters = 26;
    std::string key = GetTextPreference(kPreference);
    if (!key.empty()) return key;
    if (ConfigurationHandler::HasConfig("profileKeyText")) key = ConfigurationHandler::GetPropertyRawValue("profileKeyText");
    if (key.empty()) key = RandomLetters(kLetters, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789");
    SetPreference(kPreference, key);
    SavePreferences();
    return key;
}
