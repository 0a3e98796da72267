/*
 * Checks reading, lenient lookups, errors and writing of JSON values through the public methods,
 * with texts whose result is known exactly.
 */
#include "engine/content/json.h"

#include <gtest/gtest.h>

TEST(Json, ReadsWhatIsThereAndGivesEmptyForTheRest) {
    const Json json =
        Json::Parse(R"({"email":"a\u00e9\n","n":-2.50,"big":9007199254740993,"yes":true,"list":[1,{"x":"y"}]})");
    EXPECT_EQ(json["email"].Text(), "a\xC3\xA9\n");
    EXPECT_EQ(json["n"].Number(), -2.5);
    // This is 2^53 + 1; by way of a double it would become 9007199254740992.
    EXPECT_EQ(json["big"].Int(), 9007199254740993);
    EXPECT_TRUE(json["yes"].Truth());
    EXPECT_EQ(json["list"].Items()[1]["x"].Text(), "y");

    EXPECT_EQ(json["missing"]["deeper"].Text(), "");
    EXPECT_EQ(json["email"].Number(), 0);
    EXPECT_EQ(json["n"].Text(), "");
    EXPECT_TRUE(json["yes"].Items().empty());
    // An array has no members, so a name finds the empty value there.
    EXPECT_EQ(json["list"]["x"].Int(), 0);
}

TEST(Json, SaysWhatIsWrongWithATextThatIsNone) {
    // Covers an empty text, an unclosed object, a comma too many, a word JSON lacks, text after
    // the end, a byte that isn't UTF-8, and brackets far beyond the depth limit.
    for (const std::string& text : {std::string(), std::string("{\"a\":1"), std::string("[1,]"), std::string("NaN"),
                                    std::string("{} x"), std::string("\"\xFF\""), std::string(100'000, '[')}) {
        std::string error;
        EXPECT_TRUE(Json::Parse(text, &error).IsNull()) << text;
        EXPECT_NE(error, "") << text;
    }
}

TEST(Json, WritesMembersInTheirOrderInBothStyles) {
    Json body = Json::Object({{"email", "a\"b\\\n\xC3\xA9"}, {"returnSecureToken", true}, {"duration", 0.1f}});
    // The second "email" replaces the value but stays in first place, before members added earlier
    // than it.
    body.Set("list", Json::Array({1, 2.5, Json()})).Set("email", "c");
    body.Set("empty", Json::Object());
    EXPECT_EQ(body.Write(), R"({"email":"c","returnSecureToken":true,"duration":0.1,"list":[1,2.5,null],"empty":{}})");
    EXPECT_EQ(body.Write(Json::Style::BlankAfterComma),
              R"({"email":"c", "returnSecureToken":true, "duration":0.1, "list":[1, 2.5, null], "empty":{}})");
    // The lone byte FF comes out as EF BF BD, which is U+FFFD, while the valid letter before it is
    // kept.
    EXPECT_EQ(Json("a\"b\\\n\xC3\xA9\xFF").Write(), "\"a\\\"b\\\\\\n\xC3\xA9\xEF\xBF\xBD\"");
}

TEST(Json, ReturnsUnchangedWhatItHasRead) {
    // 1.10 and 1e-7 would change if they were formatted anew, and the long number fits only an
    // unsigned 64-bit integer.
    const std::string text = R"([{"z":1.10,"a":[],"m":{"k":"v"}},12345678901234567890,1e-7,"",false,null])";
    EXPECT_EQ(Json::Parse(text).Write(), text);
}
