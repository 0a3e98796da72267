/*
 * Checks which texts count as web addresses, and that unescaping undoes escaping.
 */
#include "engine/platform/address.h"

#include <gtest/gtest.h>

TEST(Address, KnowsWebAddresses) {
    for (const char* good : {"http://a", "HTTPS://a.org/b?c=d#e", "http://127.0.0.1:80"})
        EXPECT_TRUE(IsWebAddress(good)) << good;
    for (const char* bad : {"", "a.org", "http://", "http:///a", "file:///a", "javascript:alert(1)", "http://a b",
                            "http://a\n", "xhttp://a", " http://a"}) {
        EXPECT_FALSE(IsWebAddress(bad)) << bad;
    }
}

TEST(Address, EscapesAndBringsBack) {
    const std::string text = "a+b/c= ~\xC3\xA9%", escaped = "a%2Bb%2Fc%3D%20~%C3%A9%25";
    EXPECT_EQ(EscapeUrl(text), escaped);
    EXPECT_EQ(UnescapeUrl(escaped), text);
    // Small hex digits count too, while %zz and the cut off %4 come back as they were.
    EXPECT_EQ(UnescapeUrl("a+b%2b%zz%4"), "a b+%zz%4");
}
