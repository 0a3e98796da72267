/*
 * Signs a user in by way of the browser and a relay. LogIntoGoogle takes a copy of the settings
 * and starts a routine that opens the consent page, then asks the relay every three seconds for
 * the code. With the code a second routine fetches an access token and, with that, the name and
 * email. Success hands a user to onAnswer; missing settings, a timeout or an unusable reply hand
 * it null.
 */
#include "accounts/sign_in/google_sso.h"

#include <cstring>
#include <optional>

#include "engine/content/cipher.h"
#include "engine/platform/address.h"
#include "engine/platform/device.h"
#include "engine/web/request.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/configuration.h"

REGISTER_COMPONENT(GoogleSSO, METHOD(LogIntoGoogle));

static constexpr float kBetweenPolls = 3, kLongestWait = 25;

static std::string Setting(const char* key) { return ConfigurationHandler::GetPropertyRawValue(key); }

// From 100000 to 899999. Nobody may guess it: the relay gives the code to whoever knows it.
static std::string DrawCallID() {
    uint32_t number = 0;
    std::memcpy(&number, RandomBytes(sizeof number).data(), sizeof number);
    // The remainder lies between 0 and 799999: a drawn 800001 leaves 1 and becomes 100001.
    return std::to_string(100'000 + number % 800'000);
}

// The text under a key, in the form in which Google writes its answers.
static std::optional<std::string> FindValue(const std::string& answer, const std::string& key) {
    // Exactly one blank must follow the colon; "access_token":"x" without it isn't found.
    const std::string before = "\"" + key + "\": \"";
    const size_t found = answer.find(before);
    if (found == answer.npos) return {};
    const size_t start = found + before.size(), end = answer.find('"', start);
    if (end == answer.npos) return {};
    return answer.substr(start, end - start);
}

GoogleSSO::Settings GoogleSSO::Settings::Read() {
    return {Setting("googleClientID"), Setting("googleClientSecret"), Setting("googleRelayURL"), Setting("googleRelayPassPhrase")};
}

bool GoogleSSO::IsOffered() { return Settings::Read().IsComplete(); }

void GoogleSSO::LogIntoGoogle() {
    // The routines use this copy, so the settings are read anew at each attempt and not while one
    // is waiting.
    settings = Settings::Read();
    if (settings.IsComplete()) {
        StartRoutine(GoogleSSOTry());
    } else {
        LogWarning("GoogleSSO: the settings for signing in with Google are missing");
        onAnswer(nullptr);
    }
}

void GoogleSSO::OpenGoogleAuthPageOnBrowser(const std::string& deviceID, const std::string& callID) const {
    // Device and call travel enciphered in the state, and the polls below name the same pair, so
    // the relay can match the two.
    const std::string state = SecurityHelper::Encrypt(deviceID + "<s>" + callID, settings.passPhrase);
    OpenAddress(Concat(Setting("googleAuthURL"), "?scope=email%20profile&client_id=", settings.clientID, "&redirect_uri=", settings.relay,
                       "&response_type=code&state=", EscapeUrl(state), "&approval_prompt=force"));
}

Routine GoogleSSO::GoogleSSOTry() {
    const std::string callID = DrawCallID(), deviceID = SecurityHelper::GetUniqueDeviceIds().front();
    OpenGoogleAuthPageOnBrowser(deviceID, callID);
    co_await NextFrame();
    const auto enciphered = [this](const std::string& text) { return EscapeUrl(SecurityHelper::Encrypt(text, settings.passPhrase)); };
    const std::string question =
        Concat(settings.relay, "?action=GetAuthCode&deviceID=", enciphered(deviceID), "&callID=", enciphered(callID));
    // This makes nine polls: after the eighth 24 seconds have passed, which is still under 25, and
    // the ninth comes at 27. The time that the requests themselves take isn't counted.
    for (float passed = 0; passed < kLongestWait;) {
        co_await Seconds(kBetweenPolls);
        passed += kBetweenPolls;
        const WebRequest request(WebCall::Get(question));
        co_await request;
        // The trimmed answer is a view into this string, which therefore has to stay alive beside
        // it.
        const std::string text = request.Text();
        const std::string_view answer = Trim(text);
        if (answer == "NO") LogInfo("Still nothing");
        // Whatever doesn't begin with "YES:", a failed request included, leads to another poll.
        if (!answer.starts_with("YES:")) continue;
        // Four letters are cut off, the length of "YES:". A code that can't be deciphered ends the
        // attempt without further polls.
        const auto code = SecurityHelper::Decrypt(std::string(answer.substr(4)), settings.passPhrase);
        if (code) {
            StartRoutine(GetUserToken(*code));
        } else {
            onAnswer(nullptr);
        }
        co_return;
    }
    onAnswer(nullptr);
}

// The code is taken by value because the routine that started this one ends at once, and its own
// copy goes with it.
Routine GoogleSSO::GetUserToken(std::string code) {
    const WebRequest exchange(WebCall::PostForm(Setting("googleTokenURL"), {{"code", code},
                                                                            {"client_id", settings.clientID},
                                                                            {"client_secret", settings.clientSecret},
                                                                            {"redirect_uri", settings.relay},
                                                                            {"grant_type", "authorization_code"}}));
    co_await exchange;
    const auto token = FindValue(exchange.Text(), "access_token");
    if (!token) co_return onAnswer(nullptr);
    const WebRequest info(WebCall::Get(Concat(Setting("googleUserInfoURL"), "?access_token=", *token)));
    co_await info;
    const auto email = FindValue(info.Text(), "email"), name = FindValue(info.Text(), "name");
    if (!email || !name) co_return onAnswer(nullptr);
    LogInfo("Logged in with Google");  // who it is stays out of the log
    const User user{*name, *email};
    // The user lives only until this routine ends, so a listener that needs it longer has to copy
    // it.
    onAnswer(&user);
}
