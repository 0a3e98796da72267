/*
 * Drives the messenger on a test stage and against a small local HTTP server. The first test loads
 * the component several times and watches the preference, the enabled state and the log. The
 * second sends three messages and takes each posted body apart with the cipher functions, which
 * fixes the layout of "crypted": salt, start vector, then ciphertext. The settings have to be in
 * place before a message is sent.
 */
#include "accounts/attribution/attribution_messenger.h"

#include <gtest/gtest.h>

#include "engine/content/cipher.h"
#include "engine/content/json.h"
#include "engine/platform/preferences.h"
#include "engine/testing/http_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"

using Messenger = SendCryptoMessageToKelvanor;

TEST(Attribution, TheFirstStartIsNotedOnce) {
    Stage stage;
    auto* first = stage.Load<Messenger>("<object><SendCryptoMessageToKelvanor/></object>");
    EXPECT_EQ(GetIntPreference("SentInstalledEvent"), 1);
    // While the first one lives, a second comes up disabled; after DestroyNow below, a new one is
    // enabled again.
    EXPECT_FALSE(stage.Load<Messenger>("<object><SendCryptoMessageToKelvanor/></object>")->IsEnabled());
    EXPECT_NE(stage.Log().find("******** CryptoMessage"), std::string::npos);
    stage.Run(2.1f);
    EXPECT_TRUE(stage.Logged("NOT IMPLEMENTED, NEED TO RESTORE AppleSearchAttributionCaller"));

    first->object->DestroyNow();
    EXPECT_TRUE(stage.Load<Messenger>("<object><SendCryptoMessageToKelvanor/></object>")->IsEnabled());
    stage.Run(3);  // an error would fail here
}

TEST(Attribution, OnlyWhoKnowsThePasswordReadsAMessage) {
    Stage stage;
    std::vector<std::string> bodies;
    HttpServer server{[&](const HttpQuestion& question) {
        bodies.push_back(question.body);
        // The body is stored before the count is read, so the first two posts get 200 and the
        // third gets 500.
        return HttpAnswer{.status = bodies.size() > 2 ? 500 : 200, .body = "thanks"};
    }};
    ConfigurationHandler::currConfigVersion = 0;
    stage.Load("<object><ConfigurationHandler/></object>");
    auto& settings = ConfigurationHandler::instance->configs;
    settings["kelvanorAppleSearchAttURL"] = server.Address();
    settings["attributionPassword"] = "";
    SetPreference("SentInstalledEvent", 1);
    stage.Load("<object><SendCryptoMessageToKelvanor/></object>");
    Messenger::SendCryptoMessage("from a friend");
    EXPECT_TRUE(stage.Logged("without a password nothing is sent"));

    settings["attributionPassword"] = "fourteen chars";
    for (const std::string message : {"", "from a friend", "from a friend"}) {
        const size_t before = bodies.size();
        Messenger::SendCryptoMessage(message);
        ASSERT_TRUE(stage.RunUntil([&] { return bodies.size() > before; }));
        const std::string crypted = Json::Parse(bodies.back())["crypted"].Text();
        EXPECT_EQ(bodies.back(), "{\"crypted\":\"" + crypted + "\"}");
        // Salt and start vector, 16 bytes each, make 64 hex digits; a text of up to 15 bytes pads
        // to one block of 16, which is 24 letters in Base64.
        ASSERT_EQ(crypted.size(), 64u + 24) << "one block";
        const auto bytes = [&](size_t from) {
            std::string text;
            for (size_t i = from; i < from + 32; i += 2) text += char(std::stoi(crypted.substr(i, 2), nullptr, 16));
            return text;
        };
        const std::string key = KeyFromPassword("fourteen chars", bytes(0), 100, 32);
        EXPECT_EQ(DecryptAes(*FromBase64(crypted.substr(64)), key, bytes(32)), message);
    }
    EXPECT_NE(bodies[1], bodies[2]) << "each has its own salt";
    // The third post was refused with 500, and its body has to turn up in the log, perhaps a
    // little after the server got it.
    EXPECT_TRUE(stage.RunUntil([&] { return stage.Log().find("PostBody was: " + bodies[2]) != std::string::npos; }));
    EXPECT_NE(stage.Log().find("Form upload complete: thanks"), std::string::npos);
    EXPECT_EQ(stage.Log().find("from a friend"), std::string::npos);
    EXPECT_EQ(stage.Log().find("fourteen chars"), std::string::npos);
    // The key is static and would outlast this test.
    Messenger::myKey.clear();
}
