/*
 * Keeps one instance, notes the first start in the preferences, and posts enciphered messages.
 * SendCryptoMessage is static but needs that instance, because the upload runs as a routine on it;
 * before OnCreate, or without a configured password, it logs a warning and sends nothing.
 */
#include "accounts/attribution/attribution_messenger.h"

#include "engine/content/cipher.h"
#include "engine/platform/preferences.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"

REGISTER_COMPONENT(SendCryptoMessageToKelvanor);

static constexpr const char* kInstallHandled = "SentInstalledEvent";
static constexpr const char* possible = "0123456789abcdefghijklmnopqrstuvwxyz";
// Whoever deciphers the messages must derive the key with the same values, so they can't be
// changed on this side alone. 32 bytes make it AES-256.
static constexpr int kRounds = 100, kKeyBytes = 32;

Ref<SendCryptoMessageToKelvanor> SendCryptoMessageToKelvanor::instance;
std::string SendCryptoMessageToKelvanor::myKey;

// ---- the first start ----

void SendCryptoMessageToKelvanor::OnCreate() {
    if (instance) {
        LogInfo("******** CryptoMessage being initiated multiple times, should double check. Ignoring second time.");
        // The first instance stays in charge, and the later one returns before it touches the
        // preference.
        return SetEnabled(false);
    }
    instance = this;
    if (HasPreference(kInstallHandled)) return;
    // Saved before the routine starts, so closing the app during its wait doesn't make the next
    // start count as the first.
    SetPreference(kInstallHandled, 1);
    SavePreferences();
    StartRoutine(HandleInstallEvent());
}

Routine SendCryptoMessageToKelvanor::HandleInstallEvent() {
    co_await Seconds(2);
    LogError("NOT IMPLEMENTED, NEED TO RESTORE AppleSearchAttributionCaller");
}

// ---- messages ----

std::string SendCryptoMessageToKelvanor::getRandom16Chars() { return RandomLetters(16, possible); }

std::string SendCryptoMessageToKelvanor::Encrypt(const std::string& value, const std::string& password, const std::string& salt,
                                                 const std::string& startVector) {
    return ToBase64(EncryptAes(value, KeyFromPassword(password, salt, kRounds, kKeyBytes), startVector));
}

void SendCryptoMessageToKelvanor::SendCryptoMessage(const std::string& message) {
    if (!instance) return LogWarning("SendCryptoMessageToKelvanor: there is none to send a message");
    if (myKey.empty()) myKey = ConfigurationHandler::GetPropertyRawValue("attributionPassword");
    // Anybody could read what is enciphered without one.
    if (myKey.empty()) return LogWarning("SendCryptoMessageToKelvanor: without a password nothing is sent");
    const std::string salt = getRandom16Chars(), start = getRandom16Chars();
    // 16 characters make 32 hex digits, so the salt is in digits 0 to 31, the start vector in 32
    // to 63, and the Base64 text follows.
    const std::string crypted = ToHex(salt) + ToHex(start) + Encrypt(message, myKey, salt, start);
    // Neither hex nor Base64 contains quotes or backslashes, so the JSON needs no escaping.
    instance->StartRoutine(instance->Upload("{\"crypted\":\"" + crypted + "\"}"));
}

// The body is taken by value because the routine goes on after the caller's string is gone.
Routine SendCryptoMessageToKelvanor::Upload(std::string body) {
    const WebRequest request(WebCall::Post(ConfigurationHandler::GetPropertyRawValue("kelvanorAppleSearchAttURL"), body));
    co_await request;
    if (request.Succeeded()) {
        LogInfo("Form upload complete: ", request.Text());
    } else {
        LogInfo("Error: ", request.Error());
        LogInfo("PostBody was: ", body);
    }
}

void SendCryptoMessageToKelvanor::PrintHeaders(const WebRequest& request) {
    std::string text = "Headers: ";
    for (const auto& [name, value] : request.Headers()) text += Concat(name, ": \t[", value, "]\n");
    LogInfo(text);
}
