/*
 * Plays both ends of a trial sign-on: GiveCode hands out an enciphered code after some polls, and
 * Answer trades that code for a token and the token for a user.
 */
#include "engine/testing/sign_on_relay.h"

#include "engine/content/cipher.h"
#include "engine/core/text.h"

static constexpr const char* kCode = "trial-code";
static constexpr const char* kToken = "trial-token";
static constexpr int kPollsWithoutCode = 2;

std::optional<HttpAnswer> SignOnRelay::Answer(const HttpQuestion& question) {
    const std::string& path = question.path;
    if (path == "/o/oauth2/auth") return HttpAnswer{.body = "You are signed in for a trial. Go back to the app."};
    if (path == "/oauth2/v3/token") {
        // The "&" is part of the search, so a longer code with the same beginning doesn't pass.
        const bool isKnown = question.body.find(Concat("code=", kCode, "&")) != std::string::npos;
        if (!isKnown) return HttpAnswer{.status = 400, .body = R"({"error": "invalid_grant"})", .type = "application/json"};
        return HttpAnswer{.body = Concat("{\n  \"access_token\": \"", kToken, "\",\n  \"expires_in\": 3599\n}"), .type = "application/json"};
    }
    if (path == "/oauth2/v2/userinfo") {
        if (question.Parameter("access_token") != kToken) return HttpAnswer{.status = 401, .body = "Only for those who are signed in."};
        return HttpAnswer{.body = Concat("{\n  \"email\": \"trial@example.org\",\n  \"name\": \"", kName, "\"\n}"), .type = "application/json"};
    }
    return {};
}

HttpAnswer SignOnRelay::GiveCode(const HttpQuestion& question, const std::string& passPhrase) {
    if (question.Parameter("action") != "GetAuthCode" || passPhrase.empty()) return {.status = 400, .body = "Nobody waits for this."};
    // Counts before comparing, separately for each device and call: the counter reads 0 and 1 for
    // the two "NO", and 2 lets the third question through.
    if (asked_[question.Parameter("deviceID") + " " + question.Parameter("callID")]++ < kPollsWithoutCode) return {.body = "NO"};
    // Cut or filled up with zero bytes to 16; whoever deciphers the code has to form the key the
    // same way.
    std::string key = passPhrase.substr(0, 16);
    key.resize(16, '\0');
    return {.body = "YES:" + ToBase64(EncryptAes(kCode, key, key))};
}
